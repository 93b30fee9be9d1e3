/*
 * Gives the areas what they need while they answer a request: the decoded path and query, the
 * headers, and the ways to change balances. Pay changes the player and notes a delta in the news,
 * EndRound passes a finished round through the casino's hooks, and Common gathers the outcome into
 * the answer's block.
 */
#include "testserver/Call.h"

#include <charconv>

#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "testserver/Casino.h"

namespace Velmora::ServerSide {

void News::Describe(ModelTable& table) { MODEL_FIELDS(table, deltas, events); }

std::string Unescaped(std::string_view text) {
  std::string plain;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned char letter = 0;
    const char* digits = text.data() + i + 1;
    // Both digits must be there and be hexadecimal: "%41" becomes "A", while "%4" and "%zz" stay
    // as they are.
    const bool isEscape = text[i] == '%' && i + 2 < text.size() &&
                          std::from_chars(digits, digits + 2, letter, 16).ptr == digits + 2;
    plain += isEscape ? char(letter) : text[i];
    if (isEscape) i += 2;
  }
  return plain;
}

std::string Call::Query(std::string_view name) const {
  const std::vector<std::string> values = Queries(name);
  return values.empty() ? "" : values.front();
}

std::vector<std::string> Call::Queries(std::string_view name) const {
  std::vector<std::string> values;
  const std::string query = UrlParts::Parse(request.url).value_or(UrlParts()).query;
  for (const std::string_view pair : Split(query, "&")) {
    // The equals sign must follow at once, or "bet" would also find "betLine=5".
    if (pair.starts_with(name) && pair.substr(name.size()).starts_with('='))
      values.push_back(Unescaped(pair.substr(name.size() + 1)));
  }
  return values;
}

std::string Call::Header(std::string_view name) const {
  const std::string* value = request.headers.Find(name);
  return value ? *value : "";
}

void Call::Pay(Currency currency, Decimal amount, const char* reason, Json hand) {
  // The currencies count from 1, so place 0 is never used.
  Decimal* const balances[] = {nullptr, &player.credits, &player.experience, &player.loyalty};
  *balances[int(currency)] += amount;
  Json& delta = news.deltas.Add(
      Json::Object({{"Amount", ToJson(amount)}, {"CurrencyType", int(currency)}, {"Reason", reason}}));
  if (hand.HasValue()) delta.Set("AssociatedHand", std::move(hand));
}

void Call::EndRound(Round round) {
  // The first listeners may change the round; the second ones get it as those have left it.
  casino.roundEnds.Tell(*this, round);
  casino.roundEnded.Tell(*this, round);
}

Json Call::Balances() const {
  return Json::Object({{"Credits", ToJson(player.credits)},
                       {"Experience", ToJson(player.experience)},
                       {"Loyalty", ToJson(player.loyalty)},
                       {"Deltas", news.deltas}});
}

Json Call::Common() {
  // The balances are read before the listeners run. The events are set last, so that they replace
  // what a listener has put under the same key.
  Json common = Json::Object({{"Balances", Balances()}});
  casino.common.Tell(*this, common);
  for (const auto [key, event] : news.events.Members()) common.Set(key, event);
  return common;
}

}  // namespace Velmora::ServerSide
