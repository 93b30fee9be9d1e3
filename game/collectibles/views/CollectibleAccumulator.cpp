/*
 * Shows the player's progress in the current room's set and holds back awards until they may fly
 * to their meters. The manager's award events only fill `pending`; DisplayAwards sends it off and
 * empties it. The counter is read afresh from the CollectibleManager in Awake and at each call of
 * UpdateStats.
 */
#include "game/collectibles/views/CollectibleAccumulator.h"

#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "game/audio/SoundManager.h"
#include "game/collectibles/views/CollectibleViews.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/framework/KQLog.h"
#include "game/player/BlackjackGameManager.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {

void CollectibleAccumulator::Awake() {
  Component::Awake();
  // The amount is set and not added: 50 and then 20 before the next DisplayAwards leaves 20.
  CollectibleManager::CollectibleLoyaltyAwarded.Subscribe(*this,
                                                          [this](std::int64_t n) { pending.loyalty = n; });
  CollectibleManager::CollectibleChipsAwarded.Subscribe(*this, [this](std::int64_t n) { pending.chips = n; });
  CollectibleManager::CollectibleXPAwarded.Subscribe(*this,
                                                     [this](std::int64_t n) { pending.experience = n; });
  Object()->Get<BaseButton>()->ButtonPressedEvent.Subscribe(*this, &CollectibleAccumulator::ButtonPressed);
  UpdateStats();
}

void CollectibleAccumulator::UpdateStats() {
  const Ref<BlackjackGameManager> here = BlackjackGameManager::GetInstance();
  const auto room = CollectibleManager::GetInstance()->GetRoomStats(here->gameID, here->roomName);
  // Written before the check below, so that a room without statistics clears an old count.
  Object()->Find<RichText>("Counter")->text = SetProgressOf(room);
  if (!room) return;
  KQLog::LogWithFilter(KQLog::LogFilter::COLLECTIBLES,
                       Format("{0} , room ID: {1} , count: {2}", here->gameID, room->id, room->count));
}

void CollectibleAccumulator::DisplayAwards() {
  const Vector3 here = Object()->WorldPosition();
  // The exchange leaves zeros behind, so a second call without new awards lets nothing fly.
  FlyToMeters(std::exchange(pending, {}), here, here, here);
}

void CollectibleAccumulator::ButtonPressed() {
  PlayMainSound(SoundList::SFX_game_card_click, 0.5f);
  CollectionDialog::CreateWithCurrentRoom();
}

}  // namespace Velmora
