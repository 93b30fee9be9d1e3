/*
 * Reads numbers, vectors and colours from text, lays out JSON, finds an XML child by an attribute
 * and checks the form of an email address. The vector and colour readers share ReadNumber, whose
 * empty result travels up until the caller's fallback takes its place. The email check cuts the
 * address in two and gives each side to its own helper. Nothing is kept between calls.
 */
#include "game/framework/text/TextParsing.h"

#include <optional>

#include "engine/value/Decimal.h"
#include "engine/value/Text.h"
#include "engine/value/Xml.h"
#include "engine/value/json/Json.h"

namespace Velmora {
namespace {

/// The longest address that mail servers take.
constexpr std::size_t LONGEST_EMAIL = 254;

std::optional<float> ReadNumber(std::string_view text) {
  const std::optional<Decimal> number = Decimal::Parse(text);
  return number ? std::optional(float(*number)) : std::nullopt;
}

bool IsBlank(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetterOrDigit(char c) { return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
template <class Test>
bool All(std::string_view text, const Test& test) {
  return std::all_of(text.begin(), text.end(), test);
}

/// What stands before the "@".
bool IsMailbox(std::string_view name) {
  // A quoted name may hold anything but another quote. An empty pair of quotes is too short for
  // this branch and fails below on its first character.
  if (name.size() > 2 && name.starts_with('"') && name.ends_with('"'))
    return name.substr(1, name.size() - 2).find('"') == name.npos;
  if (name.empty() || !IsLetterOrDigit(name.front()) || !IsLetterOrDigit(name.back())) return false;
  return !Contains(name, "..") && All(name, [](char c) {
    return IsLetterOrDigit(c) || std::string_view("._-!#$%&'*+/=?^`{}|~").find(c) != std::string_view::npos;
  });
}

/// "[192.168.0.1]"
bool IsAddressLiteral(std::string_view domain) {
  if (!domain.starts_with('[') || !domain.ends_with(']')) return false;
  // Cuts off the brackets, then wants four groups of one to three digits.
  const auto groups = Split(domain.substr(1, domain.size() - 2), ".");
  return groups.size() == 4 && std::all_of(groups.begin(), groups.end(), [](std::string_view group) {
           return !group.empty() && group.size() <= 3 && All(group, IsDigit);
         });
}

bool IsDomain(std::string_view domain) {
  auto labels = Split(domain, ".");
  // The ending has its own rule, so it is taken off before the other labels are checked.
  // "example.com" leaves "example"; "localhost" leaves nothing and is refused. Relies on Split
  // returning at least one part, even for an empty domain.
  const std::string_view last = labels.back();
  labels.pop_back();
  return !labels.empty() && last.size() >= 2 && last.size() <= 17 && All(last, IsLetterOrDigit) &&
         std::all_of(labels.begin(), labels.end(), [](std::string_view label) {
           return !label.empty() && IsLetterOrDigit(label.front()) &&
                  All(label, [](char c) { return IsLetterOrDigit(c) || c == '-' || c == '_'; });
         });
}

}  // namespace

std::vector<float> NumbersIn(std::string_view text) {
  if (text.starts_with('(') && text.ends_with(')')) text = text.substr(1, text.size() - 2);
  std::vector<float> numbers;
  for (const std::string_view part : Split(text, ",")) {
    const std::optional<float> number = ReadNumber(part);
    // One bad part discards them all. If it were skipped, "(1, x, 3)" would have two numbers left
    // and pass for a Vector2.
    if (!number) return {};
    numbers.push_back(*number);
  }
  return numbers;
}

Vector2 EngineJsonParsingExtensions::GetVector2(const Json& object, std::string_view field,
                                                Vector2 fallback) {
  const std::vector<float> numbers = NumbersIn(object[field].Text());
  // The count must match exactly: three numbers also give the fallback.
  return numbers.size() == 2 ? Vector2(numbers[0], numbers[1]) : fallback;
}

Vector3 EngineJsonParsingExtensions::GetVector3(const Json& object, std::string_view field,
                                                Vector3 fallback) {
  const std::vector<float> numbers = NumbersIn(object[field].Text());
  return numbers.size() == 3 ? Vector3(numbers[0], numbers[1], numbers[2]) : fallback;
}

Color EngineJsonParsingExtensions::GetColor(const Json& object, std::string_view field, Color fallback) {
  const auto channel = [&](const char* ending) {
    return ReadNumber(object[std::string(field) + ending].Text());
  };
  const auto r = channel("_r"), g = channel("_g"), b = channel("_b"), a = channel("_a");
  // All four are needed; a colour without its alpha is the fallback, not an opaque one.
  return r && g && b && a ? Color(*r, *g, *b, *a) : fallback;
}

std::string JSonPrettyPrinter::Pretty(std::string_view json) {
  std::string text;
  std::size_t depth = 0;
  const auto newLine = [&] { text.append("\n").append(depth, '\t'); };

  for (std::size_t i = 0; i < json.size(); ++i) {
    const char c = json[i];
    if (c == '"') {
      // Strings are copied whole, so that braces, commas and blanks within them aren't taken for
      // structure. A backslash skips the character after it, so an escaped quote doesn't end the
      // string. Without a closing quote the rest of the text is copied and the loop ends.
      std::size_t end = i + 1;
      while (end < json.size() && json[end] != '"') end += json[end] == '\\' ? 2 : 1;
      text += json.substr(i, end + 1 - i);
      i = end;
    } else if (c == '{' || c == '[') {
      text += c;
      ++depth;
      // Looks past blanks for a closing bracket, so that "{ }" comes out as "{}" on one line.
      const std::size_t next = json.find_first_not_of(" \t\r\n", i + 1);
      if (next != json.npos && json[next] != '}' && json[next] != ']') newLine();
    } else if (c == '}' || c == ']') {
      // The depth is unsigned: without this check a surplus closing bracket would wrap it round to
      // a huge number of tabs.
      if (depth > 0) --depth;
      // An opening bracket at the end means nothing was written since, so the pair stays together.
      if (!text.ends_with('{') && !text.ends_with('[')) newLine();
      text += c;
    } else if (c == ',') {
      text += c;
      newLine();
    } else if (!IsBlank(c)) {
      text += c;
      if (c == ':') text += ' ';
    }
  }
  return text;
}

XmlElement XmlUtils::FindChildElementByAndroidName(const XmlElement& parent, std::string_view androidName) {
  // Resolves the prefix to its namespace once, from the parent, and matches the children's
  // attributes by that. Without a match the result is an empty element.
  const std::string space = parent.Namespace("android");
  for (const XmlElement& child : parent.Children()) {
    if (child.AttributeIn(space, "name") == androidName) return child;
  }
  return {};
}

bool RegexUtilities::IsValidEmail(std::string_view email) {
  // The last "@" divides the address, since a quoted mailbox may contain one itself.
  const std::size_t at = email.rfind('@');
  if (at == email.npos || email.size() > LONGEST_EMAIL) return false;
  const std::string_view domain = email.substr(at + 1);
  return IsMailbox(email.substr(0, at)) && (IsDomain(domain) || IsAddressLiteral(domain));
}

}  // namespace Velmora
