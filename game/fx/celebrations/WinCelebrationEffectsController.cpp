/*
 * Stages the wins, from a short text to a waterfall of chips with fireworks, and brings each win's
 * claim to the chip meter. The win tasks share one course: `Place` puts a burst and a text on the
 * main view, the text grows, and at the end both are destroyed. Larger wins also send doobers,
 * which take the claim with them. Bonus windows and rockets are entered in the clear list instead
 * and are not awaited. `fireworks` is shared between the large wins and `ClearEffects`, which can
 * interrupt them at any wait.
 */
#include "game/fx/celebrations/WinCelebrationEffectsController.h"

#include <algorithm>

#include "engine/motion/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/celebrations/RewardCelebrationController.h"
#include "game/fx/celebrations/WinCelebrationWindowController.h"
#include "game/fx/motion/PulseScale.h"
#include "game/fx/particles/ParticleEmitControllerScript.h"
#include "game/localization/Language.h"
#include "game/rating/RatingManager.h"
#include "game/ui/layout/NinePointAnchor.h"
#include "game/views/MainView.h"
#include "game/views/ScreenUtils.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float TEXT_SECONDS = 0.3f;
// How far away things stand, in the world.
constexpr float CHIPS_DEPTH = 320, FIREWORKS_DEPTH = 305, SHROUD_DEPTH = 225, FLOOR_DEPTH = 75;
/// From the view's own depth.
constexpr float LARGE_TEXT_DEPTH = -90;
// Chips a second.
constexpr float HUGE_RATE = 75, EPIC_RATE = 100;
/// What flies of the fireworks when they stop has burst by then.
constexpr float LAST_ROCKETS_SECONDS = 3;
// The first counts from the start of the earliest doober to the settling of the claim, the second
// from the call to the event that tells of the arrival.
constexpr float DOOBER_CLAIM_SECONDS = 1, DOOBER_SECONDS = 3;
/// A window's coins, by their rate: from where on there is a second doober, and a third with larger coins.
constexpr float TWO_DOOBERS_RATE = 50, THREE_DOOBERS_RATE = 150, LARGE_COIN_SIZE = 110;
/// The same for its title.
constexpr float BIG_TITLE_RATE = 30, HUGE_TITLE_RATE = 100;
// The latest rockets have a delay of 8 and emit for 5, which makes 13 and leaves 3 seconds for the
// last of them to burst.
constexpr float FIREWORKS_SECONDS = 16;

/// `x` is in widths of the screen from its middle; a rocket rises `rise` seconds for each unit of its height.
constexpr struct {
  const char* name;
  float x, rise, delay, emitTime;
} ROCKETS[] = {
    {"Fireworks_01", 0, 0.001f, 0, 3},      {"Fireworks_01", 0, 0.001f, 8, 5},
    {"Fireworks_02", 0.35f, 0.0005f, 8, 5}, {"Fireworks_02", -0.35f, 0.0005f, 8, 5},
    {"Fireworks_03", 0.35f, 0.0005f, 8, 5}, {"Fireworks_03", -0.35f, 0.0005f, 8, 5},
};

// `depth` is taken as it is, while `x` and `y` are added to the middle of the screen.
Vector3 FromMiddle(float x, float y, float depth) {
  return {ScreenUtils::ScreenCenterPosition().XY() + Vector2(x, y), depth};
}

Ref<SceneObject> NewWidget(std::string_view name, Vector3 position, Ref<SceneObject> parent = {}) {
  return NewEffect("prefabs/widgets/" + std::string(name), position, parent);
}

// Here `depth` is added to that of the anchor. The result is null when the view, its anchors or
// the template is missing, so callers have to check before they use it.
Ref<SceneObject> NewOnMainView(std::string_view name, NinePointAnchor::Location location, float depth = 0) {
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  const Ref<SceneObject> anchor = view && view->viewAnchors ? view->viewAnchors->At(location) : nullptr;
  return anchor ? NewWidget(name, anchor->WorldPosition() + Vector3(0, 0, depth), anchor) : nullptr;
}

void Play(SoundList sound, std::string_view bundle = BlackJackConfig::BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC) {
  SoundManager::GetInstance()->playSoundEffect(bundle, sound, {.volume = 0.5f});
}

