/*
 * Opens a dialog on one challenge and lets the player page to its neighbours by id. A request
 * passes through the dialog manager to ShowChallengeDialogWithChallengeId, which keeps the
 * occasion and builds the first page; the arrows then start a task that builds the next page and
 * slides both. Pages are copies of one hidden template, and a subclass fills and logs them. That
 * subclass works on currentChallengeMeta and dialogUiRoot, so both are set before FillPage runs.
 */
#include "game/challenges/dialog/ChallengePager.h"

#include "engine/motion/Tween.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/KQLog.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr float SLIDE_SECONDS = 0.3f;

}  // namespace

void ChallengePager::Awake() {
  Dialog::Awake();
  blankPage = bodyTransform->Find("Center");
  blankPage->SetActive(false);
  leftButton = bodyTransform->Find("NP-leftButton");
  rightButton = bodyTransform->Find("NP-rightButton");
  leftButton->Get<ScalingButton>()->ButtonPressedEvent.Subscribe(*this, [this] { TurnBy(-1); });
  rightButton->Get<ScalingButton>()->ButtonPressedEvent.Subscribe(*this, [this] { TurnBy(1); });
}

std::shared_ptr<Challenge> ChallengePager::KnownChallenge(int challengeId) {
  auto challenge = PlayerProgressManager::GetInstance()->GetMetaForChallengeId(challengeId);
  if (!challenge) {
    KQLog::LogError(
        "Trying to use challenges when challenge is null, perhaps you accessed challenges before its "
        "unlocked? "
        "The strip state has no challenge " +
        std::to_string(challengeId));
  }
  return challenge;
}

// The challenge is looked up twice: here, so that the caller gets false at once, and again when
// the dialog arrives, because the request carries only the id. On false neither callback of `how`
// runs.
bool ChallengePager::Open(std::string path, int challengeId, ChallengeOccasion how) {
  if (!KnownChallenge(challengeId)) return false;
  DialogManager::GetInstance()->ShowDialogInAssetBundle(
      "main", std::move(path),
      [challengeId, how](Ref<Dialog> dialog) {
        dialog.As<ChallengePager>()->ShowChallengeDialogWithChallengeId(challengeId, how);
      },
      {.failed = how.failed});
  return true;
}

void ChallengePager::ShowChallengeDialogWithChallengeId(int challengeId, ChallengeOccasion how) {
  ShowChallengeDialogWithChallengeMeta(KnownChallenge(challengeId), std::move(how));
}

void ChallengePager::ShowChallengeDialogWithChallengeMeta(std::shared_ptr<Challenge> challenge,
                                                          ChallengeOccasion how) {
  if (!challenge) return GetManager()->DismissDialog(this);
  // This precedes ShowPage, because filling the page and choosing its arrows both read the
  // occasion.
  occasion = std::move(how);
  PlayMainSound(SoundList::SFX_challenge_window_appear, 0.5f);
  ShowPage(std::move(challenge));
  occasion.callback(this);
}

void ChallengePager::OnAnimateInComplete() {
  hasOpened = true;
  Dialog::OnAnimateInComplete();
}

void ChallengePager::CloseDialog() {
  // A second tap, or the back button after a tap, ends here, so the sound, the log and the cancel
  // callback happen once.
  if (std::exchange(isClosed, true)) return;
  PlayMainSound(SoundList::SFX_message_click_vanish_generic, 0.5f);
  // There is no challenge yet if the dialog is closed before its first page, and Log needs one.
  if (currentChallengeMeta) Log(TrackingCommon::ChallengeClose);
  // First: a callback that dismisses the active dialog means this one.
  cancelCallback(this);
  GetManager()->DismissDialog(this);
}

bool ChallengePager::OnAndroidBackButtonPressed() {
  CloseDialog();
  return true;
}

std::shared_ptr<Challenge> ChallengePager::Neighbour(int direction) const {
  // From challenge 3 the neighbours are 2 and 4. From challenge 1 the left one would be 0, which
  // is answered without a lookup.
  const int id = currentChallengeMeta->challengeId + direction;
  if (occasion.treatForGameView || id < 1) return nullptr;
  return PlayerProgressManager::GetInstance()->GetMetaForChallengeId(id);
}

void ChallengePager::ShowPage(std::shared_ptr<Challenge> challenge) {
  // The new challenge takes its place first, since Log and FillPage read it from there. It must
  // not be null; only the first page finds none before it.
  const bool isFirst = !std::exchange(currentChallengeMeta, std::move(challenge));
  if (isFirst || logsEachPage) Log(TrackingCommon::ChallengeView);
  // The page before this one is not destroyed here: coSlide still moves it and then removes it.
  dialogUiRoot = Copy(blankPage, {.parent = bodyTransform});
  dialogUiRoot->SetActive(true);
  FillPage();
  ShowArrows(true);
}

void ChallengePager::ShowArrows(bool show) {
  leftButton->SetActive(show && Neighbour(-1));
  rightButton->SetActive(show && Neighbour(1));
}

void ChallengePager::TurnBy(int direction) {
  // A tap during a slide is refused, as it would send off a page that is still coming in.
  if (sliding.IsRunning() || !Neighbour(direction)) return PlayMainSound(SoundList::SFX_selection_error);
  sliding = GetManager()->StartTask(coSlide(direction));
}

FrameTask ChallengePager::coSlide(int direction) {
  PlayMainSound(SoundList::SFX_cards_fanup);
  // The close belongs to the page that leaves, so it is logged before ShowPage changes the current
  // challenge.
  if (logsEachPage) Log(TrackingCommon::ChallengeClose);
  const Ref<SceneObject> leaving = dialogUiRoot;
  ShowPage(Neighbour(direction));
  // With a distance of 2500 and direction 1, the new page starts 2500 to the right of the middle
  // and the old one ends 2500 to its left. Direction -1 mirrors this.
  const Vector3 middle = dialogUiRoot->LocalPosition(), way{pageDistance * float(direction), 0, 0};
  dialogUiRoot->SetLocalPosition(middle + way);
  MoveTo(dialogUiRoot, middle, SLIDE_SECONDS, slideEase).OnRealTime();
  MoveTo(leaving, middle - way, SLIDE_SECONDS, slideEase).OnRealTime();
  // The wait is as long as both moves, so the old page is destroyed only after it has slid away.
  co_await RealSeconds(SLIDE_SECONDS);
  Destroy(leaving);
}

}  // namespace Velmora
