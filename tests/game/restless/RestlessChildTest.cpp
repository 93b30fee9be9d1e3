// Plays like a restless child: from a seed it taps whatever can be tapped, drags, presses back and waits,
// while answers get lost and the game is killed. tests/restless runs it for as long as one likes.
#include <cstdlib>
#include <fmt/format.h>
#include <regex>

#include "engine/draw/Gpu.h"
#include "engine/value/Format.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "engine/world/Log.h"
#include "game/dialogs/AlertManager.h"
#include "game/lobby/HomeView.h"
#include "game/net/NetworkManager.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/GuiWidgetBase.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "tests/game/restless/Mischief.h"
#include "tests/support/GameTest.h"
#include "tests/support/Screen.h"
#include "testserver/Casino.h"

namespace Velmora {
namespace {

constexpr int LEVELS[] = {1, 8, 13};
/// After so much play his chips are counted, and he is led home.
constexpr double SPELL_SECONDS = 150;
constexpr double WAY_HOME_SECONDS = 120, SETTLE_SECONDS = 40;
constexpr int MOST_ANSWERS = 40;
constexpr float PRANK_CHANCE = 0.04f, KILL_CHANCE = 0.004f;

/// Where he wants to be for a spell, from which level on, and the names of the things that lead there.
struct Wish {
  int level;
  std::string_view page, way;
};
constexpr Wish WISHES[] = {
    {1, "", ""},
    {1, "Rewards", "NavRewards"},
    {1, "CrossPromo", "NavMoreGames"},
    {1, "SingleDeck", "BlackjackMenu corvel"},
    {1, "SingleDeck", "BlackjackMenu corvel tarnhold carnivelle"},
    {7, "FreeBet", "FreeBet corvel tarnhold"},
    {8, "Strip", "Strip StripQuest"},
    {9, "Rizazed", "NavSlots Rizazed"},
    {10, "Progressive", "Progressive corvel tarnhold"},
    {11, "Rurezozu", "NavSlots Rurezozu"},
    {12, "DrelmJack", "DrelmJack alderwick brennholt"},
    {13, "VideoPoker", "NavSlots VideoPoker"},
};
/// What keeps a game going.
constexpr std::string_view PLAYING =
    "Deal Hit Stand Split DoubleDown InsureDone Bet SpinButton Bonusbtn TentGameBonusbtn";
constexpr std::string_view BACK_BUTTON = "BackElement/BackButton";
constexpr std::string_view SETTINGS_SHADE = "MT_TOPNAV_SettingsPanel/AlphaMask";
constexpr const char* LINKS[] = {"/coupons/CHIPS", "/coupons/POINTS", "/coupons/LAVA", "/trigger/Card_Tour"};

/// The ends of the requests that take chips or points.
constexpr std::string_view SPENDING[] = {"/Deal",
                                         "/DoubleDown",
                                         "/Split",
                                         "/Insurance",
                                         "slots/spin",
                                         "rewards/purchase",
                                         "rewards/addresspurchase"};
/// Nobody has seen what came of one in so little time, and wanted the next.
constexpr double HASTE_SECONDS = 0.3;

/// What the game says when he has pressed a stand-in's button for failing.
constexpr std::string_view HIS_OWN_DOING[] = {"Error button pressed", "told to fail", "[PaymentDeclined]"};

int Setting(const char* name, int usual) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : usual;
}

bool IsIn(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

class RestlessChildTest : public GameTest, public testing::WithParamInterface<int> {
 protected:
  const int seed = GetParam();
  /// Every other child has a sound network.
  const bool hasTrouble = seed % 2;
  Random random{std::uint64_t(seed)};

  void Begin() {
    hasStoreBlocker = hasAds = hasPopups = true;
    hasLoginReminder = random.Chance(0.5f);
    beforeRequest = [this](const HttpRequest& request) { Overhear(request); };
    beforeFirstScene = [this] { Listen(); };
    server.Rig([this](ServerSide::Casino& casino) { casino.random = Random(seed); });
    Launch({.level = LEVELS[seed % std::size(LEVELS)],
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

  void PlayASpell() {
    MakeAWish();
    isPlaying = true;
    for (const DateTime end = In(SPELL_SECONDS); UtcNow() < end && !HasFailure();) Fidget();
    isPlaying = false;
  }

  /// Right where he is, since a change of page sets the meters anew. Not while a dialog holds a prize back.
  void ExpectTheServersBalancesHere() {
    int answers = 0;
    for (DateTime end = In(SETTLE_SECONDS); UtcNow() < end; Wait(0.5)) {
      if (IsAskedSomething()) {
        random.Chance(0.5f) ? Back() : TapSomething(Mood::Homesick);
        if (++answers > MOST_ANSWERS) return;
        end = In(SETTLE_SECONDS);
      } else if (!Page() || !CanTap("TOPNAV_BTN_Buy")) {
        if (UtcNow() > end - TimeSpan::FromSeconds(1)) return;
      } else if (Shown() == Kept() || Shown(Page()->ChipsAtStake()) == Kept()) {
        return Count("balances counted in " + PageName());
      }
    }
    FAIL() << "Here the meters show " << Shown() << ", the server has " << Kept() << ".\n" << Report();
  }

  void ExpectTheServersBalancesAtHome() {
    for (const DateTime end = In(SETTLE_SECONDS); UtcNow() < end; Wait(1)) {
      if (!GoesHome()) FAIL() << "He doesn't get home.\n" << Report();
      if (Shown() == Kept()) return;
    }
    FAIL() << "At home the meters show " << Shown() << ", the server has " << Kept() << ".\n" << Report();
  }

  /// For tests/restless, which adds them up.
  void PrintCounts() const {
    for (const auto& [what, count] : counts) fmt::print("counted\t{}\t{}\n", what, count);
  }

 private:
  enum class Mood { Curious, Homesick };

  // ---- What he sees

  static DateTime In(double seconds) { return UtcNow() + TimeSpan::FromSeconds(seconds); }
  static Ref<SubViewController> Page() {
    const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
    return view ? view->GetSubview() : nullptr;
  }
  static std::string PageName() {
    return Page() ? Replace(Page()->Object()->name, "(Clone)", "") : "no page";
  }
  static std::string PathOf(Ref<SceneObject> thing) { return Replace(thing->Path(), "(Clone)", ""); }
  static bool IsInAGame() { return Page() && PageName().ends_with("SubView"); }
  bool IsAskedSomething() const {
    return DialogManager::GetInstance()->IsDialogVisible() || AlertManager::GetInstance()->IsAlertVisible() ||
           Has("StandInSheet");
  }
  bool IsAtHome() const { return Has("HomeView") && !IsAskedSomething() && CanTap("TOPNAV_BTN_Buy"); }

  static Decimal NumberOn(Ref<RollUpRichTextField> meter) {
    const std::vector<Screen::ShownText> texts = Screen::Texts(meter->Object());
    return texts.empty() ? -1 : std::stoll(Replace(texts.front().text, ",", ""));
  }
  static std::string Balances(Decimal chips, Decimal points) {
    return Format("{0:N0} chips, {1:N0} points", chips, points);
  }
  static std::string Shown(Decimal onTheFelt = 0) {
    const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
    return Balances(NumberOn(view->chipsRollUp) + onTheFelt, NumberOn(view->loyaltyRollUp));
  }
  std::string Kept() {
    std::string kept;
    server.WithPlayer(
        [&](ServerSide::Player& player) { kept = Balances(player.credits.Truncate(), player.loyalty); });
    return kept;
  }

  // ---- What he does

  void MakeAWish() {
    int level = LEVELS[seed % std::size(LEVELS)];
    if (!counts.empty()) server.WithPlayer([&](ServerSide::Player& player) { level = player.level; });
    const auto within = std::ranges::count_if(WISHES, [&](const Wish& wish) { return wish.level <= level; });
    // Of two, the one that he has had to wait for longer.
    wish = WISHES[std::max(random.Whole(int(within)), random.Whole(int(within)))];
    Tell(fmt::format("wishes for {}", wish.page));
  }

  bool IsAstray() const {
    return Page() && !PageName().starts_with(wish.page) && !IsAskedSomething() &&
           std::ranges::none_of(Screen::Reachable(),
                                [&](auto thing) { return IsAmong(wish.way, PathOf(thing)); });
  }

  /// The cards that he wants may be further on in the row, or on another page.
  void SeekTheWay() {
    Tell("seeks the way");
    const Vector2 screen = The<Gpu>().Size();
    if (!IsInAGame() && random.Chance(0.7f)) return Drag(screen * 0.6f, {0, screen.y * 0.6f});
    if (CanTap(BACK_BUTTON)) TapAt(PointOf(Find(BACK_BUTTON)));
  }

  void Fidget() {
    const int whim = random.Whole(1000);
    if (whim < 400 && IsAstray()) {
      SeekTheWay();
    } else if (whim < 800) {
      TapSomething(Mood::Curious);
    } else if (whim < 860) {
      Tell("drags");
      Drag(SomePlace(), SomePlace(), random.Float(0.05f, 0.6f));
    } else if (whim < 890) {
      Tell("taps somewhere");
      TapAt(SomePlace());
    } else if (whim < 905) {
      Tell("back");
      Back();
    } else if (whim < 915) {
      Type(random.Chance(0.5f) ? "ansa@mail.example" : "12345\n");
    } else if (whim < 917) {
      Tell("looks away");
      LookAway(random.Float(1, 1200));
    } else if (whim < 920) {
      const char* link = LINKS[random.Whole(int(std::size(LINKS)))];
      Tell(fmt::format("opens {}", link));
      NativeBridgeManager::GetInstance()->OnAppLaunchByDeepLink(link);
    } else if (whim < 921) {
      isDoomed = true;
    } else {
      Wait(random.Float(1, 6));
    }
    Wait(random.Chance(0.3f) ? 0 : random.Float(0.1f, 1.5f));
  }

  void LookAway(double seconds) {
    Wait(0);
    Leave(seconds);
    lastCounted = UtcNow();
  }

  void Wait(double seconds) {
    for (const DateTime end = In(seconds); UtcNow() < end && !isDoomed;) Frames();
    Count("seconds in " + PageName(), (UtcNow() - lastCounted.value_or(UtcNow())).TotalSeconds());
    lastCounted = UtcNow();
    TellBalances();
    if (!std::exchange(isDoomed, false) && !World::Get().Quits()) return;
    Tell("the game is killed");
    Count("faults: the game is killed");
    Relaunch();
  }

  Vector2 SomePlace() {
    const std::vector<Ref<SceneObject>> things = Screen::Reachable();
    if (!things.empty() && random.Chance(0.7f)) return PointOf(things[random.Whole(int(things.size()))]);
    const Vector2 screen = The<Gpu>().Size();
    return {random.Float(0, screen.x), random.Float(0, screen.y)};
  }

  static bool IsAmong(std::string_view names, const std::string& path) {
    return std::ranges::any_of(Split(names, " "), [&](std::string_view name) {
      return !name.empty() && IsIn(path + "/", fmt::format("/{}/", name));
    });
  }

  /// What is new to him draws him, and more so his wish; the frame around the pages least.
  float LureOf(Ref<SceneObject> thing, const std::string& path, Mood mood) {
    const bool isFrame = IsIn(path, "NAV_");
    if (IsAmong(PLAYING, path)) return 12;
    if (mood == Mood::Homesick && isFrame) return 0;
    if (mood == Mood::Curious && !PageName().starts_with(wish.page) && IsAmong(wish.way, path)) return 20;
    const float lure = (thing->Get<GuiWidgetBase>() ? 1 : 0.5f) / std::sqrt(1.f + float(taps[path]));
    return !isFrame ? lure : lure * (IsInAGame() ? 0.03f : 0.2f);
  }

  void TapSomething(Mood mood) {
    Ref<SceneObject> chosen;
    std::string chosenPath;
    // With little that lures him he rather watches.
    float total = mood == Mood::Curious ? 0.3f : 0;
    for (const Ref<SceneObject>& thing : Screen::Reachable()) {
      const std::string path = PathOf(thing);
      const float lure = LureOf(thing, path, mood);
      if (lure > 0 && random.Chance(lure / (total += lure))) chosen = thing, chosenPath = path;
    }
    if (!chosen) return Wait(0.3);
    Tell("taps " + chosenPath);
    ++taps[chosenPath];
    TapAt(PointOf(chosen));
  }

  /// By the back key and by whatever a dialog or a game in progress asks for.
  bool GoesHome() {
    Ref<SubViewController> page;
    int tries = 0;
    for (const DateTime end = In(WAY_HOME_SECONDS); UtcNow() < end; Wait(1)) {
      if (IsAtHome()) return true;
      tries = std::exchange(page, Page()) == Page() ? tries + 1 : 0;
      if (!Has("HomeView") || IsAskedSomething()) Back();
      Wait(0.7);
      if (Has("TutorialShroud")) TapAt({5, 360});
      // The page of more games is deaf to the key, and the settings panel may cover its button.
      if (CanTap(SETTINGS_SHADE)) TapAt(PointOf(Find(SETTINGS_SHADE)));
      if (!IsAskedSomething() && CanTap(BACK_BUTTON)) TapAt(PointOf(Find(BACK_BUTTON)));
      if (!IsAtHome() && (IsAskedSomething() || tries > 3)) TapSomething(Mood::Homesick);
    }
    return false;
  }

  // ---- What is done to him, and what is noted

  static void Tell(std::string_view what) {
    if (std::getenv("VELMORA_LOG")) fmt::print("         >>> {}\n", what);
  }
  void TellBalances() {
    if (!std::getenv("VELMORA_LOG") || !Page()) return;
    const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
    const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
    const std::string now =
        fmt::format("meters: {}; game: {}; server: {}",
                    Balances(view->chipsRollUp->GetRollupTarget(), view->loyaltyRollUp->GetRollupTarget()),
                    Balances(player->CreditsBalance(), player->LoyaltyBalance()), Kept());
    if (std::exchange(toldBalances, now) != now) Tell(now);
  }
  void Count(const std::string& what, double amount = 1) { counts[what] += amount; }

  /// To a new run of the game.
  void Listen() {
    mischief.Forget();
    unanswered.clear();
    NetworkManager::OnNetworkRestored.Subscribe(Listener(), [this] { unanswered.clear(); });
    NetworkManager::OnFatalFailure.Subscribe(Listener(), [this] {
      unanswered.clear();
      mischief.Note(Mischief::SessionLost, "");
    });
    The<LogSink>().write = [this, write = The<LogSink>().write](LogKind kind, std::string_view text) {
      write(kind == LogKind::Error ? LogKind::Line : kind, text);
      if (kind == LogKind::Error && !IsExplained(text)) ADD_FAILURE() << "Nothing explains: " << Trim(text);
      if (kind == LogKind::Warning)
        Count("warning: " + std::string(Trim(text).substr(Trim(text).rfind('[') + 1)));
    };
  }

  bool IsExplained(std::string_view error) const {
    for (const std::string_view words : HIS_OWN_DOING) {
      if (IsIn(error, words)) return true;
    }
    return mischief.Explains(error);
  }

  void Overhear(const HttpRequest& request) {
    const std::string path = UrlParts::Parse(request.url).value_or(UrlParts()).path;
    if (path.ends_with("/index")) unanswered.clear();
    const bool spends =
        IsIn(path, "bonusgames/play/") ||
        std::ranges::any_of(SPENDING, [&](std::string_view end) { return path.ends_with(end); });
    const std::string order = request.url + request.body;
    if (spends) {
      Count("orders: " + std::regex_replace(path, std::regex(".*api/|/[0-9]"), ""));
      EXPECT_NE(order, unanswered) << "The server is asked again for what it has done";
      EXPECT_FALSE(order == lastOrder && UtcNow() < hasteEnds) << "The server is asked twice for " << order;
      lastOrder = order;
      hasteEnds = In(HASTE_SECONDS);
    }
    const bool paysOnce = IsIn(path, "/coupon/") || path.ends_with("/purchase/google");
    if (paysOnce && !redeemed.insert(order).second) mischief.Note(Mischief::Repeated, path);
    if (!isPlaying) return;
    if (random.Chance(KILL_CHANCE)) isDoomed = true;
    if (!hasTrouble || !random.Chance(PRANK_CHANCE)) return;

    const Mischief::Prank prank = mischief.Choose(random, path, request.timeLimitSeconds);
    Tell(path + " " + prank.name);
    Count(fmt::format("faults: a {} {}", IsIn(path, "/api/") ? "request" : "bundle or file", prank.name));
    server.Fail(prank.fault);
    if (spends && prank.IsDoneInVain()) unanswered = order;
    if (prank.kind & (Mischief::Lost | Mischief::Refused)) lastOrder.clear();
  }

  Mischief mischief;
  bool isPlaying = false;
  /// The game is killed before its next frame.
  bool isDoomed = false;
  Wish wish;
  std::map<std::string, int> taps;
  std::map<std::string, double> counts;
  std::optional<DateTime> lastCounted;
  /// The request for which the server has taken chips without the game's knowing.
  std::string unanswered;
  std::string lastOrder, toldBalances;
  DateTime hasteEnds;
  std::set<std::string> redeemed;
};

TEST_P(RestlessChildTest, IsNeverStuckAndLosesNoChip) {
  Begin();
  for (int spell = 0; spell < Setting("VELMORA_SPELLS", 1) && !HasFailure(); ++spell) {
    PlayASpell();
    if (!HasFailure()) ExpectTheServersBalancesHere();
    if (!HasFailure()) ExpectTheServersBalancesAtHome();
  }
  PrintCounts();
}

const int FIRST_SEED = Setting("VELMORA_FIRST_SEED", 0);
INSTANTIATE_TEST_SUITE_P(Seed, RestlessChildTest,
                         testing::Range(FIRST_SEED, FIRST_SEED + Setting("VELMORA_SEEDS", 6)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Velmora
