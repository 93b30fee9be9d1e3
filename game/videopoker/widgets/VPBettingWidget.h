#pragma once
#include "game/videopoker/widgets/VPWidget.h"

namespace Velmora {

class ChipSelector;
class RichText;
class ScalingButton;

/// The cabinet's buttons. It turns their presses into the page's events, and keeps the bet.
class VPBettingWidget : public VPWidget {
 public:
  static void Describe(ClassTable& table) { VPWidget::Describe(table); }
  FrameTask Initialize();

 private:
  void ListenToButtons();
  void ListenToPage();

  void BetButtonPressed();
  void BetMaxPressed();
  void SetCurrentBetAmount(int bet);
  void ChipAmountSelected(int amount);
  void ShowBet();

  void OnChipRangeChanged(const std::vector<int>& chips);
  void OnSpeedChanged(VideoPoker::PlaySpeed speed);
  void OnPlayStateChanged(VideoPokerPlayState state);
  /// `betting` are those that change the stake.
  void EnableButtons(bool bet, bool betting);

  Ref<ScalingButton> Button(std::string_view name) const;
  Ref<RichText> Text(std::string_view name) const;

  Ref<SceneObject> BettingUI;
  Ref<ChipSelector> chipSelector;
  int CurrentBetAmount = 1, CurrentChipAmount = 0, handsInPlay = 1;
};

}  // namespace Velmora
