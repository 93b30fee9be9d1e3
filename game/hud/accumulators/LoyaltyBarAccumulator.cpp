/*
 * Drives a loyalty meter in two stages: a coin that shows one fraction of the model, and a bar in
 * the sliding tray, matched by the gauge, that shows the other. Setup puts a model on screen at
 * once. HandleLoyaltyAccumulation animates towards it, by a plain sweep or, when the coin has
 * rolled over, by a timed pour through the opened tray. Initialize comes before both, because it
 * finds the sprites and the coin they write to; the factory calls it.
 */
#include "game/hud/accumulators/LoyaltyBarAccumulator.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/hud/Sidebars.h"
#include "game/hud/accumulators/LoyaltyUnavailableTooltip.h"
#include "game/localization/Language.h"
#include "game/net/models/Loyalty.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

// The seconds are for a whole coin: from 0.25 to 0.75 takes 1 second.
constexpr float COIN_SWEEP_SECONDS = 2, MOST_SPARKLES = 45;
constexpr Vector2 FULL_BAR{440, 27};
/// Of the small coin that rides on the bar's tip.
constexpr float RIDER_WAY = 400;
constexpr Color YELLOW{1, 0.92156863f, 0.015686275f, 1};

}  // namespace

void AccumulatorCoin::Initialize() {
  coinFull = Object()->Find<Sprite>("Coin_filled");
  fillEffect = Object()->Find("LoyaltyFishBowl_Effect");
  fillParticles = fillEffect->Find<ParticleSystem>("Sparkles");
  SetCoinFill(0);
}

// Keeps the fill as given, for the tweens to start from, but draws it held between 0 and 1.
void AccumulatorCoin::SetCoinFill(float newFill) {
  currentCoinFill = newFill;
  const float level = std::clamp(newFill, 0.0f, 1.0f);
  coinFull->clip = {0, 0, 1, level};
  // The level is measured from the coin's middle: 0 gives minus half its height, 0.5 gives 0.
  fillEffect->SetLocalY((level - 0.5f) * coinFull->Size().y);
  // A bell curve, for the coin is widest in its middle.
  const float width = 0.99760854f * std::exp(-std::pow((level - 0.5f) / 0.4f, 2.0f) / 2);
  fillParticles->emissionRate = MOST_SPARKLES * width;
  fillParticles->Object()->SetLocalScale({width, 1, 1});
  // The curve is still about 0.46 at both ends, so an empty or full coin needs this switch to stop
  // its sparkles.
  fillParticles->emission = level > 0 && level < 1;
}

Tween AccumulatorCoin::FillCoinTo(float newFill) {
  return CoinFillInTime(newFill, std::abs(newFill - currentCoinFill) * COIN_SWEEP_SECONDS);
}

Tween AccumulatorCoin::CoinFillInTime(float newFill, float duration) {
  return TweenTo(Ref<AccumulatorCoin>(this), &AccumulatorCoin::CoinFill, &AccumulatorCoin::SetCoinFill,
                 newFill, duration, Ease::Linear);
}

// Switches the whole object, so a later SetCoinFill, which sets only the emission, can't bring the
// sparkles back on a locked bar.
void AccumulatorCoin::ToggleParticles(bool isEnabled) { fillParticles->Object()->SetActive(isEnabled); }

void LoyaltyBarAccumulator::Describe(ClassTable& table) {
  BaseAccumulator::Describe(table);
  table.Fields<&LoyaltyBarAccumulator::LockIcon, &LoyaltyBarAccumulator::LoyaltyUnavailableTooltip>();
}

