/*
 * Two small components that work anew at every update: one writes its value into the depth scale
 * of a child, the other moves its object to an anchor's world position.
 */
#include "game/table/controllers/StretchArrow.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void ScalingArrow::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ScalingArrow::scaleValue>();
}

void ScalingArrow::Update() {
  Component::Update();
  // Looked up each time; without that child nothing happens.
  if (const Ref<SceneObject> body = Object()->Find("Arrow_Collection"))
    body->SetLocalScale({3, 3, scaleValue});
}

void ArrowTipToBody::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ArrowTipToBody::arrowTipAnchor>();
}

void ArrowTipToBody::Update() {
  Component::Update();
  if (arrowTipAnchor) Object()->SetWorldPosition(arrowTipAnchor->WorldPosition());
}

}  // namespace Velmora
