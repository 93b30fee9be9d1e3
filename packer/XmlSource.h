#pragma once
#include <algorithm>
#include <string>

#include "engine/value/Xml.h"
#include "packer/Files.h"

namespace Velmora {

/// For telling what is wrong in an XML text as its author wrote it.

/// The outermost element of a file's text.
inline XmlElement ReadXml(const std::filesystem::path& file, const std::string& text) {
  try {
    return XmlElement::Parse(text);
  } catch (const std::exception& error) {
    throw PackError(file.string() + ": " + error.what());
  }
}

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
