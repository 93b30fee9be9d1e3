/*
 * Shows the rooms of one table game, which is settled in Awake and kept in shownGame. The menu,
 * the trigger locations and the extra bundle all follow from that name. The last game with rooms
 * is remembered outside the page, so it survives when the page is built anew. On closing, the
 * tapped card flips if the player is entering a room; otherwise the usual closing runs.
 */
#include "game/lobby/RoomsView.h"

#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/menus/GameLaunch.h"
#include "game/player/BlackjackGameManager.h"

namespace Velmora {
namespace {

using enum EventTriggerLocation;

/// They come before the locations that all rooms have.
constexpr struct {
  std::string_view game;
  EventTriggerLocation entry, pageTurned, leaving;
} LOCATIONS_OF_GAMES[] = {
    {"SingleDeck", SingleDeckMenuEntry, SingleDeckMenuNewPageSlideIn, LeavingSingleDeckMenu},
    {"Progressive", ProgressiveMenuEntry, ProgressiveMenuNewPageSlideIn, LeavingProgressiveMenu},
    {"FreeBet", FreeBetMenuEntry, FreebetMenuNewPageSlideIn, LeavingFreeBetMenu},
    {"DrelmJack", DrelmJackMenuEntry, DrelmJackMenuNewPageSlideIn, LeavingDrelmJackMenu},
};

std::string Game() { return BlackjackGameManager::GetInstance()->gameID; }

struct LastRooms {
  std::string game = "SingleDeck";
};

/// Who comes back here from a machine finds the rooms that he has left.
std::string GameWithRooms() {
  // A game outside the table leaves this untouched: after "Progressive" and then a slot machine
  // the answer is still "Progressive". Before any choice it is "SingleDeck".
  std::string& last = The<LastRooms>().game;
  if (std::ranges::any_of(LOCATIONS_OF_GAMES,
                          [](const auto& row) { return EqualIgnoringCase(row.game, Game()); }))
    last = Game();
  return last;
}

}  // namespace

void RoomsView::Awake() {
  // Also written back to the game manager, whose gameID may still be that of a machine. Set ahead
  // of the base class's Awake, since GetSetup and GetAccessories build on shownGame.
  shownGame = BlackjackGameManager::GetInstance()->gameID = GameWithRooms();
  LobbyView::Awake();
}

// Choosing a machine doesn't outdate the page, as GameWithRooms then still gives the old game;
// choosing another table game does.
bool RoomsView::IsOutdated() const { return GameWithRooms() != shownGame; }

LobbyView::Setup RoomsView::GetSetup() const {
  // For "FreeBet" the menu is "FreeBetRoomMenu", and the entry locations become FreeBetMenuEntry,
  // then RoomMenuEntry.
  Setup setup{shownGame + "RoomMenu",
              HUDElementType::XP,
              {RoomMenuEntry},
              {RoomMenuNewPageSlideIn},
              {LeavingRoomMenu}};
  for (const auto& own : LOCATIONS_OF_GAMES) {
    if (own.game != shownGame) continue;
    setup.entry = {own.entry, RoomMenuEntry};
    setup.pageTurned = {own.pageTurned, RoomMenuNewPageSlideIn};
    setup.leaving = {own.leaving, LeavingRoomMenu};
  }
  return setup;
}

std::string RoomsView::GetDisplayName() const { return Localized("VIEW_ROOMS_NAME"); }

/// The transition to the table shows the game's logo.
std::vector<std::string> RoomsView::GetAccessories() const {
  std::vector<std::string> bundles = LobbyView::GetAccessories();
  bundles.push_back(BlackJackConfig::GetBundleForGameCard(shownGame));
  return bundles;
}

void RoomsView::OnViewWillAppear() {
  RefreshJackpots();
  LobbyView::OnViewWillAppear();
  // PlayClosingAnimation needs this besides launchCard, which a tap sets even if it leads to no
  // table.
  EventManager::TransitionToGame.Subscribe(*this, [this] { isEnteringRoom = true; });
}

FrameTask RoomsView::PlayOpeningAnimation() {
  co_await LobbyView::PlayOpeningAnimation();
  co_await DrainSuppressionQueue();
  co_await coVisitAll(GetSetup().entry);
}

FrameTask RoomsView::PlayClosingAnimation() {
  co_await NextFrame();
  if (launchCard && isEnteringRoom) {
    GameLaunch::PlaySpinSound();
    co_return FlipCard(launchCard);
  }
  co_await LobbyView::PlayClosingAnimation();
}

}  // namespace Velmora
