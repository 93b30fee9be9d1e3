/*
 * Shows a challenge on a side bar button as three stars that fill up, and keeps them in step with
 * the events. coAddTo makes the button and calls Initialize, which draws the challenge and
 * subscribes. After that SetChallenge redraws all the stars, while DisplayChallengeProgress
 * compares the new state with the remembered one and has coShowProgress flash the active star and
 * add the gain. These share activeStar, unshownGain and the previous progress, so a redraw also
 * settles what a waiting animation may still add. The label at the end writes a journey's stars as
 * one number.
 */
#include "game/challenges/ChallengeAccumulator.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/challenges/StripDialogs.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"
#include "game/events/EventManager.h"
#include "game/hud/Sidebars.h"
#include "game/journeys/JourneyManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/views/loading/ViewDataGrabber.h"

namespace Velmora {
namespace {

constexpr std::string_view STARS[] = {"core/stars/bronzeStar", "core/stars/silverStar",
                                      "core/stars/goldStar"};
// With a gain the flash lasts 2.85 seconds in all, the star filling after 0.85. Without one it
// lasts 2 seconds.
constexpr float FLASH_BEFORE_FILL_SECONDS = 0.85f, FLASH_SECONDS = 2;
/// The answer comes before its cards or reels are seen.
constexpr float SECONDS_BEFORE_PROGRESS = 1.75f;

}  // namespace

StarController::StarController(Ref<SceneObject> star)
    : starBg(star->Get<Sprite>()),
      starFg(star->Find<Sprite>("foreground")),
      activeEffect(star->Find("ChallengeAccumPinwheel")),
      progressEffect(star->Find("ChallengeAccumStarProgressEffect")) {}

void StarController::SetStarProgress(Decimal gain) {
  // A negative gain counts as 0 and the sum stops at 1, so 0.7 and 0.5 give 1. Only
  // ResetStarProgress lowers the fill.
  CurrentProgress = std::min(CurrentProgress + std::max(gain, Decimal(0)), Decimal(1));
  FillFromBottom(starFg, CurrentProgress);
}

void StarController::ResetStarProgress() {
  CurrentProgress = 0;
  FillFromBottom(starFg, 0);
}

void StarController::FlashStar() const {
  // Its particles begin when it is switched on.
  DeactivateEffect();
  progressEffect->SetActive(true);
}

void StarController::SetColor(Color color) const { starBg->color = color; }

void ChallengeAccumulator::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ChallengeAccumulator::WaitToShowProgress, &ChallengeAccumulator::InactiveColor,
               &ChallengeAccumulator::ActiveColor>();
}

Task<Ref<SceneObject>> ChallengeAccumulator::coAddTo(Ref<MetaSidebarController> sidebar, std::string bundle,
                                                     std::string itemName) {
  // The strip data is awaited before the unlock state is asked. The result is none when the strip
  // is locked or the side bar gives no button.
  co_await ViewDataGrabber::coGetStripData();
  if (!BlackjackGameManager::GetInstance()->IsStripUnlocked()) co_return {};
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      std::move(bundle), "Prefabs/Accumulator/StripButton");
  const Ref<SceneObject> button = sidebar->AddSideItemToIndex(source, 0, std::move(itemName), ShowChallenge);
  if (!button) co_return {};
  const Ref<ChallengeAccumulator> meter = button->Get<ChallengeAccumulator>();
  // The challenge may be none. Initialize subscribes all the same, so one that comes later is
  // still shown.
  meter->Initialize(PlayerProgressManager::GetInstance()->GetMetaForCurrentChallenge(),
                    BlackjackGameManager::GetInstance()->gameID);
  meter->WaitToShowProgress = SECONDS_BEFORE_PROGRESS;
  co_return button;
}

void ChallengeAccumulator::ShowChallenge() {
  const auto challenge = PlayerProgressManager::GetInstance()->GetMetaForCurrentChallenge();
  if (!challenge || challenge->challengeId == 0) return;  // that one only opens the strip
  const Ref<BlackjackGameManager> place = BlackjackGameManager::GetInstance();
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ChallengeRoundelClick, {{"st2", place->GetGameName()}});
  // Holds in any game once the challenge has all its stars, so a finished challenge opens its own
  // dialog and not the one about the wrong game.
  if (CountsInGame(*challenge, place->gameID)) {
    StripChallengeDialogV2Container::Open(challenge->challengeId, {.treatForGameView = true});
  } else {
    WrongGameDialog::Open(place->gameID, challenge);
  }
}

void ChallengeAccumulator::Awake() {
  Component::Awake();
  ringSprite = Object()->Find<Sprite>("core");
  availabilityBadge = Object()->Find("core/ChallengeUnavailable");
  // The order of STARS makes index 0 bronze, 1 silver and 2 gold, and activeStar relies on it.
  for (const std::string_view star : STARS) starControllers.emplace_back(Object()->Find(star));
}

void ChallengeAccumulator::Initialize(const std::shared_ptr<Challenge>& challenge,
                                      std::string currentGameName) {
  // The name has to be set first, because SetChallenge judges by it whether the challenge counts
  // here.
  curGameName = std::move(currentGameName);
  SetChallenge(challenge);
  // SetChallenge remembers only the progress in this game. The progress of each goal is recorded
  // here, or the first update would take old progress for new.
  if (challenge) ResetChallengeProgress(*challenge);

  EventManager::ChallengeProgress.Subscribe(*this, &ChallengeAccumulator::DisplayChallengeProgress);
  EventManager::ChallengeCompleted.Subscribe(
      *this, [this](std::shared_ptr<Challenge> completed, std::shared_ptr<Challenge> next) {
        // The finished challenge is shown to its end first. Then the next one becomes the base for
        // comparison, but its stars are not drawn until SetChallenge is called.
        DisplayChallengeProgress(completed);
        ResetChallengeProgress(*next);
      });
  EventManager::NewChallengeSeen.Subscribe(*this, &ChallengeAccumulator::SetChallenge);
  EventManager::NewStripStateSeen.Subscribe(
      *this, [this] { SetChallenge(PlayerProgressManager::GetInstance()->GetMetaForCurrentChallenge()); });
}

