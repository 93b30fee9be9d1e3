#pragma once
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

// Texts are UTF-8. Letter case is that of the letters A to Z; anything else is left as it is.

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);
/// Orders the keys of a map without regard to letter case.
struct LessIgnoringCase {
  using is_transparent = void;
  bool operator()(std::string_view a, std::string_view b) const;
};

inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

/// Without white space at both ends.
std::string_view Trim(std::string_view text);
/// The pieces between the separators, empty ones too; they point into `text`.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);

/// The shortest text that reads back as the same number: "37.5", "150".
std::string NumberText(double number);
std::string NumberText(float number);
/// None unless all of it is one whole number of 32 bits; a sign and white space around it are allowed.
std::optional<int> ParseWhole(std::string_view text);
/// The same of 64 bits.
std::optional<std::int64_t> ParseLongWhole(std::string_view text);

/// What is no valid UTF-8 becomes U+FFFD.
std::u32string CodePoints(std::string_view text);
/// The first of them, taken off the text, which must not be empty.
char32_t TakeCodePoint(std::string_view& text);
std::string FromCodePoints(std::u32string_view points);
void AppendCodePoint(std::string& text, char32_t point);

enum class LetterCase { Matters, Ignored };
/// How a reader of English expects names in a list: signs, digits, letters; accents, then case, only decide
/// between names that are else the same, small letters first. Below, at or above 0.
int CompareNames(std::string_view a, std::string_view b, LetterCase letterCase = LetterCase::Matters);

/// `; did you mean "night"?` for "nigth": the nearest of the names, or nothing when none is near.
std::string DidYouMean(std::string_view written, const std::vector<std::string>& names);

/// As servers and logs expect it.
constexpr const char* FlagText(bool flag) { return flag ? "True" : "False"; }

}  // namespace Velmora
