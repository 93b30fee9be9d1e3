/*
 * Drives the game with taps and the back key while faults strike its requests, and holds each
 * logged error against the mischief noted so far. Watch hangs Listen and Overhear on the test's
 * hooks: Listen starts the record of faults afresh for each run, while Overhear and Strike add to
 * it. Press takes buttons in order of preference, and GoesHome and OpensAPage repeat it until a
 * deadline. The balances of meters, game and server are put into one wording, so that they can be
 * compared as text.
 */
#include "tests/game/restless/WatchedPlayer.h"

#include <cstdlib>
#include <fmt/format.h>

#include "engine/value/Format.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "engine/world/Log.h"
#include "game/dialogs/AlertManager.h"
#include "game/events/EventManager.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "tests/support/Screen.h"
#include "testserver/Player.h"

namespace Velmora {
namespace {

/// Those that the server itself does only once.
constexpr std::string_view REDEEMING[] = {"/coupon/", "/purchase/google"};

// The number as it is drawn: "12,345" becomes 12345. A meter without text gives -1, which can't be
// mistaken for an empty balance.
Decimal NumberOn(Ref<RollUpRichTextField> meter) {
  const std::vector<Screen::ShownText> texts = Screen::Texts(meter->Object());
  return texts.empty() ? -1 : std::stoll(Replace(texts.front().text, ",", ""));
}

}  // namespace

int WatchedPlayer::Setting(const char* name, int usual) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : usual;
}

DateTime WatchedPlayer::In(double seconds) { return UtcNow() + TimeSpan::FromSeconds(seconds); }

void WatchedPlayer::Tell(std::string_view what) {
  if (std::getenv("VELMORA_LOG")) fmt::print("         >>> {}\n", what);
}

std::string WatchedPlayer::PathIn(const HttpRequest& request) {
  return UrlParts::Parse(request.url).value_or(UrlParts()).path;
}

Ref<SubViewController> WatchedPlayer::Page() {
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  return view ? view->GetSubview() : nullptr;
}

bool WatchedPlayer::IsAskedSomething() const {
  return DialogManager::GetInstance()->IsDialogVisible() || AlertManager::GetInstance()->IsAlertVisible() ||
         Has("StandInSheet") || Has("BJ_FT__DBO_Dialog");
}

// True means that a button was there, not that it was tapped: if it moved by more than one unit
// within the frame, or a preferred one came up, the tap is left to the caller's next round.
bool WatchedPlayer::Press(std::string_view buttons) {
  const auto seek = [&] {
    Ref<SceneObject> found;
    for (const std::string_view button : Split(buttons, "|")) {
      if (!found && !button.empty()) found = Tappable(button);
    }
    return found;
  };
  const Ref<SceneObject> thing = seek();
  if (!thing) return false;
  const Vector2 point = PointOf(thing);
  Frames();
  // What still moves he lets come; one that he prefers may be a frame behind it.
  if (seek() != thing || (PointOf(thing) - point).Length() > 1) return true;
  Tell("presses " + thing->Path());
  TapAt(point);
  return true;
}

bool WatchedPlayer::GoesHome(double withinSeconds) {
  Ref<SubViewController> page;
  int tries = 0;
  for (const DateTime end = In(withinSeconds); UtcNow() < end; Wait(1)) {
    if (IsAtHome()) return true;
    // Counts the looks that find the same page as before; another page sets it back to 0. PlaysOn
    // waits for 4, so a page that is merely slow to close isn't played.
    tries = std::exchange(page, Page()) == Page() ? tries + 1 : 0;
    if (Answers()) continue;
    if (!Has("HomeView")) Back();
    Wait(0.7);
    if (Has("TutorialShroud")) TapAt({5, 360});
    // The page of more games is deaf to the key.
    if (!Press("BackElement/BackButton") && !IsAtHome() && tries > 3) PlaysOn();
  }
  return false;
}

bool WatchedPlayer::OpensAPage(std::string_view button, double withinSeconds) {
  for (const DateTime end = In(withinSeconds); UtcNow() < end; Wait(1)) {
    if (Page() && !Has("HomeView")) return true;
    if (!Answers()) Press(button);
  }
  return false;
}

