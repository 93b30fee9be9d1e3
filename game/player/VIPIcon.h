#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class Sprite;

/// A level in a badge: the sprite of its own object, and the text of its child "LevelText".
class VIPIcon : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void SetLevel(int level);
};

/// A frame, the sprite of its own object, that can be stretched while its plaque stays in place.
class VIPFrame : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> plaque;
  Ref<Sprite> highlight;

  /// As the scale of its sprite.
  void SetSize(float height);

  void Awake() override;

 private:
  float plaqueOffset = 0, defaultScale = 1;
};

/// Keeps its object's sprite in the colour of the player's tier.
class SetColorByLevel : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Start() override;
};

}  // namespace Velmora
