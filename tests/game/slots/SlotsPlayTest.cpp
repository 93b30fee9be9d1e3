#include "tests/game/slots/SlotsTest.h"

namespace Velmora {
namespace {

TEST_F(SlotsTest, ASpinStopsOnTheServersSymbolsAndPaysItsLines) {
  Open();
  Picture("slots_open");
  Rig({"AX1 ABD WC4 HPF 23D"});
  Tap("SpinButton");
  Sees("Good Luck...");
  Seconds(0.9);
  Picture("slots_spinning");
  UntilReelsRest();
  EXPECT_EQ(Window(), "AX1 ABD WC4 HPF 23D");
  Sees("Line 2 Pays: 150");
  Seconds(0.7);
  Picture("slots_line");
  ChipsAtRest();
  TapInPanel("NP-betLinePlusButton");
  Seconds(0.5);
  Picture("slots_panel");
}

}  // namespace
}  // namespace Velmora
