/*
 * Reacts to a completed challenge by logging it and by queuing the dialogs that follow: the
 * completed challenge, then a notice or a new zone where due, then the next challenge. They go
 * into one sequence that is handed to the choreography manager, so they come one after the other
 * with short waits between. A separate entry point prepares the strip's nodes for an unlocked zone
 * and greets the player at the first one. Both parts rest on zone numbers, and the first zone is
 * the special case in each.
 */
#include "game/challenges/StripEventHandler.h"

#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/challenges/StripDialogs.h"
#include "game/challenges/dialog/StripChallengeDialogV2Container.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/localization/Language.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr int FIRST_ZONE = 1;
constexpr float BETWEEN_DIALOGS_SECONDS = 0.75f;

// Logs the completion with its two awards, and in the same go the start of the next challenge, so
// the two stay paired in the analytics.
void LogCompletion(const Challenge& completed, const Challenge& next) {
  const auto log = [&](TrackingCommon event, std::optional<int> value) {
    TrackingParameters parameters = {{"st2", std::to_string(completed.completedStars)},
                                     {"st3", std::to_string(completed.challengeId)}};
    // The value is left out altogether when there is none, as for a challenge whose start time
    // isn't known.
    if (value) parameters.emplace_back("v", std::to_string(*value));
    UniversalAnalyticsManager::LogEvent(event, parameters);
  };
  std::optional<int> minutes;
  // Whole minutes, rounded down: 150 seconds give 2.
  if (const auto start = PlayerProgressManager::GetChallengeStartTime(completed.challengeId))
    minutes = int((UtcNow() - *start).TotalSeconds() / 60);
  log(TrackingCommon::ChallengeComplete, minutes);
  log(TrackingCommon::ChallengeChipAward, completed.chipAward);
  log(TrackingCommon::ChallengeLoyaltyAward, completed.loyaltyAward);

  std::string place = ViewManager::GetInstance()->GetTopViewName();
  // Away from the strip, the game manager names the place.
  if (place != CommonConfig::VIEW_STRIP)
    place = BlackjackGameManager::GetInstance()->GetLocationForAnalytics();
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ChallengeStart,
                                      {{"st2", place}, {"st3", std::to_string(next.challengeId)}});
}

using ChallengeDialog = StripChallengeDialogV2Container;

/// One that he has opened meanwhile tells how it was before the star.
void CloseOlderChallenges(Ref<Dialog> newest) {
  const Ref<DialogManager> dialogs = DialogManager::GetInstance();
  for (const Ref<Dialog>& dialog : dialogs->AllDialogs()) {
    if (dialog != newest && dialog.As<ChallengeDialog>()) dialogs->RemoveDialogFromList(dialog);
  }
}

// The lambda shares ownership of the challenge, since the dialog may open long after the event is
// over.
void AppendChallenge(Sequence& sequence, std::shared_ptr<Challenge> challenge, ChallengeOccasion occasion) {
  sequence.AppendDialogTerm("main", ChallengeDialog::PATH, [challenge, occasion](Ref<Dialog> dialog) {
    CloseOlderChallenges(dialog);
    dialog.As<ChallengeDialog>()->ShowChallengeDialogWithChallengeMeta(challenge, occasion);
  });
}

// The flag picks one of the notice's two texts: true for all stars everywhere, false for the last
// challenge having its first star.
void AppendNotice(Sequence& sequence, bool hasAllStars) {
  sequence.AppendDialogTerm(
      "main", "prefabs/Dialogs/Challenges/NoMoreChallengesDialog", [=](Ref<Dialog> dialog) {
        const auto notice = dialog.As<NoMoreChallengesDialog>();
        hasAllStars ? notice->SetDialogTextForCompletion() : notice->SetDialogTextForUnlock();
      });
  sequence.AppendWaitTime(BETWEEN_DIALOGS_SECONDS);
}

void AppendZone(Sequence& sequence, std::string title) {
  sequence.AppendDialogTerm("main", "prefabs/Dialogs/Strip/ZoneUnlockedDialog", [=](Ref<Dialog> dialog) {
    dialog.As<ZoneUnlockedDialog>()->SetZoneTitle(title);
  });
  sequence.AppendWaitTime(BETWEEN_DIALOGS_SECONDS);
}