void LoyaltyBarAccumulator::Initialize(Ref<SceneObject> accumIconTemplate, Ref<SceneObject> meterEffect) {
  BaseAccumulator::Initialize(accumIconTemplate, meterEffect);
  AccumulationTotal = 100;
  progressFrame = bar->Find<Sprite>("Accum_frame_progressframe");
  progressFill = progressFrame->Object()->Find<Sprite>("Accum_frame_progressbar");
  progressCoin = progressFrame->Object()->Find<Sprite>("Accum_frame_progresscoin");
  // The tray starts closed, so its parts start transparent until TrayMoves fades them in.
  progressFrame->color.a = progressFill->color.a = progressCoin->color.a = 0;
  SlideWithTray(progressFrame->Object());
  SetBarFill(0);
  ToggleBarEffects(false);
  fillCoin = accumIconInstance->Get<AccumulatorCoin>();
  fillCoin->Initialize();
  SetOffset({-11.8f, 19.5f, -8});

  Object()->Get<BaseButton>()->ButtonPressedEvent.Subscribe(*this, [this] {
    if (!barLocked || !LoyaltyUnavailableTooltip) return;
    KQLog::Log("Showing LoyaltyUnavailableTooltip");
    // The namespace is needed here, for the field of the same name hides the class.
    LoyaltyUnavailableTooltip->Get<Velmora::LoyaltyUnavailableTooltip>()->Show(4);
  });
}

// A fill of 0.37 becomes an accumulation of 37 out of 100. The bar is set before the gauge, which
// takes its value from currentBarFill.
void LoyaltyBarAccumulator::Setup(Model model, bool isLoyaltyAvailable) {
  if (!model) return;
  CurrentAccumulation = (model->bananaFillPercent * 100).ToInt();
  fillCoin->SetCoinFill(float(model->fishbowlFillPercent));
  SetBarFill(float(model->bananaFillPercent));
  SetMeterFill(currentBarFill);
  SetLoyaltyRewardText(*model);
  SetLoyaltyAvailability(isLoyaltyAvailable);
}

FrameTask LoyaltyBarAccumulator::HandleLoyaltyAccumulation(Model model, bool isLoyaltyAvailable) {
  if (!model) co_return;
  // Only the part towards the next award is shown: 1.25 becomes 0.25, and exactly 1 becomes 0.
  const float barFill = std::fmod(float(model->bananaFillPercent), 1.0f);
  CurrentAccumulation = int(barFill * 100);
  SetLoyaltyRewardText(*model);
  if (model->bananaRolledOver) {
    UniversalAnalyticsManager::LogEvent(TrackingCommon::GameLoyaltyAward,
                                        {{"v", std::to_string(model->bananaLoyaltyFull.ToInt64())}});
    SetDescriptionText("");
  }

  if (IsActive() && model->fishbowlRolledOver) {
    co_await coPourCoinIntoBar(model, barFill);
  } else if (IsActive()) {
    // Only the coin is waited for; the bar and the gauge then start together and run on by
    // themselves. The bar needs 0.6 seconds from 0.2 to 0.5.
    co_await fillCoin->FillCoinTo(float(model->fishbowlFillPercent));
    MeterFillTo(barFill);
    BarFillInTime(barFill, std::abs(barFill - currentBarFill) * SWEEP_SECONDS);
  }
  // Comes last, so that a lock doesn't hide the sparkles while the coin is still filling.
  SetLoyaltyAvailability(isLoyaltyAvailable);
}

FrameTask LoyaltyBarAccumulator::coPourCoinIntoBar(Model model, float barFill) {
  co_await fillCoin->FillCoinTo(1);
  co_await OpenTray();
  // The coin empties in the same second in which the bar moves, so that one seems to flow into the
  // other.
  fillCoin->CoinFillInTime(0, 1);
  BarFillInTime(barFill, 1);
  MeterFillTo(barFill);
  SpawnMeterEffect();
  CloseTrayAfter(1.4f);
  // Asked again, for the object may have been switched off while the coin and the tray were
  // awaited.
  if (IsActive()) {
    // By 1.55 seconds the emptying is over, so this tween doesn't compete with it. The coin then
    // rises to what was left over, and the text, blank since an award, returns.
    StartTask(After(GameSeconds(1.55f), [this, model] {
      fillCoin->FillCoinTo(float(model->fishbowlFillPercent));
      SetLoyaltyRewardText(*model);
    }));
  }

  // The chips leave while the bar is still moving. The claim is made first, because the effect
  // needs its number.
  co_await GameSeconds(0.7f);
  if (!model->bananaRolledOver) co_return;
  const int claim = ViewManager::GetInstance()->GetMainView()->AddLoyaltyClaim(model->loyaltyAwarded);
  EffectsManager::GetInstance()->CreateLoyaltyChipsWithClaim(Object()->WorldPosition(), claim);
}

