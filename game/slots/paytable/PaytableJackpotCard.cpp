/*
 * Holds the prizes of each machine and writes them into a paytable card. SetGame looks up the
 * table by game name and pairs its rows with the card's entries by position; Fill then gives each
 * entry its face and values. The pictures are not drawn here: the dialog reads the faces
 * afterwards and copies the symbols in.
 */
#include "game/slots/paytable/PaytableJackpotCard.h"

#include <array>
#include <map>

#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/slots/paytable/PaytableDialog.h"

namespace Velmora {
namespace {

constexpr float VALUE_SPACING = 60;

// Prizes left out at the end of a row become 0, so {250, 75, 20} pays nothing for two in a row,
// and {} nothing at all.
struct Row {
  const char* face;
  /// In bets for a line: for five, four, three and two in a row; 0 where that pays nothing.
  std::array<int, 4> pays;
};
using Table = std::vector<Row>;

// clang-format off
const Table JUNGLE = {
    {"Wild", {500, 150, 40}}, {"Major1", {400, 100, 25}}, {"Major2", {400, 100, 25}}, {"Major3", {250, 75, 20}},
    {"Major4", {250, 75, 20}}, {"Minor1", {100, 25, 5}}, {"Minor2", {80, 20, 5}}, {"Minor3", {80, 20, 5}},
    {"Minor4", {80, 20, 5}}, {"Minor5", {80, 20, 5}}, {"Minor6", {80, 20, 5}}};
const Table FRONTIER = {
    {"Wild", {1000, 150, 40, 2}}, {"Major1", {500, 100, 30, 2}}, {"Major2", {400, 75, 25, 2}},
    {"Major3", {300, 60, 20}}, {"Major4", {200, 50, 10}},
    {"Minor1", {50, 20, 2}}, {"Minor2", {50, 20, 2}}, {"Minor3", {50, 20, 2}}, {"Minor4", {50, 20, 2}}};

// Games with the same prizes share a table. The order of rows matters, since the first row goes to
// the card's first entry, whatever that entry showed before.
const std::map<std::string_view, Table> TABLES = {
    {"Rizazed", JUNGLE}, {"Rizazed2", JUNGLE},
    {"Rurezozu", FRONTIER}, {"Tarnhold", FRONTIER}, {"Dunecrest", FRONTIER},
    {"Portenna", {
        {"Wild", {2000, 200, 50, 2}}, {"Major1", {500, 75, 25, 2}}, {"Major2", {400, 60, 20}},
        {"Major3", {300, 50, 15}}, {"Major4", {150, 30, 10}},
        {"Minor1", {50, 20, 2}}, {"Minor2", {50, 20, 2}}, {"Minor3", {50, 20, 2}}, {"Minor4", {50, 20, 2}}}},
    {"Ombrea", {
        {"Wild", {2000, 200, 50, 2}}, {"Major1", {500, 75, 25, 2}}, {"Major2", {400, 60, 20}},
        {"Major3", {300, 50, 15}}, {"Major4", {150, 30, 10}}, {"Major5", {150, 30, 10}},
        {"Minor1", {50, 15, 2}}, {"Minor2", {50, 15, 2}}, {"Minor3", {50, 15, 2}}, {"Minor4", {50, 15, 2}}}},
    {"Saltmarrow", {
        {"Wild", {}}, {"Major1", {500, 75, 25}}, {"Major2", {400, 60, 20}},
        {"Major3", {300, 50, 15}}, {"Major4", {200, 40, 10}},
        {"Minor1", {50, 20, 2}}, {"Minor2", {50, 20, 2}}, {"Minor3", {50, 20, 2}}, {"Minor4", {50, 20, 2}}}},
    {"Spinkettle", {
        {"Wild", {2000, 250, 50, 5}}, {"Major1", {1000, 200, 40, 2}}, {"Major2", {400, 75, 25}},
        {"Major3", {400, 75, 25}}, {"Med1", {200, 40, 10}}, {"Med2", {200, 40, 10}}, {"Med3", {200, 40, 10}},
        {"Minor1", {60, 20, 5}}, {"Minor2", {60, 20, 5}}, {"Minor3", {60, 20, 5}}}}};
// clang-format on

void Fill(Ref<SceneObject> entry, const Row& row) {
  entry->FirstBelow<PaytableSymbol>(Inactive::Include)->face = row.face;
  // Each prize of 0 moves the values by half a spacing: one zero gives a height of -30, two give
  // -60, and the four of an empty row -120.
  const Ref<SceneObject> values = entry->Find("Values");
  // What does pay stands in the middle.
  values->SetLocalY(-VALUE_SPACING / 2 * float(std::ranges::count(row.pays, 0)));
  // The children of "Values" must stand in the order of pays, from five in a row down to two. The
  // smaller count limits the loop, so a template with three values leaves out the prize for two.
  for (std::size_t i = 0; i < std::min(values->ChildCount(), row.pays.size()); ++i) {
    // Hidden rather than removed, so a later call with another game can show it again.
    values->Child(i)->SetActive(row.pays[i] > 0);
    values->Child(i)->Find<RichText>("Value")->text = Util::formatNumber(row.pays[i]);
  }
}

}  // namespace

void PaytableJackpotCard::SetGame(std::string_view gameName) {
  const auto table = TABLES.find(gameName);
  // A game without a table leaves the card as its template made it.
  if (table == TABLES.end()) return;
  const auto entries = Object()->AllBelow<PaytableJackpotEntry>(Inactive::Include);
  // Surplus entries keep their contents and surplus rows are not shown: a card of nine entries
  // takes only the first nine of the jungle's eleven rows.
  for (std::size_t i = 0; i < std::min(entries.size(), table->second.size()); ++i)
    Fill(entries[i]->Object(), table->second[i]);
}

}  // namespace Velmora
