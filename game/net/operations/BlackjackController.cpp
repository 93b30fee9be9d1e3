/*
 * Sends the moves of blackjack tables and recognises from the cards whether a move with a lost
 * answer was played. Play passes each move through Read, which notes the table that comes back,
 * and then through Once, which attaches the question to ask when no answer arrives. The note is
 * held by a shared_ptr that the callbacks copy, so it outlives the controller if a call is still
 * under way, and copies of a controller share it.
 */
#include "game/net/operations/BlackjackController.h"

#include "game/net/models/games/BlackjackTables.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {
namespace {

/// What changes with every move: the cards, whose turn it is, and what may be done.
struct Moment {
  // The dealer's hand comes first, then the players' hands seat by seat. Hands without cards are
  // left out.
  std::vector<std::vector<Blackjack::Card>> cards;
  HandAddress activeHand;
  GameActions allowedMoves = GameActions::None;

  /// An empty table.
  Moment() = default;
  // Two moments differ as soon as one card is added: {{K}, {9, 5}} becomes {{K}, {9, 5, 2}} after
  // a hit. A move that deals no card can still show in the active hand or in the allowed moves.
  explicit Moment(const BlackjackGameState& table) {
    Add(table.state.dealerHand);
    for (const Seat& seat : table.state.seats)
      for (const PlayerHand& hand : seat.hands) Add(hand);
    // Without cards the other fields keep their defaults, whatever the server says of them. That
    // makes any empty table equal to Moment(), which Once relies on for a room not seen before.
    if (cards.empty()) return;
    activeHand = table.state.activeHandAddress;
    allowedMoves = table.allowedMoves;
  }
  bool operator==(const Moment&) const = default;

 private:
  void Add(const Blackjack::Hand& hand) {
    if (!hand.cards.empty()) cards.push_back(hand.cards);
  }
};

}  // namespace

template <class TState>
struct BlackjackController<TState>::LastSeen {
  std::string roomId;
  Moment moment;
  /// How often the player has sat down.
  int visits = 0;
};

template <class TState>
BlackjackController<TState>::BlackjackController() : lastSeen(std::make_shared<LastSeen>()) {}

template <class TState>
ServerCall<TState> BlackjackController<TState>::Read(std::string_view roomId, Transaction request) const {
  // The whole note is replaced, so the number of visits has to be carried over. The room is copied
  // into a string because the view may be gone when the answer comes.
  return ServerCall<TState>(request.MustTell({"State"}))
      .Note([lastSeen = lastSeen, room = std::string(roomId)](const std::shared_ptr<TState>& table) {
        *lastSeen = {room, Moment(*table), lastSeen->visits};
      });
}

template <class TState>
template <class T>
ServerCall<T> BlackjackController<TState>::Once(std::string_view roomId, ServerCall<T> move) const {
  // The number of visits is taken when the move is made and compared when the question is
  // answered. If it has grown, the table is handed over as it is and the move isn't sent again.
  return move.template AskFirst<TState>(Read(roomId, Get({roomId, "Recovery"})),
                                        [lastSeen = lastSeen, room = std::string(roomId),
                                         visit = lastSeen->visits](const std::shared_ptr<TState>& now) {
                                          // He has left and come back meanwhile, to a table that knows
                                          // nothing of this move.
                                          if (lastSeen->visits != visit) return now;
                                          // If the last note is of another room, the table is
                                          // compared with an empty one: cards on it then count as
                                          // a change, and no cards mean that the move didn't
                                          // arrive.
                                          const Moment before =
                                              room == lastSeen->roomId ? lastSeen->moment : Moment();
                                          return Moment(*now) == before ? nullptr : now;
                                        });
}

template <class TState>
ServerCall<TState> BlackjackController<TState>::Play(std::string_view roomId, Transaction move) const {
  // Read goes inside, so that the move's own answer is noted as well and the next move is compared
  // with it.
  return Once(roomId, Read(roomId, move.With(Recovery::Blackjack)));
}

template <class TState>
ServerCall<TState> BlackjackController<TState>::GetState(std::string_view roomId) const {
  return Read(roomId, Get({roomId, "State"}));
}
template <class TState>
ServerCall<TState> BlackjackController<TState>::GetRecoveryState(std::string_view roomId) const {
  // Counted when the call is made, not when it is answered. Once asks the same address through
  // Read and not through this function, or each lost answer would look like a new visit.
  ++lastSeen->visits;
  return Read(roomId, Get({roomId, "Recovery"}));
}

template <class TState>
ServerCall<TState> BlackjackController<TState>::Deal(std::string_view roomId,
                                                     const std::vector<Decimal>& wagers,
                                                     const std::vector<Decimal>& sideBets,
                                                     int allowedActiveSeatCount) const {
  // Must come first: front() below has no meaning for an empty list.
  if (wagers.empty()) return Transaction::Refused("a deal needs a bet");
  DealRequest bets{wagers, sideBets};
  if (allowedActiveSeatCount == 0) {
    // The middle seat is the second entry, so a zero is put before it, and only the first entry of
    // each list is used. Wagers of {50} without side bets become {0, 50} and {0, Decimal()}.
    bets = {{0, wagers.front()}, {0, sideBets.empty() ? Decimal() : sideBets.front()}};
  }
  return Play(roomId, Post({roomId, "Deal"}, ToJson(bets)));
}
template <class TState>
ServerCall<TState> BlackjackController<TState>::Hit(std::string_view roomId) const {
  return Play(roomId, Post({roomId, "Hit"}));
}
template <class TState>
ServerCall<TState> BlackjackController<TState>::Stand(std::string_view roomId) const {
  return Play(roomId, Post({roomId, "Stand"}));
}
template <class TState>
ServerCall<TState> BlackjackController<TState>::DoubleDown(std::string_view roomId) const {
  return Play(roomId, Post({roomId, "DoubleDown"}));
}
template <class TState>
ServerCall<TState> BlackjackController<TState>::Split(std::string_view roomId) const {
  return Play(roomId, Post({roomId, "Split"}));
}
template <class TState>
ServerCall<TState> BlackjackController<TState>::Insurance(std::string_view roomId,
                                                          const std::vector<bool>& insuranceAccepted) const {
  return Play(roomId, Post({roomId, "Insurance"}, ToJson(InsuranceRequest{insuranceAccepted})));
}

template <class TState>
ServerCall<ModelWithCommon> BlackjackController<TState>::AcknowledgeSwingResolution(
    std::string_view roomId) const {
  ServerCall<ModelWithCommon> acknowledgement =
      Post({roomId, "AcknowledgeSwingResolution"}).With(Recovery::Blackjack).MustTell({"Common"}).OrNothing();
  // Once the swing is acknowledged, room and cards are forgotten, and the next move is compared
  // with an empty table. The visits stay, since moves under way still compare them.
  return Once(roomId, acknowledgement.Note(
                          [lastSeen = lastSeen](const auto&) { *lastSeen = {.visits = lastSeen->visits}; }));
}

// The templates are defined in this source only, so each kind of table needs a line here and its
// extern twin in the header. Without this one, its users don't link.
template class BlackjackController<SingleDeckGameState>;
template class BlackjackController<FreeBetGameState>;
template class BlackjackController<ProgressiveGameState>;
template class BlackjackController<DrelmJackGameState>;

}  // namespace Velmora
