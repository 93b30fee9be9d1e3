/*
 * Compares the paytable a player sees with the machine the test server really plays. The server's
 * machine is caught by a hook during a spin, so a spin has to come before the comparison. Prizes
 * are read back from the dialog's texts and lines from the colours of its grids. The tests run for
 * both machines named at the end.
 */
#include "engine/draw/sprites/Sprite.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/slots/paytable/PaytableDialog.h"
#include "game/slots/paytable/PaytableJackpotCard.h"
#include "game/slots/paytable/PaytablePaylines.h"
#include "tests/game/slots/SlotsTest.h"
#include "testserver/areas/slots/Slots.h"

namespace Velmora {
namespace {

/// The lit row of each reel, from the top.
std::string LineOf(Ref<PaytablePaylineDisplay> grid) {
  // The grid's rows are stored from the bottom up, so the index is turned round: of four rows, the
  // last stored gives "0". A reel with no lit cell, or with two, changes the length and fails the
  // comparison.
  std::string line;
  const std::vector<Ref<SceneObject>> rows = grid->Object()->Find("Rows")->Children();
  for (int reel = 0; reel < 5; ++reel) {
    for (std::size_t height = 0; height < rows.size(); ++height) {
      if (rows[height]->Child(reel)->Get<Sprite>()->color == grid->activeColor)
        line += std::to_string(rows.size() - 1 - height);
    }
  }
  return line;
}

class PaytableTest : public SlotsTest, public testing::WithParamInterface<const char*> {};

TEST_P(PaytableTest, ItShowsThePrizesAndLinesThatTheServerPays) {
  Open(GetParam());
  const ServerSide::SlotMachine* machine = nullptr;
  OnServer<ServerSide::SlotHooks>().spinning.Add(
      [&](ServerSide::Call&, const ServerSide::SlotMachine& played) { machine = &played; });
  Spin();
  TapInPanel("NP-paysButton");
  const Ref<PaytableDialog> dialog = Find<PaytableDialog>();
  Seconds(1);
  // Thirty lines fill a page. Forty leave ten on the last one, and the legend goes beside them.
  EXPECT_EQ(Has("Legend"), machine->Lines() % 30 != 0) << "only a page with few lines has room for it";

  const auto entries = dialog->Object()->AllBelow<PaytableJackpotEntry>();
  EXPECT_EQ(entries.size(), machine->pays.size());
  for (const Ref<PaytableJackpotEntry>& entry : entries) {
    const std::string face = entry->Object()->FirstBelow<PaytableSymbol>()->face;
    // A value that is switched off counts as 0. Separators are removed before reading, since
    // "1,250" would otherwise end at 1.
    std::array<int, 4> shown{};
    for (std::size_t i = 0; const Ref<SceneObject>& value : entry->Object()->Find("Values")->Children())
      shown[i++] = value->IsActive() ? std::stoi(Replace(value->Find<RichText>("Value")->text, ",", "")) : 0;
    // The face gives a position in the page's symbol table, and the same position in the server's
    // list gives the symbol whose prizes are compared.
    const auto number = std::ranges::find(page->symbolsAtIndexPosition, face);
    EXPECT_EQ(shown, machine->pays.at(machine->symbols.at(number - page->symbolsAtIndexPosition.begin())));
  }
  for (const Ref<PaytableSymbol>& symbol : dialog->Object()->AllBelow<PaytableSymbol>())
    EXPECT_TRUE(symbol->Object()->FirstBelow<Sprite>()) << symbol->face;

  std::string lines;
  // Grids have to be numbered from 1 without gaps. Their order counts too, as they are joined with
  // blanks into the form of the server's text.
  for (int number = 0; const auto& grid : dialog->Object()->AllBelow<PaytablePaylineDisplay>()) {
    EXPECT_EQ(grid->PaylineNumber->text, std::to_string(++number));
    lines += (lines.empty() ? "" : " ") + LineOf(grid);
  }
  EXPECT_EQ(lines, machine->paylines);

  for (std::size_t card = 0; card < dialog->cards.size(); ++card) {
    // Turned before each card but the first, so the loop ends on the last card, where the button
    // to go on must be missing.
    if (card > 0) Tap("RightButton");
    Seconds(0.5);
    Picture("paytable_" + machine->name + std::to_string(card));
  }
  EXPECT_FALSE(Has("RightButton"));
  Tap("CloseButton");
  Spin();
}

TEST_P(PaytableTest, ItsLinesAreThereEachTimeItIsOpened) {
  Open(GetParam());
  for (int round = 0; round < 3; ++round) {
    TapInPanel("NP-paysButton");
    Seconds(1);
    const std::vector<Ref<SceneObject>> pages = Find<PaytableDialog>()->cards;
    for (std::size_t turned = 1; turned < pages.size(); ++turned) Tap("RightButton");
    Seconds(0.5);
    // The last card must have its lines and stand in the middle of the view on the later openings
    // as well as the first.
    EXPECT_TRUE(pages.back()->FirstBelow<PaytablePaylines>()) << round;
    EXPECT_NEAR(pages.back()->WorldPosition().x, 0, 1) << round;
    Tap("CloseButton");
    UntilGone("Paytable");
  }
}

TEST_P(PaytableTest, AskedForTwiceItOpensOnce) {
  Open(GetParam());
  page->ShowPaytable();
  // Called again before the first dialog can have appeared. A second one would still be there
  // after the single close.
  page->ShowPaytable();
  Tap("CloseButton");
  Seconds(2);
  EXPECT_FALSE(Shows("Paytable"));
}

INSTANTIATE_TEST_SUITE_P(Machines, PaytableTest, testing::Values("Rurezozu", "Rizazed"));

}  // namespace
}  // namespace Velmora
