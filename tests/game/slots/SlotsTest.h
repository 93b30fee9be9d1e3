#pragma once
#include "game/slots/SlotsSubView.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// The whole game, played at a slot machine:
///
///     TEST_F(SlotsTest, AWinIsPaid) {
///       Open();
///       Spin("A12 A34 A21 1B4 2C3");           // the reels, each from the top; or "HUGE", "FreeSpins" ...
///       EXPECT_EQ(ChipsAtRest(), 5000);
///     }
///
/// testserver/areas/slots/Slots.h tells how spins are rigged. Those that aren't bring nothing.
class SlotsTest : public GameTest {
 public:
  /// Has everything unlocked, and never levels up.
  static Newcomer Regular(Decimal chips = 5000) { return {.level = 30, .chips = chips}; }

  /// Starts the game and goes to the machine, with the lowest bet: 5 for each line.
  void Open(std::string machine = "Rurezozu", Newcomer player = Regular());
  /// To the same machine, from wherever the player is; it may go on with free spins then.
  void Enter();
  Ref<SlotsSubView> page;
  /// It opens by itself at a machine that the player has just come to.
  bool closesPanel = true;

  /// For the next spins, paid or free.
  void Rig(std::vector<std::string> spins);
  /// The next spin, paid or free and whatever its bet, wins so much.
  void RigJackpot(int chips);
  /// Presses the button, and plays until the reels rest.
  void Spin(std::string rigged = "Nothing");
  void UntilReelsRest();
  /// Until the server has been asked for so many spins.
  void UntilSent(std::size_t spins);
  /// A sound whose name ends so is playing.
  bool Hears(std::string_view sound) const;
  /// Opens the bet panel if need be, and taps one of its buttons.
  void TapInPanel(std::string_view button);

  /// Waits until the player can spin and the meter stands, and expects that balance and meter are the
  /// server's.
  Decimal ChipsAtRest(Place place = Place::current());
  /// What the reels show, as it is rigged.
  std::string Window() const;

 private:
  std::string machineName;
};

}  // namespace Velmora
