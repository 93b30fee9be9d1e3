#pragma once
#include <set>

#include "tests/game/restless/Mischief.h"
#include "tests/support/GameTest.h"

namespace Velmora {

class SubViewController;

/// Plays the whole game while things go wrong around it. Whatever error it logs must have its explanation, no
/// claim is paid twice, and he finds home from wherever he is.
class WatchedPlayer : public GameTest {
 public:
  /// From outside, for those who want to see him play for longer.
  static int Setting(const char* name, int usual);
  static DateTime In(double seconds);
  /// Into the log, when there is one.
  static void Tell(std::string_view what);
  static std::string PathIn(const HttpRequest& request);

  static Ref<SubViewController> Page();
  bool IsAskedSomething() const;
  bool SeesTheMeters() const { return Page() && CanTap("TOPNAV_BTN_Buy"); }
  bool IsAtHome() const { return Has("HomeView") && !IsAskedSomething() && SeesTheMeters(); }

  /// Presses the first of these buttons, "Stand|Deal", that a finger reaches just now.
  bool Press(std::string_view buttons);
  /// By the back key and by whatever a dialog or a game in progress asks for.
  bool GoesHome(double withinSeconds);

 protected:
  /// From the next launch on.
  void Watch();
  /// Called for each new run of the game, and for each request that leaves.
  virtual void Listen();
  virtual void Overhear(const HttpRequest& request);
  virtual bool IsExplained(const std::string& error) const { return mischief.Explains(error); }
  virtual void Complain(const std::string& what) { ADD_FAILURE() << what; }

  /// From there by the lower bar.
  bool OpensAPage(std::string_view button, double withinSeconds);
  virtual void Wait(double seconds) { Seconds(seconds); }
  /// One step towards being rid of a dialog or a question. Answers whether there was any.
  virtual bool Answers() = 0;
  /// Some games are left only when they have been played.
  virtual void PlaysOn() = 0;

  /// Strikes the request that is leaving.
  void Strike(const HttpRequest& request, const Fault& fault);

  static std::string Balances(Decimal chips, Decimal points);
  /// What the meters say, the game, and the server.
  static std::string Shown(Decimal onTheFelt = 0);
  static std::string Known();
  std::string Kept();
  /// Whenever they have changed.
  void TellBalances();

  Mischief mischief;

 private:
  void ExpectANewClaim(const std::string& meter, int id);

  /// The server has been asked to link his account, and no session has begun since then.
  bool isLinking = false;
  std::string toldBalances;
  std::set<std::string> redeemed;
  std::set<std::pair<std::string, int>> claimed;
};

}  // namespace Velmora
