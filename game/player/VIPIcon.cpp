/*
 * Draws a player's level: an icon with its number, a frame that can be resized and a tint that
 * follows the player's tier.
 */
#include "game/player/VIPIcon.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/events/EventManager.h"
#include "game/player/VIPColors.h"

namespace Velmora {

void VIPIcon::SetLevel(int level) {
  Object()->Find<RichText>("LevelText")->text = std::to_string(level);
  Object()->Get<Sprite>()->color = VIPColors::GetColorForLevel(level);
}

void VIPFrame::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&VIPFrame::plaque, &VIPFrame::highlight>();
}

void VIPFrame::Awake() {
  Component::Awake();
  // Taken once as the measure for `SetSize`, so repeated resizing doesn't add up. `Awake` must
  // therefore run first.
  plaqueOffset = plaque->LocalPosition().y;
  defaultScale = Object()->Get<Sprite>()->scale.y;
}

void VIPFrame::SetSize(float height) {
  const float before = plaque->LocalPosition().y, after = plaqueOffset * height / defaultScale;
  plaque->SetLocalY(after);
  // Makes up for the plaque's shift. With an offset of 10 and a scale of 2, a height of 4 moves
  // the plaque from 10 to 20 and the whole object by -10.
  Object()->SetLocalY(Object()->LocalPosition().y + before - after);
  const Ref<Sprite> frame = Object()->Get<Sprite>();
  frame->scale.y = height;
  highlight->scale = frame->scale;
}

void SetColorByLevel::Start() {
  Component::Start();
  const Ref<Sprite> sprite = Object()->Get<Sprite>();
  if (!sprite) return;
  const auto tint = [sprite] { sprite->color = VIPColors::GetPlayerLevelColor(); };
  // Colours the sprite at once, as the event comes only with the next level.
  tint();
  EventManager::LevelUpStart.Subscribe(*this, tint);
}

}  // namespace Velmora
