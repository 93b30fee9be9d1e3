// What must hold while a restless child plays, answers get lost and the game is killed. tests/restless runs
// it for as long as one likes.
#include <cstdlib>
#include <fmt/format.h>
#include <regex>

#include "engine/storage/DataFolder.h"
#include "engine/value/Format.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "engine/world/Log.h"
#include "game/dialogs/Dialog.h"
#include "game/events/EventManager.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "tests/game/restless/Mischief.h"
#include "tests/game/restless/RestlessChild.h"
#include "tests/support/Screen.h"
#include "tests/support/SoundDiary.h"
#include "testserver/Casino.h"

namespace Velmora {
namespace {

constexpr int LEVELS[] = {1, 8, 13};
/// For each request. Every other child has a sound network.
constexpr float PRANK_CHANCES[] = {0, 0.04f, 0, 0.12f}, KILL_CHANCE = 0.004f;
/// What is seldom asked for goes wrong so many times more often.
const std::regex SELDOM(
    "api/.*(bonus|coupon|credentials|purchase$|purchased/"
    "|google|hilo|pick|award|active|grant|Split|Double|Insurance)");
constexpr float SELDOM_FACTOR = 4;
/// After so much play his chips are counted, and he is led home.
constexpr double SPELL_SECONDS = 150;
constexpr double WAY_HOME_SECONDS = 120, SETTLE_SECONDS = 40;

/// The requests that take chips or points.
const std::regex SPENDING(
    "(/Deal|/DoubleDown|/Split|/Insurance|slots/spin|rewards/(address)?purchase|bonusgames/play/.*)$");
constexpr std::string_view BALLOON_RIDE = "7";
/// Nobody has seen what came of a bet in so little time, and wanted the next.
constexpr double HASTE_SECONDS = 0.3;

/// What the game says when he has pressed a stand-in's button for failing, or wants more rewards than the
/// server allows one player.
const std::regex HIS_OWN_DOING(
    R"(Error button pressed|told to fail|\[PaymentDeclined\]|POST rewards/\w*purchase\serrorCode\[400\]|)"
    // He cancels a reward that its partner has redeemed since the wallet was fetched.
    R"(rewards/purchased/\d+(\] failed:)?\serrorCode\[400\]|Cancel reward failed)");

class RestlessChildTest : public RestlessChild, public testing::WithParamInterface<int> {
 protected:
  RestlessChildTest() : RestlessChild(GetParam()) {}

  void Begin() {
    hasStoreBlocker = hasAds = hasPopups = true;
    hasLoginReminder = random.Chance(0.5f);
    Watch();
    server.Rig([](ServerSide::Casino& casino) { casino.random = Random(GetParam()); });
    Launch({.level = level,
            .chips = random.Chance(0.2f) ? 300 : 50'000,
            .loyalty = 1000,
            .rooms = random.Whole(1, 4),
            .hasTermsToAccept = true,
            .hasBonusesDue = true,
            .playsChallenges = true,
            .levelsUp = true,
            .meetsLadyLuck = true,
            .collects = true});
  }

  void Play() {
    isPlaying = true;
    PlayASpell(level, SPELL_SECONDS);
    isPlaying = false;
  }

  /// Right where he is, since a change of page sets the meters anew. A dialog may hold a prize back, and so
  /// may a lesson, or a game that hides the meters.
  void ExpectTheServersBalancesHere() {
    DateTime settled = In(SETTLE_SECONDS);
    for (const DateTime end = In(2 * SETTLE_SECONDS); UtcNow() < end; Wait(0.5)) {
      if (Answers() || Has("TutorialShroud") || !SeesTheMeters()) {
        settled = In(SETTLE_SECONDS);
      } else if (Shown() == Kept() || Shown(Page()->ChipsAtStake()) == Kept()) {
        ++counts["balances compared in " + PageName()];
        return;
      } else if (UtcNow() > settled) {
        FAIL() << "Here the meters show " << Shown() << ", the server has " << Kept() << ".\n" << Report();
      }
    }
  }

  void ExpectTheServersBalancesAtHome() {
    for (std::optional<DateTime> end; !end || UtcNow() < *end; Wait(1)) {
      if (!GoesHome(WAY_HOME_SECONDS)) FAIL() << "He doesn't get home.\n" << Report();
      if (!end) end = In(SETTLE_SECONDS);
      if (Shown() != Kept()) continue;
      return server.WithPlayer([this](ServerSide::Player& player) { level = player.level; });
    }
    FAIL() << "At home the meters show " << Shown() << ", the server has " << Kept() << ".\n" << Report();
  }

