/*
 * Keeps component classes by their short names and checks their descriptions against each other.
 * `Add` fills the map that `Find` and `Faults` read, so both know only the classes added before
 * the call. `Faults` first notes one described member per owner, then looks for it in the tables
 * of the classes derived from that owner.
 */
#include "engine/scene/ClassList.h"

#include <cxxabi.h>

#include "engine/scene/ClassTable.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

/// Calls `visit` with every base of the type. The compiler keeps them for dynamic_cast.
template <class Visit>
void VisitBases(const std::type_info& type, const Visit& visit) {
  const auto go = [&visit](const std::type_info& base) {
    visit(base);
    VisitBases(base, visit);
  };
  if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) go(*single->__base_type);
  if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    for (unsigned i = 0; i < several->__base_count; ++i) go(*several->__base_info[i].__base_type);
  }
}

}  // namespace

void ClassList::Add(const ClassInfo& info) {
  // The key has no namespace, so `A::Card` and `B::Card` collide: the first stays and the second
  // is only logged.
  const ClassInfo*& known = classes[info.name];
  if (known)
    LogError("Two classes for templates are called " + std::string(info.name) + ": " +
             std::string(known->fullName) + " and " + std::string(info.fullName));
  else
    known = &info;
}

const ClassInfo* ClassList::Find(std::string_view name) const {
  const auto found = classes.find(name);
  return found == classes.end() ? nullptr : found->second;
}

std::vector<std::string> ClassList::Faults() const {
  // What each class describes itself, as far as any table shows it.
  std::map<std::type_index, std::string_view> describing;
  for (const auto& [name, info] : classes) {
    // `emplace` keeps the first name noted for an owner; one is enough to show whether its
    // description was taken over.
    for (const FieldInfo& field : info->Table().fields) describing.emplace(*field.owner, field.name);
    for (const OperationInfo& operation : info->Table().operations)
      describing.emplace(*operation.owner, operation.name);
  }
  std::vector<std::string> faults;
  for (const auto& [name, info] : classes) {
    VisitBases(info->type, [&](const std::type_info& base) {
      const auto described = describing.find(base);
      if (described == describing.end()) return;
      // If a base describes `speed` and this table has neither a field nor an operation of that
      // name, the class is reported.
      const ClassTable& table = info->Table();
      if (table.FindField(described->second) || table.FindOperation(described->second)) return;
      faults.push_back(std::string(info->fullName) + "::Describe doesn't call its base's: " +
                       std::string(described->second) + " is missing");
    });
  }
  return faults;
}

}  // namespace Velmora
