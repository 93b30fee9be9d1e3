#pragma once
#include <algorithm>
#include <string>

namespace Velmora {

/// For looking at XML as it was written, where a parser no longer knows the lines.

/// Remarks become blanks, so that all else stays where it was.
inline std::string WithoutRemarks(std::string xml) {
  for (size_t at = 0; (at = xml.find("<!--", at)) != xml.npos;) {
    const size_t end = std::min(xml.find("-->", at), xml.size() - 3) + 3;
    std::replace_if(
        xml.begin() + long(at), xml.begin() + long(end), [](char letter) { return letter != '\n'; }, ' ');
  }
  return xml;
}

inline size_t LineAt(const std::string& text, size_t place) {
  return 1 + size_t(std::count(text.begin(), text.begin() + long(place), '\n'));
}

}  // namespace Velmora
