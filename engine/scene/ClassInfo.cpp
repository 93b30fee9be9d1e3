/*
 * Works out facts about a component class when they are first asked for and keeps them: where a T
 * lies within it, and its table.
 */
#include "engine/scene/ClassInfo.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

std::uint32_t TypeKey::NextId() {
  static std::uint32_t next = 0;
  return next++;
}

void* ClassInfo::Cast(const TypeKey& key, Component* component) const {
  std::ptrdiff_t offset = key.id < offsets.size() ? offsets[key.id] : UNKNOWN;
  if (offset == UNKNOWN) offset = Learn(key, component);
  return offset == NOT_ONE ? nullptr : reinterpret_cast<char*>(component) + offset;
}

std::ptrdiff_t ClassInfo::Learn(const TypeKey& key, Component* component) const {
  if (key.id >= offsets.size()) offsets.resize(key.id + 1, UNKNOWN);
  const void* as = key.cast(component);
  // Counted from the Component pointer: a T that begins 16 bytes further on gives 16. The layout
  // is the same for each component of this class, so one cast answers for all.
  return offsets[key.id] = as ? static_cast<const char*>(as) - reinterpret_cast<char*>(component) : NOT_ONE;
}

const ClassTable& ClassInfo::Table() const {
  if (!table) {
    auto made = std::make_unique<ClassTable>();
    made->Fields<&Component::enabled>();
    describe(*made);
    table = std::move(made);
  }
  return *table;
}

}  // namespace Velmora
