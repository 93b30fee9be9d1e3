/*
 * Runs the celebrations in a started game: wins of each size, flights of chips, points and stars
 * to their meters, pop-ups and small effects. Most flights carry a claim, an id that a meter is
 * waiting for, and the tests chiefly check that it is reported once, at the right moment, even
 * when the effect is cleared or destroyed on its way. The fixture collects the reported ids and
 * their times from three events. Pictures are taken along the way, and the time they use counts
 * towards the waits.
 */
#include <gmock/gmock.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/Touches.h"
#include "engine/motion/ParticleSystem.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/time/TimeManager.h"
#include "game/fx/EffectsControllerScriptBase.h"
#include "game/fx/celebrations/ChipPurchaseEffect.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/celebrations/RewardCelebrationController.h"
#include "game/fx/celebrations/WinCelebrationEffectsController.h"
#include "game/fx/celebrations/flights/ChipFlyOff.h"
#include "game/fx/celebrations/flights/DooberScripts.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/fx/celebrations/flights/ResourceFlyOffManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/buttons/TapEffect.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ScreenUtils.h"
#include "game/views/ViewManager.h"
#include "tests/support/Balances.h"
#include "tests/support/EmptyLobby.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum DooberHitTarget;

// More than a signed 32-bit integer can hold (2,147,483,647), so an amount cut to that width on
// its way to the text or the meter would show.
constexpr std::int64_t WIN = 3'000'000'000;

struct EffectsManagerTest : GameTest {
  Ref<EffectsManager> effects;
  Ref<MainView> view;
  /// The ids that were claimed of any meter.
  std::vector<int> claimed;
  // Both are in real time, so ages hold in a paused game too. claimedAfter is overwritten by each
  // claim and so belongs to the latest one.
  double began = 0, claimedAfter = 0;

