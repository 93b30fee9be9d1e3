#pragma once
#include <algorithm>
#include <map>
#include <vector>

namespace Velmora {

/// Several values under one key, in the order in which they were added.
template <class Key, class Value>
class MultiMap {
 public:
  void Add(const Key& key, Value value) {
    lists[key].push_back(std::move(value));
    ++count;
  }
  /// The first equal value; false when there is none.
  bool Remove(const Key& key, const Value& value) {
    const auto found = lists.find(key);
    if (found == lists.end()) return false;
    std::vector<Value>& list = found->second;
    const auto at = std::find(list.begin(), list.end(), value);
    if (at == list.end()) return false;
    list.erase(at);
    --count;
    return true;
  }
  bool RemoveKey(const Key& key) {
    count -= GetValueList(key).size();
    return lists.erase(key) > 0;
  }
  /// Copies, so that the map may change while somebody goes through them.
  std::vector<Value> GetValueList(const Key& key) const {
    const auto found = lists.find(key);
    return found == lists.end() ? std::vector<Value>() : found->second;
  }
  std::vector<Key> GetKeyList() const {
    std::vector<Key> keys;
    for (const auto& [key, list] : lists) keys.push_back(key);
    return keys;
  }
  /// Of all values.
  std::size_t Count() const { return count; }

 private:
  std::map<Key, std::vector<Value>> lists;
  std::size_t count = 0;
};

}  // namespace Velmora