  /// A loop that is heard at home belongs to a game that he has left; chips are soon counted.
  void ExpectNothingOddToHear() {
    for (const DateTime end = In(5); !Heard().LoopsNow().empty() && UtcNow() < end;) Wait(0.5);
    EXPECT_EQ(Heard().LoopsNow(), "") << Report();
    EXPECT_EQ(Heard().SpokenAtOnce(), "") << "The dealer says two things at once";
  }

  /// What lies behind a dialog's depth can be dead while the meters above still answer.
  void ExpectThatTheLowerBarAnswers() {
    EXPECT_TRUE(OpensAPage(WAY_HOME_SECONDS)) << "The lower bar leads nowhere.\n" << Report();
  }

  /// At the next start at the latest.
  void ExpectAllThatHePaidFor() {
    const auto isOwed = [] {
      return Json::ParseOrNone(The<DataFolders>().own.Read("orders.json").value_or("{}")).Size() > 0;
    };
    if (isOwed()) Relaunch();
    for (const DateTime end = In(WAY_HOME_SECONDS); isOwed() && UtcNow() < end; Wait(1)) Answers();
    ASSERT_FALSE(isOwed()) << "An order stays open.\n" << Report();
  }

 private:
  void Listen() override {
    RestlessChild::Listen();
    unanswered.clear();
    NetworkManager::OnNetworkRestored.Subscribe(Listener(), [this] { unanswered.clear(); });
    EventManager::DialogOpened.Subscribe(Listener(), [this](Ref<Dialog> dialog) {
      ++counts["dialog: " + Replace(dialog->Object()->name, "(Clone)", "")];
    });
  }

  bool IsExplained(const std::string& error) const override {
    return RestlessChild::IsExplained(error) || std::regex_search(error, HIS_OWN_DOING);
  }

  void Overhear(const HttpRequest& request) override {
    RestlessChild::Overhear(request);
    const std::string path = PathIn(request), order = request.url + request.body;
    const bool spends = std::regex_search(path, SPENDING);
    if (spends) ExpectANewOrder(order, path);
    if (path.ends_with("/index")) unanswered.clear();

    // Its partner gives the points back unasked, which no game can know.
    if (spends && Json::ParseOrNone(request.body)["RewardId"].Write() == BALLOON_RIDE)
      return server.Fail({.refusal = ServerSide::BAD_REQUEST});

    if (!isPlaying) return;
    const float factor = std::regex_search(path, SELDOM) ? SELDOM_FACTOR : 1;
    if (random.Chance(factor * KILL_CHANCE)) isDoomed = true;
    if (!random.Chance(factor * PRANK_CHANCES[GetParam() % std::size(PRANK_CHANCES)])) return;
    const Mischief::Prank prank = Mischief::Choose(random);
    Tell(path + " " + prank.name);
    ++counts[fmt::format("fault: a {} {}", path.starts_with("/content/") ? "bundle or file" : "request",
                         prank.name)];
    Strike(request, prank.fault);
    if (spends && prank.IsDoneInVain()) unanswered = order;
    if (spends && prank.IsUnheard()) lastOrder.clear();
  }

  void ExpectANewOrder(const std::string& order, const std::string& path) {
    ++counts["order: " + std::regex_replace(path, std::regex(".*api/|/[0-9]"), "")];
    EXPECT_NE(order, unanswered) << "The server is asked again for what it has done";
    EXPECT_FALSE(order == lastOrder && UtcNow() < hasteEnds) << "The server is asked twice for " << order;
    lastOrder = order;
    hasteEnds = In(HASTE_SECONDS);
  }

  int level = LEVELS[GetParam() % std::size(LEVELS)];
  bool isPlaying = false;
  /// The request for which the server has taken chips without the game's knowing.
  std::string unanswered;
  std::string lastOrder;
  DateTime hasteEnds;
};

TEST_P(RestlessChildTest, IsNeverStuckAndLosesNoChip) {
  Begin();
  for (int spell = 0; spell < Setting("VELMORA_SPELLS", 1) && !HasFailure(); ++spell) {
    Play();
    if (!HasFailure()) ExpectTheServersBalancesHere();
    if (!HasFailure()) ExpectTheServersBalancesAtHome();
    if (!HasFailure()) ExpectNothingOddToHear();
    if (!HasFailure()) ExpectThatTheLowerBarAnswers();
  }
  if (!HasFailure()) ExpectAllThatHePaidFor();
  // tests/restless adds them up.
  if (!std::getenv("VELMORA_SPELLS")) return;
  for (const auto& [what, count] : counts) fmt::print("counted\t{}\t{}\n", what, count);
}

const int FIRST_SEED = RestlessChild::Setting("VELMORA_FIRST_SEED", 0);
INSTANTIATE_TEST_SUITE_P(Seed, RestlessChildTest,
                         testing::Range(FIRST_SEED, FIRST_SEED + RestlessChild::Setting("VELMORA_SEEDS", 6)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Velmora
