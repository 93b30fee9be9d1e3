#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

struct Material;

/// Puts what its object shows before or behind others of its sorting order.
class SetRenderQueue : public Component {
 public:
  static void Describe(ClassTable& table);

  /// One for each of the object's renderers.
  std::vector<int> queues{3000};

  void SetQueue();

  void OnEnable() override;
};

/// Whenever it is enabled, puts objects on a layer, with all that is below them.
class LayerOverride : public Component {
 public:
  static void Describe(ClassTable& table);

  std::vector<Ref<SceneObject>> overrideLayerOnTheseObjects;
  /// By its name or its number, as objects have it.
  struct ObjectLayer {
    int number = 0;
  } layer;

  void OnEnable() override;
};

/// Draws its object with another shader.
class ForceShader : public Component {
 public:
  static void Describe(ClassTable& table);

  std::string Shader;

  void Start() override;
};

/// Draws its object with another material.
class ReplaceMaterial : public Component {
 public:
  static void Describe(ClassTable& table);

  std::shared_ptr<Material> replaceWith;

  void Start() override;
};

/// On a face whose first blend shape is its eyelids and whose fourth is its breath: it blinks every five
/// seconds.
class BlinkBehavior : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Update() override;
};

/// Its object's children are the spots of a lens flare, the two brightest first; an animation moves its
/// values.
class LensFlareControl : public Component {
 public:
  static void Describe(ClassTable& table);

  bool enableSizeScaling = false, enableLengthScaling = false, enableFading = false,
       enableRandomColors = false;
  /// Times the spots' own sizes, and their own places.
  float size = 1, xLength = 1, yLength = 1, zLength = 1;
  float fadeAmount = 0;

  void OnEnable() override;
  void Update() override;
  void OnDisable() override;

 private:
  struct Spot {
    Ref<SceneObject> object;
    Vector3 position, scale;
  };

  std::vector<Spot> spots;
  std::tuple<float, float, float, float> valuesWhenEnabled;
};

}  // namespace Velmora
