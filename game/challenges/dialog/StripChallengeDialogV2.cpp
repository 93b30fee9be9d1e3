/*
 * Fills one page of the challenge dialog from a challenge and the occasion on which it is shown.
 * CreateChallenge stores `hasAllStars` and `completionMode` before anything else, because the
 * title, goals, awards and action button are all derived from them. Goals become copies of a pane
 * template under named anchors, and those copies are kept for the tutorial's targets. The awards
 * share one table of field, text and icon, which the icon getter and the pulse read as well.
 */
#include "game/challenges/dialog/StripChallengeDialogV2.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/framework/text/Util.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr const char* TIERS[] = {"BRONZE AWARDS", "SILVER AWARDS", "GOLD AWARDS"};
// The order matters: GetAwardIcons and coPulseRewards pick rows by index, 0 for chips, 1 for
// loyalty and 2 for XP, and ShowAwards hands out the places in this order.
constexpr struct {
  int Challenge::* amount;
  std::string_view text, icon;
} AWARDS[] = {
    {&Challenge::chipAward, "RewardPane/ChipRewardText", "RewardPane/ChipRewardText/ChipIcon"},
    {&Challenge::loyaltyAward, "RewardPane/LoyaltyRewardText", "RewardPane/LoyaltyRewardText/LoyaltyIcon"},
    {&Challenge::xpAward, "RewardPane/XpRewardText", "RewardPane/XpRewardText/XpIcon"},
};
constexpr float PANEL_HEIGHT = 1160, BUTTON_ROW_HEIGHT = 125;

}  // namespace

void ChallengeDialogV2Pane::Describe(ClassTable& table) {
  using Pane = ChallengeDialogV2Pane;
  Component::Describe(table);
  table.Fields<&Pane::Progress, &Pane::descriptionText, &Pane::quantityText, &Pane::gameBadge,
               &Pane::gameIcon, &Pane::hitNumberIcon, &Pane::gameIconCircle, &Pane::topFrame>();
}

void ChallengeDialogV2Pane::SetupChallengePane(const Goal& goal) {
  const GoalLook look = LookOf(goal);
  Progress->showCheckMarkAt100 = false;
  Progress->SetProgressPercentage(goal.percentComplete);
  descriptionText->text = look.description;
  quantityText->text = look.quantity;
  gameBadge->SetActive(!look.game.empty());
  gameBadge->Find<RichText>("Name")->text = ToUpper(look.game);
  gameIconCircle->SetActive(look.hasIconCircle);
  gameIcon->sprite = look.icon;
  // Without an icon name the object is switched off and its sprite stays as it was.
  hitNumberIcon->Object()->SetActive(!look.hitNumberIcon.empty());
  if (!look.hitNumberIcon.empty()) hitNumberIcon->sprite = look.hitNumberIcon;
}

void StripChallengeDialogV2::Describe(ClassTable& table) {
  using Page = StripChallengeDialogV2;
  Component::Describe(table);
  table.Fields<&Page::paneTemplate, &Page::widePaneTemplate, &Page::stripButton, &Page::collectButton,
               &Page::closeScalingButton>();
}

void StripChallengeDialogV2::Write(std::string_view path, std::string text) const {
  Object()->Find<RichText>(path)->text = std::move(text);
}

// Meant for one call per page object, since ShowGoals adds panes and removes none. Both flags must
// be set before the Show methods and SetActionButtons read them.
void StripChallengeDialogV2::CreateChallenge(const Challenge& challenge, const ChallengeOccasion& occasion) {
  hasAllStars = HasAllStars(challenge);
  completionMode = occasion.justCompleted;
  Object()->Find<ChallengeStarController>("StarsBanner")->SetStarNumber(challenge, completionMode);
  ShowTitle(challenge, occasion.newChallenge);
  ShowGoals(challenge);
  ShowAwards(challenge);
  collectButton->Object()->SetActive(completionMode);
  closeScalingButton->Object()->SetActive(!completionMode);
  // A new challenge shown over a game starts without the action button, just as in the tutorial.
  SetActionButtons(occasion.treatForGameView && occasion.newChallenge);
}

void StripChallengeDialogV2::ShowTitle(const Challenge& challenge, bool isNew) {
  // Being new wins: a new challenge gets neither the effect nor the completion title, even when
  // one of the flags is set.
  const bool isComplete = !isNew && (completionMode || hasAllStars);
  Part("LevelUpEffect")->SetActive(isComplete);
  Write("NP-titleText", isNew        ? "NEW CHALLENGE"
                        : isComplete ? "CHALLENGE COMPLETE"
                                     : challenge.GetFullChallengeName());
}

