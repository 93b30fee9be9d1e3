/*
 * Reads each text sheet without its remarks, scans it for entries and stray signs, and throws a
 * `PackError` with the line at the first fault. The scan comes before the XML parser, so that its
 * plainer messages are the ones an author sees. The keys of all sheets go into one map, so a key
 * may occur only once among them all.
 */
#include "packer/TextSheets.h"

#include <fmt/format.h>
#include <map>
#include <regex>

#include "packer/XmlSource.h"

namespace Velmora {
namespace {

/// An author writes `<entry name="KEY">Text</entry>`, and what can go wrong there is told as he wrote it.
class SheetReader {
 public:
  explicit SheetReader(const std::filesystem::path& sheet)
      : sheet(sheet), text(WithoutRemarks(ReadWhole(sheet))) {}

  /// The keys with the places where their entries begin.
  std::vector<std::pair<std::string, size_t>> Keys() const {
    std::vector<std::pair<std::string, size_t>> keys;
    constexpr size_t NONE = std::string::npos;
    size_t open = NONE;
    for (size_t at = 0; (at = text.find_first_of("<&", at)) != NONE; at++) {
      if (text[at] == '&') {
        if (!Begins(at, "&(amp|lt|gt|quot|apos|#[0-9]+|#x[0-9a-fA-F]+);"))
          Stop(at, "\"&\" is written \"&amp;\"");
      } else if (Begins(at, "<entry[ \t\n>]")) {
        // Tells the line of the entry that was left open, not of the one where this shows.
        if (open != NONE) Stop(open, fmt::format("{} wants an </entry> at its end", TagAt(open)));
        open = at;
        std::smatch key;
        const std::string tag = TagAt(at);
        if (!std::regex_match(tag, key, std::regex("<entry name=[\"']([^\"']+)[\"']\\s*>")))
          Stop(at, tag + " should look like <entry name=\"KEY\">");
        keys.emplace_back(key[1], at);
      } else if (Begins(at, "</entry>")) {
        if (open == NONE) Stop(at, "</entry> ends nothing");
        open = NONE;
      } else if (open != NONE) {
        Stop(at, "in a text \"<\" is written \"&lt;\"");
      }
    }
    // The result isn't kept: the call is for what the parser itself objects to beyond the scan.
    ReadXml(sheet, text);
    return keys;
  }
  size_t LineOf(size_t place) const { return LineAt(text, place); }

 private:
  bool Begins(size_t at, const char* form) const {
    // `match_continuous` ties the match to `at`; otherwise a later place in the text would do as
    // well.
    return std::regex_search(text.begin() + long(at), text.end(), std::regex(form),
                             std::regex_constants::match_continuous);
  }
  std::string TagAt(size_t at) const { return text.substr(at, text.find('>', at) + 1 - at); }
  [[noreturn]] void Stop(size_t at, const std::string& message) const {
    throw PackError(sheet, LineOf(at), message);
  }

  const std::filesystem::path sheet;
  const std::string text;
};

}  // namespace

void CheckTextSheets(const std::vector<std::filesystem::path>& sheets) {
  std::map<std::string, std::string> places;
  for (const std::filesystem::path& sheet : sheets) {
    const SheetReader reader(sheet);
    for (const auto& [key, place] : reader.Keys()) {
      const size_t line = reader.LineOf(place);
      // `emplace` leaves a key that is already there as it was, so `earlier` still tells its first
      // place.
      const auto [earlier, isNew] =
          places.emplace(key, fmt::format("{}:{}", sheet.filename().string(), line));
      if (!isNew)
        throw PackError(sheet, line, fmt::format("the key \"{}\" is also in {}", key, earlier->second));
    }
  }
}

}  // namespace Velmora