FrameTask coWinShowText(Ref<SceneObject> text) {
  // Set to nothing first, so that the text is not seen at full size before it grows.
  if (text) text->SetLocalScale(0);
  ScaleTo(text, 1, TEXT_SECONDS, Ease::BackOut);
  // As long as the scaling, so whoever awaits this goes on with the text at full size. The time
  // passes even without a text, which keeps the rest of the celebration in step.
  co_await GameSeconds(TEXT_SECONDS);
}

FrameTask coWinHideText(Ref<SceneObject> text) {
  // Otherwise it goes on to swell.
  if (text) Destroy(text->Get<PulseScale>());
  ScaleTo(text, 0, TEXT_SECONDS, Ease::BackIn);
  co_await GameSeconds(TEXT_SECONDS);
}

/// The chips fly also while a dialog pauses the game.
FrameTask coSettleLater(MeterClaim claim, float startDelay) {
  // With a delay of 2.3 the claim is settled after 3.3 seconds.
  co_await RealSeconds(startDelay + DOOBER_CLAIM_SECONDS);
  claim.Settle();
}

/// Wins of free spins are paid together, when the last is over.
MeterClaim ClaimOfSpin(int claimId, bool isFreeSpin) {
  // The empty claim lets the win tasks treat both cases alike.
  return isFreeSpin ? MeterClaim() : WinCelebrationEffectsController::DooberClaim(claimId);
}

void DestroyAll(std::vector<Ref<SceneObject>> objects) {
  for (const Ref<SceneObject>& object : objects) Destroy(object);
}

}  // namespace

// All that sets a huge win apart from an epic one; the course itself is in `coShowLargeWin`.
// `fireworks` is null for a win without any, and `chipRate` is that of the waterfall.
struct WinCelebrationEffectsController::LargeWin {
  const char *burst, *text, *fireworks;
  SoundList sound;
  float chipRate;
  int doobers;
  RatingManager::WinningEnum rating;
};

FrameTask WinCelebrationEffectsController::coShowSmallWin(std::int64_t totalWin, int claimId,
                                                          bool playSound) {
  // There are no doobers for a small win, so the claim is settled here as soon as the text has
  // grown, after 0.3 seconds. The text stays one second more and goes without shrinking.
  MeterClaim claim = MeterClaim::Chips(claimId);
  if (playSound) Play(SoundList::SFX_thld_chipwin_small);
  const Show show = Register(Place("ChipExplosionSmall", "ChipWinSmall", totalWin));
  co_await coWinShowText(show.text);
  claim.Settle();
  co_await GameSeconds(1);
  DestroyAll({show.burst, show.text});
}

FrameTask WinCelebrationEffectsController::coShowMediumWin(std::int64_t totalWin, bool isFreeSpin,
                                                           int claimId, bool playSound, float playLength) {
  MeterClaim claim = ClaimOfSpin(claimId, isFreeSpin);
  if (playSound) Play(SoundList::SFX_thld_chipwin_med);
  const Show show = Register(Place("ChipExplosionMedium", "ChipWinMedium", totalWin));
  co_await coWinShowText(show.text);
  // In a free spin the claim is empty and no chips fly. With a `playLength` of 1 the whole takes
  // 0.3 + 1 + 0.3 = 1.6 seconds.
  if (!isFreeSpin) SpawnChipDoobers(1, std::move(claim));
  co_await GameSeconds(playLength);
  co_await coWinHideText(show.text);
  DestroyAll({show.burst, show.text});
  // Asked last, so that a rating dialog does not open over the celebration.
  RatingManager::GetInstance()->Check2ShowRatingDialog(RatingManager::WinningEnum::MediumWin);
}

FrameTask WinCelebrationEffectsController::coShowHugeWin(std::int64_t totalWin, bool isFreeSpin,
                                                         int claimId) {
  static constexpr LargeWin HUGE_WIN{.burst = "ChipExplosionHuge",
                                     .text = "ChipWinHuge",
                                     .fireworks = nullptr,
                                     .sound = SoundList::SFX_thld_chipwin_big,
                                     .chipRate = HUGE_RATE,
                                     .doobers = 2,
                                     .rating = RatingManager::WinningEnum::BigWin};
  return coShowLargeWin(HUGE_WIN, totalWin, isFreeSpin, claimId);
}

