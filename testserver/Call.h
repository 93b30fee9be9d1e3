#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/value/DateTime.h"
#include "engine/web/HttpClient.h"
#include "testserver/Accounts.h"

namespace Velmora::ServerSide {

class Casino;

constexpr int BAD_REQUEST = 400, UNAUTHORIZED = 401, FORBIDDEN = 403, NOT_FOUND = 404, CONFLICT = 409;

/// So much too early is still in time: the game knows the server's clock only to the second.
inline const TimeSpan CLOCK_GRACE = TimeSpan::FromSeconds(2);

/// Thrown by whoever won't do what a request asks. Nothing that it has changed of the player is kept.
struct Refusal {
  int status;
  std::string message;
  const char* flag = nullptr;   ///< is true in the answer: one of the game's reasons to stop
  bool isForThePlayer = false;  ///< the game shows the message
};

enum class Currency { Credits = 1, Experience = 2, Loyalty = 3 };

/// What a request has changed, for the `Common` block of its answer.
struct News {
  Json deltas = Json::List();
  /// They stand in the block under their keys, in place of what is always there.
  Json events = Json::Object();
  void Describe(ModelTable& table);
};

/// A finished swing, a video poker draw or a paid spin.
struct Round {
  enum Kind { Swing, Draw, Spin } kind;
  std::string game;
  /// The stakes, and what it has brought beyond them; a loss is below 0.
  Decimal wagered, won;
  Decimal experience;
  const char* reason;  ///< of the deltas
};

/// A piece of a path or a value of a query, with letters in place of "%41".
std::string Unescaped(std::string_view text);

/// One request under way.
struct Call {
  Casino& casino;
  const HttpRequest& request;
  std::string address;  ///< the server's own; never to be kept, since the port can change
  DateTime now;
  Json body;
  /// What stands in the path for each "{name}" of the route.
  std::map<std::string, std::string> parameters;
  Account account;
  Player& player = account.player;
  News news;

  /// Empty when it is absent.
  std::string Query(std::string_view name) const;
  /// Of a name that may be there several times.
  std::vector<std::string> Queries(std::string_view name) const;
  std::string Header(std::string_view name) const;
  /// The game doesn't know whether its last move has come through.
  bool AsksForLostAnswer() const { return !Header("X-Lost-Answer").empty(); }

  /// Changes a balance, with a delta that says why: a name of the game's `DeltaReason`.
  void Pay(Currency currency, Decimal amount, const char* reason, Json hand = {});
  /// Tells all areas; one of them pays the experience.
  void EndRound(Round round);
  /// An answer that offers a bonus game may never be acknowledged, and comes again with all its news. What
  /// must be told only once waits for the next round then.
  bool OffersBonusGame() const { return news.events["BonusGameEvent"].HasValue(); }

  Json Balances() const;
  /// The block that most answers carry: what there is now, and the news.
  Json Common();
};

}  // namespace Velmora::ServerSide
