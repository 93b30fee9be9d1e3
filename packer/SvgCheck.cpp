/*
 * Parses a drawing, gathers the ids that it and the shared definitions hold, then walks the tree
 * from the root and throws a `PackError` at the first fault. The ids have to be complete before
 * the walk, since a reference may lead to an element further down or into the definitions. The
 * `FaultOf` functions answer a text that is empty when all is well, and `Check::StopAt` turns any
 * other into an exception with its line. What draws nothing is left out of the walk with all below
 * it, though its ids still count. Font families once found are remembered across calls, behind a
 * mutex.
 */
#include "packer/SvgCheck.h"

#include <fmt/format.h>
#include <fontconfig/fontconfig.h>
#include <mutex>
#include <set>

#include "engine/value/Text.h"
#include "packer/Files.h"
#include "packer/XmlSource.h"

namespace Velmora {
namespace {

using Names = std::vector<std::string>;

// The words are parted by one space. In a list that runs over several literals each piece but the
// last therefore ends in a space, or its last word would melt into the first of the next.
Names Listed(std::string_view words) {
  Names names;
  for (const std::string_view word : Split(words, " ")) names.emplace_back(word);
  return names;
}

// Compared whole and with case, so "lineargradient" is refused. `DrawsNothing` is asked first:
// what it lets pass needs no place here.
const Names ELEMENTS = Listed(
    "a circle clipPath defs desc ellipse feBlend feColorMatrix feComponentTransfer "
    "feComposite feConvolveMatrix feDiffuseLighting feDisplacementMap feDistantLight "
    "feDropShadow feFlood feFuncA feFuncB feFuncG feFuncR feGaussianBlur feImage feMerge "
    "feMergeNode feMorphology feOffset fePointLight feSpecularLighting feSpotLight feTile "
    "feTurbulence filter g image line linearGradient marker mask metadata path pattern "
    "polygon polyline radialGradient rect stop style svg switch symbol text title tspan use");

/// Attributes that hold numbers, and the words that may stand between these.
const struct {
  // Words are compared whole: "12px" holds "px" and passes, "12xp" stops the packing. Signs that
  // are no letters, such as "%", aren't looked at.
  Names attributes, words;
} NUMBERS[] = {
    {Listed("cx cy data-anchor data-scale data-slice dx dy fill-opacity font-size fx fy "
            "height letter-spacing offset opacity points r rx ry stdDeviation stop-opacity "
            "stroke-dasharray stroke-dashoffset stroke-miterlimit stroke-opacity stroke-width "
            "viewBox width x x1 x2 y y1 y2"),
     Listed("cm em ex in inherit mm none normal pc pt px")},
    {Listed("gradientTransform patternTransform transform"),
     Listed("matrix rotate scale skewX skewY translate")},
};
// There is no "e" here, since `WordsIn` has already left out those of exponents.
constexpr std::string_view PATH_LETTERS = "AaCcHhLlMmQqSsTtVvZz";
const Names COLOURS = Listed("color fill flood-color lighting-color stop-color stroke");
// The one attribute with a colon that is checked, because it may lead to something drawn.
constexpr std::string_view LINK = "xlink:href";

// Plain comparisons, since the bytes of UTF-8 text may be negative as `char`, which `std::isalpha`
// doesn't allow.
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
    // "M1e-5 2em" gives "M" and "em": the "e" stands alone between a digit and more text, while
    // "em" is two letters long. An "e" that ends the value is kept as a word.
    const bool isExponent = at == begin + 1 && ToLower(value.substr(begin, 1)) == "e" && begin > 0 &&
                            IsDigit(value[begin - 1]) && at < value.size();
    if (!isExponent) words.push_back(value.substr(begin, at - begin));
  }
  return words;
}

/// What draws nothing, or is only for the program that has written it: the library passes over it with all
/// that is below.
bool DrawsNothing(const XmlElement& element) {
  static const Names NAMES = Listed("color-profile font metadata midPointStop script");
  const std::string name = element.Name();
  // A flowRoot with writing in it is not passed over. It goes on to the list of elements, isn't
  // found there and stops the packing, so that its text doesn't vanish unnoticed.
  return Has(NAMES, name) || Contains(name, ":") || element.Attribute("requiredExtensions") ||
         (name == "flowRoot" && Trim(element.Text()).empty());
}
bool DrawsNothing(std::string_view attribute) { return Contains(attribute, ":") && attribute != LINK; }

