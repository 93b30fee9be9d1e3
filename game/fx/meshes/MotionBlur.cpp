/*
 * Draws fading copies of a renderer at places where it has lately been. Each `LateUpdate` first
 * matches the number of ghosts to `quality`, then records the object's present state in `history`,
 * and last asks `SaveAt` for a state for each ghost and hands it to `Show`. That order matters,
 * since `SaveAt` in local mode reads the newest entry without checking that there is one. Without
 * a renderer from `Awake` the update does nothing.
 */
#include "game/fx/meshes/MotionBlur.h"

#include "engine/draw/meshes/MeshRenderer.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Ease.h"
#include "engine/scene/ClassTable.h"
#include "game/framework/KQLog.h"

namespace Velmora {

namespace {

constexpr int MOST_GHOSTS = 200;
/// By `EFadeInType`.
constexpr Ease FADES[] = {Ease::Linear, Ease::CircIn, Ease::ExpoIn};

// Gives the local scale that makes a child as big as its parent was: then 2, now 4 gives 0.5. A
// present scale of zero gives 1, to avoid the division.
float Ratio(float then, float now) { return now == 0 ? 1 : then / now; }

// Both must be of one kind, which `CreateGhosts` sees to. The colour is left to `Show`, which
// works it out for each ghost.
void CopyLook(Ref<Renderer> from, Ref<Renderer> to) {
  to->additive = from->additive, to->material = from->material, to->gradient = from->gradient;
  to->sortingLayer = from->sortingLayer, to->sortingOrder = from->sortingOrder;
  if (const Ref<Sprite> sprite = from.As<Sprite>(), ghost = to.As<Sprite>(); sprite) {
    ghost->collection = sprite->collection, ghost->sprite = sprite->sprite;
    ghost->SpriteLayout::operator=(*sprite.operator->());
  } else {
    const Ref<MeshRenderer> shape = from.As<MeshRenderer>(), copy = to.As<MeshRenderer>();
    copy->mesh = shape->mesh, copy->texture = shape->texture;
  }
}

}  // namespace

void MotionBlur::Describe(ClassTable& table) {
  Component::Describe(table);
  using This = MotionBlur;
  table.Fields<&This::movementMode, &This::persistenceDuration, &This::quality, &This::opacity,
               &This::fadeType, &This::localVelocity, &This::offset, &This::progressiveSpriteColor,
               &This::progressiveScale>();
}

void MotionBlur::Awake() {
  Component::Awake();
  blurred = Object()->Get<Sprite>();
  if (!blurred) blurred = Object()->Get<MeshRenderer>();
  if (!blurred) KQLog::LogError("The motion blur cannot be apply on an object without renderer.");
}

void MotionBlur::OnDisable() {
  Component::OnDisable();
  // Otherwise the next enabling would smear from the old place. The ghosts are kept for reuse.
  history.clear();
  for (const Ref<Renderer>& ghost : ghosts) {
    if (ghost) ghost->SetEnabled(false);
  }
}

void MotionBlur::LateUpdate() {
  if (!blurred) return;
  CreateGhosts();
  UpdateTransformHistory();
  for (std::size_t i = 0; i < ghosts.size(); ++i) {
    // With 25 ghosts over 0.25 seconds, ghost 1 shows 0.01 seconds ago and the last one 0.24;
    // nearness falls from 1 to 0.04.
    const float part = float(i) / float(ghosts.size());
    const std::optional<TransformSave> save = SaveAt(part * persistenceDuration);
    ghosts[i]->SetEnabled(save.has_value());
    if (save) Show(ghosts[i], *save, 1 - part);
  }
}

void MotionBlur::CreateGhosts() {
  const auto wanted = std::size_t(std::clamp(quality, 0, MOST_GHOSTS));
  // Null references must go before the ghosts are counted and used.
  std::erase_if(ghosts, std::logical_not());
  for (; ghosts.size() > wanted; ghosts.pop_back()) Destroy(ghosts.back()->Object());
  while (ghosts.size() < wanted) {
    const Ref<SceneObject> ghost = NewObject(Object()->name + "_Ghost", Object());
    ghosts.push_back(blurred.As<Sprite>() ? Ref<Renderer>(ghost->Add<Sprite>())
                                          : Ref<Renderer>(ghost->Add<MeshRenderer>()));
  }
}

void MotionBlur::UpdateTransformHistory() {
  const Ref<SceneObject> object = Object();
  const float step = object->StepSeconds();
  now += step;
  // While time stands still the newest entry is replaced, because `SaveAt` divides by the time
  // between neighbours.
  if (step <= 0 && !history.empty()) history.pop_front();
  for (TransformSave& save : history) save.position += localVelocity * step;
  history.push_front(
      {object->WorldPosition(), object->WorldRotation(), object->WorldScale(), blurred->color, now});
  // Keeps one entry beyond the reach to interpolate with. At time 1 with 0.25 seconds, entries of
  // 0.70, 0.72 and 0.76 lose only 0.70.
  while (history.size() > 2 && history[history.size() - 2].saveTime < now - persistenceDuration)
    history.pop_back();
}

std::optional<MotionBlur::TransformSave> MotionBlur::SaveAt(float secondsAgo) const {
  if (movementMode == EMotionBlurMode::Local) {
    TransformSave save = history.front();
    save.position += localVelocity * secondsAgo;
    return save;
  }
  const double moment = now - secondsAgo;
  for (std::size_t i = 1; i < history.size(); ++i) {
    const TransformSave& older = history[i];
    // The first entry at or before the moment and its newer neighbour enclose it. Only the
    // position is blended; rotation, scale and colour come from the newer one.
    if (older.saveTime > moment) continue;
    TransformSave save = history[i - 1];
    save.position = Lerp(save.position, older.position,
                         float((save.saveTime - moment) / (save.saveTime - older.saveTime)));
    return save;
  }
  return {};
}

void MotionBlur::Show(Ref<Renderer> ghost, const TransformSave& save, float nearness) const {
  CopyLook(blurred, ghost);
  ghost->color = progressiveSpriteColor ? save.color : blurred->color;
  ghost->color.a *= opacity * Eased(FADES[int(fadeType)], nearness);

  const Ref<SceneObject> object = ghost->Object();
  const Vector3 scale = Object()->WorldScale(), then = progressiveScale ? save.lossyScale : scale;
  object->layer = Object()->layer;
  // Each a little behind the one that is newer.
  object->SetWorldPosition(save.position + offset + Vector3::Forward() * (0.01f * (2 - nearness)));
  object->SetWorldRotation(save.rotation);
  object->SetLocalScale({Ratio(then.x, scale.x), Ratio(then.y, scale.y), Ratio(then.z, scale.z)});
}

}  // namespace Velmora