FrameTask WinCelebrationEffectsController::coShowEpicWin(std::int64_t totalWin, bool isFreeSpin,
                                                         int claimId) {
  static constexpr LargeWin EPIC_WIN{.burst = "ChipExplosionEpic",
                                     .text = "ChipWinEPIC",
                                     .fireworks = "ChipWinEpicFireWorks",
                                     .sound = SoundList::SFX_thld_chipwin_epic,
                                     .chipRate = EPIC_RATE,
                                     .doobers = 3,
                                     .rating = RatingManager::WinningEnum::EpicWin};
  // This method awaits nothing and so is a plain function: the sound is played at the call, before
  // the task it returns.
  Play(SoundList::SFX_epic_window_appear);
  return coShowLargeWin(EPIC_WIN, totalWin, isFreeSpin, claimId);
}

// In game time the waterfall starts at 0.5 seconds and the doobers at 2.5; the text has shrunk at
// 2.8, and at 3.4 all but the fireworks is destroyed. `size` is a copy, since the task outlives
// the call.
FrameTask WinCelebrationEffectsController::coShowLargeWin(LargeWin size, std::int64_t totalWin,
                                                          bool isFreeSpin, int claimId) {
  MeterClaim claim = ClaimOfSpin(claimId, isFreeSpin);
  Play(size.sound);
  const Show show = Register(Place(size.burst, size.text, totalWin, LARGE_TEXT_DEPTH));
  // Started but not awaited. The text has grown after 0.3 seconds, within the half second below,
  // so the pulse does not begin while it is still being scaled.
  StartTask(coWinShowText(show.text));
  // Remembered to notice whether the player has gone to another page during the waits. Waterfall
  // and doobers are then left out, while the text is still cleared away in order.
  const Ref<SceneObject> page = ScreenUtils::GetSubview();
  co_await GameSeconds(0.5f);

  if (const auto pulse = show.text ? show.text->Get<PulseScale>() : nullptr) pulse->Pulse();
  std::vector<Ref<SceneObject>> waterfall;
  if (page == ScreenUtils::GetSubview()) {
    waterfall = {NewFloor(), NewChips("ChipWinWaterfall", size.chipRate)};
    // A member and not a local like the waterfall, because `ClearEffects` has to reach it after
    // this task has been stopped.
    if (size.fireworks) fireworks = NewOnMainView(size.fireworks, NinePointAnchor::Location::LowerCenter);
  }
  co_await GameSeconds(2);

  if (!isFreeSpin && page == ScreenUtils::GetSubview()) SpawnChipDoobers(size.doobers, std::move(claim));
  EndFireworks();
  co_await coWinHideText(show.text);
  co_await GameSeconds(0.6f);
  // When the page has changed, no doobers took the claim, and this is where it is settled.
  claim.Settle();
  DestroyAll({show.burst, show.text});
  DestroyAll(waterfall);
  RatingManager::GetInstance()->Check2ShowRatingDialog(size.rating);
}

/// The rockets on their way still burst.
void WinCelebrationEffectsController::EndFireworks() {
  if (!fireworks) return;
  for (const auto& rockets : fireworks->AllBelow<ParticleSystem>()) rockets->Stop();
  DestroyAfter(fireworks, LAST_ROCKETS_SECONDS);
}

// Shows the amount only and holds no claim; the chips come from `coCreateHourlyDoobers`. That one
// plays the same sound, so with both started together it is heard once only if `playSound` is
// false here.
FrameTask WinCelebrationEffectsController::coShowHourlyBonusText(std::int64_t totalWin, bool playSound,
                                                                 float playLength) {
  if (playSound) Play(SoundList::SFX_hourly_bonus_chip_win, "main");
  const Show show = Place("HourlyBonusChipExplosion", "HourlyBonusChipWin", totalWin);
  co_await coWinShowText(show.text);
  co_await GameSeconds(playLength);
  co_await coWinHideText(show.text);
  DestroyAll({show.burst, show.text});
}

FrameTask WinCelebrationEffectsController::coCreateHourlyDoobers(int claimId) {
  MeterClaim claim = DooberClaim(claimId);
  Play(SoundList::SFX_hourly_bonus_chip_win, "main");
  co_await GameSeconds(0.01f);
  SpawnChipDoobers(1, std::move(claim));
}

