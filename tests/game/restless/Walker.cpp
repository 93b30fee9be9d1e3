/*
 * Walks one road from the start of the game to the balances it should end with, and complains if
 * he gets stuck or the sums differ. Walk rigs the server, then Seek repeats Step until the server
 * has what the road names. Overhear sees each request, numbers it, and lets the trouble loose on
 * the one that was named to him; Wait, which ends each step, carries out the deed when it is due.
 * The first complaint ends the seeking and is reported once, at the end of Walk.
 */
#include "tests/game/restless/Walker.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/events/EventManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/slots/betting/Popsicle.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/SoundDiary.h"
#include "testserver/Casino.h"
#include "testserver/areas/account/Loyalty.h"
#include "testserver/areas/slots/SlotBonuses.h"
#include "testserver/areas/slots/SlotPots.h"
#include "testserver/areas/slots/Slots.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora {
namespace {

constexpr double START_SECONDS = 30, ROAD_SECONDS = 240, SETTLE_SECONDS = 15, HOME_SECONDS = 120;
constexpr double STEP_SECONDS = 0.4;
/// So long he looks at a question that is none of his road's buttons, and at a page that offers none.
constexpr double QUESTION_SECONDS = 8, PAGE_SECONDS = 40;
/// A prize is heard a little before its meter rises, or after.
constexpr double PRIZE_SECONDS = 1;
constexpr int MOST_PRESSES_IN_VAIN = 15;
/// Whatever is said so soon after a trouble has come to light is about it.
constexpr double EXCUSED_SECONDS = 1.5;

// Their order is his preference, since he presses the first that can be reached.
constexpr std::string_view CLOSERS =
    "StandInSheet/Cancel|RetryButton|OKButton|CloseButton|COLLECT|Collect|Later|NoButton|No, thanks";

/// No points come but the road's own.
void StopLoyalty(ServerSide::Call& call, const ServerSide::Newcomer&) {
  // Nine days is far beyond the length of a walk, so the timer doesn't fall due in it.
  call.player.State<ServerSide::Loyalty>() = {.timerDueAt = call.now + TimeSpan::FromDays(9), .earned = 300};
}

}  // namespace

Walker::Walker(const Road& road, const Trouble* trouble, std::string struckRequest)
    : road(road), trouble(trouble), struckRequest(std::move(struckRequest)) {
  hasAds = true;
  Watch();
}

void Walker::Walk() {
  server.Rig([](ServerSide::Casino& casino) { casino.welcome.Add(StopLoyalty); });
  // Requests that aren't counted get no number and so can't be the struck one. Unless the road is
  // about the start, the trouble waits until the game is up and rigged.
  isCounting = road.isStart;
  Launch(road.player);
  for (const DateTime end = In(START_SECONDS); !road.isStart && !IsAtHome() && UtcNow() < end;) Frames();
  Rig();
  if (road.prepare) road.prepare(*this);
  isCounting = true;
  // What a new start has undone he wants again.
  for (int i = 0; i == 0 || (i == 1 && IsFine() && !HasAll()); ++i) {
    if (!Seek(road.buttons, road.chips, road.points) && !IsToldNothing())
      Complain(fmt::format("He has {}, and wants {}.", Kept(), Balances(road.chips, road.points)));
    // A deed can still be due after the balances are right, and it is Wait that carries it out.
    for (const DateTime end = In(SETTLE_SECONDS); IsFine() && UtcNow() < end; Wait(STEP_SECONDS)) Rest();
  }
  isCounting = false;
  if (IsToldNothing()) Relaunch();
  if (IsFine()) ExpectAllIsWell();
  // Otherwise a walk whose trouble never struck would pass without having tested it.
  if (IsFine() && trouble && !hasStruck) Complain("He never sent the request.");
  if (!IsFine()) ADD_FAILURE() << complaint << "\n" << Report();
  TearDown();
}

