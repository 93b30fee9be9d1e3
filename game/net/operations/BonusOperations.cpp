#include "game/events/EventManager.h"
#include "game/net/RadezidarIdeDodAvazadIreror.h"
#include "game/net/models/Loyalty.h"
#include "game/net/models/TimedBonuses.h"
#include "game/net/models/games/BlackjackTables.h"
#include "game/net/models/games/BonusGames.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {

ServerCall<RecurringBonusResult> GameServer::VideoBonus_Collect() const { return bonus.Post({"video"}); }
ServerCall<Balances> GameServer::RatingBonus_Collect() const { return bonus.Post({"rating"}); }

ServerCall<LoyaltyTimerModel> GameServer::LoyaltyTimer_Claim() const {
  return ServerCall<LoyaltyTimerModel>(loyaltyTimer.Post({"claimloyaltyversion2"}).With(Handles::Forbidden))
      .Note([](const auto& claimed) { EventManager::OnLoyaltyTimerClaim(claimed); });
}

ServerCall<HourlyBonusWheel> GameServer::HourlyBonusWheel_Spin() const {
  return hourlyWheelBonus.Post({"spin"});
}
ServerCall<Common> GameServer::HourlyBonusWheel_Claim() const { return hourlyWheelBonus.Post({"claim"}); }

ServerCall<DailyBonusPrize> GameServer::DailyBonus_Collect() const { return dailyBonus.Post({"collect"}); }
ServerCall<DailyBonus> GameServer::DailyBonus_UpgradeLevelBonus() const {
  return dailyBonus.Post({"upgrade"});
}
ServerCall<DailyBonus> GameServer::DailyBonus_GetFinalResult() const {
  return dailyBonus.Post({"finalresult"});
}

ServerCall<FreeChipsResult> GameServer::FreeChips() const { return washStateFreeChips.Post({"grant"}); }

ServerCall<BonusGamePlayResponse> GameServer::Game_PlayBonusGame(std::string_view gameId,
                                                                 std::string_view roomId) const {
  ServerCall<BonusGamePlayResponse> play = bonusGames.Post({"play", gameId, roomId}).With(Recovery::None);
  if (const ApiController* table = games.ByGameName(gameId)) {
    // The table knows of a game that has begun.
    play.AskFirst<BlackjackGameState>(table->Get({roomId, "Recovery"}), [](const auto& now) {
      return now->commonValue ? now->commonValue->bonusRecoveryState : nullptr;
    });
  }
  return play;
}
ServerCall<BonusGamePlayResponse> GameServer::Game_RecoverBonusGame(std::string_view gameId,
                                                                    std::string_view roomId) const {
  return bonusGames.Post({"recover", gameId, roomId}).With(Recovery::None);
}
ServerCall<BonusGamePlayResponse> GameServer::Game_ClaimBonusGame(std::string_view gameId,
                                                                  std::string_view roomId) const {
  return bonusGames.Post({"acknowledgebonuspayout", gameId, roomId}).With(Recovery::None);
}

}  // namespace Velmora