void LoyaltyBarAccumulator::SetLoyaltyAvailability(bool available) {
  barLocked = !available;
  fillCoin->ToggleParticles(available);
  // They are only switched off here; the next opening of the tray brings them back.
  if (!available) ToggleBarEffects(false);
  SetActive(LockIcon, barLocked);
}

void LoyaltyBarAccumulator::SetLoyaltyRewardText(const LoyaltyAccumulator& model) {
  SetDescriptionText(Localized("LOYALTY_NEXT_AWARD", model.bananaLoyaltyFull.ToInt64()));
}

// At 0.25 the bar is 110 wide and the coin on its tip stands at -100; the coin's whole way is from
// -200 to 200.
void LoyaltyBarAccumulator::SetBarFill(float fill) {
  currentBarFill = fill;
  const float shown = std::clamp(fill, 0.0f, 1.0f);
  // A width of 0 would be the drawing's own.
  progressFill->size = {std::max(shown * FULL_BAR.x, 0.01f), FULL_BAR.y};
  progressCoin->Object()->SetLocalX((shown - 0.5f) * RIDER_WAY);
}

void LoyaltyBarAccumulator::BarFillInTime(float fill, float seconds) {
  TweenTo(Ref<LoyaltyBarAccumulator>(this), &LoyaltyBarAccumulator::BarFill,
          &LoyaltyBarAccumulator::SetBarFill, fill, seconds, Ease::Linear);
}

// On opening, the parts appear at once but only after the tray's 0.25 seconds of travel; on
// closing they fade right away, in 0.15.
void LoyaltyBarAccumulator::TrayMoves(bool opening) {
  for (const Ref<Sprite>& part : {progressFrame, progressFill, progressCoin})
    FadeTo(part, opening, opening ? 0 : FADE_SECONDS).After(opening ? TRANSITION_SECONDS : 0);
  if (opening)
    StartTask(After(GameSeconds(TRANSITION_SECONDS), [this] { ToggleBarEffects(true); }));
  else
    ToggleBarEffects(false);
}

// Inactive ones are included, or effects once switched off wouldn't be found again to switch on.
void LoyaltyBarAccumulator::ToggleBarEffects(bool activate) {
  for (const Ref<ParticleSystem>& effect :
       progressFrame->Object()->AllBelow<ParticleSystem>(Inactive::Include))
    effect->Object()->SetActive(activate);
}

Task<Ref<LoyaltyBarAccumulator>> AccumulatorFactory::CreateLoyaltyAccumulator(
    Ref<GameSidebarController> sidebar) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string bundle(BlackJackConfig::GetBundleForGameAccumulators());
  const auto base = co_await bundles->GetTemplate(bundle, "Prefabs/Accumulator/LoyaltyBarAccumulator",
                                                  {.forceBundleLoad = true});
  if (!base) co_return nullptr;
  const auto icon = co_await bundles->GetTemplate(bundle, "Prefabs/Accumulator/LoyaltyAccumulatorIcon");
  const auto effect = co_await bundles->GetTemplate(bundle, "Prefabs/Accumulator/MeterEffectLoyalty");
  // Tested before anything is added, so a failure leaves no half-built item. A missing effect
  // template is no hindrance, as Initialize accepts none.
  if (!icon || !sidebar) co_return nullptr;

  const Ref<SceneObject> item = sidebar->AddSideItem(base, "LoyaltyAccumulator");
  const Ref<LoyaltyBarAccumulator> accumulator = item->Get<LoyaltyBarAccumulator>();
  accumulator->Initialize(icon, effect);
  accumulator->SetDescriptionText(Localized("LOYALTY_BAR"));
  accumulator->SetColor(YELLOW);
  item->SetLayerBelow(0);
  co_return accumulator;
}

}  // namespace Velmora
