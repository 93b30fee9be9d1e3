#pragma once
#include "game/slots/SlotsSubView.h"

namespace Velmora {

/// What both pages of the lost jungle have: four rows with stacked wilds, and free spins for three eggs.
class JungleSlotsSubView : public SlotsSubView {
 public:
  static constexpr const char* DAY_BACKDROP = "prefabs/Slots/MPF/RizazedMPFBG";

  static void Describe(ClassTable& table) { SlotsSubView::Describe(table); }

  std::string GameName() const override;
  float SymbolHeight() const override { return 250; }

  /// None when the backdrop, or that part of it, is missing.
  Ref<SceneObject> PartOfBackdrop(std::string_view path) const;
  void ShowPartOfBackdrop(std::string_view path, bool show) const;

  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;
  void createHighlightEffectForPayline(Ref<SceneObject> symbol, bool isWildCard, Vector2 size) override;

 protected:
  FrameTask BuildGameView() override;
  std::vector<std::string> AvailableSymbols(int reel) const override;
  std::vector<std::string> GetAdditionalGenericMessages() const override;
  std::string PaytablePath() const override { return "prefabs/Paytable/PaytableDialogRizazed"; }
  /// After two reels with a bonus symbol, each further one is waited for.
  std::optional<bool> Anticipation(int reel, const SlotsModels::SpinResult& result) const override;

  /// The first thing of the opening; `isFresh` when no spin has been played here yet.
  virtual void PlayTheme(bool isFresh) = 0;
  /// The reels stand and the side bars have come in.
  virtual void OnOpened() {}

  /// A template of the machine's bundle; nothing when it or the parent is missing.
  FrameTask coAttach(std::string path, Ref<SceneObject> parent, Vector3 position = {});
  /// Flames over a reel that is all wild in a free spin.
  void CelebrateStackedWilds(int reel, const std::vector<std::string>& symbols);
  /// Of the reels from `first` up to, but without, `end`: how many show this face.
  int CountReelsWith(std::string_view name, const SlotsModels::SpinResult& result, int first, int end) const;
};

}  // namespace Velmora
