#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

class RichText;
class Sprite;
class Texture;

/// A picture from a bundle or from the web. Nobody's state waits for it.
class SpriteDecoratorController : public DecoratorLoader {
 public:
  static void Describe(ClassTable& table) { DecoratorLoader::Describe(table); }
  /// Also for a picture that is still to come.
  void SetColor(Color color);

 private:
  void Build() override;
  FrameTask coLoad();
  Task<std::shared_ptr<Texture>> coLoadFromBundle(AssetLoadInfo source);
  Task<std::shared_ptr<Texture>> coLoadFromWeb(AssetLoadInfo source);
  void Place();

  Ref<Sprite> sprite;
  Color tint;
};

/// A copy of a template.
class SceneObjectDecoratorController : public DecoratorLoader {
 public:
  static void Describe(ClassTable& table) { DecoratorLoader::Describe(table); }

 private:
  void Build() override;
  FrameTask coLoad();
};

/// Counts down to a deadline on the server's clock, in its template's texts "", "00:00:00" and "TIMER".
class TimerDecoratorController : public DecoratorLoader {
 public:
  static void Describe(ClassTable& table) { DecoratorLoader::Describe(table); }
  void Update() override;

 private:
  void Build() override;
  FrameTask coLoad();

  std::vector<Ref<RichText>> clocks;
};

/// A title or a message on a card.
class TextMCDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }
  /// Also for a text that is still to come.
  void ShowText(bool show);

 private:
  void Build() override;
  FrameTask coLoad();

  bool isShown = true;
};

}  // namespace Velmora
