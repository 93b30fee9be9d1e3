// Plays like a restless child: from a seed it taps whatever can be tapped, drags, presses back and waits,
// while answers get lost and the game is killed. tests/restless runs it for as long as one likes.
#include <cstdlib>
#include <fmt/format.h>

#include "engine/draw/Gpu.h"
#include "engine/value/Format.h"
#include "engine/value/Random.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "game/dialogs/AlertManager.h"
#include "game/lobby/HomeView.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/GuiWidgetBase.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"
#include "tests/support/Screen.h"
#include "testserver/Player.h"

namespace Velmora {
namespace {

// The seed picks one by its remainder: seed 4 gives 4 % 3 = 1, so level 8.
constexpr int LEVELS[] = {1, 8, 13};
/// After so much play he is led home, and his chips are counted.
constexpr double SPELL_SECONDS = 150;
constexpr double WAY_HOME_SECONDS = 120, SETTLE_SECONDS = 40;
// Drawn for each request while trouble is on, so about 4 of 100 go wrong.
constexpr float FAULT_CHANCE = 0.04f;

/// The ends of the requests that take chips.
constexpr std::string_view SPENDING[] = {"/Deal", "/DoubleDown", "/Split", "slots/spin"};

/// What the game says, and rightly, when a request has failed.
constexpr const char* EXPLAINED_BY_FAULTS[] = {
    "failed with no errorCode",
    "failed: errorCode",
    "can't be read",
    "ServerResponse.cpp",
    "Error loading bundle",
    "Bundle load attempt encountered an error",
    "Error downloading",
    "fetch Version number for lite config failed",
    "DebugClients key is missing",
    "Fetching IP Address returned",
    "Failed to associate account",
    "Failure purchasing",
    "Failure activating challenge",
    "Issue downloading assets for Popup",
    "failed to retrieve from server",
    "] has not come",
    "Failure getting strip state",
    "StripFriends from Server failed",
    "Downloading Video file",
    "prior to bundle being loaded",
    "response lostAnswer",
    "without preloading",
    "SpriteCollectionsReference  null",
    "recovery failure",
    "Error getting",
    "fetch from server failed",
    "Failed to get association preview",
    "Couldn't get the reward details",
    "Error validating purchase receipt",
    "Error loading user profile image",
    "Unable to load bundle",
    "failed to load",
    "Could not load file",
    "Could not find AssetManifest",
};

/// What it says when he has pressed a stand-in's button for failing.
constexpr const char* ASKED_OF_STAND_INS[] = {"Error button pressed", "told to fail", "CANT_MAKE_PAYMENTS"};

// A variable that is set but isn't a number counts as 0, not as the usual value.
int Setting(const char* name, int usual) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : usual;
}

// Begin launches the game, PlayASpell lets the child loose with faults switched on, and
// ExpectTheServersBalances brings him home and compares the meters with the server. Overhear
// listens to the requests, makes some of them fail and watches that no spending request is
// repeated after the server has carried it out.
class RestlessChildTest : public GameTest, public testing::WithParamInterface<int> {
 protected:
  // Must stay above hasTrouble and random: members are initialised in the order of their
  // declaration, and both read it.
  const int seed = GetParam();
  /// Every other child has a sound network, and then no error at all is allowed.
  const bool hasTrouble = seed % 2;
  Random random{std::uint64_t(seed)};

  void Begin() {
    hasStoreBlocker = hasAds = hasPopups = true;
    // The first draw from the seed; those for chips and rooms follow in Launch. A draw added or
    // moved here changes all that the same seed plays afterwards.
    hasLoginReminder = random.Chance(0.5f);
    beforeRequest = [this](const HttpRequest& request) { Overhear(request); };
    beforeFirstScene = [this] {
      // A new start or a restored connection ends the wait for an answer. From then on the same
      // request may rightly be made again, so the remembered one is dropped.
      unanswered.clear();
      NetworkManager::OnNetworkRestored.Subscribe(Listener(), [this] { unanswered.clear(); });
      NetworkManager::OnFatalFailure.Subscribe(Listener(), [this] { unanswered.clear(); });
    };
    std::ranges::for_each(ASKED_OF_STAND_INS, [this](const char* part) { AllowError(part); });
    if (hasTrouble)
      std::ranges::for_each(EXPLAINED_BY_FAULTS, [this](const char* part) { AllowError(part); });
    Launch({.level = LEVELS[seed % std::size(LEVELS)],
            .chips = random.Chance(0.25f) ? 300 : 50'000,
            .loyalty = 1000,
            .rooms = random.Whole(1, 4),
            .hasTermsToAccept = true,
            .hasBonusesDue = true,
            .playsChallenges = true,
            .levelsUp = true,
            .meetsLadyLuck = true,
            .collects = true});
  }

