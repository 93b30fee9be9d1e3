#include "packer/SvgCheck.h"

#include <fmt/format.h>

#include "engine/value/Text.h"
#include "packer/Files.h"
#include "packer/XmlSource.h"

namespace Velmora {
namespace {

using Names = std::vector<std::string>;

Names Listed(std::string_view words) {
  Names names;
  for (const std::string_view word : Split(words, " ")) names.emplace_back(word);
  return names;
}

const Names ELEMENTS = Listed(
    "a circle clipPath defs desc ellipse feBlend feColorMatrix feComponentTransfer "
    "feComposite feConvolveMatrix feDiffuseLighting feDisplacementMap feDistantLight "
    "feDropShadow feFlood feFuncA feFuncB feFuncG feFuncR feGaussianBlur feImage feMerge "
    "feMergeNode feMorphology feOffset fePointLight feSpecularLighting feSpotLight feTile "
    "feTurbulence filter g image line linearGradient marker mask metadata path pattern "
    "polygon polyline radialGradient rect stop style svg switch symbol text title tspan use");

/// Attributes that hold numbers, and the words that may stand between these.
const struct {
  Names attributes, words;
} NUMBERS[] = {
    {Listed("cx cy data-anchor data-scale data-slice dx dy fill-opacity font-size fx fy "
            "height letter-spacing offset opacity points r rx ry stdDeviation stop-opacity "
            "stroke-dasharray stroke-dashoffset stroke-miterlimit stroke-opacity stroke-width "
            "viewBox width x x1 x2 y y1 y2"),
     Listed("em none px")},
    {Listed("gradientTransform patternTransform transform"),
     Listed("matrix rotate scale skewX skewY translate")},
};
constexpr std::string_view PATH_LETTERS = "AaCcHhLlMmQqSsTtVvZz";

bool IsLetter(char letter) { return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z'); }
bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }
bool Has(const Names& names, std::string_view name) { return std::ranges::find(names, name) != names.end(); }

/// The words in a value, but for the "e" of a number such as 1e-5.
Names WordsIn(const std::string& value) {
  Names words;
  for (size_t at = 0; at < value.size(); at++) {
    if (!IsLetter(value[at])) continue;
    const size_t begin = at;
    while (at < value.size() && IsLetter(value[at])) at++;
    const bool isExponent = at == begin + 1 && ToLower(value.substr(begin, 1)) == "e" && begin > 0 &&
                            IsDigit(value[begin - 1]) && at < value.size();
    if (!isExponent) words.push_back(value.substr(begin, at - begin));
  }
  return words;
}

struct Attribute {
  std::string name, value;
  size_t place;
};

std::vector<Attribute> AttributesIn(const std::string& svg) {
  std::vector<Attribute> all;
  for (size_t equals = svg.find('='); equals != svg.npos && equals + 1 < svg.size();
       equals = svg.find('=', equals + 1)) {
    const size_t end =
        svg.find_first_of("\"'", equals + 1) == equals + 1 ? svg.find(svg[equals + 1], equals + 2) : svg.npos;
    if (end == svg.npos) continue;
    const size_t begin = svg.find_last_of(" \t\n", equals) + 1;
    all.push_back({svg.substr(begin, equals - begin), svg.substr(equals + 2, end - equals - 2), begin});
    equals = end;
  }
  return all;
}

void AddIds(const std::vector<Attribute>& attributes, Names& ids) {
  for (const Attribute& attribute : attributes)
    if (attribute.name == "id") ids.push_back(attribute.value);
}

/// What is wrong with it, if anything.
std::string FaultOf(const Attribute& attribute, const Names& ids) {
  const auto& [name, value, place] = attribute;
  const std::string written =
      fmt::format("{}=\"{}\"", name, value.size() > 40 ? value.substr(0, 40) + "..." : value);
  const size_t url = value.find("url(#");
  const std::string target = url != value.npos ? value.substr(url + 5, value.find(')', url) - url - 5)
                             : name.ends_with("href") && value.starts_with('#') ? value.substr(1)
                                                                                : "";
  if (!target.empty() && !Has(ids, target))
    return fmt::format("{}: nothing has the id \"{}\"{}", written, target, DidYouMean(target, ids));
  if (name == "d") {
    for (const std::string& word : WordsIn(value)) {
      if (const size_t wrong = word.find_first_not_of(PATH_LETTERS); wrong != word.npos)
        return fmt::format("{}: a path has no \"{}\"", written, word[wrong]);
    }
  }
  for (const auto& [attributes, words] : NUMBERS) {
    if (!Has(attributes, name)) continue;
    for (const std::string& word : WordsIn(value))
      if (!Has(words, word))
        return fmt::format("{} has \"{}\" among its numbers{}", written, word, DidYouMean(word, words));
  }
  const bool isColour = value.starts_with('#') && !name.ends_with("href");
  const size_t digits = value.size() - 1;
  if (isColour && (value.find_first_not_of("0123456789abcdefABCDEF", 1) != value.npos ||
                   !(digits == 3 || digits == 4 || digits == 6 || digits == 8)))
    return fmt::format("{}: a colour is # and 3 or 6 of the signs 0 to 9 and a to f", written);
  return "";
}

}  // namespace

void CheckSvg(const std::filesystem::path& file, const std::string& svg, const std::string& definitions) {
  const std::string text = WithoutRemarks(svg);
  const std::vector<Attribute> attributes = AttributesIn(text);
  Names ids;
  AddIds(attributes, ids);
  AddIds(AttributesIn(definitions), ids);
  for (const Attribute& attribute : attributes) {
    if (const std::string fault = FaultOf(attribute, ids); !fault.empty())
      throw PackError(file, LineAt(text, attribute.place), fault);
  }
  for (size_t tag = text.find('<'); tag != text.npos; tag = text.find('<', tag + 1)) {
    const std::string name = text.substr(tag + 1, text.find_first_of(" \t\n/>", tag + 1) - tag - 1);
    if (!name.empty() && IsLetter(name[0]) && !Has(ELEMENTS, name))
      throw PackError(file, LineAt(text, tag),
                      fmt::format("there is no <{}>{}", name, DidYouMean(name, ELEMENTS)));
  }
}

}  // namespace Velmora
