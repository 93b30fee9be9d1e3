#pragma once
#include <functional>
#include <vector>

namespace Velmora {

/// Those of the items of which the condition holds, in their order.
template <class Item, class Condition>
std::vector<Item> Those(std::vector<Item> items, Condition holds) {
  std::erase_if(items, std::not_fn(holds));
  return items;
}

}  // namespace Velmora
