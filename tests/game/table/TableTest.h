#pragma once
#include "game/table/BlackjackSubView.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// The whole game, played at a blackjack table:
///
///     TEST_F(TableTest, AWinPaysTheBet) {
///       SitDown();
///       Bet(100);
///       Play("TS 9H KD 7C TD", "Stand");       // seat, dealer, seat, dealer's hidden, drawn
///       EXPECT_EQ(ChipsAtRest(), 5100);
///     }
class TableTest : public GameTest {
 public:
  /// From the right, as the server counts them.
  static constexpr int RIGHT = 0, MIDDLE = 1, LEFT = 2;
  /// Has everything unlocked, and never levels up. With one room his tray has chips of 10, 50, 100 and 500.
  static Newcomer Regular(Decimal chips = 5000, int rooms = 1) {
    return {.level = 30, .chips = chips, .rooms = rooms};
  }

  /// Starts the game, and goes to the table.
  void SitDown(Newcomer player = Regular(), std::string room = "corvel", std::string game = "SingleDeck");
  /// To the same table, from wherever the player is, until all of it can be seen and touched.
  void Enter();
  /// From the lobby, by the cards of a game and of one of its rooms.
  void WalkIn(std::string gameCard, std::string roomCard);
  Ref<BlackjackSubView> table;

  /// Drags the tray's chip of that value onto the seat's circle.
  void Bet(int chip, int seat = MIDDLE);
  void TapSideBet(int seat = MIDDLE);
  /// Deals these cards (see `TestServer::DealNext`) for the bets on the felt, or else for the last ones.
  void Deal(std::string_view cards = {});
  /// Taps buttons one after the other: "Split Hit Stand".
  void Moves(std::string_view buttons);
  /// Both. It ends with the last tap, and `ChipsAtRest` waits for the end of the swing.
  void Play(std::string_view cards, std::string_view buttons);
  /// Until a move or insurance can be chosen, or the swing is over.
  void UntilAsked();

  /// Waits for the end of the swing and for the meter, and expects that balance and meter are the server's.
  Decimal ChipsAtRest(Place place = Place::current());
  /// As the table shows them, the seats from the right and the dealer last: "8 3 T / 8 9, A ?".
  std::string CardsOnTable() const;
  /// In the whole scene, once the effects have had time to end.
  int ObjectsAtRest();

 private:
  std::string gameName = "SingleDeck", roomName = "corvel";
};

}  // namespace Velmora
