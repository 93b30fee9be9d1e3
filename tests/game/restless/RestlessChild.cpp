/*
 * Plays the game by dice from one seed. PlayASpell picks a wish that the level allows and calls
 * Fidget until enough playing time has been counted; each Fidget is one whim, followed by a pause.
 * Taps are drawn by weight from the things in reach, where the wish, the page and the number of
 * earlier taps on the same path set the weight. Wait keeps the count of playing time and is also
 * where a doomed game is started anew, so other code need only set isDoomed.
 */
#include "tests/game/restless/RestlessChild.h"

#include <fmt/format.h>

#include "engine/draw/gpu/Gpu.h"
#include "engine/value/Text.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/ui/GuiWidgetBase.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "tests/support/Screen.h"

namespace Velmora {

/// Where he wants to be, from which level on, and the names of the things that lead there.
struct Wish {
  int level;
  // The page is the beginning of a page's name, so an empty one fits wherever he is: such a wish
  // never leaves him astray, and its likes hold everywhere. The way is a list of words divided by
  // spaces.
  std::string_view page, way;
  /// What he likes once he is there.
  std::string_view likes =
      "Deal Hit Stand Split DoubleDown InsureDone Bet SpinButton Bonusbtn TentGameBonusbtn";
};

namespace {

// Must stay sorted by level, since PlayASpell counts the open entries and draws an index below
// that count. At level 8 the first seven are open, up to Strip.
constexpr Wish WISHES[] = {
    {1, "", "", "DailyBonus HourlyBonus VideoAd WatchButton MerchItem"},
    {1, "CrossPromo", "NavMoreGames", ""},
    {1, "Rewards", "NavRewards", "RewardPreviewCard RewardCard NextButton BuyButton Quill RewardWalletCard"},
    {1, "SingleDeck", "BlackjackMenu corvel"},
    {1, "SingleDeck", "BlackjackMenu corvel tarnhold carnivelle"},
    {7, "FreeBet", "FreeBet corvel tarnhold"},
    {8, "Strip", "Strip StripQuest", "Challenges"},
    {9, "Rizazed", "NavSlots Rizazed"},
    {10, "Progressive", "Progressive corvel tarnhold"},
    {11, "Rurezozu", "NavSlots Rurezozu"},
    {12, "DrelmJack", "DrelmJack alderwick brennholt"},
    {13, "VideoPoker", "NavSlots VideoPoker"},
};
constexpr std::string_view ROWS_OF_GAMES = "HomeView GamesView SlotsView";
constexpr std::string_view CLOSERS = "CloseButton OKButton";
constexpr std::string_view FIELDS = "FirstName LastName Email Address1 City State Zip Country Phone";
constexpr const char* LOWER_BAR[] = {"NavSlots", "NavRewards", "NavMoreGames"};
constexpr const char* LINKS[] = {"/coupons/CHIPS", "/coupons/POINTS", "/coupons/LAVA", "/trigger/Card_Tour"};

// Without the suffix the names in the lists fit instances too, and instances with the same path
// share one count in taps.
std::string PathOf(Ref<SceneObject> thing) { return Replace(thing->Path(), "(Clone)", ""); }

bool IsFrame(std::string_view path) { return path.find("NAV_") != path.npos; }

/// Whether one of the names is a word of the path.
bool IsAmong(std::string_view names, std::string_view path) {
  // With a slash on both sides only whole words match: "Bet" is found in "/Table/Bet" and in
  // "/Table/Bet Button", but not in "/Table/BetArea". The first word of a path needs a slash
  // before it for that.
  const std::string words = Replace(path, " ", "/") + "/";
  return std::ranges::any_of(Split(names, " "), [&](std::string_view name) {
    return !name.empty() && words.find(fmt::format("/{}/", name)) != words.npos;
  });
}

}  // namespace

std::string RestlessChild::PageName() {
  return Page() ? Replace(Page()->Object()->name, "(Clone)", "") : "no page";
}

// A name of his way that is found only in the frame doesn't keep him from being astray. An open
// question does, since it has to be answered first.
bool RestlessChild::IsAstray() const {
  const auto leadsOn = [this](Ref<SceneObject> thing) {
    return IsAmong(wish->way, PathOf(thing)) && !IsFrame(PathOf(thing));
  };
  return Page() && !PageName().starts_with(wish->page) && !IsAskedSomething() &&
         std::ranges::none_of(Screen::Reachable(), leadsOn);
}

void RestlessChild::PlayASpell(int level, double seconds) {
  // With seven wishes open, draws of 2 and 5 give the entry at 5, FreeBet.
  const int open = int(std::ranges::count_if(WISHES, [&](const Wish& wish) { return wish.level <= level; }));
  // Of two, the one that fewer children may have.
  wish = &WISHES[std::max(random.Whole(open), random.Whole(open))];
  Tell(fmt::format("wishes for {}", wish->page));
  // The count runs on from spell to spell, so the end is reckoned from where it stands now. Only
  // Wait adds to it.
  for (double start = counts["seconds"]; counts["seconds"] < start + seconds && !HasFailure();) Fidget();
}

void RestlessChild::Fidget() {
  // The bounds are shares of 1000. Astray, he seeks the way in 400 cases and taps in 420;
  // otherwise all 820 are taps. One in 1000 dooms the game, and the last 64 are longer waits.
  const int whim = random.Whole(1000);
  if (whim < 400 && IsAstray()) {
    SeekTheWay();
  } else if (whim < 820) {
    TapSomething(Mood::Curious);
  } else if (whim < 880) {
    Tell("drags");
    const Vector2 from = SomePlace(), to = SomePlace();
    Drag(from, to, random.Float(0.05f, 0.6f));
  } else if (whim < 910) {
    Tell("taps somewhere");
    TapAt(SomePlace());
  } else if (whim < 925) {
    Tell("back");
    Back();
  } else if (whim < 930) {
    Type("12345\n");
  } else if (whim < 932) {
    Tell("looks away");
    Leave(random.Float(1, 1200));
    // The time away is no play. Without this the next Wait would count it, and one long look away
    // could use up a whole spell.
    counted = UtcNow();
  } else if (whim < 935) {
    const char* link = LINKS[random.Whole(int(std::size(LINKS)))];
    Tell(fmt::format("opens {}", link));
    NativeBridgeManager::GetInstance()->OnAppLaunchByDeepLink(link);
  } else if (whim < 936) {
    isDoomed = true;
  } else {
    Wait(random.Float(1, 6));
  }
  // Even a pause of 0 matters: this Wait counts the time and carries out a doom that was set
  // above.
  Wait(random.Chance(0.4f) ? 0 : random.Float(0.1f, 1.2f));
}

/// The card that he wants may be further on in the row, or on another page.
void RestlessChild::SeekTheWay() {
  Tell("seeks the way");
  const Vector2 screen = The<Gpu>().Size();
  // PageName has no slash of its own, and IsAmong finds a first word only behind one.
  if (IsAmong(ROWS_OF_GAMES, "/" + PageName()) && random.Chance(0.8f))
    return Drag(screen * 0.6f, {0, screen.y * 0.6f});
  Press("BackElement/BackButton");
}

void RestlessChild::TapSomething(Mood mood) {
  Ref<SceneObject> chosen;
  // With little that lures him he rather watches, above all a game.
  float total = mood == Mood::Homesick                                     ? 0
                : Page() && !Page()->GameID.empty() && !IsAskedSomething() ? 8
                                                                           : 0.3f;
  // Each thing replaces the choice with the chance of its lure in the total so far, which makes
  // one pass a fair weighted draw. With a start of 8 and lures of 30 and 2, the first ends up
  // chosen in 30 of 40 cases, the second in 2 and nothing in 8. A start of 0 means that the first
  // thing with a lure is taken at once.
  for (const Ref<SceneObject>& thing : Screen::Reachable()) {
    const float lure = LureOf(thing, PathOf(thing), mood);
    if (lure > 0 && random.Chance(lure / (total += lure))) chosen = thing;
  }
  if (!chosen) return Wait(0.3);
  const std::string path = PathOf(chosen);
  Tell("taps " + path);
  ++taps[path];
  TapAt(PointOf(chosen));
  if (IsAmong(FIELDS, path)) Type(path.ends_with("Email") ? "ansa@mail.example\n" : "12345\n");
}

/// His wish draws him most, then what is new to him, and the frame around the pages least.
float RestlessChild::LureOf(Ref<SceneObject> thing, const std::string& path, Mood mood) {
  const bool isThere = PageName().starts_with(wish->page);
  // Asked before the frame is, so a button of the frame that lies on his way still draws him with
  // 30.
  if (mood == Mood::Curious && IsAmong(isThere ? wish->likes : wish->way, path)) return 30;
  if (IsAmong(CLOSERS, path)) return 2;
  // An untapped widget weighs 1, after three taps 0.5 and after eight a third, so he moves on to
  // what he has tried less.
  const float lure = (thing->Get<GuiWidgetBase>() ? 1 : 0.5f) / std::sqrt(1.f + float(taps[path]));
  if (!IsFrame(path)) return lure;
  return mood == Mood::Homesick ? 0 : lure * (isThere ? 0.04f : 0.2f);
}

Vector2 RestlessChild::SomePlace() {
  const std::vector<Ref<SceneObject>> things = Screen::Reachable();
  if (!things.empty() && random.Chance(0.7f)) return PointOf(things[random.Whole(int(things.size()))]);
  const Vector2 screen = The<Gpu>().Size();
  return {random.Float(0, screen.x), random.Float(0, screen.y)};
}

// Counts all the time since the last count, not just these seconds, so what passed in drags and
// taps is included.
void RestlessChild::Wait(double seconds) {
  for (const DateTime end = In(seconds); UtcNow() < end && !isDoomed;) Frames();
  const double played = (UtcNow() - counted.value_or(UtcNow())).TotalSeconds();
  counted = UtcNow();
  counts["seconds"] += played;
  counts["seconds in " + PageName()] += played;
  AfterWaiting();
  // The flag is cleared before Relaunch, so one doom kills one game. A game that quits by itself
  // is started anew in the same way.
  if (!std::exchange(isDoomed, false) && !World::Get().Quits()) return;
  Tell("the game is killed");
  ++counts["fault: the game is killed"];
  Relaunch();
}

// True means that there was a question, not that it is gone: he makes one try, and callers ask
// again.
bool RestlessChild::Answers() {
  if (!IsAskedSomething()) return Press("InsureDone|MT_TOPNAV_SettingsPanel/AlphaMask");
  random.Chance(0.5f) ? Back() : TapSomething(Mood::Homesick);
  return true;
}

bool RestlessChild::OpensAPage(double withinSeconds) {
  return OpensAPage(LOWER_BAR[random.Whole(int(std::size(LOWER_BAR)))], withinSeconds);
}

}  // namespace Velmora
