#pragma once
#include "engine/tasks/Callback.h"
#include "engine/tasks/Event.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

class ParticleSystem;
class RichText;

/// Pulls the particles of a system to a point, where they end.
class ParticleFlowManual : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Its object's own unless set.
  Ref<ParticleSystem> system;
  /// The speed towards the target that a particle gains in a sixtieth of a second.
  float drift = 100;
  /// A particle feels the whole pull only at this age: until then it has time to spread out.
  float rampSeconds = 0;
  /// Where they go; without the object to `targetPosition`.
  Ref<SceneObject> targetTransform;
  bool useLocalPosition = false;
  Vector3 targetPosition;
  float targetRadius = 10;

  void LateUpdate() override { Pull(); }

 protected:
  /// Answers whether one has arrived in this frame.
  bool Pull();
};

/// A flow that can aim at a meter, and tells when its first particle is there: once each time it is enabled.
class ParticleFlow : public ParticleFlowManual {
 public:
  static void Describe(ClassTable& table);

  /// Counts while there is no `targetTransform`.
  DooberHitTarget target = DooberHitTarget::None;
  Event<> OnHit;
  /// Is sent the message then, with the text or with this object.
  Ref<SceneObject> targetObject;
  std::string messageName, messageString;
  bool sendSourceObject = false;

  void OnEnable() override;
  void LateUpdate() override;

 private:
  bool isHit = false;
};

/// The first such icon in an amount's text; without one, the text's own place.
Vector3 PlaceOfIcon(Ref<RichText> text, std::string_view icon);

/// The flows on and below the doober carry the claim to the meter: the first particle that arrives settles
/// it, and then `arrived` is called. Without a doober that happens at once.
void CarryToMeter(Ref<SceneObject> doober, DooberHitTarget meter, MeterClaim claim, Callback<> arrived = {});
/// The same with the stream of chips or loyalty points that dialogs send from a place of the world.
void FlyToMeter(Vector3 from, DooberHitTarget meter, MeterClaim claim, Callback<> arrived = {});
/// The same from the icon in an amount's text. Nothing flies from one that is switched off.
void FlyFromIcon(Ref<RichText> text, std::string_view icon, DooberHitTarget meter, MeterClaim claim,
                 Callback<> arrived = {});

}  // namespace Velmora
