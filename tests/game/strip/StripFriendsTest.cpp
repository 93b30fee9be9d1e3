/*
 * Checks where friends appear around the strip: as pins on the map, on the card that a pin opens,
 * on the progress card and in a list entry. A test starts a player with given stars, signs him in
 * and opens the strip, then reads the pins from their controllers' data. One test signs in after
 * the map has opened, to see friends arrive on a map that already stands. Server answers and
 * expected errors are prepared ahead of the step that meets them.
 */
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "engine/value/Url.h"
#include "engine/world/World.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/ConfigManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/apple/SignInWithAppleManager.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/strip/FriendEntry.h"
#include "game/strip/FriendPinController.h"
#include "game/strip/StandingDialogs.h"
#include "game/views/ViewManager.h"
#include "tests/game/strip/StripTest.h"
#include "tests/support/EmptyLobby.h"
#include "tests/support/SignIn.h"

namespace Velmora {
namespace {

struct StripFriendsTest : StripTest {
  /// "2: Corin Maddow" for each pin that shows.
  std::vector<std::string> Pins() const {
    std::vector<std::string> pins;
    for (const Ref<SceneObject>& pin : All("friendPin")) {
      const StripFriend& shown = pin->Get<FriendPinController>()->stripFriend;
      pins.push_back(std::to_string(shown.challengeId) + ": " + shown.friendName);
    }
    return pins;
  }
  static void OpenProgressCard() {
    DialogManager::GetInstance()->ShowDialogInAssetBundle(
        "main", "prefabs/Dialogs/Challenges/SolvantaProgressDialog");
  }
};
using Texts = std::vector<std::string>;

TEST_F(StripFriendsTest, ADotShowsItsBestFriendUnlessThePlayerStandsThere) {
  Start({.level = 30, .stars = {1, 1, 1, 0}});
  SignIn(*this);
  OpenStrip();
  LookAt(3);
  Seconds(1);
  Picture("strip_friends");
  // The stars put the player at challenge 4, so the friend who is there too has no pin yet.
  EXPECT_EQ(Pins(), Texts({"2: Corin Maddow", "7: Juno Brask"}));

  // The player moves from 4 to 2. That hides Corin Maddow at 2 and uncovers Ilse Tarrow at 4; the
  // wait lets the pin finish its way first.
  EventManager::OnChangeActiveChallenge(2);
  Seconds(2.2);
  EXPECT_EQ(Pins(), Texts({"4: Ilse Tarrow", "7: Juno Brask"}));
}

TEST_F(StripFriendsTest, HelpAndFriendsWaitWhileThePlayersPinTravels) {
  Start({.level = 30, .stars = {1, 1, 0}});
  SignIn(*this);
  OpenStrip();
  LookAt(2);
  Find("friendPin");
  EventManager::OnChangeActiveChallenge(1);
  Frames(5);
  // Both taps have to land while the pin is still under way, so the waits are short: the second
  // comes about 0.3 seconds after the first.
  for (const char* button : {"StripHelpButton", "friendPin"}) {
    TapAt(PointOf(Find(button)));
    Seconds(0.3);
    EXPECT_FALSE(DialogManager::GetInstance()->IsDialogVisible()) << button;
  }
}

TEST_F(StripFriendsTest, APinHopsIntoItsCardAndBack) {
  Start({.level = 30, .stars = {1, 1, 0}});
  SignIn(*this);
  OpenStrip();
  LookAt(2);
  const Ref<SceneObject> pin = Find("friendPin");
  Tap(pin);
  Sees("Corin Maddow");
  Sees("LANTERN ROW #2");
  Seconds(1);
  Picture("strip_friend_card");
  EXPECT_FALSE(pin->IsActive());
  Back();
  Until([&] { return pin->IsActive(); });
  // Hidden objects are searched too, so a pin that was merely switched off under the dialogs would
  // still be found.
  EXPECT_TRUE(
      ViewManager::GetInstance()->dialogAnchor->AllBelow<FriendPinController>(Inactive::Include).empty());

  // A name can hold markup, a line break and far too many letters. The card has to show the tag as
  // plain text, drop the break, so that "A\nW" reads "AW", and cut the end to "...".
  pin->Get<FriendPinController>()->stripFriend.friendName = "<color=gold>A\n" + std::string(500, 'W');
  Tap(pin);
  const Ref<RichText> name = Find<RichText>("FriendName");
  EXPECT_FALSE(name->markup);
  EXPECT_TRUE(name->text.starts_with("<color=gold>AW") && name->text.ends_with("...")) << name->text;

  const Ref<StripFriendDialog> card = Find<StripFriendDialog>();
  // Closes the card by its own coroutine instead of the back button. The pin has to come back this
  // way too, with none left inside the card.
  card->StartTask(card->coRunOnClose());
  Until([&] { return pin->IsActive(); });
  EXPECT_FALSE(Has("StripFriendDialog/friendPin"));
}

TEST_F(StripFriendsTest, TheProgressCardCountsThePlayersStars) {
  Start({.level = 30, .stars = {3, 2, 1, 0}});
  SignIn(*this);
  OpenProgressCard();
  Sees("Mara Quill");
  Sees("LANTERN ROW #4");
  Seconds(1);
  Picture("strip_progress_card");
  // The numbers agree with the challenges that have at least one, two and three stars: of {3, 2,
  // 1, 0} these are three, two and one.
  EXPECT_EQ(TextOf("StarText"), "3 | 2 | 1");
}

TEST_F(StripFriendsTest, AnAnswerAfterTheProgressCardHasGoneIsStillTaken) {
  Start({.level = 3});
  const auto before = PlayerProgressManager::GetInstance()->currentStripState;
  // The answer comes three seconds late, which leaves time to close the card while it is still
  // loading.
  server.Fail({.path = "strip/Blackjack", .delaySeconds = 3});
  OpenProgressCard();
  Sees("Loading.");
  Back();
  UntilGone("SolvantaProgressDialog");
  // The card that asked is gone by now, so a changed state shows that the answer was taken without
  // it.
  Until([&] { return PlayerProgressManager::GetInstance()->currentStripState != before; });
  OpenProgressCard();
  Sees("UNLOCKING THE STRIP!");
}

TEST_F(StripFriendsTest, FriendsComeWithALogInOnTheMapUnderTheirNamesInTheNetwork) {
  Start({.level = 30});
  OpenStrip();
  // Has to be in place before the sign-in that brings the friends. The body holds ids and no
  // names, so "Ilse Tarrow" for 203 comes from the network's own list, and the friend at challenge
  // 40 gets no pin.
  server.Fail({.path = "friends/strip",
               .body = R"([{"FacebookId": 203, "ChallengeId": 2}, {"FacebookId": 201, "ChallengeId": 40}])"});
  SignIn(*this);
  Until([&] { return Pins() == Texts({"2: Ilse Tarrow"}); });
}

struct StripLogOutTest : StripTest, testing::WithParamInterface<std::string> {};
// Runs the test once for each way to sign in; the name is handed to SignIn and also chooses which
// manager logs out.
INSTANTIATE_TEST_SUITE_P(Strip, StripLogOutTest, testing::Values("Apple", "Facebook"));

TEST_P(StripLogOutTest, AMapWhoseAccountHasGoneLeadsHome) {
  Start({.level = 30});
  SignIn(*this, GetParam());
  OpenStrip();
  GetParam() == "Apple" ? SignInWithAppleManager::GetInstance()->Logout()
                        : FacebookManager::GetInstance()->Logout();
  UntilGone("MapOffsetAnchor");
  Seconds(3);
  EXPECT_TRUE(CanTap("BlackjackMenu") && !CanTap("BackButton"));
}

TEST_F(StripFriendsTest, TheProgressCardOfAnApplePlayerHasNoName) {
  Start({.level = 30});
  SignIn(*this, "Apple");
  OpenProgressCard();
  Sees("Velmora Player");
  Seconds(1);
  Picture("strip_progress_card_apple");
}

TEST_F(StripFriendsTest, AFriendsEntryKeepsItsIconUntilAPictureHasCome) {
  ExpectError("portraits/nobody.png");
  Start();
  EmptyLobby(*this);
  const auto entry = Copy(The<TemplateLibrary>().Template("strip/FriendEntry"))->Get<FriendEntry>();
  entry->SetVipLevel(14);
  EXPECT_EQ(Find<RichText>("FriendEntry/LevelText")->text, "14");
  entry->LoadFriendImage(ResolveUrl(ConfigManager::GetBaseUrl(), "/content/portraits/202.png"));
  // Checked right after the request, with no frame run in between, so the icon must still stand.
  // It gives way once the picture's plane is there.
  EXPECT_TRUE(Has("DefaultFriendIcon"));
  Find("FriendEntry/ImagePlane");
  EXPECT_FALSE(Has("DefaultFriendIcon"));
  Look("friend_entry");

  AllowError("nobody.png");
  ExpectError("Error loading friend image");
  // The entry already shows a picture here. A failed load has to take that away and bring the icon
  // back, not leave the former friend's face.
  entry->LoadFriendImage(ResolveUrl(ConfigManager::GetBaseUrl(), "/content/portraits/nobody.png"));
  Seconds(3);
  EXPECT_TRUE(Has("DefaultFriendIcon") && !Has("FriendEntry/ImagePlane"));
}

}  // namespace
}  // namespace Velmora