FrameTask WinCelebrationEffectsController::coSpawnBonusCelebrationCoins(std::int64_t chipWin,
                                                                        std::int64_t loyaltyWin,
                                                                        Callback<> finished) {
  co_await NextFrame();
  if (const Ref<RewardCelebrationController> dialog = RewardCelebrationController::Open()) {
    // Resumes when the amounts leave the dialog, three seconds after they appear, and not when the
    // dialog closes. The zero hides the row for experience.
    co_await dialog->LaunchCelebration(chipWin, loyaltyWin, 0);
  } else {
    // Without a dialog nothing would add the amounts, so they are added and settled on the spot.
    // `finished` is called in either case.
    MeterClaim::Add(DooberHitTarget::Chip, chipWin).Settle();
    MeterClaim::Add(DooberHitTarget::Loyalty, loyaltyWin).Settle();
  }
  finished();
}

void WinCelebrationEffectsController::CreateSlotsWinCelebrationTransitionForRurezozu(
    std::int64_t winnings, float yOffset, const std::string& title, bool shouldShowShroud, int claimId) {
  Play(SoundList::SFX_dunecrest_bonus_doober);
  // A bonus game that won nothing gets its shroud even if the caller wants none.
  if (winnings == 0 || shouldShowShroud) {
    const Ref<SceneObject> shroud = EffectsManager::GetInstance()->CreateAndAttachEffects(
        "Prefabs/Effects/BlockingPanelTransition", {}, FromMiddle(0, 0, SHROUD_DEPTH));
    // When the window is cleared, the page stays dark.
    if (shroud) shroud->SetParent(ScreenUtils::GetSubview());
  }
  NewFloor();
  AddObjToClearList(NewWidget("ChipExplosionHuge", FromMiddle(0, 0, CHIPS_DEPTH)));
  // At this rate of 75 the window gets two doobers, both after three seconds.
  SpawnCelebrationCoins(HUGE_RATE, winnings, yOffset,
                        title.empty() ? Localized("CELEBRATION_BONUS_WIN") : title, claimId);
}

void WinCelebrationEffectsController::SpawnCelebrationCoins(float rate, std::int64_t chipWin, float yOffset,
                                                            const std::string& title, int claimId) {
  const Ref<SceneObject> coins = NewChips("Win_Celebration_Normal", rate);
  // Count first, then value: a rate of 30 gives {3} and one of 75 gives {3, 3}. From 150 on the
  // list is replaced by three different delays, so those doobers come one after another.
  std::vector<float> delays(rate < TWO_DOOBERS_RATE ? 1 : 2, 3);
  if (rate >= THREE_DOOBERS_RATE) {
    // `NewChips` has added this script to any coins it returns, so it needs no check of its own.
    if (coins) coins->Get<ParticleEmitControllerScript>()->SetSize(LARGE_COIN_SIZE);
    delays = {3, 2.3f, 3.7f};
  }
  // Comes before the window, so that the claim is on its way even if the window cannot be made.
  SpawnChipDoobersAfter(delays, DooberClaim(claimId));

  const Ref<SceneObject> window =
      AddObjToClearList(NewWidget("WinCelebrationWindow", FromMiddle(0, yOffset, CHIPS_DEPTH)));
  if (!window) return;
  window->name = "WinCelebrationWindow";
  const auto counter = window->GetOrAdd<WinCelebrationWindowController>();
  counter->TotalWin = chipWin;
  // Only an empty title is chosen by rate, and each limit belongs to the greater title: 29 is a
  // win, 30 a big win, 100 a huge one.
  counter->Title = !title.empty()           ? title
                   : rate < BIG_TITLE_RATE  ? Localized("CELEBRATION_WINDOW_WIN")
                   : rate < HUGE_TITLE_RATE ? Localized("CELEBRATION_WINDOW_BIG_WIN")
                                            : Localized("CELEBRATION_WINDOW_HUGE_WIN");
}

void WinCelebrationEffectsController::CreateFireworks(Vector3 translation) {
  const float width = ScreenUtils::WorldWidth(), height = ScreenUtils::WorldHeight();
  // In a world 1600 wide and 1000 high, a rocket with an `x` of 0.35 starts 560 right of the
  // middle and 500 below it, which is the lower edge. Its `rise` of 0.0005 gives an energy of 0.5,
  // so flights last longer on a higher screen.
  for (const auto& [name, x, rise, delay, emitTime] : ROCKETS) {
    const Ref<SceneObject> rockets =
        AddObjToClearList(NewWidget(name, FromMiddle(x * width, -height / 2, FIREWORKS_DEPTH) + translation));
    if (!rockets) continue;
    const auto emitter = rockets->GetOrAdd<ParticleEmitControllerScript>();
    emitter->SetEnergy(rise * height);
    emitter->TimeDelay = delay;
    emitter->EmitTime = emitTime;
    emitter->LifeTime = FIREWORKS_SECONDS;
  }
}

