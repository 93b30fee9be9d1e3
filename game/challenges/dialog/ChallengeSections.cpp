/*
 * Fills the two parts of a challenge page: a row for each goal above, the awards and buttons
 * below. The upper part copies a row template, and each row chooses its picture, shows its
 * progress and reports a tap with its game. The lower part shows what can be won and takes its
 * button texts and callbacks from the caller. Both keep a height for whoever lays out the page, so
 * the rows must be built, and unwanted buttons removed, before it is read.
 */
#include "game/challenges/dialog/ChallengeSections.h"

#include <map>

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

// The index is the star, from 0; SetTitleText checks the range before it reads here.
constexpr const char* TITLE_KEYS[] = {"DIALOG_CHALLENGE_BRONZE_AWARDS", "DIALOG_CHALLENGE_SILVER_AWARDS",
                                      "DIALOG_CHALLENGE_GOLD_AWARDS"};
/// A row knows these kinds of goal in any letter case.
const std::map<std::string, std::string> EARNINGS = {
    {"experience", "XP"}, {"xp", "XP"}, {"chips", "Chips"}, {"loyalty", "Loyalty"}};
/// Of the chips' icon when it stands alone, and of the action beside another button.
constexpr float LONE_AWARD_X = -70, ACTION_X = 230;
/// Three buttons stand so far apart, and are smaller.
constexpr float THIRD_X = 550, THIRD_SCALE = 0.85f;
constexpr float BUTTONS_HEIGHT = 150;
constexpr float SYMBOL_SCALE = 0.42f;

std::string Amount(int amount) { return NumberText(amount, "#,##0"); }

}  // namespace

void ChallengeOptionController::Describe(ClassTable& table) {
  using Row = ChallengeOptionController;
  Component::Describe(table);
  table.Fields<&Row::optionPic, &Row::optionDescription, &Row::symbolCount, &Row::betMaxIcon,
               &Row::progressController>();
}

void ChallengeOptionController::BuildOptionControllerWithInfo(Goal& goalInfo) {
  optionDescription->text =
      Localized(goalInfo.targetTextLocKey, Amount(goalInfo.targetNum), Amount(goalInfo.targetImageCount));
  const std::string kind = ToLower(goalInfo.targetImage);
  const bool isBetMax = kind == "maxbet" || kind == "seqmaxbet";
  // The keys are lower case, like `kind`, so "XP" and "Xp" find the same entry. LookOf then gets a
  // bare goal with the one spelling from the table; any other goal is passed whole.
  const auto earning = EARNINGS.find(kind);
  const GoalLook look = LookOf(earning == EARNINGS.end() ? goalInfo : Goal{.targetImage = earning->second});
  betMaxIcon->SetActive(isBetMax);
  optionPic->Object()->SetActive(look.isKnown);
  // A known look brings its own icon, and a maximum bet has betMaxIcon. What remains is a symbol
  // of the machine, for which a count of 3 is written as "X3" and a count of 1 leaves the text
  // alone.
  if (look.isKnown) {
    optionPic->sprite = look.icon;
  } else if (!isBetMax) {
    if (goalInfo.targetImageCount > 1) symbolCount->text = "X" + std::to_string(goalInfo.targetImageCount);
    StartTask(SetOptionPicWithAction(goalInfo.actionId, goalInfo.targetImage));
  }
  // This decides whether the check mark is visible, so it comes before the animation, which only
  // scales the mark.
  progressController->SetProgressPercentage(goalInfo.percentComplete);
  if (std::exchange(goalInfo.justCompleted, false)) StartTask(progressController->AnimateCheckMark());
}

// The names are taken by value, because the task goes on after the row has been built and must not
// depend on the goal.
FrameTask ChallengeOptionController::SetOptionPicWithAction(std::string machine, std::string symbol) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string bundle = BlackJackConfig::GetBundleForGame(machine);
  // Without a bundle the row simply stays without a picture.
  if (!bundles->DoesBundleExist(bundle)) co_return;
  const Ref<SceneObject> onReels =
      co_await bundles->GetTemplate(bundle, "prefabs/Slots/Reels/SlotSymbol", {.forceBundleLoad = true});
  // The symbol is looked up by name among the template's children, in the goal's own spelling and
  // not in lower case. Its copy stands where the hidden optionPic is; if the template or the child
  // is missing, nothing is added.
  const Ref<SceneObject> face =
      CopyOnto(onReels ? onReels->Find(symbol) : nullptr, Object(), optionPic->Object()->LocalPosition());
  if (!face) co_return;
  face->SetLocalScale(SYMBOL_SCALE);
}

void CurrentChallengeDialogSection::Describe(ClassTable& table) {
  using Section = CurrentChallengeDialogSection;
  Component::Describe(table);
  table.Fields<&Section::ROW_HEIGHT, &Section::rowTemplate, &Section::separators, &Section::background>();
}