void WatchedPlayer::Watch() {
  beforeFirstScene = [this] { Listen(); };
  beforeRequest = [this](const HttpRequest& request) { Overhear(request); };
}

void WatchedPlayer::Listen() {
  mischief.Forget();
  // Must follow Forget, which would wipe the note. The flag is read and cleared in one go, so a
  // link broken off with the last run explains errors in this run alone.
  if (std::exchange(isLinking, false)) mischief.Note(Mischief::AnswerLost, "/credentials/");  // with the run
  NetworkManager::OnFatalFailure.Subscribe(Listener(), [this] { mischief.Note(Mischief::SessionLost, ""); });
  claimed.clear();
  EventManager::ClaimChips.Subscribe(Listener(), [this](int id, bool) { ExpectANewClaim("chips", id); });
  EventManager::ClaimLoyalty.Subscribe(Listener(), [this](int id) { ExpectANewClaim("points", id); });
  // The former writer is copied into the new one before it is replaced, and still gets each text.
  // Errors reach it as plain lines, because judging them is now up to IsExplained.
  The<LogSink>().write = [this, write = The<LogSink>().write](LogKind kind, std::string_view text) {
    write(kind == LogKind::Error ? LogKind::Line : kind, text);
    const std::string error(Trim(text));
    if (kind == LogKind::Error && !IsExplained(error)) Complain("Nothing explains: " + error);
  };
}

// The meter is part of the key, so chips 7 and points 7 are two claims. Ids of 0 and below aren't
// kept and may come again.
void WatchedPlayer::ExpectANewClaim(const std::string& meter, int id) {
  if (id > 0 && !claimed.emplace(meter, id).second) Complain("A claim of " + meter + " is paid twice");
}

void WatchedPlayer::Overhear(const HttpRequest& request) {
  const std::string path = PathIn(request);
  if (Contains(path, "/api/") && !path.ends_with("/index") && !path.ends_with("/startup"))
    isLinking = Contains(path, "/credentials/") && !Contains(path, "/preview/");
  // Only a redeeming path reaches the insert. The same url and body a second time can't be
  // inserted and is noted as Repeated, even after a relaunch, since Listen clears claimed but not
  // redeemed.
  if (std::ranges::any_of(REDEEMING, [&](auto part) { return Contains(path, part); }) &&
      !redeemed.insert(request.url + request.body).second)
    mischief.Note(Mischief::Repeated, path, Mischief::LONGEST_DELAY);
}

void WatchedPlayer::Strike(const HttpRequest& request, const Fault& fault) {
  const std::string path = PathIn(request);
  // Noted before the server is told, so the explanation is there before the first error.
  mischief.Note(fault, path, request.timeLimitSeconds);
  server.Fail(fault);
}

std::string WatchedPlayer::Balances(Decimal chips, Decimal points) {
  return Format("{0:N0} chips, {1:N0} points", chips.Truncate(), points);
}

std::string WatchedPlayer::Shown(Decimal onTheFelt) {
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  return Balances(NumberOn(view->chipsRollUp) + onTheFelt, NumberOn(view->loyaltyRollUp));
}

std::string WatchedPlayer::Known() {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  return Balances(player->CreditsBalance(), player->LoyaltyBalance());
}

std::string WatchedPlayer::Kept() {
  std::string kept;
  server.WithPlayer([&](ServerSide::Player& player) { kept = Balances(player.credits, player.loyalty); });
  return kept;
}

// Page answers only where there is a main view, so view needs no test of its own. The meters give
// their targets here, not the numbers still running.
void WatchedPlayer::TellBalances() {
  if (!std::getenv("VELMORA_LOG") || !Page()) return;
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  const std::string now =
      fmt::format("meters: {}; game: {}; server: {}",
                  Balances(view->chipsRollUp->GetRollupTarget(), view->loyaltyRollUp->GetRollupTarget()),
                  Known(), Kept());
  if (std::exchange(toldBalances, now) != now) Tell(now);
}

}  // namespace Velmora
