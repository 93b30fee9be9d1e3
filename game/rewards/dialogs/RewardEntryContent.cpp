/*
 * Follows a form's text fields: each edit recolours the field edited and raises Changed, so that a
 * listener can ask IsValid again about the whole form. The fields are searched for below the
 * object on every call, inactive ones included, so a hidden field still counts towards validity.
 */
#include "game/rewards/dialogs/RewardEntryContent.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "game/framework/text/TextParsing.h"
#include "game/ui/text/InputTextfield.h"

namespace Velmora {
namespace {

constexpr Color WRITTEN = Color::Hex(0xfdf3ff), HINT = Color::Hex(0x9f8bb5), WRONG = Color::Hex(0xff6a55);

}  // namespace

void RewardEntryContent::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&RewardEntryContent::optionalField, &RewardEntryContent::emailField>();
}

void RewardEntryContent::Awake() {
  Component::Awake();
  for (const Ref<InputTextfield>& field : Fields()) {
    field->TextfieldTextModifiedEvent.Subscribe(*this, [this, field] {
      // Emptiness is tested first, so a required field left blank takes the hint colour, not red,
      // though it still makes the form invalid.
      field->SetTextColor(field->Text().empty() ? HINT : IsValid(field) ? WRITTEN : WRONG);
      Changed.Raise();
    });
  }
}

void RewardEntryContent::OnDisable() {
  for (const Ref<InputTextfield>& field : Fields()) field->NotBeingPressed();
  Component::OnDisable();
}

std::vector<Ref<InputTextfield>> RewardEntryContent::Fields() const {
  return Object()->AllBelow<InputTextfield>(Inactive::Include);
}

Ref<InputTextfield> RewardEntryContent::Field(std::string_view name) const {
  return Object()->Find<InputTextfield>(name);
}

bool RewardEntryContent::IsValid(Ref<InputTextfield> field) const {
  if (field == emailField) return RegexUtilities::IsValidEmail(field->Text());
  return field == optionalField || !field->Text().empty();
}

bool RewardEntryContent::IsValid() const {
  return std::ranges::all_of(Fields(), [this](const auto& field) { return IsValid(field); });
}

}  // namespace Velmora
