#pragma once
#include "engine/value/Text.h"
#include "game/net/NetworkManager.h"
#include "game/net/operations/ServerRow.h"
#include "tests/support/TestWorld.h"

namespace Velmora {

/// An answer with news for others than the caller.
struct Score {
  int points = 0;
  void Announce() { The<std::vector<std::string>>().push_back("announced " + std::to_string(points)); }
  void Describe(ModelTable& table) { MODEL_FIELDS(table, points); }
};

/// A network manager whose server is a script, and a diary of what one hears of it.
class NetworkTest : public TestWorld {
 protected:
  struct Listener : Owner {};
  Listener& player = world.The<Listener>();
  std::vector<std::string>& diary = world.The<std::vector<std::string>>();
  Ref<NetworkManager> network = NetworkManager::GetInstance();
  const ApiController area{"area"};

  NetworkTest() {
    network->SetRootUrl("https://play.example/api/");
    const std::pair<const WorldEvent<>&, const char*> events[] = {
        {NetworkManager::OnFatalFailure, "fatal"},
        {NetworkManager::OnNetworkRestored, "restored"},
        {NetworkManager::OnUpgradeRequired, "upgrade"},
        {NetworkManager::OnMultipleDeviceActivity, "elsewhere"},
        {NetworkManager::OnAccountReset, "new account"},
    };
    for (const auto& [event, name] : events) {
      event.Subscribe(player, [this, name = name] { diary.emplace_back(name); });
    }
  }

  /// The next responses in their order; the last one is for all that follow.
  void Answer(std::vector<HttpAnswer> responses) {
    http.answer = [responses, next = std::size_t(0)](const HttpRequest&) mutable {
      return responses[std::min(next++, responses.size() - 1)];
    };
  }

  ServerCall<Score> GetScore() const {
    return ServerCall<Score>(area.Get({"score"}).With(Recovery::None).WithoutAuthentication());
  }
  /// Sends the call; its outcome comes after all retries.
  template <class T>
  TaskResult<ServerAnswer<T>> Begin(const ServerCall<T>& call) {
    return player.StartTask(coAsk(call));
  }
  std::string Diary() { return Join(std::exchange(diary, {}), ", "); }

 private:
  template <class T>
  static Task<ServerAnswer<T>> coAsk(ServerCall<T> call) {
    co_return co_await call;
  }
};

}  // namespace Velmora
