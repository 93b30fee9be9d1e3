#pragma once
#include <vector>

#include "game/menus/decorators/DecoratorBuilder.h"
#include "game/ui/layout/Parallaxer.h"

namespace Velmora {

/// Gives a card depth: its layers with the trait "Parallax" stay behind a drag, and swing when it ends. Every
/// card has one as its last builder.
class ParallaxerDecoratorController : public Parallaxer, public IDecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { Parallaxer::Describe(table); }

  void DoParallax(Vector2 dragOffset) override;
  void DoJiggleParallax(float direction, float durationFactor) override;
  void UndoParallax(float duration) override;

 private:
  void Build() override;

  std::vector<Ref<IDecoratorBuilder>> layers;
};

}  // namespace Velmora
