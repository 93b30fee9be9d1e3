/*
 * Swaps the back or front of a card for a copy of a new skin while the card is in use. Awake
 * subscribes to two events of the BlackjackEventManager, and each handler picks the part to
 * replace. ReplacePart then copies the skin, carries the old part's state over to it and destroys
 * the old part.
 */
#include "game/collectibles/GameCardUpdater.h"

#include "engine/draw/sprites/Sprite.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

/// What is switched on, and how it is placed, tinted and sorted, part by part; one without a namesake stays
/// as it was drawn.
void MatchActiveChildrenBetweenCards(Ref<SceneObject> old, Ref<SceneObject> fresh) {
  fresh->SetActive(old->IsActive());
  fresh->SetLocalPosition(old->LocalPosition());
  fresh->SetLocalScale(old->LocalScale());
  const Ref<Sprite> from = old->Get<Sprite>(), to = fresh->Get<Sprite>();
  if (from && to) {
    to->sortingOrder = from->sortingOrder;
    to->color = from->color;
    to->oneSided = from->oneSided;
  }
  // Children are paired by name and not by index, so a skin may order its parts differently or
  // have more of them.
  for (const Ref<SceneObject>& child : old->Children()) {
    if (const Ref<SceneObject> namesake = fresh->Find(child->name))
      MatchActiveChildrenBetweenCards(child, namesake);
  }
}

void ReplacePart(Ref<SceneObject> old, Ref<SceneObject> source) {
  if (!old || !source) return;
  // The rotation is given here because MatchActiveChildrenBetweenCards carries over only position
  // and scale.
  const Ref<SceneObject> fresh = Copy(source, {.parent = old->Parent(), .rotation = old->LocalRotation()});
  // The next update looks the part up by this name.
  fresh->name = old->name;
  fresh->SetLayerBelow(old->layer);
  MatchActiveChildrenBetweenCards(old, fresh);
  // Last, since the steps above still read the old part.
  Destroy(old);
}

}  // namespace

void GameCardUpdater::Awake() {
  Component::Awake();
  BlackjackEventManager::UpdateCardBack.Subscribe(*this, &GameCardUpdater::OnCardBackUpdate);
  BlackjackEventManager::UpdateCardFront.Subscribe(*this, &GameCardUpdater::OnCardFrontUpdate);
}

void GameCardUpdater::OnCardBackUpdate(Ref<SceneObject> back) {
  ReplacePart(Object()->Find("Faces/Back"), back);
}

void GameCardUpdater::OnCardFrontUpdate(Ref<SceneObject> skin) {
  const Ref<SceneObject> front = Object()->Find("Faces/Front");
  if (!front) {
    KQLog::LogError("Card Has no Front object");
  } else if (const Ref<SceneObject> whole = skin->Find("Faces/Front")) {
    ReplacePart(front, whole);
  } else {
    ReplacePart(front->Find("Royals"), skin);
  }
}

}  // namespace Velmora