void ShowChallengeCompletedDialog(std::shared_ptr<Challenge> completed, std::shared_ptr<Challenge> next) {
  // Returning here also skips the dialog for the completed challenge; the analytics have been
  // logged by the caller before.
  const std::optional<int> newZone = StripEventHandler::ClientSideZoneUnlockCheck(*completed, *next);
  // The strip itself has opened, and its page greets the player.
  if (newZone == FIRST_ZONE) return;
  const auto sequence = std::make_shared<Sequence>();
  sequence->viewIndependent = true;
  AppendChallenge(*sequence, completed, {.treatForGameView = true, .justCompleted = true});
  sequence->AppendWaitTime(BETWEEN_DIALOGS_SECONDS);

  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  // Without a strip state there are no totals to compare, and the sequence ends with the completed
  // challenge.
  if (player->currentStripState) {
    const int total = player->currentStripState->challengeTotal, gold = player->GetStarsCompleted().gold;
    // Takes the last challenge's id to be equal to the total. With a total of 40, the first star
    // on challenge 40 is the end being reached, while a second star on it is not.
    const bool hasReachedTheEnd = completed->challengeId == total && completed->completedStars == 1;
    // With 40 challenges and 25 golds, reaching the end gives the unlock text, and the next
    // challenge still follows as 25 is below 40. With 40 golds the completion text comes and no
    // next challenge is offered.
    if (hasReachedTheEnd || gold == total) AppendNotice(*sequence, !hasReachedTheEnd);
    // The zone is named after the challenge that opens it, through that challenge's title key.
    if (newZone) AppendZone(*sequence, Localized("STRIP_ZONE_" + next->challengeTitleLocKey));
    if (gold < total) AppendChallenge(*sequence, next, {.treatForGameView = true, .newChallenge = true});
  }
  ChoreographyManager::GetInstance()->AddSequence(sequence, PriorityConfig::META_TUTORIAL);
}

}  // namespace

void StripEventHandler::Awake() {
  Manager::Awake();
  EventManager::ChallengeCompleted.Subscribe(
      *this, [](std::shared_ptr<Challenge> completed, std::shared_ptr<Challenge> next) {
        // Logged first, as the dialog function can return early.
        LogCompletion(*completed, *next);
        ShowChallengeCompletedDialog(completed, next);
      });
}

// Gives the zone that this completion opens, or nothing. The next challenge must lie in another
// group and have no stars, and the one after it must be unknown to the client, which marks the
// next as the furthest so far. For example, moving from group "1" to challenge 11 in group "2",
// with no data for challenge 12, gives 2. A repeat of an older challenge fails on the stars or on
// the later data.
std::optional<int> StripEventHandler::ClientSideZoneUnlockCheck(const Challenge& completed,
                                                                const Challenge& next) {
  if (completed.challengeGroup == next.challengeGroup || next.completedStars != 0) return {};
  if (PlayerProgressManager::GetInstance()->GetMetaForChallengeId(next.challengeId + 1)) return {};
  return ParseWhole(next.challengeGroup);
}

void StripEventHandler::ShowZoneUnlock(int zoneUnlocked) {
  // Comes before the animation in either case; for later zones it is all that happens here.
  EventManager::OnPrepareNodesForZoneUnlock(zoneUnlocked);
  if (zoneUnlocked > FIRST_ZONE) return;
  // Given to OK, to cancel and to the failure handler alike, so the nodes appear however the
  // greeting ends, even if its dialog can't be loaded.
  const auto popIn = [zoneUnlocked] { EventManager::OnAnimateChallengeNodesIn(zoneUnlocked, true); };
  DialogManager::GetInstance()->ShowDialogInAssetBundle(
      "main", "prefabs/Dialogs/Strip/StripWelcomeDialog",
      [popIn](Ref<Dialog> dialog) {
        dialog->shouldPauseGame = false;
        dialog->okCallback = dialog->cancelCallback = [popIn](Ref<Dialog>) { popIn(); };
      },
      {.failed = popIn});
}

}  // namespace Velmora
