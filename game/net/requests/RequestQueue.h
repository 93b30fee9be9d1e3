#pragma once
#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "engine/tasks/Answer.h"
#include "engine/tasks/CountedLock.h"
#include "engine/web/HttpClient.h"
#include "game/net/requests/DeviceProfile.h"

namespace Velmora {

class IAuthenticationProvider;
struct Transaction;

/// Takes requests to the server, one at a time and in their order.
class RequestQueue {
 public:
  using Response = std::optional<HttpAnswer>;
  enum class Place { Last, First };

  /// Every request goes to this server.
  std::string rootUrl;
  DeviceProfile deviceProfile;
  /// While one is held, requests wait.
  LockCount holds;

  /// Requests that need an identity wait for one. Those that lead to it pass them.
  void SetAuthenticationProvider(std::shared_ptr<IAuthenticationProvider> provider);
  void PlayerAuthenticationFailed();

  /// Empty when the request would leave the server, or not travel safely.
  std::string UrlOf(const Transaction& transaction) const;
  /// Answers none when the request is forgotten before its response is there.
  Answer<Response> Send(std::shared_ptr<const Transaction> transaction, Place place);
  /// Until then no other request goes: a response may bring the token for it.
  void ResponseTaken() { isUnderWay = activeRequest.IsRunning(); }
  /// Sends the first request that may go, if nothing speaks against it.
  void ProcessRequestQueue();
  /// Whether none waits to be sent. The one under way doesn't count.
  bool IsEmpty() const { return waiting.empty(); }
  bool IsIdle() const { return IsEmpty() && !isUnderWay && !holds.IsLocked(); }
  /// Its response will be dropped, and the next request may go.
  void CancelActiveRequest();
  /// Forgets all requests, the one under way too.
  void Reset();

 private:
  struct Waiting {
    std::shared_ptr<const Transaction> transaction;
    Answer<Response>::Giver answer;
  };
  HttpHeaders GetHeaders(HttpHeaders headers, const Transaction& transaction) const;

  std::shared_ptr<IAuthenticationProvider> provider;
  std::deque<Waiting> waiting;
  HttpCall activeRequest;
  bool isUnderWay = false;
};

}  // namespace Velmora
