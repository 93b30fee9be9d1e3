/*
 * Builds the pages of a challenge dialog whose goals can be tapped, and decides what its buttons
 * do. For each page the pager calls FillPage, which fills the sections, lays them out by their
 * heights and then chooses buttons for a dialog over a game or one on the strip. A choice leaves
 * the dialog as an event, or as a dismissedCallback that is set before OnOk.
 * awardsSectionController refers to the newest page, so buttons can be set up only after a page
 * has been filled.
 */
#include "game/challenges/dialog/StripChallengeDialogController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/challenges/MenuCardDialogs.h"
#include "game/challenges/dialog/ChallengeSections.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/journeys/JourneyManager.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float COLLECT_SECONDS = 2.5f;

// An active journey is not enough: it must also be the one that the server names as current.
bool IsActiveJourneyShown() {
  const Ref<JourneyController> journeys = JourneyController::GetInstance();
  return journeys->isActive() && journeys->getActiveJourney() == journeys->getCurrentServerJourney();
}

}  // namespace

void StripChallengeDialogController::Describe(ClassTable& table) {
  ChallengePager::Describe(table);
  table.Fields<&StripChallengeDialogController::skipEnable, &StripChallengeDialogController::PADDING>();
}

// With logsEachPage off, turning a page logs nothing. The view carries the first page's challenge
// and the close carries the one shown last.
StripChallengeDialogController::StripChallengeDialogController() {
  pageDistance = 5500;
  slideEase = Ease::QuintInOut;
  logsEachPage = false;
}

void StripChallengeDialogController::FillPage() {
  // The reference isn't const, because building the rows clears the mark of a goal that was just
  // completed.
  Challenge& challenge = *GetCurrentChallengeMeta();
  const Ref<SceneObject> page = dialogUiRoot;
  // Completion outranks novelty, and the challenge's own name appears only when neither applies.
  page->Find<RichText>("NP-titleText")->text = HasAllStars(challenge)  ? Localized("CHALLENGE_COMPLETE")
                                               : occasion.newChallenge ? Localized("CHALLENGE_NEW")
                                                                       : challenge.GetFullChallengeName();
  page->Find("CompleteFX")->SetActive(HasAllStars(challenge));
  page->Find<ChallengeStarController>("StarsBanner")->SetStarNumber(challenge, false);
  page->Find<ScalingButton>("NP-closeButton")->ButtonPressedEvent.Subscribe(*this, [this] { CloseDialog(); });

  const auto goals = page->FirstBelow<CurrentChallengeDialogSection>();
  goals->BuildChallengeOptionsWithInfo(challenge, [this](std::string game) {
    // The choice is announced before the dialog may close for the game.
    Activate(game);
    if (occasion.treatForGameView) transitionToGame(game);
  });
  awardsSectionController = page->FirstBelow<AwardsDialogSection>();
  awardsSectionController->SetAwards(challenge.chipAward, challenge.loyaltyAward);
  // The number of earned stars is also the index of the next one: after one star the title names
  // silver.
  awardsSectionController->SetTitleText(challenge.completedStars);
  awardsSectionController->SetChallengeComplete(HasAllStars(challenge));
  // The awards hang right under the rows. With two rows and the default sizes they start at -312,
  // and the frame is 312 + 390 + 100 = 802 high.
  awardsSectionController->Object()->SetLocalY(-goals->GetSectionHeight());
  page->Find<Sprite>("NP-dialogFrame")->size.y =
      goals->GetSectionHeight() + awardsSectionController->GetSectionHeight() + PADDING;
  occasion.treatForGameView ? SetUpForGame(challenge) : SetUpForStrip(challenge);
  // This comes last so that it replaces the buttons chosen just above, on every page that is
  // turned to.
  if (!firstGame.empty()) SetUpButtonsForFirstChallengeInNewZone(firstGame);
}

/// A grey arrow tells that there are several challenges more, which the player hasn't reached.
void StripChallengeDialogController::ShowArrows(bool show) {
  ChallengePager::ShowArrows(show);
  const auto state = PlayerProgressManager::GetInstance()->currentStripState;
  // The base class has just shown this arrow only if the next challenge can be reached. That
  // answer is kept before the arrow may be shown for another reason.
  const bool canTurn = rightButton->IsActive();
  // On challenge 3 of 5 the arrow shows even if 4 can't be reached, but disabled. On 3 of 4 it
  // shows only if 4 can be reached.
  if (state && !occasion.treatForGameView &&
      GetCurrentChallengeMeta()->challengeId + 2 <= state->challengeTotal)
    rightButton->SetActive(show);
  rightButton->Get<ScalingButton>()->SetButtonEnabled(canTurn);
}

