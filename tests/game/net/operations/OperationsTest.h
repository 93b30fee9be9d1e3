#pragma once
#include "engine/value/Text.h"
#include "game/net/GameServer.h"
#include "game/net/SessionPorts.h"
#include "game/net/models/Index.h"
#include "game/net/requests/AuthenticationProvider.h"
#include "tests/game/net/NetworkTest.h"

namespace Velmora {

/// The facade with an index in which each area's path is its name in small letters.
class OperationsTest : public NetworkTest {
 protected:
  Ref<GameServer> server = GameServer::GetInstance();

  OperationsTest() {
    Index index;
    for (const char* area : {"Balances", "Bonus", "BonusGames", "Challenges", "Collectibles", "Coupon",
                             "Credentials", "DailyBonus", "Friends", "HourlyBonusWheel", "LoyaltyTimer",
                             "LowFundFlow", "Purchase", "Rewards", "SlotsProgressives", "TermsOfService"}) {
      index.paths.Set(area, ToLower(area));
    }
    for (const char* game : {"DrelmJackBlackjack", "FreeBetBlackjack", "ProgressiveBlackjack", "RizazedSlots",
                             "RurezozuSlots", "SingleDeckBlackjack"}) {
      index.paths.Slot("Games").Set(game, ToLower(game));
    }
    server->InitializeDynamicEndpointControllers(index);
    network->SetAuthenticationProvider(std::make_shared<TokenAuthenticationProvider>("session"));
    NetworkManager::OnNetworkError.Subscribe(player, [](const Callback<>& retry) { retry(); });
  }

  /// "POST coupon/x/analytics", with the body if there is one.
  static std::string Describe(const HttpRequest& request) {
    const std::string* override = request.headers.Find("X-HTTP-Method-Override");
    const std::string text = (override ? *override : std::string("POST")) + " " +
                             request.url.substr(std::string("https://play.example/api/").size());
    return request.body == " " ? text : text + " " + request.body;
  }
  /// The requests since the last call.
  std::string Requests() {
    std::string text;
    for (const HttpRequest& request : std::exchange(http.sent, {}))
      text += (text.empty() ? "" : ", ") + Describe(request);
    return text;
  }
  /// What the call answers in the end, after all retries.
  template <class T>
  ServerAnswer<T> Ask(const ServerCall<T>& call) {
    const auto answer = Begin(call);
    Frames(20);
    return answer.Value();
  }
};

}  // namespace Velmora