  // Faults happen only inside a spell. On the way home and while the balances settle the network
  // is sound, or the comparison could fail for a good reason.
  void PlayASpell() {
    isTroubleOn = hasTrouble;
    for (const DateTime end = In(SPELL_SECONDS); UtcNow() < end;) Fidget();
    isTroubleOn = false;
  }

  /// By the back key and by whatever a dialog or a game in progress asks for.
  bool GoesHome() {
    Ref<SubViewController> page;
    int tries = 0;
    for (const DateTime end = In(WAY_HOME_SECONDS); UtcNow() < end; Wait(1)) {
      if (IsAtHome()) return true;
      // exchange stores the page of now and returns that of the round before, so tries counts the
      // rounds in which the page hasn't changed. With the same page from the first round on it
      // goes 0, 1, 2, 3, 4, and in the fifth round he starts tapping.
      tries = std::exchange(page, Page()) == Page() ? tries + 1 : 0;
      if (!Has("HomeView") || IsAskedSomething()) Back();
      Wait(0.7);
      if (Has("TutorialShroud")) TapAt({5, 360});
      // The page of more games is deaf to the key.
      if (!IsAskedSomething() && CanTap("BackElement/BackButton"))
        TapAt(PointOf(Find("BackElement/BackButton")));
      // A question is answered at once by tapping. A page without one first gets a few rounds in
      // which the back key may work.
      if (!IsAtHome() && (IsAskedSomething() || tries > 3)) TapSomething(Mood::Homesick);
    }
    return false;
  }

  // Compares again and again until the two agree, because the meters roll up to their value and
  // late answers may still come. He is led home in each round, since a dialog can open meanwhile.
  // The first match ends it; only a difference that outlasts SETTLE_SECONDS is a failure.
  void ExpectTheServersBalances() {
    std::string shown, kept;
    for (const DateTime end = In(SETTLE_SECONDS); UtcNow() < end; Wait(1)) {
      if (!GoesHome()) FAIL() << "He doesn't get home.\n" << Report();
      const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
      shown = TextsOf(view->chipsRollUp) + " chips, " + TextsOf(view->loyaltyRollUp) + " points";
      server.WithPlayer([&](ServerSide::Player& player) {
        kept = Format("{0:N0} chips, {1:N0} points", player.credits.Truncate(), player.loyalty);
      });
      if (shown == kept) return;
    }
    FAIL() << "The meters show " << shown << ", the server has " << kept << ".\n" << Report();
  }

 private:
  enum class Mood { Curious, Homesick };

  static DateTime In(double seconds) { return UtcNow() + TimeSpan::FromSeconds(seconds); }
  static std::string TextsOf(Ref<RollUpRichTextField> meter) {
    const std::vector<Screen::ShownText> texts =
        meter ? Screen::Texts(meter->Object()) : std::vector<Screen::ShownText>();
    // "no" can't equal a number from the server, so a missing or empty meter counts as a mismatch
    // and not as a crash.
    return texts.empty() ? "no" : texts.front().text;
  }
  static Ref<SubViewController> Page() {
    const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
    return view ? view->GetSubview() : nullptr;
  }
  bool IsAskedSomething() const {
    return DialogManager::GetInstance()->IsDialogVisible() || AlertManager::GetInstance()->IsAlertVisible() ||
           Has("StandInSheet");
  }
  bool IsAtHome() const { return Has("HomeView") && !IsAskedSomething() && CanTap("TOPNAV_BTN_Buy"); }

  static void Tell(std::string_view what) {
    if (std::getenv("VELMORA_LOG")) fmt::print("         >>> {}\n", what);
  }

  // One step of play. Of 1000 whims 780 tap something, 80 drag, 40 tap a place, 20 go back, 10
  // type, 2 leave the game for up to 20 minutes and 3 kill it. The other 65 wait. Without trouble
  // the 3 for killing fall through to waiting as well.
  void Fidget() {
    const int whim = random.Whole(1000);
    if (whim < 780) {
      TapSomething(Mood::Curious);
    } else if (whim < 860) {
      Tell("drags");
      Drag(SomePlace(), SomePlace(), random.Float(0.05f, 0.6f));
    } else if (whim < 900) {
      Tell("taps somewhere");
      TapAt(SomePlace());
    } else if (whim < 920) {
      Tell("back");
      Back();
    } else if (whim < 930) {
      Type(random.Chance(0.5f) ? "ansa@mail.example" : "12345\n");
    } else if (whim < 932) {
      Tell("looks away");
      Leave(random.Float(1, 1200));
    } else if (whim < 935 && hasTrouble) {
      Tell("the game is killed");
      Relaunch();
    } else {
      Wait(random.Float(1, 6));
    }
    Wait(random.Chance(0.3f) ? 0 : random.Float(0.1f, 1.5f));
  }

  // To be used here instead of Seconds: the back key can end the game, and then it has to be
  // launched again before anything else is touched.
  void Wait(double seconds) {
    Seconds(seconds);
    if (World::Get().Quits()) Relaunch();
  }

