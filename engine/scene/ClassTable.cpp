/*
 * Keeps the rows that a Describe adds and finds them by a linear search on the name. A field name
 * may occur once in a table, its base's fields included, while an operation of a known name takes
 * over the earlier row in place. CopyFields then goes through the field rows and lets each kind
 * copy its own value.
 */
#include "engine/scene/ClassTable.h"

#include <charconv>
#include <stdexcept>

#include "engine/scene/ClassList.h"
#include "engine/world/Log.h"

namespace Velmora {

// For the example below, the cut after the last colon leaves "m_text]", then "m_text", then
// "text". The view points into the function's static name, so rows can keep it.
std::string_view ClassTable::MemberName(std::string_view words) {
  // "... [member = &Velmora::Tooltip::m_text]"
  std::string_view name = words.substr(words.rfind(':') + 1);
  name.remove_suffix(1);
  if (name.starts_with("m_")) name.remove_prefix(2);
  if (name.starts_with('_')) name.remove_prefix(1);
  if (name.ends_with('_')) name.remove_suffix(1);
  return name;
}

void ClassTable::Add(FieldInfo field) {
  if (FindField(field.name)) throw std::logic_error("Two fields are described as " + std::string(field.name));
  fields.push_back(field);
}

/// A subclass may describe an operation anew; it hides the base's.
void ClassTable::Add(OperationInfo operation) {
  for (OperationInfo& known : operations) {
    if (known.name != operation.name) continue;
    known = operation;
    return;
  }
  operations.push_back(operation);
}

template <class Row>
static const Row* FindRow(const std::vector<Row>& rows, std::string_view name) {
  const auto found =
      std::find_if(rows.begin(), rows.end(), [name](const Row& row) { return row.name == name; });
  return found == rows.end() ? nullptr : &*found;
}

const FieldInfo* ClassTable::FindField(std::string_view name) const { return FindRow(fields, name); }
const OperationInfo* ClassTable::FindOperation(std::string_view name) const {
  return FindRow(operations, name);
}

// Both pointers must be the starts that the offsets count from: for a component its Component
// part, not the subclass's address.
void CopyFields(const ClassTable& table, void* to, const void* from, const CopyMap& copies) {
  for (const FieldInfo& field : table.fields) {
    field.kind->copy(static_cast<char*>(to) + field.offset, static_cast<const char*>(from) + field.offset,
                     copies);
  }
}

}  // namespace Velmora
