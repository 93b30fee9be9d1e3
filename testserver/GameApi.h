#pragma once
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/value/Random.h"
#include "testserver/Accounts.h"
#include "testserver/Settings.h"

namespace Velmora::ServerSide {

/// What the game asks of its server, without the network around it. One request at a time.
class GameApi {
 public:
  explicit GameApi(Settings settings)
      : settings(std::move(settings)), accounts(this->settings.data), random(this->settings.seed) {}

  struct Request {
    std::string method, path, authorization, body;
    std::string address;  ///< the server's own
  };
  struct Answer {
    int status = 200;
    Json body;  ///< none: nothing but the status
  };
  Answer Do(const Request& request);

  void DealNext(std::string_view cards);
  Settings settings;

 private:
  struct Call;
  struct Route;
  static const Route ROUTES[];

  void LogInCaller(const Route& route, Call& call);

  Json Index(Call& call);
  Json RegisterDevice(Call& call);
  Json StartUp(Call& call);
  Json Balances(Call& call);
  Json AcceptTerms(Call& call);
  Json Strip(Call& call);
  Json Products(Call& call);
  Json Nothing(Call& call);

  Json TableState(Call& call);
  Json DealCards(Call& call);
  Json PlayMove(Call& call);
  Json Acknowledge(Call& call);

  std::mutex oneAtATime;
  Accounts accounts;
  Random random;
  std::vector<std::string> nextCards;
};

}  // namespace Velmora::ServerSide