  Vector2 SomePlace() {
    const std::vector<Ref<SceneObject>> things = Screen::Reachable();
    // Seven in ten places lie on something that can be reached. The others are anywhere on the
    // screen, also where nothing is.
    if (!things.empty() && random.Chance(0.7f)) return PointOf(things[random.Whole(int(things.size()))]);
    const Vector2 screen = The<Gpu>().Size();
    return {random.Float(0, screen.x), random.Float(0, screen.y)};
  }

  /// What is new to him draws him most, the frame around the pages least; on his way home not at all.
  void TapSomething(Mood mood) {
    // Chooses in a single pass, by weight. Each thing replaces the choice so far with the chance
    // of its weight in the total up to then. With weights 1 and 0.5 the first is taken for
    // certain, and the second replaces it with 0.5 / 1.5, a third, which is just its share.
    Ref<SceneObject> chosen;
    float total = 0;
    for (const Ref<SceneObject>& thing : Screen::Reachable()) {
      const std::string path = thing->Path();
      const bool isFrame = path.find("NAV_") != path.npos;
      if (mood == Mood::Homesick && isFrame) continue;
      // A new widget on a page weighs 1, and after three taps 1 / sqrt(4) = 0.5. A new widget of
      // the frame weighs 0.2, and what isn't a widget half as much. Things with the same path
      // share one count.
      const float weight = (isFrame ? 0.2f : 1) * (thing->Get<GuiWidgetBase>() ? 1 : 0.5f) /
                           std::sqrt(1.f + float(taps[path]));
      if (random.Chance(weight / (total += weight))) chosen = thing;
    }
    // Nothing within reach, perhaps during a transition: time must still pass, or the loops that
    // call this would never come to their end.
    if (!chosen) return Wait(0.3);
    Tell("taps " + Replace(chosen->Path(), "(Clone)", ""));
    ++taps[chosen->Path()];
    TapAt(PointOf(chosen));
  }

  // Runs before each request. It first checks the request against the remembered one, and only
  // then decides whether this one is to fail.
  void Overhear(const HttpRequest& request) {
    const std::string path = UrlParts::Parse(request.url).value_or(UrlParts()).path;
    // The game fetches its state anew with this, so it learns what the server has done and may
    // spend again.
    if (path.ends_with("/index")) unanswered.clear();
    EXPECT_NE(path + request.body, unanswered) << "The server is asked again for what it has done";
    // No number is drawn while trouble is off, so a child with a sound network plays on
    // undisturbed by the count of its requests.
    if (!isTroubleOn || !random.Chance(FAULT_CHANCE)) return;

    // isDoneInVain marks the faults where the server does its work but the game can't know. After
    // a lost or refused request nothing has happened, and asking again is right. The whole table
    // is built each time, so the delay is drawn even when another fault is chosen.
    const struct {
      const char* name;
      Fault fault;
      bool isDoneInVain;
    } faults[] = {
        {"is lost", {.noRequest = true}, false},
        {"is refused", {.refusal = 500}, false},
        {"is answered late", {.delaySeconds = random.Float(1, 25)}, false},
        {"is done, and its answer lost", {.noAnswer = true}, true},
        {"is done, and answered with 500", {.status = 500}, true},
        {"is answered with broken JSON", {.body = R"({"Common": {"Bal)"}, true},
    };
    const auto& [name, fault, isDoneInVain] = faults[random.Whole(int(std::size(faults)))];
    Tell(path + " " + name);
    server.Fail(fault);
    const bool spends =
        std::ranges::any_of(SPENDING, [&](std::string_view end) { return path.ends_with(end); });
    // Only what takes chips is remembered. If a "/Deal" is carried out and its answer lost, the
    // same path and body must not come again before the game has started anew or its connection is
    // restored.
    if (spends && isDoneInVain) unanswered = path + request.body;
  }

  bool isTroubleOn = false;
  // Kept by the test and not by the game, so what he has tapped stays familiar after a relaunch.
  std::map<std::string, int> taps;
  /// The request for which the server has taken chips without the game's knowing.
  std::string unanswered;
};

TEST_P(RestlessChildTest, IsNeverStuckAndLosesNoChip) {
  Begin();
  // The spells follow each other in the same game, so a later one starts from what the earlier has
  // left. The first failure ends them, as the state after it says little.
  for (int spell = 0; spell < Setting("VELMORA_SPELLS", 1) && !HasFailure(); ++spell) {
    PlayASpell();
    ExpectTheServersBalances();
  }
}

// The end of the range is excluded: with 6 as first seed and 6 seeds, 6 to 11 are played. Usually
// it is 0 to 5, and 1, 3 and 5 have trouble.
const int FIRST_SEED = Setting("VELMORA_FIRST_SEED", 0);
INSTANTIATE_TEST_SUITE_P(Seed, RestlessChildTest,
                         testing::Range(FIRST_SEED, FIRST_SEED + Setting("VELMORA_SEEDS", 6)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Velmora
