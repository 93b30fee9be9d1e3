#pragma once
#include <concepts>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"
#include "engine/value/Text.h"

namespace Velmora {

// Everything is written as in English of the United States, whatever the device's language is.

/// By a pattern: "#,##0" 1,234,567; "0.00" 12.50; "#,##0,, M" whole millions; "#,#" nothing for 0; "0%";
/// "+0;-0;none" for above, below and at zero. Halves are rounded away from zero. Also the short names "N2",
/// "F1", "D4", "C" ($1.99) and "P0".
std::string NumberText(const Decimal& number, std::string_view pattern);

/// What can be put into a format.
class FormatValue {
 public:
  FormatValue(std::string_view text) : value(std::string(text)) {}
  FormatValue(const std::string& text) : value(text) {}
  FormatValue(const char* text) : value(std::string(text ? text : "")) {}
  template <std::same_as<bool> T>
  FormatValue(T flag) : value(std::string(flag ? "True" : "False")) {}
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  FormatValue(T number) : value(Decimal(number)) {}
  FormatValue(float number) : value(number) {}
  FormatValue(double number) : value(number) {}
  FormatValue(const Decimal& number) : value(number) {}
  FormatValue(const DateTime& time) : value(time) {}
  FormatValue(TimeSpan span) : value(span.Text()) {}
  template <NamedEnum E>
  FormatValue(E member) : value(NameOf(member)) {}

  std::string Text(std::string_view pattern) const;

 private:
  std::variant<std::string, Decimal, float, double, DateTime> value;
};

/// Puts values into "{0} of {1:#,##0}". A number behind a comma is the least width, "{0,5}"; "{{" is a brace.
/// Formats may come from outside: one that asks for what isn't there or isn't well formed is returned as it
/// is.
std::string FormatWith(std::string_view format, std::span<const FormatValue> values);
template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
  if constexpr (sizeof...(values) == 0) {
    return FormatWith(format, {});
  } else {
    const FormatValue list[] = {values...};
    return FormatWith(format, list);
  }
}

}  // namespace Velmora
