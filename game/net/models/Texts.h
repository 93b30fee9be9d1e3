#pragma once
#include <functional>
#include <string>

namespace Velmora {

/// Where models that explain themselves to the player get their words: `The<Texts>().get("REWARDS_...")`.
/// Whoever has the texts in the player's language puts his function here; until then a key stands for itself.
struct Texts {
  std::function<std::string(const std::string& key)> get = [](const std::string& key) { return key; };
};

}  // namespace Velmora
