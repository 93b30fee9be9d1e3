/*
 * Drives the game as a player would: it enters a table, drags chips, taps buttons and waits until
 * the table has come to rest. SitDown or WalkIn must come first, because they set `table`, through
 * which the other steps find seats, chips and state. A swing then runs through Bet, Deal and Moves
 * to ChipsAtRest. Things standing in the 3D scene are touched by projecting them through the
 * table's own camera, so the camera has to be still by then.
 */
#include "tests/game/table/TableTest.h"

#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/ChipController.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/CardList.h"
#include "game/ui/RaycastManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/CountObjects.h"

namespace Velmora {
namespace {

Vector2 OnScreen(Ref<BlackjackSubView> table, Ref<SceneObject> object) {
  return table->cameraController->sceneCamera->WorldToScreen(object->WorldPosition()).XY();
}

std::string Ranks(Ref<CardList> hand) {
  std::vector<std::string> ranks;
  // The rank is the index into the string: 1 is the ace, 10 is T and 13 is K. Index 0 is kept for
  // a card that lies face down.
  for (const auto& card : hand->cardList)
    ranks.emplace_back(1, "?A23456789TJQK"[card->IsFaceDown() ? 0 : card->Rank()]);
  return Join(ranks, " ");
}

}  // namespace

void TableTest::SitDown(Newcomer player, std::string room, std::string game) {
  // Both names are kept so that Enter can find the way back to the same table after a restart.
  gameName = std::move(game);
  roomName = std::move(room);
  Start(std::move(player));
  Enter();
}

void TableTest::Enter() {
  const Ref<BlackjackGameManager> games = BlackjackGameManager::GetInstance();
  games->gameID = gameName;
  ASSERT_TRUE(games->SetCurrentRoomByName(roomName, gameName));
  EventManager::OnTransitionToGame(gameName, {}, ViewTransitionType::GAME, false);
  // Looked up anew at each entry, since a restart leaves the old reference pointing to a table
  // that is gone.
  table = Find<BlackjackSubView>();
  Until([&] {
    // During a bonus game the back button may be out of reach, so a game in progress counts as
    // arrived too.
    return table->inputEnabled && (CanTap("BackButton") || table->bonusController->IsBonusGameInProgress());
  });
}

void TableTest::WalkIn(std::string gameCard, std::string roomCard) {
  for (const std::string& card : {gameCard, roomCard}) {
    Find(card);
    Seconds(3);
    // A card that still offers a download has to fetch its content before a tap can lead on.
    if (Contains(TextOf(card), "DOWNLOAD")) Download(card);
    Tap(card);
  }
  table = Find<BlackjackSubView>();
  Until([&] { return table->inputEnabled; });
}

void TableTest::Bet(int chip, int seat) {
  Until([&] { return table->isBetMode; });
  // The points below are taken from the camera's present view. Before its move to the bets has
  // ended, they would miss the chip and the seat.
  Seconds(table->BET_MODE_CAMERA_TRANSITION_INTERVAL);
  const auto& tray = table->chipsController->chipsUI;
  const auto found = std::ranges::find_if(tray, [&](auto one) { return one->amount == chip; });
  ASSERT_NE(found, tray.end()) << "The tray has no chip of " << chip;
  const Vector2 chipPoint = OnScreen(table, (*found)->Object()),
                seatPoint = OnScreen(table, table->handController->players[seat]->Object());
  const Ref<RaycastManager> rays = RaycastManager::GetInstance();
  // The drag only reaches the felt if nothing in the interface lies over either end of it.
  Until([&] { return !rays->Raycast(chipPoint) && !rays->Raycast(seatPoint); });  // the clouds have left them
  Drag(chipPoint, seatPoint);
}

void TableTest::TapSideBet(int seat) {
  TapAt(OnScreen(table, table->themeController->SideBetCircle(table->handController->players[seat]->anchor)));
}

void TableTest::Deal(std::string_view cards) {
  // Without cards nothing is queued here, so swings that a test has queued earlier are used in
  // their order.
  if (!cards.empty()) server.DealNext(cards);
  Tap(table->isBetMode ? "UIBet/Deal" : "UIEnd/Bet");
}

void TableTest::Moves(std::string_view buttons) {
  for (const auto& button : Split(buttons, " ")) {
    // An empty string may come back as one empty piece, so a swing without moves can pass "".
    if (!button.empty()) Tap(button);
  }
}

void TableTest::Play(std::string_view cards, std::string_view buttons) {
  Deal(cards);
  Moves(buttons);
}

void TableTest::UntilAsked() {
  // The end of the swing counts as well, because a blackjack can finish it without a question.
  Until([&] { return table->isGameEnded || CanTap("Stand") || CanTap("InsureDone"); });
  Seconds(0.5);
}

Decimal TableTest::ChipsAtRest(Place place) {
  Until([&] { return table->isGameEnded; }, place);
  // The meter may still be counting when the swing ends, so the sum is taken only once it has
  // settled.
  return SettledChips(place);
}

int TableTest::ObjectsAtRest() {
  Seconds(10);
  return CountObjects();
}

std::string TableTest::CardsOnTable() const {
  std::vector<std::string> places;
  for (const Ref<BlackjackPlayer>& seat : table->handController->players) {
    // Seats without cards are left out, so a place in the text is not a seat's number. The dealer
    // is added even with an empty hand.
    if (seat->cardListController->Count() == 0) continue;
    places.push_back(Ranks(seat->Cards(false)) + (seat->isSplit ? " / " + Ranks(seat->Cards(true)) : ""));
  }
  places.push_back(Ranks(table->handController->dealer->cardListController));
  return Join(places, ", ");
}

}  // namespace Velmora
