#include "game/slots/freespins/AccumulatedFreeSpinController.h"

#include "game/framework/config/GameDataManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/freespins/FreeSpinDoobers.h"
#include "game/slots/freespins/FreeSpinEffectsController.h"

namespace Velmora {
namespace {

constexpr float TOKEN_SECONDS = 2.25f;

}  // namespace

std::string AccumulatedFreeSpinController::GetFreeSpinMessage() const {
  return Localized("SLOTS_FREE_SPINS_PAY", PayoutFactor());
}

// ---- Collecting

FrameTask AccumulatedFreeSpinController::FreeSpinAccumulation(SpinOutcome result) {
  const auto collected = result->GetComponent<AccumulatedFreeSpinsSpinResult>();
  if (!collected) co_return;
  for (int symbol = 0; symbol < collected->accumulatedSymbols.value_or(0); ++symbol) {
    EffectsManager::GetInstance()->ClearAllEffects();
    SubView->handleFreeSpinAccumulatedSound();
    co_await DisplayFreeSpinDoober();
  }
}

std::vector<Ref<SceneObject>> AccumulatedFreeSpinController::CollectedSymbols() const {
  return SubView->SymbolsShowing("FreeSpinBonus");
}

FrameTask AccumulatedFreeSpinController::DisplayFreeSpinDoober() {
  if (CollectedSymbols().empty()) co_return;
  LaunchTokens(CollectedSymbols());
  co_await GameSeconds(TOKEN_SECONDS);
}

void AccumulatedFreeSpinController::LaunchTokens(std::vector<Ref<SceneObject>> symbols) {
  StartTask(EffectsManager::GetInstance()->Controller<FreeSpinDooberController>()->CreateFreeSpinDooberEffect(
      spinButton->Object(), std::move(symbols), SubView->GameID, popsicle));
}

FrameTask AccumulatedFreeSpinController::HandleBonusResult(SpinOutcome result) {
  const auto won = result->GetComponent<AccumulatedFreeSpinsSpinResult>();
  if (won && won->freeSpinsTriggerFromAccumulated) co_await coAward(*won->freeSpinsTriggerFromAccumulated);
  if (won && won->freeSpinsTriggerInstant) {
    co_await coAnnounceInstantFreeSpins(result);
    co_await DisplayFreeSpinDoober();
    co_await coAward(*won->freeSpinsTriggerInstant);
  }
  co_await FreeSpinController::HandleBonusResult(result);
}

// ---- A batch

void AccumulatedFreeSpinController::SwitchEffects(bool on) {
  EffectsManager::GetInstance()->Controller<FreeSpinEffectsController>()->TriggerFreeSpinEffects(
      spinButton->Object(), SubView->GameID, on);
}

FrameTask AccumulatedFreeSpinController::coEnterFreeSpins() {
  SwitchEffects(true);
  co_await coShowTitle(Localized("SLOTS_FREE_SPIN_BONUS"), Localized("SLOTS_PAYOUTS", PayoutFactor()));
}

FrameTask AccumulatedFreeSpinController::coLeaveFreeSpins() {
  const GameDataManager::Theme theme = GameDataManager::Of(SubView->GameID);
  if (theme.genericPayline) SubView->paylineColor = theme.fsAccumulatorColor;
  co_await coShowTotal();
  SwitchEffects(false);
}

}  // namespace Velmora