/// Whether something is written in it. Drawing programs name a font also where nothing is, or no longer,
/// since the text has become a path.
bool HasWriting(const XmlElement& element) {
  const std::string name = element.Name();
  if (name == "text" || name == "tspan") return !Trim(element.Text()).empty();
  // The descendants are all <text>, so this goes just one step deeper. A <g> over nothing but
  // blank texts answers false.
  return std::ranges::any_of(element.Descendants("text"), HasWriting);
}

// Goes also through elements that the check passes over. An id that occurs twice is listed twice,
// which changes nothing for `Has`.
void AddIds(const XmlElement& element, Names& ids) {
  if (const auto id = element.Attribute("id")) ids.push_back(*id);
  for (const XmlElement& child : element.Children()) AddIds(child, ids);
}

bool IsInstalled(const std::string& family) {
  static std::mutex mutex;
  static std::set<std::string> known;
  // Held during the search too, since drawings may be checked on several threads and share the
  // set.
  const std::lock_guard lock(mutex);
  if (known.contains(family)) return true;
  const std::shared_ptr<FcPattern> wanted(FcPatternCreate(), FcPatternDestroy);
  FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
  // Lists just the fonts that match the family. `FcFontMatch` would offer a substitute for a name
  // that nobody has installed.
  const std::shared_ptr<FcFontSet> found(FcFontList(nullptr, wanted.get(), nullptr), FcFontSetDestroy);
  if (!found || found->nfont == 0) return false;
  // Only families that were found are kept; a missing one is searched for again each time.
  known.insert(family);
  return true;
}

/// The same for the families that an attribute or a style sheet names.
std::string FaultOfFamilies(std::string_view style) {
  constexpr std::string_view KEY = "font-family", AROUND = " :\"'";
  for (size_t at = style.find(KEY); at != style.npos; at = style.find(KEY, at + 1)) {
    // Without the limit a "font-family" at the very end would give `npos`, and `substr` would
    // throw.
    const size_t begin = std::min(style.find_first_not_of(AROUND, at + KEY.size()), style.size());
    // Takes the first family of a list: from "font-family: 'Gill', serif" comes "Gill", and
    // "serif" is not asked for.
    const std::string family(style.substr(begin, style.find_first_of(",;}\"'", begin) - begin));
    if (!IsInstalled(family))
      return fmt::format("the font family \"{}\" is not installed: take another, or make the text a path",
                         family);
  }
  return "";
}

/// What a link or each "url(...)" leads to: "#gold", or another file.
std::vector<std::string_view> TargetsOf(std::string_view name, std::string_view value) {
  // The views point into the value and must not outlive it.
  if (name.ends_with("href")) return {Trim(value)};
  std::vector<std::string_view> targets;
  constexpr std::string_view URL = "url(";
  for (size_t url = value.find(URL); url != value.npos; url = value.find(URL, url + 1)) {
    const std::string_view target = Trim(value.substr(url + URL.size()));
    const bool isQuoted = target.starts_with('"') || target.starts_with('\'');
    // In url("#gold") the second quote is at 6, so 5 signs from 1 on are taken: "#gold". Without a
    // closing quote the rest of the value is taken.
    targets.push_back(isQuoted ? target.substr(1, target.find(target[0], 1) - 1)
                               : target.substr(0, target.find_first_of(") ")));
  }
  return targets;
}

std::string OnlyALink(std::string_view written) {
  return fmt::format("{} is only a link to another file: embed it in the drawing", written);
}

/// The first link to a style sheet in another file, or nothing.
std::string_view LinkedSheet(std::string_view text, std::string_view begin, std::string_view end) {
  // Sheets that are embedded as "data:" are passed over and the search goes on behind them. The
  // answer is a view into the text, from which `CheckSvg` works out the line.
  for (size_t at = text.find(begin); at != text.npos; at = text.find(begin, at + 1)) {
    const std::string_view link = text.substr(at, text.find(end, at) - at);
    if (!Contains(link, "data:")) return link;
  }
  return {};
}

