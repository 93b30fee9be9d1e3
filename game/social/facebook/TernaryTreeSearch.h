#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value/Text.h"
#include "game/framework/KQLog.h"

namespace Velmora {

/// Finds values by the first letters of their keys, whatever their case. An empty text is an error, by which
/// nothing is kept or found.
template <class T>
class TernaryTreeSearch {
 public:
  /// A key holds all that was added under it, repeats too.
  void Add(std::string_view key, T value) {
    if (key.empty()) return KQLog::LogError("Can't add null or empty string to the Tree!");
    if (!Contains(key)) ++count;
    Walk(root, key, [](Link& link, char32_t letter) {
      link.reset(new Node{letter});
    })->values.push_back(std::move(value));
  }
  /// Of the keys that weren't the beginning of another when they came.
  int Count() const { return count; }
  /// As a key, or as the beginning of one.
  bool Contains(std::string_view key) const { return Get(key); }
  std::vector<T> operator[](std::string_view key) const {
    const Node* const node = Get(key);
    return node ? node->values : std::vector<T>();
  }

  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    VisitAll(root, "", [&](const std::string& key, const Node&) { keys.push_back(key); });
    return keys;
  }
  std::vector<std::string> GetPrefixMatches(const std::string& prefix) const {
    std::vector<std::string> keys;
    const Node* const first =
        Get(prefix, "Can't search prefix match on empty or null string! Please pass a valid value");
    VisitFrom(first, prefix, [&](const std::string& key, const Node&) { keys.push_back(key); });
    return keys;
  }
  std::vector<T> PrefixSearch(const std::string& prefix) const {
    std::vector<T> found;
    const Node* const first = Get(prefix, "Can't search for index keys with a null or empty prefix!");
    VisitFrom(first, prefix, [&](const std::string&, const Node& node) {
      found.insert(found.end(), node.values.begin(), node.values.end());
    });
    return found;
  }

 private:
  struct Node;
  using Link = std::unique_ptr<Node>;
  struct Node {
    char32_t letter;
    Link left, mid, right;
    std::vector<T> values;
  };

  static std::string TextOf(char32_t letter) { return FromCodePoints({&letter, 1}); }

  /// To the node of the key's last letter. `missing` may fill an empty link on the way.
  static Node* Walk(auto& top, std::string_view key, const auto& missing) {
    auto* link = &top;
    for (char32_t letter = TakeCodePoint(key);;) {
      if (!*link) missing(*link, letter);
      Node* const node = link->get();
      if (!node) return nullptr;
      const int order = CompareNames(TextOf(letter), TextOf(node->letter), LetterCase::Ignored);
      if (order == 0 && key.empty()) return node;
      if (order == 0) letter = TakeCodePoint(key);
      link = order < 0 ? &node->left : order > 0 ? &node->right : &node->mid;
    }
  }
  const Node* Get(std::string_view key,
                  const char* ifEmpty = "Can't search for a null or empty string!") const {
    if (key.empty()) KQLog::LogError(ifEmpty);
    return key.empty() ? nullptr : Walk(root, key, [](const Link&, char32_t) {});
  }

  template <class Visit>
  static void VisitFrom(const Node* node, const std::string& key, const Visit& visit) {
    if (!node) return;
    if (!node->values.empty()) visit(key, *node);
    VisitAll(node->mid, key, visit);
  }
  template <class Visit>
  static void VisitAll(const Link& node, const std::string& before, const Visit& visit) {
    if (!node) return;
    VisitAll(node->left, before, visit);
    VisitFrom(node.get(), before + TextOf(node->letter), visit);
    VisitAll(node->right, before, visit);
  }

  Link root;
  int count = 0;
};

}  // namespace Velmora
