/*
 * Fills in the plates at the foot and the head of a card. At the foot each Configure method rests
 * on Show, which switches the state objects and writes two lines, and then adds what its own case
 * needs. At the head ConfigureTopPanelController chooses how to present the collection and keeps
 * the key of the jackpot, whose value Update writes anew each time it runs.
 */
#include "game/menus/decorators/CardPanels.h"

#include <fmt/format.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/net/models/Collectibles.h"
#include "game/progressive/BlackjackProgressiveController.h"

namespace Velmora {
namespace {

// Templates may leave out any part.
void SetLine(Ref<RichText> line, const std::string& text) {
  if (!line) return;
  line->text = text;
  line->Object()->SetActive(!text.empty());
}

// Spaces at the ends are cut off, since the result stands right behind an icon or a dash.
std::string Short(std::int64_t amount) {
  return std::string(Trim(ExtensionUltilities::LetterShortened(amount)));
}
/// Empty for nothing.
std::string Amount(std::string_view icon, std::int64_t amount) {
  // Zero and negative amounts give an empty text, by which SetLine hides the line and the callers
  // see that there is no such reward.
  return amount > 0 ? fmt::format("<sprite name={}>{}", icon, Short(amount)) : "";
}

}  // namespace

void MCPanelController::Describe(ClassTable& table) {
  using This = MCPanelController;
  Component::Describe(table);
  table.Fields<&This::headerText, &This::statusText, &This::lockedLevelText, &This::active, &This::deactive,
               &This::loading, &This::locked, &This::lockedStatus, &This::loadingProgress>();
}

// At most one of the four state objects is left on. With None all of them are off and only the
// texts remain.
void MCPanelController::Show(LobbyCardState state, const std::string& header, const std::string& status) {
  SetActive(active, state == LobbyCardState::Active);
  SetActive(loading, state == LobbyCardState::Loading);
  SetActive(deactive, state == LobbyCardState::Deactive);
  SetActive(locked, state == LobbyCardState::Locked);
  // Off in every state, so whoever wants it must switch it on after Show, not before.
  SetActive(lockedStatus, false);
  SetLine(headerText, header);
  SetLine(statusText, status);
}

void MCPanelController::ConfigureLocked(const std::string& header, int unlockLevel) {
  Show(LobbyCardState::Locked, header);
  SetActive(lockedStatus, unlockLevel > 0);
  SetLine(lockedLevelText, Util::formatNumber(unlockLevel));
}

void MCPanelController::ConfigureDownloadRequired(const std::string& header) {
  Show(LobbyCardState::Deactive, header, Localized("CARD_DOWNLOAD_NOW"));
}

void MCPanelController::ConfigureDownloading(bool useIcon) {
  // The meter comes first: it sets the bar back to 0 and writes "0%", which Show then replaces by
  // the standby text. The other way round "0%" would stay.
  ConfigureProgressMeter(0);
  Show(useIcon ? LobbyCardState::Loading : LobbyCardState::None, Localized("CARD_DOWNLOADING"),
       Localized("CARD_STANDBY"));
}

void MCPanelController::ConfigureProgressMeter(int percent) {
  SetLine(headerText, Localized("CARD_DOWNLOADING"));
  SetLine(statusText, fmt::format("{}%", percent));
  // The bar is cut to its share of the width: 40 percent gives 0.4. Without the cast the division
  // would be one of integers and give 0 up to 99.
  if (loadingProgress) loadingProgress->clip.width = float(percent) / 100;
}

void MCPanelController::ConfigureDownloadFailed() {
  Show(LobbyCardState::Deactive, Localized("CARD_DOWNLOAD_FAILED"), Localized("CARD_TRY_AGAIN"));
}

void MCPanelController::ConfigureReady(const std::string& header, bool useIcon) {
  Show(useIcon ? LobbyCardState::Active : LobbyCardState::None, header);
}

void RoomMCBottomPanelController::Describe(ClassTable& table) {
  using This = RoomMCBottomPanelController;
  MCPanelController::Describe(table);
  table.Fields<&This::rewardChipText, &This::rewardXPText, &This::rewardPlusText, &This::rewardLoyaltyText,
               &This::minBetText>();
}

void RoomMCBottomPanelController::ConfigureLocked(const std::string& gameId, int roomPosition) {
  const Ref<CollectibleManager> collections = CollectibleManager::GetInstance();
  const auto game = collections->GetGameStats(gameId);
  // Only the room that is next to be unlocked tells what it pays. The other locked ones, and a
  // game without stats, get the general text and no rewards.
  if (!game || collections->GetNextUnlockRoomId(gameId) != roomPosition) {
    return Show(LobbyCardState::Locked, Localized("CARD_WIN_ALL_COLLECTIBLES"), Localized("CARD_TO_UNLOCK"));
  }
  Show(LobbyCardState::Locked, Localized("CARD_UNLOCK_TO_GET"));
  // There is room for loyalty points, or for the other two.
  const std::string loyalty = Amount("lp", game->loyaltyForCompletion);
  // With loyalty points the other two stay empty even if the game has them: 50 points and 20 XP
  // show the 50 points alone.
  const std::string xp = loyalty.empty() ? Amount("xp", game->xpForCompletion) : "";
  const std::string chips = loyalty.empty() ? Amount("chip", game->chipsForCompletion) : "";
  // Show has just switched this off, and it comes back only if at least one reward is left to
  // show.
  SetActive(lockedStatus, !(loyalty + xp + chips).empty());
  SetLine(rewardLoyaltyText, loyalty);
  SetLine(rewardXPText, xp);
  SetLine(rewardChipText, chips);
  // The plus stands between XP and chips, so it needs both.
  SetLine(rewardPlusText, xp.empty() || chips.empty() ? "" : "+");
}

void RoomMCBottomPanelController::ConfigureReady(const std::string& gameId) {
  // The base's method is named in full, since the one here hides it.
  MCPanelController::ConfigureReady(Localized("CARD_READY"), true);
  const auto game = CollectibleManager::GetInstance()->GetGameStats(gameId);
  // Without stats for the game the text is empty and the line hidden.
  SetLine(minBetText, game ? Amount("chip", game->minBet) + "-" + Short(game->maxBet) : "");
}

void RoomMCTopPanelController::Describe(ClassTable& table) {
  using This = RoomMCTopPanelController;
  Component::Describe(table);
  table.Fields<&This::collectiblePip, &This::collectiblePipStar, &This::collectibleCount,
               &This::collectibleSetCount, &This::progressiveCounterObject, &This::progressiveCounter>();
}

void RoomMCTopPanelController::ConfigureTopPanelController(bool unlocked, const std::string& gameId,
                                                           const std::string& roomName, int roomPosition) {
  // For a locked room no stats are asked for, which leaves both the pip and the star hidden below.
  const auto room =
      unlocked ? CollectibleManager::GetInstance()->GetRoomStats(gameId, roomName) : std::nullopt;
  const int sets = room ? room->collectionsCount.value_or(0) : 0;
  // With no set complete and 3 of 10 pieces the pip shows "3/10". After one set the star stands
  // alone, and after four it has a "4" with it.
  const bool isFirstSet = room && room->nextAwards && sets == 0;
  SetActive(collectiblePip, isFirstSet);
  SetLine(collectibleCount, isFirstSet ? fmt::format("{}/{}", room->nextAwards->nextSetProgress,
                                                     room->nextAwards->nextSetRequires)
                                       : "");
  SetActive(collectiblePipStar, sets > 0);
  SetLine(collectibleSetCount, sets > 1 ? std::to_string(sets) : "");

  // The key joins game and position, as in "game_2" for the second room.
  jackpotKey = fmt::format("{}_{}", gameId, roomPosition);
  // An empty key marks a room without a jackpot: the counter is hidden, and Update leaves it
  // alone.
  if (!BlackjackProgressiveController::GetInstance()->getGameHasProgressive(jackpotKey)) jackpotKey.clear();
  SetActive(progressiveCounterObject, !jackpotKey.empty());
  // Called here so that the counter isn't shown with an old or empty text until the next update.
  Update();
}

void RoomMCTopPanelController::Update() {
  if (!jackpotKey.empty())
    SetLine(
        progressiveCounter,
        Util::formatNumber(BlackjackProgressiveController::GetInstance()->getProgressiveValue(jackpotKey)));
}

}  // namespace Velmora
