#pragma once
#include <vector>

#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

/// A button: the game's usual one with a text, or one that brings its own art. It shows itself when its
/// children are loaded.
class ButtonDecoratorController : public DecoratorLoader {
 public:
  static void Describe(ClassTable& table) { DecoratorLoader::Describe(table); }
  void DecoratorActivated() override;
  void DecoratorDeactivated() override;

 private:
  void Build() override;
  FrameTask coCreateButtonObject();
  Task<Ref<SceneObject>> coMakeBody();
  FrameTask coBuildChildren(Ref<SceneObject> button);
  void AddClick(Ref<SceneObject> button);

  /// That of the click stands first.
  std::vector<Ref<IDecoratorBuilder>> children;
  bool isActivated = false;
};

}  // namespace Velmora
