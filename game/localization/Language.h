#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/value/Format.h"

namespace Velmora {

/// The texts that players read, by their keys, in their language: `The<Language>()`. They are written in
/// content/resources/localization.
class Language {
 public:
  static constexpr std::string_view CODE = "EN";

  Language();
  /// Empty, and logged once, when there is no such text.
  const std::string& Get(const std::string& key);
  /// Takes over the texts of a sheet, `<entry name="KEY">Text</entry>` each. One that is no XML is logged and
  /// changes nothing.
  bool AddSheet(std::string_view name, std::string_view xml);
  void Set(const std::string& key, std::string_view text);

 private:
  std::unordered_map<std::string, std::string> texts;
};

/// `Localized("REWARDS_REMAINING_QUANTITY", 3)`: the text of that key, with the values in place of "{0}",
/// "{1}" ...
std::string Localized(const std::string& key);
template <class... Values>
std::string Localized(const std::string& key, const Values&... values) {
  return Format(Localized(key), values...);
}

}  // namespace Velmora