void Walker::Rig() {
  for (const std::string_view cards : Split(road.deals, "|")) {
    // A road that names no rounds has an empty string here, which mustn't be dealt as one.
    if (!cards.empty()) server.DealNext(cards);
  }
  // Whatever comes after those wins and loses nothing.
  OnServer<ServerSide::RiggedDeals>().otherwise = "AS KH KD AC";
  auto& spins = OnServer<ServerSide::RiggedSpins>();
  for (const std::string_view spin : Split(road.spins, "|")) {
    if (!spin.empty()) spins.next.emplace_back(spin);
  }
  spins.otherwise = "Nothing";
  OnServer<ServerSide::RiggedMarks>().otherwise = "-----";
  OnServer<ServerSide::RiggedSlotBonuses>() = {.cards = {2, 3, 4, 5, 6, 7}, .doorsInOrder = true};
  The<KeyValueStore>().SetInteger(Popsicle::LASTBETKEY, 0);
}

bool Walker::Seek(std::string_view buttons, Decimal chips, Decimal points) {
  // The balances are looked at before each step, so he presses nothing more once they are right.
  for (const DateTime end = In(ROAD_SECONDS); !HasGot(chips, points); Step(buttons)) {
    if (UtcNow() > end || !IsFine()) return false;
  }
  return true;
}

void Walker::Step(std::string_view buttons) {
  if (Press(buttons) || (road.act && road.act(*this))) {
    busyAt = UtcNow();
    // Overhear sets the count back with each request. Fifteen presses without one mean that the
    // button leads nowhere, so he goes back, and again after thirty.
    if (++pressesInVain % MOST_PRESSES_IN_VAIN == 0) Back();
  } else if (IsAtHome() && *road.place) {
    if (IsTimeAgain(5)) GoToPlace();
  } else {
    Rest();
  }
  Wait(STEP_SECONDS);
}

void Walker::Rest() {
  // Idle since the last press, or since the last time he gave up waiting here: a question gets 8
  // seconds, a page 40, and each further try the same time again.
  const double idleSeconds = (UtcNow() - busyAt).TotalSeconds();
  const bool isAsked = IsAskedSomething();
  if (IsAtHome() || idleSeconds < (isAsked ? QUESTION_SECONDS : PAGE_SECONDS)) return;
  isAsked ? void(Answers()) : Back();
  busyAt = UtcNow();
}

bool Walker::Answers() {
  if (!IsAskedSomething()) return Press("InsureDone");
  // This is where the deed BeginAnew is done; Do has nothing for it.
  if (trouble && trouble->deed == Trouble::BeginAnew && Press("Restart")) return true;
  if (!Press(CLOSERS)) Back();
  return true;
}

void Walker::PlaysOn() {
  if (!Press(road.buttons) && road.act) road.act(*this);
}

void Walker::GoToPlace() {
  const std::vector<std::string_view> place = Split(road.place, " ");
  const std::string game(place[0]);
  const Ref<BlackjackGameManager> games = BlackjackGameManager::GetInstance();
  games->gameID = game;
  // Set before the transition. A place of one word, without a room, leaves the room as it is.
  if (place.size() > 1) games->SetCurrentRoomByName(std::string(place[1]), game);
  EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
}

// A yes starts the next pause, so it should be asked last, when he is ready to act. There is one
// clock for all callers: after a yes for 10 seconds, a question with 5 is refused until those 10
// are over.
bool Walker::IsTimeAgain(double seconds) {
  if (UtcNow() < nextTime) return false;
  nextTime = In(seconds);
  return true;
}

// What he hears

void Walker::Listen() {
  WatchedPlayer::Listen();
  risenAt.reset();
  shownBefore = {};
  // After a trouble the meters may catch up in silence.
  if (!trouble) World::Get().At(Phase::EndOfFrame, [this] { ExpectToHearPrizes(); });
}

void Walker::ExpectToHearPrizes() {
  // Forgetting the sum keeps a change that happened out of sight from looking like a rise when the
  // meters return.
  if (!SeesTheMeters()) return void(shownBefore = {});
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  const Decimal shown = view->chipsRollUp->DisplayedValue() + view->loyaltyRollUp->DisplayedValue();
  const Decimal before = std::exchange(shownBefore, shown);
  // Chips and points are watched as one sum. A rise at second 10 is judged at 11, by any effect
  // heard from 9.5 on; further rises until then fall under the same judgement.
  if (!risenAt && before > 0 && shown > before) risenAt = RealTime();
  if (!risenAt || RealTime() < *risenAt + PRIZE_SECONDS) return;
  if (!Heard().IsEmpty() && !Heard().HasEffectBetween(*risenAt - PRIZE_SECONDS / 2, RealTime()))
    Complain(fmt::format("A meter has risen to {} in silence.", shown.Text()));
  risenAt.reset();
}

