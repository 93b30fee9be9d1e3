#pragma once
#include <deque>
#include <map>

#include "tests/game/restless/Road.h"
#include "tests/game/restless/Troubles.h"
#include "tests/game/restless/WatchedPlayer.h"

namespace Velmora {

/// Walks a road to its end, which must be as if no trouble had struck.
class Walker : public WatchedPlayer {
 public:
  /// The trouble strikes the request of that name. Without one the walk is clean.
  explicit Walker(const Road& road, const Trouble* trouble = nullptr, std::string struckRequest = "");

  void Walk();
  /// All that he sent on his way, numbered: "singledeckblackjack/1/Deal #1".
  const std::vector<std::string>& Requests() const { return requests; }
  static bool IsForFile(std::string_view request) { return request.starts_with("content/"); }

  // For what a road does besides pressing buttons
  /// Until the server has these balances for him.
  bool Seek(std::string_view buttons, Decimal chips, Decimal points);
  /// At most once in so many seconds.
  bool IsTimeAgain(double seconds);

 private:
  void TestBody() override {}
  void Listen() override;
  void Overhear(const HttpRequest& request) override;
  bool IsExplained(const std::string& error) const override;
  void Complain(const std::string& what) override;
  void Wait(double seconds) override;
  /// Closes what is before him, as somebody who wants nothing from it.
  bool Answers() override;
  void PlaysOn() override;

  bool IsFine() const { return complaint.empty(); }
  void Rig();
  void Step(std::string_view buttons);
  void Rest();
  void GoToPlace();
  void Do(Trouble::Deed deed);
  /// Whatever a meter counts up is heard, too.
  void ExpectToHearPrizes();
  void ExpectAllIsWell();
  bool HasGot(Decimal chips, Decimal points);
  bool HasAll() { return HasGot(road.chips, road.points); }
  bool IsCutOff() const { return faults.empty() && UtcNow() < onlineAt; }
  /// An empty answer leaves out what the game would have to know; the next start tells it.
  bool IsToldNothing() const;

  const Road& road;
  const Trouble* const trouble;
  const std::string struckRequest;

  std::string complaint;
  std::vector<std::string> requests;
  std::map<std::string, int> counts;
  bool isCounting = false, hasStruck = false;
  std::deque<Fault> faults;  ///< still to come
  Trouble::Deed deed = Trouble::Nothing;
  DateTime deedAt, noticedAt, onlineAt;
  DateTime busyAt, nextTime;
  int pressesInVain = 0;
  /// What the meters showed in the last frame; nothing while he doesn't see them.
  Decimal shownBefore;
  /// When they rose, until he has had time to hear why.
  std::optional<double> risenAt;
};

}  // namespace Velmora