void CurrentChallengeDialogSection::BuildChallengeOptionsWithInfo(Challenge& challengeMeta,
                                                                  Callback<std::string> tapped) {
  const std::size_t rows = challengeMeta.goals.size();
  // Three rows at the default 156 give 468, for the background and for the layout of the page.
  background->size.y = sectionHeight = ROW_HEIGHT * float(rows);
  for (std::size_t i = 0; i < separators.size(); ++i) {
    // Separator i lies between rows i and i + 1, so three rows show the first two, and one row or
    // none shows no separator.
    separators[i]->SetActive(i + 1 < rows);
    if (NeedsAllGoals(challengeMeta)) separators[i]->Find<RichText>("NP-orText")->text = "+";
  }
  for (std::size_t i = 0; i < rows; ++i) {
    // Rows hang downwards from the section's origin and are placed by their middle: at the default
    // height the first is at -78 and the second at -234.
    const Ref<ChallengeOptionController> row =
        Copy(rowTemplate, {.parent = Object(), .position = Vector3(0, -ROW_HEIGHT * (float(i) + 0.5f), -1)});
    row->Object()->SetLayerBelow(Object()->layer);
    row->BuildOptionControllerWithInfo(challengeMeta.goals[i]);
    if (HasAllStars(challengeMeta)) continue;
    // Each handler keeps its own copy of the callback and the game's name, so a later tap doesn't
    // reach back into the list of goals.
    row->Object()->Get<ScalingButton>()->ButtonPressedEvent.Subscribe(
        *this, [tapped, game = challengeMeta.goals[i].actionId] { tapped(game); });
  }
}

void AwardsDialogSection::Describe(ClassTable& table) {
  using Section = AwardsDialogSection;
  Component::Describe(table);
  table.Fields<&Section::sectionHeight, &Section::titleText, &Section::completeText, &Section::chipAwardText,
               &Section::loyaltyAwardText, &Section::chipsIcon, &Section::loyaltyIcon, &Section::actionButton,
               &Section::closeButton, &Section::skipButton, &Section::awardEffects>();
}

// The handlers are subscribed once and look up the callback members at each press. SetButtons can
// therefore be called again, and replaces an action instead of adding a second one.
void AwardsDialogSection::Awake() {
  Component::Awake();
  actionButton->ButtonPressedEvent.Subscribe(*this, [this] { actionButtonCallback(); });
  closeButton->ButtonPressedEvent.Subscribe(*this, [this] { closeButtonCallback(); });
  skipButton->ButtonPressedEvent.Subscribe(*this, [this] { skipButtonCallback(); });
}

void AwardsDialogSection::SetAwards(int chipAward, int loyaltyAward) {
  chipAwardText->text = Amount(chipAward);
  loyaltyAwardText->text = Amount(loyaltyAward);
  loyaltyIcon->SetActive(loyaltyAward != 0);
  // A later call with loyalty doesn't move the icon back, so this counts on a section fresh from
  // the template.
  if (loyaltyAward == 0) chipsIcon->SetLocalX(LONE_AWARD_X);
}

void AwardsDialogSection::RemoveAwards() {
  chipsIcon->SetActive(false);
  loyaltyIcon->SetActive(false);
}

void AwardsDialogSection::SetTitleText(int starWorkingTowards) {
  // One earned star gives index 1 and so the silver title. When the last star is earned the index
  // is past the end, and the title is left empty.
  const bool isStar = starWorkingTowards >= 0 && starWorkingTowards < CHALLENGE_STARS;
  titleText->text = isStar ? Localized(TITLE_KEYS[starWorkingTowards]) : "";
}

// False only hides the text; it doesn't bring back icons that were removed.
void AwardsDialogSection::SetChallengeComplete(bool isComplete) {
  completeText->Object()->SetActive(isComplete);
  if (isComplete) RemoveAwards();
}

void AwardsDialogSection::RemoveButtons() {
  // Each call takes off another 150, so this belongs once in the life of a section: the default
  // 390 becomes 240.
  sectionHeight -= BUTTONS_HEIGHT;
  actionButton->Object()->Parent()->SetActive(false);
}

void AwardsDialogSection::SetButtons(const std::string& actionKey, Callback<> action, Callback<> close) {
  actionButton->SetButtonText(Localized(actionKey));
  // `close` is tested here and in the next line before it is moved into its member, after which it
  // could no longer tell whether there was one. With it the action stands at 230, without it at 0.
  actionButton->Object()->SetLocalX(close ? ACTION_X : 0);
  closeButton->Object()->SetActive(bool(close));
  actionButtonCallback = std::move(action);
  closeButtonCallback = std::move(close);
}

// This comes after SetButtons, which would otherwise put the action button back to its place for
// one or two buttons.
void AwardsDialogSection::SetUpInProgressSkippableReelsView(const std::string& text) {
  skipButton->Object()->SetActive(true);
  skipButton->SetButtonText(text);
  closeButton->Object()->SetLocalX(-THIRD_X);
  actionButton->Object()->SetLocalX(0);
  skipButton->Object()->SetLocalX(THIRD_X);
  skipButton->Object()->Parent()->SetLocalScale(THIRD_SCALE);
}

}  // namespace Velmora
