/*
 * Lets a single request travel to the server at a time. Send puts a request into the waiting list,
 * and ProcessRequestQueue picks the first that may go, builds the HTTP request from it and hands
 * it to the client. isUnderWay stays on after the response has arrived, until ResponseTaken finds
 * the call ended or CancelActiveRequest clears it. Neither of these starts the next request, so
 * ProcessRequestQueue has to be called after them.
 */
#include "game/net/requests/RequestQueue.h"

#include "engine/value/Url.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/net/requests/AuthenticationProvider.h"
#include "game/net/requests/Transaction.h"

namespace Velmora {
namespace {

constexpr KQLog::Category Trace{KQLog::LogFilter::NETWORKING};

}  // namespace

void RequestQueue::SetAuthenticationProvider(std::shared_ptr<IAuthenticationProvider> newProvider) {
  provider = std::move(newProvider);
  // Requests that were passed over for want of an identity get their chance now. A null provider
  // starts nothing and leaves them waiting.
  if (provider && !IsEmpty()) ProcessRequestQueue();
}

void RequestQueue::PlayerAuthenticationFailed() {
  if (provider) provider->PlayerAuthenticationFailed();
}

std::string RequestQueue::UrlOf(const Transaction& transaction) const {
  const std::string url = ResolveUrl(rootUrl, transaction.request.uri);
  const auto root = UrlParts::Parse(rootUrl), parts = UrlParts::Parse(url);
  // The resolved address is checked, not the uri, since that is where the request would go. An
  // address that can't be parsed gives an empty result too.
  return root && parts && parts->HasOriginOf(*root) && MayRequest(url) ? url : "";
}

Answer<RequestQueue::Response> RequestQueue::Send(std::shared_ptr<const Transaction> transaction,
                                                  Place place) {
  Answer<Response> answer;
  Waiting request{std::move(transaction), answer.Callback()};
  waiting.insert(place == Place::First ? waiting.begin() : waiting.end(), std::move(request));
  ProcessRequestQueue();
  return answer;
}

void RequestQueue::ProcessRequestQueue() {
  if (IsEmpty()) return Trace("ProcessRequestQueue: no requests to process");
  if (isUnderWay) return Trace("ProcessRequestQueue: aborting because of request in process");
  if (holds.IsLocked()) return;
  // Requests that can't be authenticated yet are passed over, not waited for. With no provider and
  // A (needs one) before B (needs none), B goes and A keeps its place at the front.
  const auto next = std::ranges::find_if(waiting, [this](const Waiting& request) {
    const Transaction& wanted = *request.transaction;
    return provider || wanted.authenticationProviderOverride || !wanted.isAuthenticationRequired;
  });
  if (next == waiting.end()) {
    return Trace("ProcessRequestQueue: aborting because no auth provider is available yet");
  }
  // Taken out of the list before leaving runs: a Send from there changes the deque, and the
  // iterator would no longer be valid.
  const auto [transaction, answer] = std::move(*next);
  waiting.erase(next);

  const std::string_view uri = transaction->request.UriWithoutQuery();
  if (!uri.starts_with("heartbeat")) KQLog::Log("STARTING REQUEST FOR " + std::string(uri));
  if (transaction->leaving) transaction->leaving();
  RequestBuilder request = transaction->request.ToEngineCompliant();
  HttpRequest post{.method = std::string(NameOf(request.method)),
                   .url = UrlOf(*transaction),
                   .headers = GetHeaders(std::move(request.headers), *transaction),
                   .body = std::move(request.postData)};
  // Set before the client is called, so that a Send from a listener of the event below only joins
  // the list.
  isUnderWay = true;
  activeRequest = The<HttpClient>().Send(std::move(post), answer);
  NetworkManager::OnNetworkRequestStarted.Raise();
}

HttpHeaders RequestQueue::GetHeaders(HttpHeaders headers, const Transaction& transaction) const {
  if (transaction.isAuthenticationRequired) {
    const auto& own = transaction.authenticationProviderOverride;
    (own ? own : provider)->AddHeaders(headers);
  }
  deviceProfile.AddHeaders(headers);
  HttpHeaders filled;
  for (const auto& [name, value] : headers) {
    if (!value.empty()) filled.Add(name, value);
  }
  return filled;
}

void RequestQueue::CancelActiveRequest() {
  activeRequest.Forget();
  activeRequest = {};
  isUnderWay = false;
}

// The old requests live in the local until this method ends, so their answers are let go only
// after the active call and the holds have been cleared.
void RequestQueue::Reset() {
  // Those who wait for a response go on at once, and may send anew.
  const auto forgotten = std::exchange(waiting, {});
  CancelActiveRequest();
  holds = {};
}

}  // namespace Velmora
