/*
 * Carries out what the slot tests ask for, partly at the test server, where the coming spins are
 * set up, and partly through the taps of a player. `Open` prepares server and bet and then leaves
 * the way to the machine to `Enter`, which replaces `page`; the other helpers work on that page
 * and need it to be there. The waiting helpers play the game on until a state is reached, so they
 * have to be called before that state has passed.
 */
#include "tests/game/slots/SlotsTest.h"

#include <algorithm>

#include "engine/storage/KeyValueStore.h"
#include "game/events/EventManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/reels/SlotReel.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/SoundDiary.h"
#include "testserver/areas/slots/SlotPots.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora {

using ServerSide::RiggedSpins;

void SlotsTest::Open(std::string machine, Newcomer player) {
  machineName = std::move(machine);
  OnServer<RiggedSpins>().otherwise = "Nothing";
  OnServer<ServerSide::RiggedMarks>().otherwise = "-----";
  Start(std::move(player));
  // Stored after the game has started but before the machine opens, so that the bet panel finds it
  // there.
  The<KeyValueStore>().SetInteger(Popsicle::LASTBETKEY, 0);
  Enter();
}

void SlotsTest::Enter() {
  bool hasEntered = false;
  // Subscribed before the transition, so that the event can't be missed, and only for this call,
  // because the handler writes to a local variable.
  const ScopedSubscription listening =
      EventManager::GameEntered.Subscribe(Listener(), [&] { hasEntered = true; });
  EventManager::OnTransitionToGame(machineName, {}, ViewTransitionType::GAME, false);
  Until([&] { return hasEntered; });
  page = Find<SlotsSubView>();
  Seconds(0.5);
  if (closesPanel) page->popsicle->Reset();
  Until([&] { return page->popsicle->GetState() != Popsicle::State::CLOSING; });
}

void SlotsTest::Rig(std::vector<std::string> spins) {
  // Added at the end, so spins that were rigged earlier still come first.
  std::ranges::copy(spins, std::back_inserter(OnServer<RiggedSpins>().next));
}

void SlotsTest::RigJackpot(int chips) {
  // The hook stays for the rest of the test but pays once: `left` belongs to it, and
  // `std::exchange` sets it to zero while the amount is written into the answer. The payment has
  // to come before that.
  OnServer<ServerSide::SlotHooks>().spun.Add([left = chips](auto& call, ServerSide::SlotSpin& spin) mutable {
    if (left == 0) return;
    call.Pay(ServerSide::Currency::Credits, left, "ProgressiveJackpot");
    const Json win = Json::Object({{"JackpotWinAmount", std::exchange(left, 0)}});
    const Json active = Json::Object({{"OnWin", Json::List({win})}});
    spin.answer.Set("Progressive", Json::List({Json::Object({{"Active", Json::List({active})}})}));
  });
}

void SlotsTest::Spin(std::string rigged) {
  Rig({std::move(rigged)});
  Tap("SpinButton");
  UntilReelsRest();
}

void SlotsTest::UntilReelsRest() {
  // The last reel still rests just after the press, so waiting only for rest would end at once.
  // This first wait must see it spin, and never ends well if the spin is already over.
  Until([&] { return page->slotReels.back()->IsSpinning(); });
  Until([&] { return !page->slotReels.back()->IsSpinning(); });
}

void SlotsTest::UntilSent(std::size_t spins) {
  // The count runs from the start of the test and must be met exactly, so a number that has been
  // passed isn't reached any more.
  Until([&] { return Sent("spin").size() == spins; });
}

bool SlotsTest::Hears(std::string_view sound) const {
  // The space marks the end of a name: "Win" is found in "BigWin " but not in "WinLoop ".
  return Contains(Heard().Now(), std::string(sound) + " ");
}

void SlotsTest::TapInPanel(std::string_view button) {
  if (!page->popsicle->IsOpen()) {
    Until([&] { return !page->popsicle->IsLocked(); });
    Tap("Popsicle/Grip");
    Until([&] { return page->popsicle->IsOpen(); });
  }
  Tap(button);
}

Decimal SlotsTest::ChipsAtRest(Place place) {
  Until([&] { return !page->popsicle->IsLocked() && page->spinButton->IsEnabled(); }, place);
  return SettledChips(place);
}

std::string SlotsTest::Window() const {
  std::string window;
  for (const Ref<SlotReel>& reel : page->slotReels) {
    if (!window.empty()) window += ' ';
    for (int row = 0; row < page->getVisibleSymbolsPerReel(); ++row) {
      const std::string_view name = reel->NameAt(row);
      // "Major1" becomes A and "Major3" C, while "Minor2" becomes 2. A name without a rule of its
      // own gives its first letter, and a row without a name a question mark.
      window += name.empty()                ? '?'
                : name.starts_with("Major") ? char(name.back() - '1' + 'A')
                : name.starts_with("Minor") ? name.back()
                : name == "Bonus"           ? 'X'
                                            : name.front();
    }
  }
  return window;
}

}  // namespace Velmora