  void SetUp() override {
    Start({.chips = 1000});
    effects = EffectsManager::GetInstance();
    view = ViewManager::GetInstance()->GetMainView();
    // The slots effects come from a bundle, which has to be loaded before a test can play a win.
    const auto slots =
        effects->StartTask(AssetBundleManager::GetInstance()->WaitForBundle("_games/slotsgeneric"));
    // Both the bundle and the chip meter must be there, as the tests read the meter's displayed
    // value.
    Until([&] { return slots.IsOver() && view->chipsRollUp; });
    Find("LoyaltyTimer")->SetActive(false);  // it has claims of its own
    EmptyLobby(*this);
    Seconds(3);
    // Subscribed last, so that claims made while the lobby starts up are not noted. The ids of
    // three kinds of meter go into one list.
    EventManager::ClaimChips.Subscribe(Listener(), [this](int id, bool) { Note(id); });
    EventManager::ClaimLoyalty.Subscribe(Listener(), [this](int id) { Note(id); });
    EventManager::ClaimXp.Subscribe(Listener(), [this](int id) { Note(id); });
  }
  void Note(int id) {
    claimed.push_back(id);
    claimedAfter = Age();
  }
  double Age() const { return RealTime() - began; }
  void Begin() {
    // Clock and list are reset together, so a test with several rounds sees the claims and ages of
    // the current round alone.
    began = RealTime();
    claimed.clear();
  }
  /// Plays so long, and takes a picture on the way.
  void Watch(std::string_view name, double bestMoment, double seconds) {
    Look(fmt::format("effect_{}", name), bestMoment);
    // The moment of the picture is part of the total: Watch(name, 0.4, 1.2) looks at 0.4 s and
    // then waits another 0.8 s.
    Seconds(seconds - bestMoment);
  }
  TaskHandle Win(std::string_view size, int claim, bool isFreeSpin = false) {
    Begin();
    // A small win has no free-spin variant, so the flag is dropped for it. Any size other than the
    // three named here plays the epic win.
    return effects->StartTask(size == "small"    ? effects->coAllPaylineWinSmall(250, claim)
                              : size == "medium" ? effects->coAllPaylineWinMedium(4800, isFreeSpin, claim)
                              : size == "huge"   ? effects->coAllPaylineWinHuge(125'000, isFreeSpin, claim)
                                                 : effects->coAllPaylineWinEpic(WIN, isFreeSpin, claim));
  }
};

constexpr struct {
  const char *size, *amount;
  // settles is when the claim is reported, ends when the show's task is over. The order differs: a
  // small win pays at 0.3 s and plays on until 1.3 s, while a huge one ends at 3.4 s and pays at
  // 3.5 s.
  double settles, ends;
} WINS[] = {
    {"small", "250", 0.3, 1.3},
    {"medium", "4,800", 1.3, 1.6},
    {"huge", "125,000", 3.5, 3.4},
    {"epic", "3,000,000,000", 3.5, 3.4},
};

TEST_F(EffectsManagerTest, AForcedTweenPlaysWhileTheGameIsPaused) {
  TimeManager::PauseGameTime(true);
  const Ref<SceneObject> thing = NewObject("Thing");
  // The tween is handed over paused and the game clock is stopped, so it moves only if the task
  // itself drives it.
  const TaskHandle playing =
      effects->StartTask(effects->coForceTweenPlay(MoveTo(thing, {100, 0}, 0.5f).Pause()));
  Seconds(0.6);
  EXPECT_TRUE(playing.IsOver());
  EXPECT_EQ(thing->LocalPosition().x, 100);
}

TEST_F(EffectsManagerTest, EachSizeOfWinTakesItsTimeAndPaysOnce) {
  for (const auto& [size, amount, settles, ends] : WINS) {
    SCOPED_TRACE(size);
    const Decimal before = view->chipsRollUp->DisplayedValue();
    // The balance is raised and the claim made before the show starts, so the meter has an amount
    // to count up once the claim is reported.
    Grant(WIN);
    const int claim = view->AddChipClaim(WIN);
    const TaskHandle show = Win(size, claim);
    Seconds(0.9);
    EXPECT_TRUE(Shows(amount));
    // The picture is taken later for a longer show: 0.9 s after the start for a small win, 0.9 +
    // 0.15 s for a medium one and 0.9 + 1.05 s for the two largest.
    Look(fmt::format("effect_{}_win", size), (ends - 1.3) / 2);
    Until([&] { return show.IsOver(); });
    EXPECT_NEAR(Age(), ends, 0.1);
    // Time for claims that come after the task has ended, for a wrongly repeated one, and for the
    // meter to finish counting.
    Seconds(2.9);
    EXPECT_THAT(claimed, ElementsAre(claim));
    EXPECT_NEAR(claimedAfter, settles, 0.05);
    EXPECT_EQ(view->chipsRollUp->DisplayedValue(), before + WIN);
  }
  // The epic win's objects must be gone by themselves, as nothing here clears them.
  EXPECT_FALSE(Has("ChipWinEPIC") || Has("ChipWinEpicFireWorks"));
}

TEST_F(EffectsManagerTest, AWinThatIsClearedAtAnyMomentPaysOnceAndLeavesNothing) {
  const std::size_t before = ScreenUtils::GetSubview()->ChildCount();
  for (const auto& win : WINS) {
    // These moments fall before any claim, after the small win's, after the medium win's, and
    // after the huge and epic ones' at 3.5 s. A claim still open must be reported by the clearing,
    // and one already reported must not come again.
    for (const double after : {0.1, 0.9, 2.9, 3.6}) {
      SCOPED_TRACE(fmt::format("{} after {}", win.size, after));
      const int claim = view->AddChipClaim(100);
      const TaskHandle show = Win(win.size, claim);
      Seconds(after);
      effects->ClearAllEffects();
      // Checked before another frame runs: the clearing itself reports the claim and removes the
      // objects. The show's task is given one frame to end.
      EXPECT_THAT(claimed, ElementsAre(claim));
      EXPECT_EQ(ScreenUtils::GetSubview()->ChildCount(), before);
      Frames();
      EXPECT_TRUE(show.IsOver());
      // A part of the show that had outlived the clearing would report the claim a second time in
      // this while.
      Seconds(2);
      EXPECT_THAT(claimed, ElementsAre(claim));
    }
  }
}

TEST_F(EffectsManagerTest, DimmingReachesHiddenChildrenOnlyWhenItIsRecursive) {
  const Ref<Sprite> top = NewObject("Top")->Add<Sprite>(),
                    below = NewObject("Below", top->Object())->Add<Sprite>();
  below->Object()->SetActive(false);
  ScreenUtils::DimObjectRecursively(top->Object(), 0.5f);
  // The second call sets the shade and does not multiply it: the top becomes 0.25, not 0.125. The
  // hidden child keeps the 0.5 from the recursive call.
  ScreenUtils::DimObjectNonRecursively(top->Object(), 0.25f);
  EXPECT_EQ(top->color, (Color{0.25f, 0.25f, 0.25f, 1}));
  EXPECT_EQ(below->color, (Color{0.5f, 0.5f, 0.5f, 1}));
}

TEST_F(EffectsManagerTest, InFreeSpinsOnlyASmallWinPays) {
  for (const auto& win : WINS) {
    Win(win.size, view->AddChipClaim(100), true);
    // Longer than the slowest claim at 3.5 s, so a missing claim is not merely late. The clearing
    // afterwards must not report it either.
    Seconds(5);
    effects->ClearAllEffects();
    EXPECT_EQ(claimed.size(), win.size == std::string_view("small") ? 1u : 0u) << win.size;
  }
}

TEST_F(EffectsManagerTest, ALevelUpHearsThatItsChipsHaveFlownWhateverHappens) {
  const int claim = view->AddChipClaim(100);
  effects->SpawnChipDoobersWithClaim({}, claim);
  int heard = 0;  // as the level-up does, it listens only from now on
  EventManager::DooberFlyComplete.Subscribe(Listener(), [&] { ++heard; });
  effects->ClearAllEffects();
  // The listener came after the flight had started, and the flight was then cut short. The event
  // still has to reach it, exactly once.
  Seconds(3.1);
  EXPECT_EQ(heard, 1);
  EXPECT_THAT(claimed, ElementsAre(claim));
}

TEST_F(EffectsManagerTest, ChipsFlyFromTheirAmount) {
  effects->SpawnChipDoobersWithClaim({-300, -400}, NO_CLAIM);
  const Ref<ParticleSystem> chips = Find<ParticleSystem>("MT_VFX_ChipDoober/Stream");
  Until([&] { return !chips->particles.empty(); });
  // Depth is left out of the comparison. The first particle must start within 100 units of the
  // amount, not at the origin.
  EXPECT_LT((chips->particles.front().position.XY() - Vector2(-300, -400)).Length(), 100);
}

TEST_F(EffectsManagerTest, PointsAndExperienceArriveEachWithItsOwnClaimAlsoInAPause) {
  TimeManager::PauseGameTime(true);
  Begin();
  int completed = 0;
  const int first = view->AddLoyaltyClaim(10), second = view->AddLoyaltyClaim(20);
  // Two flights are in the air together, each with its own id and callback, so neither may
  // overwrite the other's.
  effects->CreateLoyaltyChipsWithClaim({-300, -400}, first, [&] { ++completed; });
  effects->CreateLoyaltyChipsWithClaim({300, -100}, second, [&] { ++completed; });
  Seconds(0.4);
  EXPECT_THAT(claimed, IsEmpty());
  Watch("points", 0.4, 1.2);
  // The order is left open, as the two flights start at different distances from the meter.
  EXPECT_THAT(claimed, testing::UnorderedElementsAre(first, second));
  // The callbacks come with the end of the effects, which may be later than the claims.
  Seconds(1.7);
  EXPECT_EQ(completed, 2);

  Begin();
  const int experience = view->AddXpClaim(5);
  effects->CreateXpIcons({0, -200}, experience);
  Watch("stars", 1.2, 2.4);
  Seconds(2.2);
  EXPECT_THAT(claimed, ElementsAre(experience));
  // The stars need 1.85 s to reach the meter, so the picture at 1.2 s shows them on their way.
  EXPECT_NEAR(claimedAfter, 1.85, 0.05);
  EXPECT_FALSE(Has("Xp_Return"));
}

TEST_F(EffectsManagerTest, AClaimWhoseDooberIsMissingOrEndsOnItsWayIsSettled) {
  // The error about the missing template is expected here and must not fail the test.
  ExpectError("NoSuchDoober");
  // There is nothing to fly, so the claim is reported at once. Otherwise the meter would wait for
  // it for good.
  CarryToMeter(NewEffect("NoSuchDoober", {}), Loyalty, MeterClaim::Add(Loyalty, 5));
  EXPECT_EQ(claimed.size(), 1u);

  FlyToMeter({}, Chip, MeterClaim::Add(Chip, 5));
  effects->CreateXpIcons({}, view->AddXpClaim(5));
  Seconds(0.2);
  EXPECT_EQ(claimed.size(), 1u);
  // Destroying a flying object has to report its claim right away: the one from before plus these
  // two make three.
  Destroy(Find("MT_VFX_ChipDoober"));
  Destroy(Find("Xp_Return"));
  EXPECT_EQ(claimed.size(), 3u);
  // Longer than either flight would have taken, so a claim reported again at the planned arrival
  // would be seen.
  Seconds(5);
  EXPECT_EQ(claimed.size(), 3u);
}

TEST_F(EffectsManagerTest, TheRewardDialogCountsUpAndSendsAllToTheMeters) {
  const Decimal points = view->loyaltyRollUp->DisplayedValue();
  Grant(25'000, 150);
  const auto dialog = RewardCelebrationController::Open();
  const TaskHandle shown = effects->StartTask(dialog->LaunchCelebration(25'000, 150, 40));
  Look("effect_reward", 2.8);
  EXPECT_TRUE(Shows("25,000") && Shows("150") && shown.IsRunning());
  // After 2.8 s the amounts have counted up, but nothing has been sent to the meters yet.
  EXPECT_THAT(claimed, IsEmpty());
  Seconds(4.25);
  EXPECT_FALSE(dialog);
  // Chips, points and the third amount each bring a claim of their own.
  EXPECT_EQ(claimed.size(), 3u);
  // The 1,000 chips the game started with plus the 25,000 granted.
  EXPECT_EQ(view->chipsRollUp->DisplayedValue(), Decimal(26'000));
  EXPECT_EQ(view->loyaltyRollUp->DisplayedValue(), points + 150);
}

TEST_F(EffectsManagerTest, TheChipsOfAPopUpShareItsAmountHoweverManyTheyAre) {
  for (const int chips : {3, 12, 0}) {  // it closes before the last of twelve has left
    // The meter's target is taken, not its displayed value, which may still be counting from the
    // round before.
    const Decimal before = view->chipsRollUp->GetRollupTarget();
    const auto popUp = NewObject("PopUp")->Add<ChipFlyOffController>();
    // The stack is optional. Filling it with an empty list makes the round without chips one with
    // a known count of zero.
    popUp->ChipStack.emplace();
    for (int i = 0; i < chips; ++i) popUp->ChipStack->push_back(NewObject("Chip", popUp->Object()));
    if (chips) Grant(1000);
    // 1000 divides evenly by neither 3 nor 12: three shares of 333 would make 999. The shares
    // still have to add up to the whole amount.
    popUp->SetChipAmount(1000);
    popUp->StartFlyOff();
    Seconds(1.1);
    EXPECT_FALSE(popUp);
    Seconds(2);
    // Without chips to carry it nothing is granted and nothing may be added. The pop-up must still
    // close.
    EXPECT_EQ(view->chipsRollUp->DisplayedValue(), before + (chips ? 1000 : 0)) << chips;
  }
}

TEST_F(EffectsManagerTest, APileOfChipsLeavesItsAmountAndFliesOffOneByOne) {
  const auto loading = effects->StartTask(AssetBundleManager::GetInstance()->GetTemplate(
      "_games/dailybonus", "prefabs/2XPChipReward", {.forceBundleLoad = true}));
  // The template is loaded by a task, so its value can be used only once that task is over.
  Until([&] { return loading.IsOver(); });
  const auto popUp = Copy(loading.Value())->Get<ChipFlyOffController>();
  popUp->SetChipAmount(900);
  Sees("900 Chips");
  Look("effect_pile");
  popUp->StartFlyOff();
  Seconds(0.8);
  // Each chip of the pile reports a claim of its own rather than one for the whole.
  EXPECT_EQ(claimed.size(), 3u);
}

TEST_F(EffectsManagerTest, ABonusWindowCountsToItsAmountAndItsShroudStaysWithThePage) {
  effects->CreateRurezozuSlotsWinCelebrationTransition(1'250'000, 0, "", true, NO_CLAIM);
  Frames();
  // The count begins at a fifth of the amount, 1,250,000 / 5 = 250,000, not at zero.
  EXPECT_TRUE(Shows("BONUS WIN!") && Shows("250,000") && !Shows("1,250,000"));
  Watch("bonus_win", 2.8, 4.2);
  EXPECT_TRUE(Shows("1,250,000"));
  // The claim event comes even without a claim, carrying NO_CLAIM as its id.
  EXPECT_THAT(claimed, ElementsAre(NO_CLAIM));
  Seconds(15);
  EXPECT_TRUE(Has("WinCelebrationWindow")) << "until the next scene covers it";
  effects->ClearAllEffects();
  // Clearing removes the window, but the shroud hangs below the page and outlives it.
  EXPECT_FALSE(Has("WinCelebrationWindow"));
  EXPECT_TRUE(Has("HomeView/BlockingPanelTransition"));
}

TEST_F(EffectsManagerTest, AWindowsTitleAndDoobersGoByItsRate) {
  const struct {
    float rate;
    const char* title;
    std::size_t doobers;
  } cases[] = {{29, "YOU WIN!", 1}, {50, "BIG WIN!", 2}, {150, "HUGE WIN!", 3}};
  for (const auto& [rate, title, doobers] : cases) {
    effects->Controller<WinCelebrationEffectsController>()->SpawnCelebrationCoins(rate, 5000, 0, "",
                                                                                  NO_CLAIM);
    Sees(title);
    EXPECT_EQ(All("WinDooberBigTrail").size(), doobers) << rate;
    // Without this, the doobers of one case would be counted in the next.
    effects->ClearAllEffects();
  }
}

TEST_F(EffectsManagerTest, APopUpsAnimationPaysItsChipsAndTellsWhenItIsDone) {
  const auto popUp =
      effects->CreateAndAttachEffects("fx/ChipReward", {})->Get<ChipRewardCelebrationController>();
  int done = 0;
  popUp->LaunchCelebration(12'500, 40, [&] { ++done; });
  // Read before a frame has run, while the gems are still where they started. Later they would be
  // on their way to the meter.
  const Vector3 gems = Find("MT_VFX_LoyaltyDoober")->WorldPosition();
  EXPECT_NEAR(gems.y, Find("ChipReward/Loyalty")->WorldPosition().y, 1) << "from their amount";
  Watch("chip_reward", 0.45, 1.2);
  EXPECT_TRUE(Shows("12,500"));
  Seconds(1.6);
  // One claim for the chips and one for the points, while the callback comes once for the whole
  // animation.
  EXPECT_EQ(claimed.size(), 2u);
  EXPECT_EQ(done, 1);
}

TEST_F(EffectsManagerTest, AWhirlLeansAwayFromItsSideAndTellsOfItsEnd) {
  int ends = 0;
  EventManager::DooberFlyComplete.Subscribe(Listener(), [&] { ++ends; });
  const float width = ScreenUtils::WorldWidth() / 5, height = ScreenUtils::WorldHeight() * 0.6f;
  for (const auto& [start, size, lean] :
       {std::tuple{Vector2(-100, 0), Vector2(width * 2.5f, height), 220 - width / 10},
        {{1000, 400}, {width, height * 0.35f}, -1100 - width / 20}}) {
    const auto whirl =
        effects->CreateAndAttachEffects("fx/Whirl", {}, start)->Get<DooberFlyAnimationScript>();
    whirl->InitParams();
    EXPECT_LT((whirl->tournadoInWorld - size).Length(), 0.1f);
    EXPECT_NEAR(whirl->xOffsetOnTournadoEnd, lean, 0.1f);
  }
  const auto whirl = Find<DooberFlyAnimationScript>();
  whirl->Object()->Add<ParticleSystem>()->Emit(10);
  whirl->SetNumberOfParticles(25);
  // Emission runs at ten particles a second, so 25 take 2.5 s.
  EXPECT_EQ(whirl->EmitTime, 2.5f);
  Look("effect_whirl", 0.8);
  // Both whirls are still playing, and each must tell of its own end.
  Until([&] { return ends == 2; });
}

TEST_F(EffectsManagerTest, SparklesFollowThePointerAndASpinButtonBursts) {
  effects->AddParticleEffectToMouse();
  effects->PlayEffectWhenSpin(Find("ViewAnchor"));
  effects->Controller<WinCelebrationEffectsController>()->CreateFireworks();
  The<Touches>().Press({900, 60});
  Seconds(1.5);
  // The pointer is given in screen coordinates, so the effect's place is converted before it is
  // compared. A distance of up to 60 is allowed, as the effect trails behind.
  EXPECT_LT((PointOf(Find("MouseEffect")) - Vector2(900, 60)).Length(), 60);
  EXPECT_FALSE(Find<ParticleSystem>("Fireworks_01")->particles.empty());
  UntilGone("SpinButtonBurstEffect");
}

TEST_F(EffectsManagerTest, SmallEffectsComeAndGo) {
  const Ref<SceneObject> stack = NewObject("Stack");
  for (const float x : {-40.f, 40.f})
    effects->CreateAndAttachEffects("Prefabs/Widgets/ChipFlyoff", stack, {x, 0});
  const auto gift = ChipPurchaseEffectControllerScript::Create({}, stack);
  effects->StartTask(gift->FlyChipsOff(true));
  effects->CreateXPMeterLevelUpEffect(view->xpBezierTarget);
  effects->CreateAnticipationEffect(true, "Tarnhold", {700, 0});
  const auto icons = ResourceFlyOffManager::GetInstance();
  icons->StartTask(
      icons->ResourceFlyoffMultiples(gift->Object(), ResourceFlyOffManager::ResourceFlyOffType::Loyalty, 12));
  // Late enough for the small effects to be well under way, while the level-up and the
  // anticipation are still showing. Two seconds later none of those named below may be left.
  Seconds(2.4);
  EXPECT_TRUE(Has("Level_Up_Effect") && Has("AnticipationWinEffect Orange"));
  Seconds(2);
  for (const char* name :
       {"Level_Up_Effect", "AnticipationWinEffect Orange", "ChipEffect", "ChipFlyoff", "LoyaltyFlyoff"})
    EXPECT_FALSE(Has(name)) << name;
  // The level-up effect must leave the meter's target unturned, or later flights to it would meet
  // a tilted icon.
  EXPECT_EQ(view->xpBezierTarget->LocalAngles(), Vector3());
}

TEST_F(EffectsManagerTest, ATablesBonusShowsItsAmountWhileItsChipsFly) {
  const int claim = view->AddChipClaim(7500);
  effects->ShowHourlyBonusText(7500, true, 1);
  effects->CreateHourlyDoobers(claim);
  effects->Controller<WinCelebrationEffectsController>()->CreateFireworks();
  Watch("table_bonus", 0.6, 1.2);
  EXPECT_TRUE(Shows("Bonus!") && Shows("7,500"));
  // With the 1.2 s already watched this makes 2.4 s: the text has gone by itself and the chips
  // have brought their claim.
  Seconds(1.2);
  EXPECT_FALSE(Has("HourlyBonusChipWin"));
  EXPECT_THAT(claimed, ElementsAre(claim));
}

TEST_F(EffectsManagerTest, TheGameMayEndWhileAllIsInTheAir) {
  Win("epic", view->AddChipClaim(100));
  effects->SpawnChipDoobersWithClaim({}, view->AddChipClaim(100));
  effects->CreateLoyaltyChipsWithClaim({}, NO_CLAIM);
  effects->CreateXpIcons({}, view->AddXpClaim(5));
  effects->CreateBonusCelebration(100, 10);
  ChipStackFly::Launch(NewObject("Chip"), 5);
  ChipStackFly::Launch(NewObject("Chip"), 5, 100);
  Seconds(0.2);
  // Everything started above is torn down in mid-air, including effects with open claims. Their
  // ends must cope with meters and managers that are going away too.
  Restart();
  // Nothing was granted in this test, so the new game shows the starting 1,000 chips again. The
  // claims of 100 must not have added to it.
  Sees("1,000");
}

TEST_F(EffectsManagerTest, TapsUseTheirSparklesAgain) {
  const Ref<TapEffect> taps = TapEffect::GetInstance();
  for (int round = 0; round < 3; ++round) {
    for (const float x : {-200.f, 200.f}) taps->CreateTapEffectAtPosition({x, 0}, 16);
    // The sparkles are still showing after 0.15 s, and the second that follows lets them end, so
    // the next round can take the same two again.
    Seconds(0.15);
    EXPECT_EQ(All("Under_Finger_Sparkle_01").size(), 2u);
    Seconds(1);
  }
  // Switched off, a tap must show nothing, not even a sparkle that lies ready.
  taps->tapEffectEnabled = false;
  taps->CreateTapEffect();
  EXPECT_FALSE(Has("Under_Finger_Sparkle_01"));
  const auto kept = taps->Object()->Children();
  // Six taps were made, yet two sparkles exist. They are kept below the tap effect while idle, and
  // are counted there because the search above does not find them.
  EXPECT_EQ(std::count_if(kept.begin(), kept.end(),
                          [](auto child) { return child->name.starts_with("Under_Finger"); }),
            2);
}

}  // namespace
}  // namespace Velmora
