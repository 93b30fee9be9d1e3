/*
 * Collects bonuses and plays the bonus games that belong to a table. Each row names the field
 * without which its answer counts as lost, mostly the balances or the prize. Two rows do more: the
 * loyalty timer raises an event when it is claimed, and starting a bonus game can ask the table
 * whether the game has already begun.
 */
#include "game/events/EventManager.h"
#include "game/net/GameServer.h"
#include "game/net/models/Loyalty.h"
#include "game/net/models/TimedBonuses.h"
#include "game/net/models/games/BlackjackTables.h"
#include "game/net/models/games/BonusGames.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {

ServerCall<RecurringBonusResult> GameServer::VideoBonus_Collect() const {
  return bonus.Post({"video"}).MustTell({"Balances"});
}
ServerCall<Balances> GameServer::RatingBonus_Collect() const {
  return bonus.Post({"rating"}).MustTell({"Credits"});
}

ServerCall<LoyaltyTimerModel> GameServer::LoyaltyTimer_Claim() const {
  // The note passes the claim on as an event, so listeners hear of it without the caller's help.
  return ServerCall<LoyaltyTimerModel>(
             loyaltyTimer.Post({"claimloyaltyversion2"}).With(Handles::Answers).MustTell({"ClaimSuccess"}))
      .Note([](const auto& claimed) { EventManager::OnLoyaltyTimerClaim(claimed); });
}

ServerCall<HourlyBonusWheel> GameServer::HourlyBonusWheel_Spin() const {
  return hourlyWheelBonus.Post({"spin"}).MustTell({"BonusWheelResult"});
}
// The spin only has to tell the wheel's result; the balances are demanded of the claim that
// follows.
ServerCall<Common> GameServer::HourlyBonusWheel_Claim() const {
  return hourlyWheelBonus.Post({"claim"}).MustTell({"Balances"});
}

ServerCall<DailyBonusPrize> GameServer::DailyBonus_Collect() const {
  return dailyBonus.Post({"collect"}).MustTell({"BaseChipReward"});
}
ServerCall<DailyBonus> GameServer::DailyBonus_UpgradeLevelBonus() const {
  return dailyBonus.Post({"upgrade"}).MustTell({"NextDailyBonusAvailable"});
}
ServerCall<DailyBonus> GameServer::DailyBonus_GetFinalResult() const {
  return dailyBonus.Post({"finalresult"}).MustTell({"NextDailyBonusAvailable"});
}

ServerCall<FreeChipsResult> GameServer::FreeChips() const {
  return washStateFreeChips.Post({"grant"}).MustTell({"Balances"});
}

ServerCall<BonusGamePlayResponse> GameServer::Game_PlayBonusGame(std::string_view gameId,
                                                                 std::string_view roomId) const {
  ServerCall<BonusGamePlayResponse> play =
      bonusGames.Post({"play", gameId, roomId}).With(Recovery::Blackjack).MustTell({"Balances"});
  // ByGameName gives null for a game without a table here; such a play goes out with no question
  // attached. Otherwise a lost answer is looked for in the table's recovery state. If there is no
  // common part or no bonus game in it, the lambda gives null, and that means the play wasn't
  // received.
  if (const ApiController* table = games.ByGameName(gameId)) {
    // The table knows of a game that has begun.
    play.AskFirst<BlackjackGameState>(
        table->Get({roomId, "Recovery"}).MustTell({"State"}),
        [](const auto& now) { return now->commonValue ? now->commonValue->bonusRecoveryState : nullptr; });
  }
  return play;
}
ServerCall<BonusGamePlayResponse> GameServer::Game_RecoverBonusGame(std::string_view gameId,
                                                                    std::string_view roomId) const {
  // Has the same recovery as the play but no question to ask first, as it only reads back a game
  // that has begun.
  return bonusGames.Post({"recover", gameId, roomId}).With(Recovery::Blackjack).MustTell({"Balances"});
}
ServerCall<BonusGamePlayResponse> GameServer::Game_ClaimBonusGame(std::string_view gameId,
                                                                  std::string_view roomId) const {
  return bonusGames.Post({"acknowledgebonuspayout", gameId, roomId})
      .With(Recovery::Blackjack)
      .MustTell({"Balances"});
}

}  // namespace Velmora
