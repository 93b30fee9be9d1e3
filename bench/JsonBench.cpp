/*
 * Times the way of a large JSON answer: text to a Json tree, text through the tree to typed
 * models, and tree back to text. The structs name their fields in Describe for the conversion to
 * models. Answer builds the text that the three benchmarks share, outside their timed loops, so
 * that only parsing, converting or writing is measured.
 */
#include <benchmark/benchmark.h>

#include "engine/value/Decimal.h"
#include "engine/value/json/ModelTable.h"

namespace Velmora {
namespace {

struct HandAddress {
  int seatId = 0, handId = 0;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, seatId, handId); }
};
struct Delta {
  Decimal amount;
  int currencyType = 0, reason = 0;
  HandAddress associatedHand;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, amount, currencyType, reason, associatedHand); }
};
struct Balances {
  Decimal credits, loyalty;
  std::vector<Delta> deltas;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, credits, loyalty, deltas); }
};
struct Card {
  int rank = 0, suit = 0;
  bool isFaceUp = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, rank, suit, isFaceUp); }
};
struct Hand {
  HandAddress handAddress;
  bool isLoyaltyAvailable = false;
  std::string statusText;
  std::vector<Card> cards;
  Balances balances;
  // Answer sends null here for each hand, so the conversion also meets an optional without a
  // number.
  std::optional<int> nextLoyaltyTimerCollect;
  void Describe(ModelTable& table) {
    MODEL_FIELDS(table, handAddress, isLoyaltyAvailable, statusText, cards, balances,
                 nextLoyaltyTimerCollect);
  }
};
struct Table {
  std::string roomId;
  std::vector<Hand> hands;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, roomId, hands); }
};

/// A game answer of some 200 KB: hands, cards and balances as the server sends them.
std::string Answer() {
  Json hands = Json::List();
  for (int i = 0; i < 500; ++i) {
    const Json address = Json::Object({{"SeatId", i % 7}, {"HandId", i}});
    // The amount is handed over as text rather than as a double: i = 3 gives 75.50, here with
    // currency type 1 and reason 3.
    const Json delta = Json::Object({{"Amount", Json::Number(std::to_string(i * 25) + ".50")},
                                     {"CurrencyType", 1 + i % 3},
                                     {"Reason", i % 28},
                                     {"AssociatedHand", address}});
    hands.Add(Json::Object({
        {"HandAddress", address},
        {"IsLoyaltyAvailable", i % 2 == 0},
        {"StatusText", "Waiting for the player"},
        {"Cards", Json::List({Json::Object({{"Rank", i % 13}, {"Suit", i % 4}, {"IsFaceUp", true}}),
                              Json::Object({{"Rank", i % 11}, {"Suit", i % 3}, {"IsFaceUp", false}})})},
        {"Balances",
         Json::Object({{"Credits", 1234567 + i}, {"Loyalty", 12.5}, {"Deltas", Json::List({delta})}})},
        {"NextLoyaltyTimerCollect", nullptr},
    }));
  }
  return Json::Object({{"RoomId", "Corvel"}, {"Hands", hands}}).Write();
}

void JsonAnswerToTree(benchmark::State& state) {
  const std::string text = Answer();
  for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(text));
  // The bytes of all passes together, from which the library works out a rate per second.
  state.SetBytesProcessed(std::int64_t(state.iterations() * text.size()));
}
BENCHMARK(JsonAnswerToTree);

// Parses anew in each pass, so its time includes that of JsonAnswerToTree; the gap between the two
// is the share of filling the models.
void JsonAnswerToModels(benchmark::State& state) {
  const std::string text = Answer();
  for (auto _ : state) benchmark::DoNotOptimize(As<Table>(Json::Parse(text)));
  state.SetBytesProcessed(std::int64_t(state.iterations() * text.size()));
}
BENCHMARK(JsonAnswerToModels);

void JsonTreeToText(benchmark::State& state) {
  const Json tree = Json::Parse(Answer());
  std::size_t size = 0;
  // Keeps the last size for the byte count below. The tree doesn't change between passes, so that
  // size holds for each of them.
  for (auto _ : state) benchmark::DoNotOptimize(size = tree.Write().size());
  state.SetBytesProcessed(std::int64_t(state.iterations() * size));
}
BENCHMARK(JsonTreeToText);

}  // namespace
}  // namespace Velmora