void ChallengeAccumulator::SetChallenge(const std::shared_ptr<Challenge>& challenge) {
  if (!challenge) return;
  // The stars are drawn below with their full progress. A gain still waiting in coShowProgress
  // would be added a second time if it were kept.
  unshownGain = 0;
  for (StarController& star : starControllers) {
    star.ShowActiveEffect(false);
    star.ResetStarProgress();
  }
  const bool counts = CountsInGame(*challenge, curGameName);
  SetAccumulatorActive(counts, IsThisGamesPartDone(*challenge));
  // Where the game doesn't count, the stars stay empty and grey.
  if (!counts) return;

  previousChallengeProgress = ProgressOf(*challenge, curGameName);
  // With completedStars at 1, bronze is drawn full and silver is the active star. When all are
  // earned, the clamp keeps the index on the last star, which ProgressOf then fills with 1.
  activeStar = std::clamp(challenge->completedStars, 0, CHALLENGE_STARS - 1);
  for (int earned = 0; earned < activeStar; ++earned) starControllers[earned].SetStarProgress(1);
  starControllers[activeStar].ShowActiveEffect(true);
  starControllers[activeStar].SetStarProgress(previousChallengeProgress);
}

void ChallengeAccumulator::SetAccumulatorActive(bool active, bool showExclamation) {
  ringSprite->color = active ? ActiveColor : InactiveColor;
  for (const StarController& star : starControllers) star.SetColor(ringSprite->color);
  availabilityBadge->SetActive(showExclamation || !active);
}

// True when this game has nothing left to give though the challenge goes on: of two goals that are
// both needed, this game's is at 1 and the other at 0.4, so the whole is at 0.7.
bool ChallengeAccumulator::IsThisGamesPartDone(const Challenge& challenge) const {
  return NeedsAllGoals(challenge) && ProgressOf(challenge) < 1 &&
         std::ranges::any_of(
             challenge.goals,
             [this](const Goal& goal) { return goal.actionId == curGameName && goal.percentComplete >= 1; });
}

void ChallengeAccumulator::ResetChallengeProgress(const Challenge& next) {
  previousChallengeProgress = ProgressOf(next, curGameName);
  allPreviousChallengeProgress.clear();
  for (const Goal& goal : next.goals) allPreviousChallengeProgress.push_back(goal.percentComplete);
}

void ChallengeAccumulator::DisplayChallengeProgress(const std::shared_ptr<Challenge>& challenge) {
  const Decimal change = ProgressOf(*challenge, curGameName) - previousChallengeProgress;
  const Decimal gain = std::max(change, -change);
  // Makes both lists equally long, as ranges::equal would report a difference for the length
  // alone. Added entries are 0, so a further goal counts as moved once it is above 0.
  allPreviousChallengeProgress.resize(challenge->goals.size());
  // True when at least one goal is above its remembered value. If either of two goals will do and
  // the lesser rises from 0.2 to 0.3 while the better stays at 0.5, the gain is 0 but the star
  // still flashes.
  const bool hasGoalMoved = !std::ranges::equal(challenge->goals, allPreviousChallengeProgress,
                                                std::less_equal(), &Goal::percentComplete);
  // This overwrites the remembered values, so both comparisons have to come before it.
  ResetChallengeProgress(*challenge);

  if (gain != 0 && IsThisGamesPartDone(*challenge)) SetAccumulatorActive(true, true);
  // While the button is hidden the star fills at once, without a wait or a flash.
  if (!Object()->IsActiveInScene()) return starControllers[activeStar].SetStarProgress(gain);
  if (gain != 0 || hasGoalMoved) StartTask(coShowProgress(gain));
}

FrameTask ChallengeAccumulator::coShowProgress(Decimal gain) {
  // Gains that arrive during the wait are pooled. If 0.1 is followed half a second later by 0.2,
  // the first task fills 0.3 and the second finds 0 left.
  unshownGain += gain;
  co_await GameSeconds(WaitToShowProgress);
  // Remembered so that the flash is switched off on the star where it began, even if another has
  // become active by then.
  const int star = activeStar;
  starControllers[star].FlashStar();
  if (gain != 0) {
    co_await GameSeconds(FLASH_BEFORE_FILL_SECONDS);
    // None is left when the stars were drawn anew meanwhile.
    starControllers[activeStar].SetStarProgress(std::exchange(unshownGain, 0));
  }
  co_await GameSeconds(FLASH_SECONDS);
  starControllers[star].DeactivateEffect();
}

void DisplayCurrentJourneyStarValues::Describe(ClassTable& table) {
  using Label = DisplayCurrentJourneyStarValues;
  Component::Describe(table);
  table.Fields<&Label::textMesh, &Label::bronzeStarValue, &Label::SilverStarValue, &Label::GoldStarValue>();
}

void DisplayCurrentJourneyStarValues::Start() {
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  const auto [bronze, silver, gold] =
      journeys->getChallengeCompleteValues(journeys->getCurrentServerJourney());
  // With the default weights, 4 bronze, 3 silver and 1 gold stars give 4 + 6 + 3 = 13.
  const float score =
      bronzeStarValue * float(bronze) + SilverStarValue * float(silver) + GoldStarValue * float(gold);
  textMesh->text = std::to_string(std::lrint(score));
}

}  // namespace Velmora