// What strikes him

void Walker::Overhear(const HttpRequest& request) {
  WatchedPlayer::Overhear(request);
  pressesInVain = 0;
  const std::string path = PathIn(request);
  std::string name = Replace(Replace(path, "/blackjack/api/", ""), "/content/", "content/");
  if (isCounting) {
    // The second request for "/blackjack/api/slots/spin" becomes "slots/spin #2", and
    // struckRequest must have this form.
    name += fmt::format(" #{}", ++counts[name]);
    requests.push_back(name);
  }
  Tell(name);
  // Sets the trouble up before the code below looks for it, so this very request is the first to
  // be hit.
  if (trouble && !hasStruck && name == struckRequest) {
    hasStruck = true;
    faults.assign(trouble->faults.begin(), trouble->faults.end());
    deed = trouble->deed;
    deedAt = In(trouble->afterSeconds);
    onlineAt = In(trouble->offlineSeconds);
  }
  isOffline = IsCutOff();
  if (isOffline) {
    mischief.Note(Mischief::Lost, path);
    noticedAt = UtcNow();
  } else if (!faults.empty() && (trouble->strikesFiles || !IsForFile(name))) {
    const Fault& fault = faults.front();
    // The game notices a delay when it ends or when the request's own limit runs out, whichever is
    // first. A delay of 25 seconds shows after 10 if that is the limit.
    const double limit = request.timeLimitSeconds > 0 ? request.timeLimitSeconds : fault.delaySeconds;
    noticedAt = In(std::min<double>(fault.delaySeconds, limit));
    Strike(request, fault);
    faults.pop_front();
  }
}

void Walker::Wait(double seconds) {
  Seconds(seconds);
  TellBalances();
  isOffline = IsCutOff();
  // Taken out before it is done, so that it happens once.
  if (UtcNow() >= deedAt) Do(std::exchange(deed, Trouble::Nothing));
}

void Walker::Do(Trouble::Deed deed) {
  if (deed == Trouble::Leave) Leave(100);
  if (deed == Trouble::Kill) Relaunch();
  for (int i = 0; deed == Trouble::BackTwice && i < 2; ++i) {
    Back();
    Seconds(0.3);
  }
}

// What must be so

bool Walker::HasGot(Decimal chips, Decimal points) {
  return (!road.isDone || road.isDone(*this)) && Kept() == Balances(chips, points);
}

bool Walker::IsToldNothing() const {
  return trouble && !trouble->faults.empty() && trouble->faults.front().body == "{}";
}

bool Walker::IsExplained(const std::string& error) const {
  // Errors are excused from the strike until shortly after the trouble shows: with a delay of 25
  // seconds and no shorter limit, until 26.5 seconds after the request.
  return WatchedPlayer::IsExplained(error) ||
         (hasStruck && (IsToldNothing() || UtcNow() <= noticedAt + TimeSpan::FromSeconds(EXCUSED_SECONDS)));
}

void Walker::Complain(const std::string& what) {
  Tell(what);
  // Only the first complaint is kept, as later ones may merely follow from it; they still go to
  // the tale.
  if (IsFine()) complaint = what;
}

void Walker::ExpectAllIsWell() {
  if (const std::string lines = Heard().SpokenAtOnce(); !lines.empty())
    return Complain("The dealer says two things at once: " + lines);
  if (!GoesHome(HOME_SECONDS)) return Complain("He doesn't get home.");
  // Three sides must agree: the meters, the game's own figures and the server.
  const auto agree = [&] { return Shown() == Kept() && Known() == Kept(); };
  // A late answer may still bring a dialog, which holds its prize back.
  for (const DateTime end = In(60); !agree() && UtcNow() < end; Wait(0.5)) Answers();
  // After an empty answer the sums needn't be the road's, but the three sides must still agree.
  if (!agree() || !(HasAll() || IsToldNothing())) {
    return Complain(
        fmt::format("In the end the meters show {}; the game has {}, the server {}. Right are {}.", Shown(),
                    Known(), Kept(), Balances(road.chips, road.points)));
  }
  if (!OpensAPage("NavSlots", 30)) Complain("The lobby doesn't answer.");
}

}  // namespace Velmora
