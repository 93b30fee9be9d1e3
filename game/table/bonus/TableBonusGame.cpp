/*
 * Holds what the bonus games share: the server's answer, the table, a message that pops up and
 * shrinks away, the test for taps, and the tracking events. Init must run before the game is
 * shown, since the prize and the chip stacks are read from what it stores.
 */
#include "game/table/bonus/TableBonusGame.h"

#include "engine/input/BoxCollider.h"
#include "engine/input/Touches.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/chips/OverTable.h"
#include "game/table/controllers/BJCameraController.h"
#include "game/table/hands/BJHandController.h"

namespace Velmora {

void LogBonus(TrackingBlackjack id, std::optional<std::int64_t> chips) {
  TrackingEvent event(id);
  event.Set("st2", BlackjackGameManager::GetInstance()->GetLocationForAnalytics());
  event.Set("st3", "BonusGame");
  // Without an amount the event carries no "v"; an amount of 0 is still sent, as "0".
  if (chips) event.Set("v", std::to_string(*chips));
  UniversalAnalyticsManager::LogEvent(event);
}

void TableBonusGame::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&TableBonusGame::message>();
}

void TableBonusGame::Init(Ref<BlackjackSubView> page, BonusGamePlayResponse answer) {
  table = page;
  outcome = std::move(answer);
}

Ref<BetChipStack> TableBonusGame::StackOf(int seat) const {
  return table->handController->players.at(seat)->chipStackMain;
}

bool TableBonusGame::IsTapped(Ref<SceneObject> object) const {
  return The<Touches>().Primary().wentUp && IsPointerOver(table, object);
}

void TableBonusGame::ShowMessage(std::string text, float seconds) {
  message->FirstBelow<RichText>()->text = std::move(text);
  // Begins at 0 even if an earlier message is still up, so that a new text pops up too.
  message->SetLocalScale(0);
  ScaleTo(message, 1, seconds, Ease::BackOut);
}

void TableBonusGame::HideMessage() { ScaleTo(message, 0, MESSAGE_SECONDS); }

}  // namespace Velmora
