/*
 * Keeps the table of an enumeration's names and numbers and translates both ways. The constructor
 * reads the source text of the value list in order, and Evaluate works out each given value with
 * the names stored so far. After that the table doesn't change, and Text, Number, Has and Unknown
 * only search it.
 */
#include "engine/value/NamedEnum.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

std::optional<int> ParseNumber(std::string_view text) {
  int base = 10;
  if (text.starts_with('+')) text.remove_prefix(1);
  // "0x1F" is read as 31.
  if (text.starts_with("0x") || text.starts_with("0X")) base = 16, text.remove_prefix(2);
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

}  // namespace

EnumNames::EnumNames(std::string_view type, std::string_view list, bool flags) : type(type), flags(flags) {
  int next = 0;
  for (const std::string_view entry : Split(list, ",")) {
    const std::size_t equals = entry.find('=');
    const std::string_view name = Trim(entry.substr(0, equals));
    if (name.empty()) continue;  // behind a last comma
    const int number = equals == entry.npos ? next : Evaluate(entry.substr(equals + 1));
    values.push_back({std::string(name), number});
    // Counts on from the last value as the language does: "Normal, Fast = 5, Turbo" gives 0, 5 and
    // 6. Adding as unsigned avoids signed overflow behind the largest int.
    next = int(unsigned(number) + 1);
  }
}

std::string EnumNames::Text(int number) const {
  // An exact match comes first, so a named combination or a named zero keeps its own name. Of
  // several names for one number the first wins.
  for (const Value& value : values)
    if (value.number == number) return value.name;
  std::string text;
  int rest = number;
  for (const Value& value : values) {
    // Takes a flag only if all its bits are still left. With Deal = 1, Hit = 2 and Stand = 4, 6
    // becomes "Hit, Stand", but 9 leaves 8 over and is written "9".
    if (!flags || value.number == 0 || (rest & value.number) != value.number) continue;
    text += (text.empty() ? "" : ", ") + value.name;
    rest &= ~value.number;
  }
  return rest == 0 && !text.empty() ? text : std::to_string(number);
}

std::optional<int> EnumNames::Number(std::string_view text) const {
  int all = 0;
  for (const std::string_view piece : Split(text, ",")) {
    const std::string_view word = Trim(piece);
    if (const Value* value = Find(word)) {
      all |= value->number;
    } else if (const auto number = ParseNumber(word)) {
      // Names and numbers may be mixed: "Hit, 4" is 6. An empty piece is neither, so empty text
      // gives none.
      all |= *number;
    } else {
      return std::nullopt;
    }
  }
  return all;
}

std::optional<int> EnumNames::Unknown() const {
  if (flags) return 0;
  const Value* const found = Find("Unknown") ? Find("Unknown") : Find("None");
  return found ? std::optional(found->number) : std::nullopt;
}

bool EnumNames::Has(int number) const {
  return flags || std::ranges::count(values, number, &Value::number) > 0;
}

const EnumNames::Value* EnumNames::Find(std::string_view name) const {
  const Value* found = nullptr;
  for (const Value& value : values) {
    if (value.name == name) return &value;
    // Only remembered, since a later name may match exactly, and that one goes first.
    if (!found && EqualIgnoringCase(value.name, name)) found = &value;
  }
  return found;
}

int EnumNames::Evaluate(std::string_view expression) const {
  int all = 0;
  // `<<` binds tighter than `|`, so the parts are split at `|` first: "1 << 3 | 2" is 8 | 2 = 10.
  for (const std::string_view part : Split(expression, "|")) {
    const auto factors = Split(part, "<<");
    std::optional<int> number = Number(factors[0]);
    for (std::size_t i = 1; number && i < factors.size(); ++i) {
      const auto by = ParseNumber(Trim(factors[i]));
      number = by ? std::optional(int(unsigned(*number) << *by)) : std::nullopt;
    }
    // Any other expression, or a name that isn't defined yet, throws while the table is built.
    if (!number) throw std::logic_error(type + ": can't work out the value " + std::string(expression));
    all |= *number;
  }
  return all;
}

}  // namespace Velmora
