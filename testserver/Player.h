#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/value/Decimal.h"
#include "engine/value/Json.h"
#include "testserver/Swing.h"

namespace Velmora::ServerSide {

enum class Currency { Credits = 1, Experience = 2, Loyalty = 3 };

/// What the server knows of a player, and what the request under way changes of it.
struct Player {
  /// What one request has changed.
  struct News {
    Json deltas = Json::List();
    bool coinWasFull = false, levelIsNew = false;
    Decimal barPaid;
    void Describe(ModelTable& table);
  };
  /// A round that the player has not acknowledged yet, and the news of its last answer, should it be lost.
  struct Table {
    Swing::Record swing;
    News news;
    void Describe(ModelTable& table);
  };

  Decimal credits = 5000, experience, loyalty;
  /// Parts of the coin that play fills, and of the bar that the coins fill.
  Decimal coin, bar;
  bool termsAccepted = false;
  std::map<std::string, Table> tables;  ///< by room
  News news;                            ///< of the request under way
  void Describe(ModelTable& table);

  int Level() const;
  Json LevelInfo() const;
  bool SideSeatsAreOpen() const;

  void Add(const Payment& payment);
  /// Experience for what was wagered, and now and then a level or loyalty points.
  void Reward(Decimal wagered);
  Json Balances() const;
  /// The block that most answers carry: what there is now, and the news.
  Json Common() const;

  static Json Unlockables();
  static int FinalLevel();

 private:
  void Change(Currency currency, Decimal amount, int reason, Json hand = nullptr);
};

}  // namespace Velmora::ServerSide
