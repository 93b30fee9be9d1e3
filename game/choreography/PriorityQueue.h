#pragma once
#include <algorithm>
#include <span>
#include <utility>
#include <vector>

namespace Velmora {

/// Hands out the oldest value of the highest priority first. Where there is none to hand out, it answers a
/// TValue's default.
template <class TValue, class TPriority = int>
class PriorityQueue {
 public:
  int Count() const { return int(entries.size()); }
  bool Empty() const { return entries.empty(); }
  void Clear() { entries.clear(); }

  void Enqueue(TValue value, TPriority priority = {}) {
    entries.insert(entries.begin() + Span(priority).second, {priority, std::move(value)});
  }
  /// It becomes the next to leave that priority.
  void PushAtPriority(TPriority priority, TValue value) {
    entries.insert(entries.begin() + Span(priority).first, {priority, std::move(value)});
  }

  TValue Dequeue() {
    if (Empty()) return {};
    const auto oldest = entries.begin() + Span(entries.back().priority).first;
    TValue value = std::move(oldest->value);
    entries.erase(oldest);
    return value;
  }
  TValue DequeueIfAbovePriority(const TPriority& priority) {
    return ItemsExistWithHigherPriority(priority) ? Dequeue() : TValue();
  }
  bool ItemsExistWithHigherPriority(const TPriority& priority) const {
    return !Empty() && priority < entries.back().priority;
  }

  /// Answers how many it held.
  int DequeueWithPriority(const TPriority& priority) {
    const auto [from, to] = Span(priority);
    entries.erase(entries.begin() + from, entries.begin() + to);
    return int(to - from);
  }
  /// Its first occurrence, in the order of `GetItem`.
  bool Remove(const TValue& value) {
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [&value](const Entry& entry) { return entry.value == value; });
    if (found == entries.end()) return false;
    entries.erase(found);
    return true;
  }
  /// Answers how many there were.
  template <class Condition>
  int RemoveIf(const Condition& condition) {
    return int(std::erase_if(entries, [&condition](const Entry& entry) { return condition(entry.value); }));
  }

  /// Counted from the lowest priority to the highest, in each from the oldest to the newest. Outside of them
  /// there is none, or else the nearest.
  TValue GetItem(int position, bool nullIfOutOfBounds = true) const {
    return ItemOf(entries, position, nullIfOutOfBounds);
  }
  TValue GetItemWithPriority(int position, const TPriority& priority, bool nullIfOutOfBounds = true) const {
    const auto [from, to] = Span(priority);
    return ItemOf(std::span(entries).subspan(from, to - from), position, nullIfOutOfBounds);
  }

 private:
  struct Entry {
    TPriority priority;
    TValue value;
  };

  /// Where this priority begins and ends.
  std::pair<std::size_t, std::size_t> Span(const TPriority& priority) const {
    const auto [from, to] = std::ranges::equal_range(entries, priority, {}, &Entry::priority);
    return {from - entries.begin(), to - entries.begin()};
  }
  static TValue ItemOf(std::span<const Entry> entries, int position, bool nullIfOutOfBounds) {
    const int last = int(entries.size()) - 1;
    const bool isOutside = position < 0 || position > last;
    if (last < 0 || (isOutside && nullIfOutOfBounds)) return {};
    return entries[std::clamp(position, 0, last)].value;
  }

  /// In the order of `GetItem`.
  std::vector<Entry> entries;
};

}  // namespace Velmora
