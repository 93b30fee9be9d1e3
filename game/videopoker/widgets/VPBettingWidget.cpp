/*
 * Runs the betting panel: it keeps the coins, the chip and the number of hands, shows the total
 * they make, and passes presses on as page events. The page's events come back to update the
 * texts, the speed marks and which buttons work. A press of the big button locks the panel, and
 * the next play state unlocks what fits it.
 */
#include "game/videopoker/widgets/VPBettingWidget.h"

#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/videopoker/widgets/ChipSelector.h"

namespace Velmora {
namespace {

using VideoPoker::MAX_COINS;
using VideoPoker::PlaySpeed;

// These are off while the player chooses cards to hold, so the stake can't change in mid-round.
// The speed and pays buttons aren't among them and keep working.
constexpr std::string_view BETTING_BUTTONS[] = {"handCountButton", "BetChangeButton", "BetMaxButton",
                                                "ChipAmountButton"};
constexpr Color SPEED_MARK_OFF{0.5f, 0.5f, 0.5f, 1};

}  // namespace

// The panel and the chip selector must be there before ListenToButtons, which looks up both.
FrameTask VPBettingWidget::Initialize() {
  BettingUI = co_await subView->coPlace("Widgets/BettingUI", Object());
  const Ref<SceneObject> chipButton = co_await subView->coLoadTemplate("Widgets/ChipAmountButton");
  chipSelector = BettingUI->Find<ChipSelector>("ChipSelector");
  chipSelector->Initialize(chipButton);
  ListenToButtons();
  ListenToPage();
  SetCurrentBetAmount(1);
  // Called directly, to bring texts and buttons in line with the current state without waiting for
  // an event.
  OnPlayStateChanged(subView->currentPlayState);
}

void VPBettingWidget::ListenToButtons() {
  const auto onPress = [this](std::string_view name, auto action) {
    Button(name)->ButtonPressedEvent.Subscribe(*this, action);
  };
  onPress("Deal", [this] { BetButtonPressed(); });
  onPress("BetMaxButton", [this] { BetMaxPressed(); });
  // Goes round from 1 to 5: 4 % 5 + 1 is 5, and 5 % 5 + 1 is 1 again.
  onPress("BetChangeButton", [this] { SetCurrentBetAmount(CurrentBetAmount % MAX_COINS + 1); });
  onPress("ChipAmountButton",
          [selector = chipSelector->Object()] { selector->SetActive(!selector->IsActive()); });
  onPress("handCountButton", [this] { subView->MultiHandButtonPressed.Raise(); });
  onPress("PlaySpeedButton", [this] { subView->SpeedButtonPressed.Raise(); });
  onPress("PaysButton", [this] { subView->PaysButtonPressed.Raise(); });
  chipSelector->ChipAmountSelected.Subscribe(*this, &VPBettingWidget::ChipAmountSelected);
}

void VPBettingWidget::ListenToPage() {
  subView->ChipRangeChanged.Subscribe(*this, &VPBettingWidget::OnChipRangeChanged);
  subView->SpeedChanged.Subscribe(*this, &VPBettingWidget::OnSpeedChanged);
  subView->PlayStateChanged.Subscribe(*this, &VPBettingWidget::OnPlayStateChanged);
  // The page counts only the hands beside the main one, so 0 means one hand to pay for.
  subView->MultiHandCountChanged.Subscribe(*this, [this](int handCount) {
    handsInPlay = handCount + 1;
    ShowBet();
  });
  // Has to come after ChipRangeChanged, which picks a chip of its own and would replace the
  // recovered one.
  subView->WagerRecovered.Subscribe(*this, [this](int bet, int chip) {
    SetCurrentBetAmount(bet);
    ChipAmountSelected(chip);
  });
}

void VPBettingWidget::BetButtonPressed() {
  // First, since a deal that the player can't pay for gives them back at once.
  EnableButtons(false, false);
  // The same button serves both halves of a round, and the page's state decides which event it
  // raises.
  if (subView->currentPlayState == VideoPokerPlayState::Hold) return subView->HoldButtonPressed.Raise();
  subView->DealButtonPressed.Raise(CurrentBetAmount, CurrentChipAmount);
}

// Bets and deals in one press. It can't come while cards are being held, since its button is off
// then.
void VPBettingWidget::BetMaxPressed() {
  SetCurrentBetAmount(MAX_COINS);
  BetButtonPressed();
}

// Every change of the bet goes through here, so the page and the panel's texts stay in step.
void VPBettingWidget::SetCurrentBetAmount(int bet) {
  CurrentBetAmount = bet;
  subView->BetAmountChanged.Raise(bet);
  ShowBet();
}

void VPBettingWidget::ChipAmountSelected(int amount) {
  CurrentChipAmount = amount;
  chipSelector->Object()->SetActive(false);
  ShowBet();
}

void VPBettingWidget::ShowBet() {
  Text("BetAmountText")->text = std::to_string(CurrentBetAmount);
  Text("ChipAmountText")->text = std::to_string(CurrentChipAmount);
  Text("HandAmountText")->text = std::to_string(handsInPlay);
  // Starts from a Decimal, so the product isn't worked out in int. Chip 100 with 5 coins and 10
  // hands gives 5000.
  const Decimal total = Decimal(CurrentChipAmount) * CurrentBetAmount * handsInPlay;
  Text("TotalBetText")->text = Localized("POKER_TOTAL_BET", Util::formatNumber(total));
}

void VPBettingWidget::OnChipRangeChanged(const std::vector<int>& chips) {
  chipSelector->SetChipRange(chips);
  // Picks the middle chip: 5 out of {1, 5, 25}, and the third of four. An empty range leaves the
  // current chip alone.
  if (!chips.empty()) ChipAmountSelected(chips[chips.size() / 2]);
}

// Relies on the order of PlaySpeed: Slow lights neither mark, Normal the first, Fast both.
void VPBettingWidget::OnSpeedChanged(PlaySpeed speed) {
  const auto light = [this](std::string_view mark, bool isLit) {
    BettingUI->FindBelow(mark)->Get<Renderer>()->color = isLit ? Color::White() : SPEED_MARK_OFF;
  };
  light("SpeedCheckText2", speed >= PlaySpeed::Normal);
  light("SpeedCheckText3", speed >= PlaySpeed::Fast);
}

void VPBettingWidget::OnPlayStateChanged(VideoPokerPlayState state) {
  const bool isHolding = state == VideoPokerPlayState::Hold;
  Button("Deal")->SetButtonText(isHolding ? Localized("POKER_HOLD") : Localized("POKER_DRAW"));
  Text("DealHintText")->text = isHolding ? Localized("POKER_HOLD_HINT") : Localized("POKER_DRAW_HINT");
  // The big button works in both states, which also ends the lock that BetButtonPressed set.
  EnableButtons(true, !isHolding);
}

// Closes the chip selector whatever the arguments, so it can't stay open over buttons that are
// switched off.
void VPBettingWidget::EnableButtons(bool bet, bool betting) {
  Button("Deal")->SetButtonEnabled(bet);
  for (const std::string_view name : BETTING_BUTTONS) Button(name)->SetButtonEnabled(betting);
  chipSelector->Object()->SetActive(false);
}

// Looks the button up by name under BettingUI on each call, so the names used here must match
// those in the prefab.
Ref<ScalingButton> VPBettingWidget::Button(std::string_view name) const {
  return BettingUI->FindBelow(name)->Get<ScalingButton>();
}

Ref<RichText> VPBettingWidget::Text(std::string_view name) const {
  return BettingUI->FindBelow(name)->Get<RichText>();
}

}  // namespace Velmora
