/*
 * Keeps bindings by type and name and makes services from them: Apply settles which binding holds
 * a key, and Find looks it up here and then in the parents.
 */
#include "game/framework/ioc/InjectionBinder.h"

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

namespace Velmora {

void InjectionBinder::Apply(const std::shared_ptr<InjectionBinding>& binding) {
  for (const std::string_view type : binding->types) {
    const auto known = bindings.find({type, binding->name});
    if (known != bindings.end()) {
      // A weak binding gives way to an earnest one; otherwise the earlier binding is taken out.
      if (binding->isWeak && !known->second->isWeak) continue;
      bindings.erase(known);
    }
    if (!binding->isUnbinding) bindings[{type, binding->name}] = binding;
  }
}

std::shared_ptr<void> InjectionBinder::Find(std::string_view type, std::string_view name) const {
  const auto found = bindings.find({type, std::string(name)});
  if (found == bindings.end()) return parent ? parent->Find(type, name) : nullptr;
  InjectionBinding& binding = *found->second;
  const auto view = std::ranges::find(binding.types, type) - binding.types.begin();
  // make gives one view per type, in the order of types, and gets the binder that holds the
  // binding, not the child that asked.
  if (!binding.isSingleton) return binding.make(*this)[view];
  if (binding.made.empty()) binding.made = binding.make(*this);
  return binding.made[view];
}

void InjectionBinder::ThrowUnbound(std::string_view type, std::string_view name) {
  throw std::logic_error(fmt::format("InjectionBinder has no binding for:\n\tkey: {}\nname: {}", type, name));
}

}  // namespace Velmora
