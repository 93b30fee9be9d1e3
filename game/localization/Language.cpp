/*
 * Fills a table of texts from the packaged sheets of the language, and lets later sheets write
 * over single keys. The constructor and later callers share AddSheet, which passes its entries
 * through Set, so the last sheet to name a key wins.
 */
#include "game/localization/Language.h"

#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/value/Text.h"
#include "engine/value/Xml.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr XmlElement::Limits SHEET_LIMITS{.bytes = 4 << 20, .depth = 10};

/// Texts that went through a table or a web page before are escaped twice. "&amp;" comes last, or "&amp;lt;"
/// would lose both.
constexpr std::pair<std::string_view, std::string_view> ESCAPED[] = {
    {"&apos;", "'"}, {"&quot;", "\""}, {"&gt;", ">"}, {"&lt;", "<"}, {"&amp;", "&"}};

}  // namespace

Language::Language() {
  // Without a bundle the table starts empty, and lookups log their keys as missing.
  const std::shared_ptr<Bundle>& packaged = The<Resources>().bundle;
  if (!packaged) return;
  for (const std::string& sheet : packaged->PathsIn(fmt::format("localization/{}/", CODE))) {
    AddSheet(sheet, packaged->Text(sheet).value_or(""));
  }
}

const std::string& Language::Get(const std::string& key) {
  // A missing key is stored with an empty text, which is why a second lookup logs nothing. A later
  // Set can still fill it.
  const auto [text, isMissing] = texts.try_emplace(key);
  if (isMissing) KQLog::LogError(fmt::format("There is no text \"{}\" in {}", key, CODE));
  return text->second;
}

bool Language::AddSheet(std::string_view name, std::string_view xml) {
  try {
    for (const XmlElement& entry : XmlElement::Parse(xml, SHEET_LIMITS).Descendants("entry")) {
      const std::optional<std::string> key = entry.Attribute("name");
      // An entry without a name is passed over, and the rest of the sheet still counts.
      if (!key) continue;
      std::string text(Trim(entry.Text()));
      for (const auto& [escaped, character] : ESCAPED) text = Replace(text, escaped, character);
      Set(*key, text);
    }
    return true;
  } catch (const std::exception& error) {
    KQLog::LogError(fmt::format("The texts {} can't be read: {}", name, error.what()));
    return false;
  }
}

// Sheets write a line break as a backslash and an "n"; here the two become one real break.
void Language::Set(const std::string& key, std::string_view text) { texts[key] = Replace(text, "\\n", "\n"); }

std::string Localized(const std::string& key) { return The<Language>().Get(key); }

}  // namespace Velmora
