#pragma once
#include <optional>
#include <string_view>

#include "game/fx/celebrations/EffectsControllerBase.h"

namespace Velmora {

class BoxParticles;
class SlotsSubView;

/// Lets symbols stand out: they come forward through a shroud, in a frame with sparks. For a moment after it
/// was cleared it makes nothing, so that what was cut short doesn't come back.
class PayLineEffectsController : public EffectsControllerBase {
 public:
  /// In the reel window, where the other symbols are at 0.
  static constexpr float SHROUD_DEPTH = -20, LINE_DEPTH = -40, HIGHLIGHT_DEPTH = -80;

  static void Describe(ClassTable& table) { EffectsControllerBase::Describe(table); }

  /// Its face shows its child "ActiveWhenHighlit" meanwhile, and of those of its child "Suit" the named one.
  void HighLightSymbol(Ref<SlotsSubView> page, Ref<SceneObject> symbol, std::string_view suit = {},
                       bool isExpandedWild = false);
  /// The shroud stays.
  void DisableAllHighlights();
  // Around a place of the world; none when nothing is made.
  Ref<SceneObject> CreateWildParticleEffect(Vector3 position);
  Ref<BoxParticles> CreateBoxParticleEffect(Vector3 position, Vector2 size);

  void ClearEffects() override;

 private:
  struct Highlight {
    Ref<SceneObject> symbol, box;
  };
  bool IsCoolingDown() const;
  Ref<SceneObject> NewParticles(std::string_view name, Vector3 position);

  std::vector<Highlight> highlights;
  Ref<SceneObject> blockingPanel;
  std::optional<double> lastTimeToClearHighlights;
};

}  // namespace Velmora
