/*
 * Ties the jackpots, their wins and their payouts at a table to keys of a ModelTable. The winner's
 * id alone goes through a setter, because its text may be empty.
 */
#include "game/net/models/games/Jackpots.h"

#include "engine/value/json/ModelTable.h"

namespace Velmora {

void GameJackpotWinEvent::Describe(ModelTable& table) {
  table.Set("FacebookAppScopedId", this, &GameJackpotWinEvent::SetFacebookAppScopedId);
  MODEL_LOCAL(table, facebookAppScopedId);
  MODEL_FIELDS(table, amountWon);
}

// The old id is dropped first, so an empty text leaves none. The kind is tested before the text is
// read; anything but an empty text, be it a number or a filled text, goes on to the conversion.
void GameJackpotWinEvent::SetFacebookAppScopedId(const Json& id) {
  facebookAppScopedId.reset();
  if (!id.Is(Json::Kind::Text) || !id.Text().empty()) facebookAppScopedId = As<std::int64_t>(id);
}

void GameJackpot::Describe(ModelTable& table) {
  MODEL_FIELDS(table, gameId, roomId, balance, disabled, minLineBet, winEvents);
}

void JackpotInfo::Describe(ModelTable& table) {
  MODEL_FIELDS(table, boundHighPercent, boundLowPercent, clientChangeRate, isDisabled, gameJackpots);
}

void JackpotHandPayout::Describe(ModelTable& table) { MODEL_FIELDS(table, amount, handAddress, isJackpot); }

void JackpotBalance::Describe(ModelTable& table) { MODEL_FIELDS(table, actual); }

void JackpotState::Describe(ModelTable& table) {
  MODEL_FIELDS(table, balance, disabled, payouts, totalPayout);
}

}  // namespace Velmora
