#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"

namespace Velmora {

class RichText;

/// The texts in the player's language, by their keys. Whoever has them puts a function here.
struct ActivityTexts {
  std::function<std::string(std::string_view key)> get = [](std::string_view key) {
    return std::string(key);
  };
};

/// A small text that asks for more and more patience, from the moment it is switched on.
class ActivityIndicator : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> activityMesh;

  void OnEnable() override;
  void Update() override;

 private:
  double requestStartTime = 0;
};

}  // namespace Velmora