MeterClaim WinCelebrationEffectsController::DooberClaim(int claimId, bool playSound) {
  // Captured by copy, since this runs when the claim is settled, long after the call has returned.
  return MeterClaim([=] { EventManager::OnClaimChips(claimId, playSound); });
}

// `startDelays` must not be empty, because its smallest value is taken below.
void WinCelebrationEffectsController::SpawnChipDoobersAfter(const std::vector<float>& startDelays,
                                                            MeterClaim claim) {
  const Ref<SceneObject> icon = MeterIcon(DooberHitTarget::Chip);
  for (const float startDelay : startDelays) {
    // Without an icon or a template no doober is made, but the loop is only left, not the method:
    // the claim is still settled and the events are still raised.
    if (!icon) break;
    const Ref<SceneObject> doober =
        AddObjToClearList(NewEffect("WinDooberBigTrail/Prefab/WinDooberBigTrail", icon->WorldPosition()));
    if (!doober) break;
    const std::vector<Ref<ParticleSystem>> systems = doober->AllBelow<ParticleSystem>(Inactive::Include);
    for (const Ref<ParticleSystem>& system : systems) {
      // The first loop gives each system its delay and stops it, the second starts them all, so
      // none plays on with the delay of the template.
      system->startDelay = startDelay;
      system->Stop();
    }
    for (const Ref<ParticleSystem>& system : systems) system->Play();
  }
  // One claim for all doobers, timed by the earliest: delays of 3, 2.3 and 3.7 settle it after 3.3
  // seconds.
  StartTask(coSettleLater(std::move(claim), std::ranges::min(startDelays)));
  // Goes by the delays and not by the doobers made, so listeners hear of a flight that could not
  // be shown. Three delays raise the event six times.
  for (std::size_t i = 0; i < startDelays.size(); ++i) TellOfDoober();
}

// Raises the event at once for the start and again three seconds of game time later. That time is
// fixed and does not follow the doober's own delay.
void WinCelebrationEffectsController::TellOfDoober() {
  // A level-up waits for the second, so it comes also when effects are cleared meanwhile.
  EffectsManager::GetInstance()->StartTask(
      After(GameSeconds(DOOBER_SECONDS), [] { EventManager::OnDooberFlyComplete(); }));
  EventManager::OnDooberFlyComplete();
}

WinCelebrationEffectsController::Show WinCelebrationEffectsController::Place(std::string_view burst,
                                                                             std::string_view text,
                                                                             std::int64_t totalWin,
                                                                             float textDepth) {
  constexpr auto MIDDLE = NinePointAnchor::Location::MiddleCenter;
  // Either of the two may be null. `textDepth` moves the text alone; a large win's -90 puts it at
  // a different depth from its burst.
  const Show show{NewOnMainView(burst, MIDDLE), NewOnMainView(text, MIDDLE, textDepth)};
  // The amount is written in full at once, into the first rich text below the object; it does not
  // count up.
  if (const auto amount = show.text ? show.text->FirstBelow<RichText>() : nullptr)
    amount->text = Util::formatNumber(totalWin);
  return show;
}

/// Where the chips come down, below the screen.
Ref<SceneObject> WinCelebrationEffectsController::NewFloor() {
  return AddObjToClearList(
      NewWidget("Doober_Collider", FromMiddle(0, -ScreenUtils::WorldHeight() / 2 - 80, FLOOR_DEPTH)));
}

Ref<SceneObject> WinCelebrationEffectsController::NewChips(std::string_view name, float rate) {
  const Ref<SceneObject> chips = AddObjToClearList(NewWidget(name, FromMiddle(0, 0, CHIPS_DEPTH)));
  // The rate is set here for both the waterfall and the window's coins, so templates need not
  // carry the script.
  if (chips) chips->GetOrAdd<ParticleEmitControllerScript>()->SetEmissionRate(rate);
  return chips;
}

// The tasks are stopped first, or one of them could wake from its wait and add new objects after
// the clearing. The fireworks are destroyed separately because they are not entered in the clear
// list; this also cuts short the three seconds left to the last rockets.
void WinCelebrationEffectsController::ClearEffects() {
  StopAllTasks();
  EffectsControllerBase::ClearEffects();
  Destroy(fireworks);
}

}  // namespace Velmora
