/*
 * Adds a collecting meter to the free spins of the base class: symbols that a spin has collected
 * fly as tokens to a meter in the side bar, which then counts up. The factory builds that meter on
 * its own; Activate looks it up and sets its count from the page's state, and the collecting is
 * skipped when there is none. Won packages are handed to the base's coAward, and the hooks for
 * entering and leaving switch the mood effects.
 */
#include "game/slots/freespins/AccumulatedFreeSpinController.h"

#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/config/GameDataManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/hud/Sidebars.h"
#include "game/hud/accumulators/TextIconAccumulator.h"
#include "game/localization/Language.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/freespins/FreeSpinDoobers.h"
#include "game/slots/freespins/FreeSpinEffectsController.h"

namespace Velmora {
namespace {

constexpr float TOKEN_SECONDS = 2.25f;

}  // namespace

Task<Ref<TextIconAccumulator>> SlotsAccumulatorFactory::CreateFreeSpinAccumulator(
    std::string gameName, Ref<GameSidebarController> sidebar) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string bundle = BlackJackConfig::GetBundleForGame(gameName),
                    folder = "prefabs/Slots/Accumulators/";
  const auto source = co_await bundles->GetTemplate("main", "Prefabs/Accumulator/TextIconAccumulator");
  const auto burst = co_await bundles->GetTemplate("main", "prefabs/accumulator/IconSparkleBurst");
  const auto roundel = co_await bundles->GetTemplate(bundle, folder + "FreeSpinAccumulator");
  const auto effect = co_await bundles->GetTemplate(bundle, folder + "MeterEffect");
  const auto filled = co_await bundles->GetTemplate(bundle, folder + "CountFilled");
  const auto empty = co_await bundles->GetTemplate(bundle, folder + "CountEmpty");
  // Tested before anything is added, so a failure leaves the side bar as it was. The item and both
  // count icons are required; roundel, effect and burst are handed on as they came.
  if (!source || !filled || !empty) co_return nullptr;

  const auto meter = sidebar->AddSideItem(source, "FreeSpinAccumulator")->Get<TextIconAccumulator>();
  meter->Initialize(roundel, effect);
  meter->SetCountIcon(filled, empty, burst);
  meter->Object()->SetLayerBelow(BlackJackConfig::LAYER_INDEX_DEFAULT);
  co_return meter;
}

void AccumulatedFreeSpinController::Activate() {
  FreeSpinController::Activate();
  // The meter has to be in the side bar by now, as nothing here creates one.
  freeSpinAccumulator = SubView->sidebarController->GetSideItem<TextIconAccumulator>();
  if (freeSpinAccumulator)
    freeSpinAccumulator->SetAccumulation(SubView->metaData->slotsState.freeSpinAccumulatorSymbols);
}

void AccumulatedFreeSpinController::OnViewWillDisappear() {
  if (freeSpinAccumulator) freeSpinAccumulator->CloseTray();
}

FrameTask AccumulatedFreeSpinController::FreeSpinAccumulation(SpinOutcome result) {
  const auto collected = result->GetComponent<AccumulatedFreeSpinsSpinResult>();
  if (!collected || !freeSpinAccumulator) co_return;
  // A meter that has filled up stays full on show until a free spin brings a collecting result; it
  // is emptied here, before new symbols count on it.
  if (IsFreeSpinMode()) EmptyFullMeter();
  // One round after the other: 2 collected symbols mean two sounds, two launches and two steps of
  // the meter. A missing count is taken as zero.
  for (int symbol = 0; symbol < collected->accumulatedSymbols.value_or(0); ++symbol) {
    EffectsManager::GetInstance()->ClearAllEffects();
    SubView->handleFreeSpinAccumulatedSound();
    co_await DisplayFreeSpinDoober();
    co_await freeSpinAccumulator->Accumulate();
  }
}

void AccumulatedFreeSpinController::EmptyFullMeter() {
  // At 9 of 10 nothing happens; at 10 of 10 the meter starts again.
  if (freeSpinAccumulator &&
      freeSpinAccumulator->CurrentAccumulation >= freeSpinAccumulator->AccumulationTotal)
    freeSpinAccumulator->ResetAccumulation();
}

FrameTask AccumulatedFreeSpinController::DisplayFreeSpinDoober() {
  const std::vector<Ref<SceneObject>> symbols = SubView->getAccumulatorSymbolObj();
  if (symbols.empty()) co_return;
  LaunchTokens(symbols);
  // The launch is not awaited. These 2.25 seconds cover the token's 1.1 of waiting and 0.2 of
  // flight, which leaves 0.95 for loading and the burst.
  co_await GameSeconds(TOKEN_SECONDS);
}

// Needs a meter, since it is used without a test; the paths in this class check for one before
// they come here.
void AccumulatedFreeSpinController::LaunchTokens(std::vector<Ref<SceneObject>> symbols) {
  StartTask(EffectsManager::GetInstance()->Controller<FreeSpinDooberController>()->CreateFreeSpinDooberEffect(
      freeSpinAccumulator->Object(), std::move(symbols), SubView->GameID, popsicle));
}

FrameTask AccumulatedFreeSpinController::coAwardAll(SpinOutcome result) {
  const auto won = result->GetComponent<AccumulatedFreeSpinsSpinResult>();
  // If both packages are won by a paid spin, this one enters free spins and the instant one finds
  // the mode on and is added: 5 and then 10 make 15.
  if (won && won->freeSpinsTriggerFromAccumulated) co_await coAward(*won->freeSpinsTriggerFromAccumulated);
  if (won && won->freeSpinsTriggerInstant) {
    co_await coAnnounceInstantFreeSpins(result);
    if (freeSpinAccumulator) {
      co_await DisplayFreeSpinDoober();
      co_await freeSpinAccumulator->AccumulateAll();
    }
    co_await coAward(*won->freeSpinsTriggerInstant);
  }
  // The base reads a component of another type, InstantFreeSpinsSpinResult, and not the packages
  // awarded above.
  co_await FreeSpinController::coAwardAll(result);
}

void AccumulatedFreeSpinController::SwitchEffects(bool on) {
  EffectsManager::GetInstance()->Controller<FreeSpinEffectsController>()->TriggerFreeSpinEffects(
      spinButton->Object(), SubView->GameID, on);
}

FrameTask AccumulatedFreeSpinController::coEnterFreeSpins() {
  SwitchEffects(true);
  co_await coShowTitle(Localized("SLOTS_FREE_SPIN_BONUS"), GetFreeSpinPayoutValue());
}

FrameTask AccumulatedFreeSpinController::coLeaveFreeSpins() {
  const GameDataManager::Theme theme = GameDataManager::Of(SubView->GameID);
  if (theme.genericPayline) SubView->paylineColor = theme.fsAccumulatorColor;
  // Catches a meter that filled up and that no free spin has emptied since.
  EmptyFullMeter();
  co_await coShowTotal();
  // After the total, because switching off clears the same controller's effects, and the title is
  // one of them.
  SwitchEffects(false);
}

}  // namespace Velmora
