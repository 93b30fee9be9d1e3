/*
 * Sets up a table whose seats are `FreeBetPlayer`s and carries their verdict on free moves to
 * prices and buttons. Loading fetches the token's template first, and `ProcessPlayers` then hands
 * it to the seats. `IsFree` asks the active seat, and both `PriceOf` and `EnableButton` rely on
 * it, so a gold button and a price of 0 go together.
 */
#include "game/table/variants/freebet/FreeBetSubView.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/text/RichText.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/net/GameServer.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/variants/freebet/FreeBetPlayer.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

constexpr std::pair<Ref<ScalingButton> BJUIController::*, GameActions> MOVE_BUTTONS[] = {
    {&BJUIController::buttonHit, GameActions::Hit},
    {&BJUIController::buttonStand, GameActions::Stand},
    {&BJUIController::buttonDoubleDown, GameActions::DoubleDown},
    {&BJUIController::buttonSplit, GameActions::Split}};

}  // namespace

FreeBetSubView::TableEndpoint FreeBetSubView::Endpoint() const {
  return &GameServer::GetInstance()->GetFreeBetController();
}

Task<bool> FreeBetSubView::coLoadTable() {
  freebetChip = co_await AssetBundleManager::GetInstance()->GetTemplate(
      std::string(Config::BUNDLE_GAME_BLACKJACK_FREEBET), "Prefabs/Chips/FreeBetChip");
  // Without the token's template the load fails at once, and the base class doesn't start its own.
  co_return freebetChip&& co_await BlackjackSubView::coLoadTable();
}

void FreeBetSubView::ProcessPlayers() {
  // The seats must be exchanged before the base class works on them. The loop below relies on it
  // as well, since it uses each seat as a `FreeBetPlayer` without a check.
  handController->ReplaceSeats<FreeBetPlayer>();
  BlackjackSubView::ProcessPlayers();
  for (const auto& seat : handController->players) seat.As<FreeBetPlayer>()->freebetChip = freebetChip;
}

bool FreeBetSubView::IsFree(GameActions move) const {
  const Ref<FreeBetPlayer> seat = handController->GetActivePlayer().As<FreeBetPlayer>();
  return seat && seat->IsFree(move);
}

// A double on a hard 11 costs 0; on a hard 12 it costs what the base class says.
std::int64_t FreeBetSubView::PriceOf(GameActions move) const {
  return IsFree(move) ? 0 : BlackjackSubView::PriceOf(move);
}

void FreeBetUIController::EnableButton(Ref<ScalingButton> button) {
  BJUIController::EnableButton(button);
  for (const auto& [moveButton, move] : MOVE_BUTTONS) {
    // Buttons outside the list keep the look that the base class gives them.
    if (this->*moveButton != button) continue;
    const bool isFree = table.As<FreeBetSubView>()->IsFree(move);
    // Both looks are set each time, because the same button may have been gold for the hand
    // before.
    button->Object()->Find<Sprite>("Base")->sprite = isFree ? "button_gold" : "button_purple";
    button->Object()->Find<RichText>("Text")->look = isFree ? Look::OnGold : Look::Label;
  }
}

std::vector<std::string> FreeBetSubView::GetHelpBundles() const {
  return {std::string(Config::BUNDLE_HELP_RULES), std::string(Config::BUNDLE_HELP_FREEBET)};
}

void FreeBetSubView::LaunchRulesDialog() {
  uiController->LaunchRulesDialog("prefabs/Dialogs/FreeBetRulesDialog",
                                  std::string(Config::BUNDLE_HELP_FREEBET), "FreeBetHelpCollectionRef");
}

}  // namespace Velmora