/// What is wrong with it, if anything.
std::string FaultOf(const std::string& name, const std::string& value, const Names& ids) {
  const std::string written =
      fmt::format("{}=\"{}\"", name, value.size() > 40 ? value.substr(0, 40) + "..." : value);
  for (const std::string_view target : TargetsOf(name, value)) {
    // Only a target that begins with "#" is looked up among the ids; "other.svg#gold" counts as
    // another file. An empty one passes.
    if (target.starts_with('#')) {
      const std::string_view id = target.substr(1);
      if (!Has(ids, id))
        return fmt::format("{}: nothing has the id \"{}\"{}", written, id, DidYouMean(id, ids));
    } else if (!target.empty() && !EqualIgnoringCase(target.substr(0, 5), "data:")) {
      return OnlyALink(written);
    }
  }
  if (name == "d") {
    // Each letter is tested by itself, since commands may stand together, as "zM" does.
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
  // Wraps around for an empty value, but is then not used, as such a value doesn't begin with "#".
  // Five digits, as in "#ffd70", are a fault; 4 and 8 include the opacity.
  const size_t digits = value.size() - 1;
  if (Has(COLOURS, name) && value.starts_with('#') &&
      (value.find_first_not_of("0123456789abcdefABCDEF", 1) != value.npos ||
       !(digits == 3 || digits == 4 || digits == 6 || digits == 8)))
    return fmt::format("{}: a colour is # and 3 or 6 of the signs 0 to 9 and a to f", written);
  return "";
}

// Holds references to what `CheckSvg` was given or has made, so it must not outlive that call.
class Check {
 public:
  Check(const std::filesystem::path& file, const std::string& svg, const Names& ids, bool hasWriting)
      : file(file), svg(svg), ids(ids), hasWriting(hasWriting) {}

  void Look(const XmlElement& element) const {
    if (DrawsNothing(element)) return;
    const std::string tag = element.Name();
    if (!Has(ELEMENTS, tag))
      StopAt(element, fmt::format("a <{}> can't be drawn{}", tag, DidYouMean(tag, ELEMENTS)));
    for (const auto& [name, value] : element.Attributes()) {
      // An <a> leads whoever reads the drawing on a page.
      if (DrawsNothing(name) || (tag == "a" && name.ends_with("href"))) continue;
      StopAt(element, FaultOf(name, value, ids));
      // Puts an attribute into the form of a style rule: font-family="Gill" is searched as
      // "font-family:Gill", just like the same words within a style attribute.
      const std::string fault = FaultOfFamilies(name + ":" + value);
      if (!fault.empty() && HasWriting(element)) StopAt(element, fault);
    }
    if (tag == "style") {
      // Has a name of its own because the link found below is a view into it.
      const std::string rules = element.Text();
      if (const auto link = LinkedSheet(rules, "@import", ";"); !link.empty())
        StopAt(element, OnlyALink(link));
      // A sheet's rules may reach any element, so here the writing of the whole drawing counts and
      // not that below the <style>.
      if (hasWriting) StopAt(element, FaultOfFamilies(rules));
    }
    for (const XmlElement& child : element.Children()) Look(child);
  }

 private:
  // The places are those of the string that was parsed, so `svg` has to be that same string,
  // unchanged.
  void StopAt(const XmlElement& element, const std::string& fault) const {
    if (!fault.empty()) throw PackError(file, LineAt(svg, element.Place()), fault);
  }

  const std::filesystem::path& file;
  const std::string& svg;
  const Names& ids;
  const bool hasWriting;
};

}  // namespace

XmlElement CheckSvg(const std::filesystem::path& file, const std::string& svg,
                    const std::string& definitions) {
  const XmlElement drawing = ReadXml(file, svg);
  Names ids;
  AddIds(drawing, ids);
  // Wrapped because XML wants one outermost element. The definitions give only their ids here;
  // their elements aren't checked.
  AddIds(ReadXml(file, "<defs>" + definitions + "</defs>"), ids);
  // Such an instruction stands outside the outermost element, where the walk doesn't come, so the
  // text itself is searched.
  if (const auto link = LinkedSheet(svg, "<?xml-stylesheet", "?>"); !link.empty())
    throw PackError(file, LineAt(svg, size_t(link.data() - svg.data())), OnlyALink(link));
  Check(file, svg, ids, HasWriting(drawing)).Look(drawing);
  return drawing;
}

}  // namespace Velmora
