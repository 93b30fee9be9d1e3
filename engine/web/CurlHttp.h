#pragma once
#include <map>

#include "engine/web/HttpClient.h"
#include "engine/web/ServerConnections.h"

namespace Velmora {

/// Whether the server at the first address may send a request on to the second: what is encrypted stays so.
bool MayFollow(std::string_view from, std::string_view to);

/// The real network. Certificates are checked; a redirect to another server takes none of the headers along
/// that tell who asks.
class CurlHttp : public HttpClient {
 public:
  CurlHttp();
  ~CurlHttp() override;

  HttpCall Send(HttpRequest request, HttpDone done) override;
  void Poll() override;
  Reachability Reach() const override;

  /// What is under way goes on, while no frames are played. Its end is told by the next Poll.
  void Advance();
  /// Returns when something has arrived, or after so many seconds: for tools that have no frames to draw.
  void Wait(float seconds);

 private:
  struct Transfer;
  struct Told {
    std::shared_ptr<HttpCall::State> state;
    HttpAnswer answer;
  };

  void Start(Transfer& transfer);
  void End(Transfer& transfer, int result);
  bool Follow(Transfer& transfer);
  void Release(Transfer& transfer);
  void DropCancelled();

  void* multi;
  std::map<std::string, ServerConnections> servers;  // by host and port
  std::vector<std::unique_ptr<Transfer>> transfers;
  std::vector<Told> ended;
  bool hasAnswered = false;
};

}  // namespace Velmora
