/*
 * Fills two cards that show progress on the strip, one for a friend and one for the player. The
 * friend's card takes its data from the map pin and borrows a copy of it, which it must give back
 * on closing. The player's card shows his identity at once, asks the server for his strip state,
 * and fills in the totals when the player's progress has been renewed. Both share the helper that
 * writes the stars.
 */
#include "game/strip/StandingDialogs.h"

#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/scene/Sprite2DUtils.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/AuthManager.h"
#include "game/social/ProfilePicController.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/strip/FriendPinController.h"

namespace Velmora {
namespace {

// Counted in code points, not bytes, so the cut never falls inside an encoded character.
constexpr std::size_t LONGEST_NAME = 80;

/// Somebody else has chosen it, so nothing in it counts as markup or breaks the line.
void ShowName(Ref<RichText> text, std::string_view name, float width) {
  // Control characters are dropped before the cut: a tab (0x09) or 0x7f goes, while 0xa0 and é
  // (0xe9) stay. They therefore don't count towards the 80.
  std::u32string letters = CodePoints(name);
  std::erase_if(letters, [](char32_t letter) { return letter < 0x20 || (letter >= 0x7f && letter < 0xa0); });
  text->markup = false;
  Sprite2DTextMeshUtils::SetTextInBounds(text, FromCodePoints(letters.substr(0, LONGEST_NAME)), width, 150);
}

void ShowStars(Ref<SceneObject> parent, int bronze, int silver, int gold) {
  parent->Find<RichText>("StarText/BronzeStarTallyText")->text = std::to_string(bronze);
  parent->Find<RichText>("StarText/SilverStarTallyText")->text = std::to_string(silver);
  parent->Find<RichText>("StarText/GoldStarTallyText")->text = std::to_string(gold);
}

}  // namespace

void StripFriendDialog::Start() {
  Dialog::Start();
  PlayMainSound(SoundList::SFX_ui_small_infowindow_appear, 0.5f);
}

void StripFriendDialog::SetFriendPin(Ref<FriendPinController> pin) {
  // The pin is gone if its page was destroyed while the dialog was loading.
  if (!pin) return GetManager()->DismissDialog(this);
  friendPinRef = pin;
  friendPin = pin->CopyTo(bodyTransform->Find("FriendPinReference"));
  const StripFriend& shown = pin->stripFriend;
  ShowName(bodyTransform->Find<RichText>("FriendName"), shown.friendName, 820);
  bodyTransform->Find<RichText>("DynamicChallengeText")->text = shown.GetFullChallengeName();
  ShowStars(bodyTransform, shown.BronzeStarsCompleted(), shown.SilverStarsCompleted(),
            shown.GoldStarsCompleted());
}

FrameTask StripFriendDialog::coRunOnClose() {
  if (!friendPin) co_return;
  // The dialog can be deactivated during this wait, and OnDeactivated then takes the copy. Hence
  // the exchange below, which lets only one of the two end it.
  co_await ScaleTo(friendPin->Object(), 0, 0.4f, Ease::BackIn).OnRealTime();
  if (const Ref<FriendPinController> pin = std::exchange(friendPin, {})) Destroy(pin->Object());
  if (friendPinRef) friendPinRef->ResetFriendPinAfterDialog();
}

void StripFriendDialog::OnDeactivated(bool animateOut) {
  if (const Ref<FriendPinController> pin = std::exchange(friendPin, {})) {
    // The copy moves out to the dialog's parent and its flight runs on the manager, so that both
    // outlast the dialog.
    pin->Object()->SetParent(Object()->Parent());
    GetManager()->StartTask(pin->PopDownFriendPinFromDialog(friendPinRef));
  }
  Dialog::OnDeactivated(animateOut);
}

void SolvantaProgress::Start() {
  Dialog::Start();
  // This is looked up first, because Update and SetChallengeTotals both write to it.
  loadingText = bodyTransform->Find<RichText>("LoadingText");
  GetManager()->StartTask(coFetchStanding(this));
  ShowIdentity();
}

void SolvantaProgress::Update() {
  Dialog::Update();
  loadingSeconds += World::Get().clock.realStep;
  // Whole seconds modulo 3 give none, one or two dots in turn: after 4.2 seconds, 4 % 3 is one
  // dot.
  loadingText->text = Localized("STRIP_CARD_LOADING") + std::string(std::size_t(loadingSeconds) % 3, '.');
}

FrameTask SolvantaProgress::coFetchStanding(Ref<SolvantaProgress> card) {
  const auto state = co_await GameServer::GetInstance()->Strip_GetState(true);
  // On failure the totals stay hidden and the loading text goes on.
  if (!state) co_return KQLog::LogError("Failure getting strip state");
  // The progress manager takes the new state before the card is filled, since SetChallengeTotals
  // reads from there and not from the answer.
  PlayerProgressManager::GetInstance()->ProcessNewStripState(state);
  if (card) card->SetChallengeTotals();
}

void SolvantaProgress::ShowIdentity() {
  const Ref<RichText> name = bodyTransform->Find<RichText>("PlayerName");
  const Ref<ProfilePicController> picture = bodyTransform->Find<ProfilePicController>("ProfilePicture");
  const int level = PlayerProgressManager::GetInstance()->currentLevel;
  // A Facebook user comes before an Apple login. With neither, the name and picture stay as the
  // template has them.
  if (const auto& user = FacebookManager::GetInstance()->CurrentUser()) {
    picture->SetPlayerFacebookInfo(*user, level);
    ShowName(name, user->name, 780);
  } else if (AuthManager::GetInstance()->IsAppleLoggedIn()) {
    name->text = Localized("STRIP_CARD_APPLE_PLAYER");
    picture->ShowAppleLoggedInImage();
    picture->SetPlayerLevel(level);
  }
}

void SolvantaProgress::SetChallengeTotals() {
  const Ref<SceneObject> totals = bodyTransform->Find("Hidden");
  totals->SetActive(true);
  loadingText->Object()->SetActive(false);
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  const auto [bronze, silver, gold] = player->GetStarsCompleted();
  ShowStars(totals, bronze, silver, gold);
  if (const auto furthest = player->GetHighestChallenge()) {
    totals->Find<RichText>("DynamicChallengeText")->text =
        furthest->challengeId == 0 ? Localized("STRIP_CARD_UNLOCKING") : furthest->GetFullChallengeName();
  }
}

}  // namespace Velmora
