/*
 * Turns a text with caret commands into the tagged markup of RichText. AsMarkup cuts the text at
 * each caret, escapes what stands between, and has TakeCommand eat the command behind it, for
 * which ColorTag writes the colour tag. The view of the text shrinks from the front as it is read,
 * so no command is read twice. With `markup` off the text passes unchanged.
 */
#include "game/ui/text/Sprite2DCurvedTextMesh.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/Markup.h"

namespace Velmora {

namespace {

struct StyleCommand {
  char letter;
  std::size_t colors, digitsEach;
};
constexpr StyleCommand COMMANDS[] = {{'c', 1, 4}, {'C', 1, 8}, {'g', 2, 4}, {'G', 2, 8}};
constexpr const char* ERROR_COLOR = "<color=#ff00ff>";

std::string ColorTag(const StyleCommand& command, std::string_view digits) {
  const auto isHex = [](unsigned char digit) { return std::isxdigit(digit); };
  // Digits cut short by the end of the text, or one that isn't hex, turn the whole command into
  // magenta instead of half a colour.
  if (digits.size() < command.colors * command.digitsEach || !std::ranges::all_of(digits, isHex))
    return ERROR_COLOR;
  std::string tag = "<color=";
  for (std::size_t i = 0; i < digits.size(); ++i) {
    if (i % command.digitsEach == 0) tag += i ? " #" : "#";
    // A digit of the short form is doubled, one of the long form written once: "F00F" becomes
    // "#FF0000FF".
    tag.append(8 / command.digitsEach, digits[i]);
  }
  return tag + ">";
}

/// Takes what stands behind a caret off the text, as far as there is text.
std::string TakeCommand(std::string_view& text) {
  if (text.empty()) return "";
  const char letter = text[0];
  // A digit vanishes together with its caret; a doubled caret leaves one.
  if (letter == '^' || (letter >= '0' && letter <= '9')) {
    text.remove_prefix(1);
    return letter == '^' ? "^" : "";
  }
  const auto command = std::ranges::find(COMMANDS, letter, &StyleCommand::letter);
  // An unknown letter stays in the text and only its caret is lost: "^x" shows as "x".
  if (command == std::end(COMMANDS)) return "";
  const std::string_view digits = text.substr(1, command->colors * command->digitsEach);
  text.remove_prefix(1 + digits.size());
  return ColorTag(*command, digits);
}

}  // namespace

Sprite2DCurvedTextMesh::Sprite2DCurvedTextMesh() {
  anchor = Anchor::LowerLeft;
  markup = balanced = false;
  maxVisibleCharacters = 16;
}

void Sprite2DCurvedTextMesh::Describe(ClassTable& table) {
  using This = Sprite2DCurvedTextMesh;
  RichText::Describe(table);
  table.Fields<FieldOf<This>(&This::curveWidth), FieldOf<This>(&This::curveStrength)>();
  table.Field<FieldOf<This>(&This::markup)>("inlineStyling");
  table.Field<FieldOf<This>(&This::maxVisibleCharacters)>("maxChars");
  table.Field<FieldOf<This>(&This::width)>("wordWrapWidth");
}

void Sprite2DCurvedTextMesh::Clone(Ref<RichText> other) {
  text = other->text, width = other->width;
  color = other->color, top = other->top, bottom = other->bottom;
}

int Sprite2DCurvedTextMesh::NumTotalCharacters() {
  return int(std::ranges::count_if(Layout().Characters(),
                                   [](const TextCharacter& one) { return one.letter != '\n'; }));
}

std::string Sprite2DCurvedTextMesh::AsMarkup(std::string_view written) const {
  if (!markup) return std::string(written);
  std::string marked;
  for (std::size_t caret; (caret = written.find('^')) != written.npos;) {
    marked += EscapeMarkup(written.substr(0, caret));
    written.remove_prefix(caret + 1);
    marked += TakeCommand(written);
  }
  return marked + EscapeMarkup(written);
}

}  // namespace Velmora
