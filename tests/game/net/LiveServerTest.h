/*
 * Runs the game's network layer against a test server over real HTTP. The fixture starts the
 * server, points the network manager at its address and puts Curl in place of the scripted wire.
 * Connect and Ask then play on until their answer is in.
 */
#pragma once

#include "game/net/models/StartUpInfo.h"
#include "tests/game/net/NetworkTest.h"
#include "tests/support/TemporaryFolder.h"
#include "testserver/TestServer.h"

namespace Velmora {

/// The game and the test server, with a real network between them.
class LiveServerTest : public NetworkTest {
 protected:
  TemporaryFolder folder;
  // Declared after the folder whose path it takes, and so destroyed before it.
  TestServer server{folder.path, {.heartbeatSeconds = 1}};
  std::shared_ptr<StartUpInfo> info;

  LiveServerTest() {
    server.Start();
    network->SetRootUrl(server.Address() + "/");
    network->SetClientVersion("1.0.0.1");
    http.wire = std::make_unique<CurlHttp>();
    // Retrying at once keeps a lost connection from holding up a test; it shows only as "retry" in
    // the diary.
    NetworkManager::OnNetworkError.Subscribe(player, [this](const Callback<>& retry) {
      diary.emplace_back("retry");
      retry();
    });
  }

  bool Connect() {
    // Otherwise a second Connect would end at once on the info of the first.
    info.reset();
    network->Connect({player, [this](std::shared_ptr<StartUpInfo> given) { info = std::move(given); }},
                     ConnectionType::Initial);
    return PlayUntil([this] { return info != nullptr; });
  }
  /// What the server answers in the end.
  template <class T>
  ServerAnswer<T> Ask(const ServerCall<T>& call) {
    const auto answer = Begin(call);
    PlayUntil([&] { return answer.IsOver(); });
    return answer.Value();
  }
};

}  // namespace Velmora