void StripChallengeDialogController::Log(TrackingCommon event) const {
  UniversalAnalyticsManager::LogEvent(event, {{"st1", JourneyController::GetInstance()->currentJourney},
                                              {"st2", ViewManager::GetInstance()->GetTopViewName()},
                                              {"v", std::to_string(GetCurrentChallengeMeta()->challengeId)}});
}

void StripChallengeDialogController::SetUpForStrip(const Challenge& challenge) {
  const auto close = [this] { CloseDialog(); };
  const bool isUnderWay = challenge.challengeId == PlayerProgressManager::GetInstance()->currentChallengeId &&
                          IsActiveJourneyShown();
  // The challenge under way has nothing to start, so its single button goes through OnOk and not
  // through CloseDialog with its cancel callback.
  if (isUnderWay) return awardsSectionController->SetButtons("ALERT_GENERIC_OK", [this] { OnOk(); });
  // The check for empty goals also guards the index below.
  if (HasAllStars(challenge) || !challenge.canActivate || challenge.goals.empty())
    return awardsSectionController->SetButtons("ALERT_GENERIC_OK", close);
  // The start button names one game for the whole challenge: the second goal's if there are
  // several, otherwise the only one's.
  const std::string game = challenge.goals[challenge.goals.size() > 1 ? 1 : 0].actionId;
  awardsSectionController->SetButtons("DIALOG_STRIP_START", [this, game] { Activate(game); }, close);
}

void StripChallengeDialogController::SetUpForGame(const Challenge& challenge) {
  if (HasAllStars(challenge)) {
    // The rows of a finished challenge take no taps, so with the close button gone the page offers
    // only the collect button.
    dialogUiRoot->Find("NP-closeButton")->SetActive(false);
    awardsSectionController->turnFxOn();
    return awardsSectionController->SetButtons("DIALOG_STRIP_COLLECT",
                                               [this] { GetManager()->StartTask(coCollect()); });
  }
  const auto goToStrip = [this] {
    // The way to the strip is set before OnOk, so that it is in place when the dialog goes. The
    // close button beside it leaves it unset.
    dismissedCallback = DownloadStripDialog::GoToStrip;
    OnOk();
  };
  awardsSectionController->SetButtons("DIALOG_STRIP_GO_TO_STRIP", goToStrip, [this] { CloseDialog(); });
  if (!skipEnable || challenge.skipIap.empty()) return;
  // The skip button needs a product that the store knows, because its text shows the price;
  // otherwise the two buttons stay as they are.
  if (const auto product = UniversalIAPManager::GetInstance()->GetIAPProductWithIdentifier(challenge.skipIap))
    awardsSectionController->SetUpInProgressSkippableReelsView(
        Localized("DIALOG_STRIP_SKIP", product->formattedPrice));
}

void StripChallengeDialogController::SetUpButtonsForFirstChallengeInNewZone(
    const std::string& gameToReturnTo) {
  // The name is kept for pages still to come. FillPage passes firstGame itself, in which case this
  // changes nothing.
  firstGame = gameToReturnTo;
  awardsSectionController->SetButtons("DIALOG_STRIP_PLAY_NOW", [this, gameToReturnTo] {
    EventManager::OnTransitionToGame(gameToReturnTo, {}, ViewTransitionType::GAME, true);
    OnOk();
  });
}

void StripChallengeDialogController::Activate(const std::string& actionName) {
  // The buttons are disabled before the event goes out, so that a second tap can't announce
  // another choice.
  for (const auto& button : dialogUiRoot->Find("SectionsAnchor")->AllBelow<ScalingButton>())
    button->SetButtonEnabled(false);
  PlayMainSound(SoundList::SFX_epic_window_appear);
  EventManager::OnChangeActiveChallengeMultiChoice(GetCurrentChallengeMeta()->challengeId, actionName);
}

FrameTask StripChallengeDialogController::coCollect() {
  // A second tap during the wait would start the collection again.
  awardsSectionController->actionButton->SetButtonEnabled(false);
  // No icon is given for experience, so CollectAwards passes over it.
  CollectAwards(*GetCurrentChallengeMeta(),
                {awardsSectionController->chipsIcon, awardsSectionController->loyaltyIcon});
  // The dialog stays for 2.5 seconds while the awards fly from its icons.
  co_await RealSeconds(COLLECT_SECONDS);
  OnOk();
}

void StripChallengeDialogController::transitionToGame(const std::string& gameName) {
  // This is tested first, so the excluded game closes the dialog whether or not the player has
  // unlocked it. Any other game that is still locked leaves the dialog open.
  if (gameName == lockedSlotGame) return OnOk();
  if (!PlayerProgressManager::GetInstance()->HasPlayerUnlockedGame(gameName)) return;
  // The callback holds its own copy of the name, as it runs after the dialog has been dismissed.
  dismissedCallback = [gameName] { LoadGameDialog::GoToGame(gameName); };
  OnOk();
}

}  // namespace Velmora