void StripChallengeDialogV2::ShowGoals(const Challenge& challenge) {
  const bool hasTwo = challenge.goals.size() > 1;
  Part("OrText")->SetActive(hasTwo);
  Write("OrText", challenge.goalRelationship);
  // No more than two goals are shown; a third would have no anchor. With two, the anchors are
  // OrChallengeAnchor0 and OrChallengeAnchor1.
  for (std::size_t i = 0; i < 2 && i < challenge.goals.size(); ++i) {
    const Goal& goal = challenge.goals[i];
    const Ref<SceneObject> anchor =
        Part(hasTwo ? "OrChallengeAnchor" + std::to_string(i) : "SingleChallengeAnchor");
    const Ref<ChallengeDialogV2Pane> pane =
        Copy(hasTwo ? paneTemplate : widePaneTemplate, {.parent = anchor});
    pane->Object()->SetLayerBelow(anchor->layer);
    pane->SetupChallengePane(goal);
    // Progress is a fraction with 1 as met. On a completed challenge a goal at 0.6 is covered,
    // while the one at 1 stays clear.
    if ((completionMode || hasAllStars) && goal.percentComplete < 1) pane->SetPaneInactive();
    challengePanes.push_back(pane);
  }
}

// `completionMode` counts as 1 in the subtraction. With 2 stars just reached the tier is 1,
// silver, as earned; with 2 stars on an ordinary visit it is 2, gold, as the next aim. The clamp
// keeps 0 stars at bronze.
void StripChallengeDialogV2::ShowAwards(const Challenge& challenge) {
  // The star that the awards are for: the one just earned, or the next.
  const int tier = std::clamp(challenge.completedStars - completionMode, 0, CHALLENGE_STARS);
  const bool isOver = tier == CHALLENGE_STARS;
  Write("RewardPane/DescriptionText", completionMode ? "You have just earned:"
                                      : isOver       ? "You have completed all 3 Stars!"
                                                     : "Complete this challenge to earn:");
  // The tier of a finished challenge has no entry in TIERS, so `isOver` must be tested before
  // indexing.
  Write("RewardPane/RewardTierText", isOver ? "" : TIERS[tier]);
  Part("RewardPane/Trophies")->SetActive(isOver);

  // Those that there are close up to the left.
  std::vector<float> places;
  // All the places are read before any text is moved. Chips and XP without loyalty then take the
  // first and second place, and the third stays empty.
  for (const auto& award : AWARDS) places.push_back(Part(award.text)->LocalPosition().x);
  auto place = places.begin();
  for (const auto& [amount, text, icon] : AWARDS) {
    Part(text)->SetActive(!isOver && challenge.*amount > 0);
    if (!Part(text)->IsActive()) continue;
    // The iterator advances only for awards that are shown, so it can't run past the three places.
    Part(text)->SetLocalX(*place++);
    Write(text, ConcatNumbers::formatNumberShort(challenge.*amount, 100'000, 10'000'000, true));
    Part(icon)->Find("Glow")->SetActive(completionMode);
  }
}

// Also called by the container when the tutorial begins and ends, so it works from the stored
// flags and its argument alone.
void StripChallengeDialogV2::SetActionButtons(bool tutorialMode) {
  const bool hasAction = !hasAllStars && !tutorialMode && !completionMode;
  stripButton->Object()->SetActive(hasAction);
  // The collect button uses the same row, so the panel keeps its 1160 in completion mode too; with
  // neither button it shrinks to 1035.
  Object()->Find<Sprite>("Panel")->size.y =
      PANEL_HEIGHT - (hasAction || completionMode ? 0 : BUTTON_ROW_HEIGHT);
}

AwardIcons StripChallengeDialogV2::GetAwardIcons() const {
  return {Part(AWARDS[0].icon), Part(AWARDS[1].icon), Part(AWARDS[2].icon)};
}

// The flag is looked at only between full rounds, so the texts end at scale 1. A round takes about
// 0.9 seconds, twice 0.25 of scaling and 0.2 of rest. Only the loyalty tween is awaited, as the
// chip tween beside it lasts equally long.
FrameTask StripChallengeDialogV2::coPulseRewards() {
  while (!startDoobering) {
    for (const float scale : {1.15f, 1.f}) {
      ScaleTo(Part(AWARDS[0].text), scale, 0.25f);
      co_await ScaleTo(Part(AWARDS[1].text), scale, 0.25f);
      co_await GameSeconds(0.2f);
    }
  }
}

// A finished challenge, or a page without panes, offers only its title. Otherwise four fixed
// targets come first and then one icon per pane: five for a single goal, six for two.
std::vector<Ref<SceneObject>> StripChallengeDialogV2::GetTutorialTargets() const {
  if (hasAllStars || challengePanes.empty()) return {Part("NP-titleText")};
  const Ref<ChallengeDialogV2Pane> first = challengePanes.front();
  std::vector targets = {challengePanes.size() > 1 ? Part("OrText") : first->descriptionText->Object(),
                         first->Progress->Object(), Part("RewardPane/RewardTutorialPoint"),
                         Part("RewardPane/StarTutorialPoint")};
  for (const Ref<ChallengeDialogV2Pane>& pane : challengePanes) targets.push_back(pane->gameIcon->Object());
  return targets;
}

}  // namespace Velmora
