/*
 * Checks after a normal start that the function members of the port structs, through which parts
 * of the game call each other, have been given a function other than their default.
 */
#include "game/framework/config/BlackJackConfig.h"
#include "game/net/SessionPorts.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using PortsTest = GameTest;

template <class Ports, class Function>
bool IsFilled(Function Ports::* port) {
  // Compares the type of the stored callable with the one in a freshly made Ports. A port
  // therefore counts as filled only if its callable has another type than the default, as a lambda
  // of its own has.
  return (The<Ports>().*port).target_type() != (Ports().*port).target_type();
}

/// One that nobody has filled fails silently.
TEST_F(PortsTest, AfterTheStartSomebodyAnswersEachOfThem) {
  Start({});
  EXPECT_TRUE(IsFilled(&SessionPorts::appRefresh));
  EXPECT_TRUE(IsFilled(&SessionPorts::accountSync));
  EXPECT_TRUE(IsFilled(&SessionPorts::hasStripState));
  EXPECT_TRUE(IsFilled(&SessionPorts::processNewStripState));
  EXPECT_TRUE(IsFilled(&SessionPorts::isLoggedInToFacebook));
  EXPECT_TRUE(IsFilled(&SessionPorts::prepAuthToUseApple));
  EXPECT_TRUE(IsFilled(&RoomTakeOvers::bundleOf));
}

}  // namespace
}  // namespace Velmora
