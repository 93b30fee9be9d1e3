/*
 * Sends HTTP requests through libcurl's multi interface. `Send` starts a transfer; `Poll` has to
 * be called again and again to drop the cancelled ones, let curl work and tell the answers. A
 * transfer that is over goes through `End`, which starts it again on a fresh connection, lets
 * `Follow` send it to the next address, or puts its answer into `ended` for `Poll`. curl calls
 * back into the `Transfer` meanwhile.
 */
#include "engine/web/CurlHttp.h"

#include <curl/curl.h>
#include <fmt/format.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <unistd.h>

#include "engine/value/Text.h"
#include "engine/value/Url.h"

namespace Velmora {
namespace {

constexpr int MOST_REDIRECTS = 5;
constexpr long CONNECT_SECONDS = 15;
constexpr long SILENCE_SECONDS = 30;

struct Cleanup {
  void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
  void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};

// A line break inside a value would begin a header of its own.
std::string HeaderLine(const HttpHeaders::Header& header) {
  const auto& [name, value] = header;
  // curl takes a name with a colon and no value as an order to leave the header out; with a
  // semicolon it is sent empty.
  std::string line = value.empty() ? name + ";" : name + ": " + value;
  for (char& letter : line) {
    if (static_cast<unsigned char>(letter) < ' ') letter = ' ';
  }
  return line;
}

// The library keeps what it has read from the file of all certificates. With the folder besides, it would
// read the file again for each connection, which takes longer than a frame. The folder serves where there is
// no file.
void TrustCertificates(CURL* easy) {
  const char* file = nullptr;
  curl_easy_getinfo(easy, CURLINFO_CAINFO, &file);
  const bool hasFile = file && access(file, R_OK) == 0;
  curl_easy_setopt(easy, hasFile ? CURLOPT_CAPATH : CURLOPT_CAINFO, nullptr);
}

}  // namespace

// From https it goes only to https, even where `MayRequest` would allow http. `from` must be an
// address that parses, as the result isn't tested.
bool MayFollow(std::string_view from, std::string_view to) {
  return MayRequest(to) &&
         (UrlParts::Parse(from)->scheme != "https" || UrlParts::Parse(to)->scheme == "https");
}

// curl keeps plain pointers to this object, its error buffer, its header list and the request's
// body. None of them may move or go away while the handle is in `multi`.
struct CurlHttp::Transfer {
  std::unique_ptr<CURL, Cleanup> easy{curl_easy_init()};
  std::unique_ptr<curl_slist, Cleanup> headers;
  HttpRequest request;
  ServerConnections* server = nullptr;
  CountedLock connection;
  HttpAnswer answer;
  std::shared_ptr<HttpCall::State> state;
  int redirects = 0;
  bool isSent = false;
  bool startsAgain = false;
  bool tooLarge = false;
  std::array<char, CURL_ERROR_SIZE> error{};

  // Nothing is sent on a connection that the server has ended or may be about to: the request starts again on
  // another.
  bool MeetsNobody(int port) const {
    // No new connection means that an old one is used again. `Start` demands a fresh one after
    // this, so a request doesn't start again without end.
    long newConnections = 0;
    curl_easy_getinfo(easy.get(), CURLINFO_NUM_CONNECTS, &newConnections);
    return !isSent && newConnections == 0 && server->MayHaveEnded(port);
  }

  // The library sends a request once more by itself when a connection ends without an answer. The server may
  // have acted on it all the same, and the player would pay twice: whoever sent it decides what to do.
  static int MaySend(void* self, char*, char*, int, int port) {
    // curl calls this when the connection stands, before the request goes out. `port` is the local
    // one, which tells connections to the same server apart.
    auto& transfer = *static_cast<Transfer*>(self);
    transfer.startsAgain = transfer.MeetsNobody(port);
    if (transfer.startsAgain) {
      curl_easy_setopt(transfer.easy.get(), CURLOPT_FORBID_REUSE, 1L);  // this connection
      return CURL_PREREQFUNC_ABORT;
    }
    transfer.connection = transfer.server->Use(port);
    // If `isSent` was true already, curl is trying a second time. Only a GET may go out twice;
    // others are aborted, and `End` reports a connection that ended without an answer.
    const bool again = std::exchange(transfer.isSent, true);
    return again && transfer.request.method != "GET" ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
  }

  static std::size_t TakeHeader(char* bytes, std::size_t, std::size_t size, void* self) {
    HttpAnswer& answer = static_cast<Transfer*>(self)->answer;
    // One header line comes with each call. Cutting at the first colon leaves later ones, as in an
    // address, in the value.
    const std::string_view line(bytes, size);
    const std::size_t colon = line.find(':');
    if (line.starts_with("HTTP/")) {
      answer.headers = {};  // an interim answer stood before
    } else if (colon != std::string_view::npos) {
      answer.headers.Add(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
    }
    return size;
  }

  static std::size_t TakeBody(char* bytes, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    std::string& body = transfer.answer.body;
    // The body never exceeds the limit, so the subtraction can't go below zero, while a sum might
    // overflow. With a limit of 100 and 90 bytes held, 10 more fit; for 11 it returns 0, and curl
    // gives up the transfer.
    transfer.tooLarge = size > transfer.request.sizeLimit - body.size();
    if (transfer.tooLarge) return 0;
    body.append(bytes, size);
    curl_off_t announced = 0;
    curl_easy_getinfo(transfer.easy.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
    // Where the length is unknown, curl gives -1 and the progress stays as it is.
    if (announced > 0) {
      transfer.state->progress =
          std::min(1.0f, static_cast<float>(body.size()) / static_cast<float>(announced));
    }
    return size;
  }
};

CurlHttp::CurlHttp() {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  multi = ready == CURLE_OK ? curl_multi_init() : nullptr;
  if (!multi) throw std::runtime_error("The network library does not start");
}

CurlHttp::~CurlHttp() {
  // Handles have to leave `multi` before they are cleaned up, and `multi` goes last. The list is
  // emptied before the calls are cancelled, so whatever that sets off finds no transfers.
  for (const auto& transfer : transfers) Release(*transfer);
  for (const auto& transfer : std::exchange(transfers, {})) HttpCall(transfer->state).Cancel();
  curl_multi_cleanup(multi);
}

HttpCall CurlHttp::Send(HttpRequest request, HttpDone done) {
  auto transfer = std::make_unique<Transfer>();
  transfer->state = std::make_shared<HttpCall::State>();
  transfer->state->done = std::move(done);
  transfer->request = std::move(request);
  HttpCall call(transfer->state);
  if (!MayRequest(transfer->request.url)) {
    // A refused request takes the same way as others: the caller has its `HttpCall` before `Poll`
    // reports the error.
    ended.push_back(
        {transfer->state, {.error = "Only https addresses are requested, and http on this machine"}});
    return call;
  }
  Start(*transfer);
  transfers.push_back(std::move(transfer));
  int running = 0;
  curl_multi_perform(multi, &running);  // on its way in this frame already
  return call;
}

// Runs for redirects and second attempts too, so it clears what belongs to one attempt but leaves
// `redirects` counting. The handle must be out of `multi`, and the address must parse.
void CurlHttp::Start(Transfer& transfer) {
  CURL* easy = transfer.easy.get();
  const HttpRequest& request = transfer.request;
  const UrlParts address = *UrlParts::Parse(request.url);
  transfer.server = &servers[fmt::format("{}:{}", address.host, address.port)];
  transfer.answer = {};
  transfer.connection.Release();
  transfer.isSent = false;

  // Without a value this removes the header, with which curl may hold a larger body back until the
  // server agrees.
  curl_slist* lines = curl_slist_append(nullptr, "Expect:");
  for (const auto& header : request.headers) lines = curl_slist_append(lines, HeaderLine(header).c_str());
  transfer.headers.reset(lines);

  curl_easy_reset(easy);
  curl_easy_setopt(easy, CURLOPT_FRESH_CONNECT, std::exchange(transfer.startsAgain, false) ? 1L : 0L);
  curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_HTTPHEADER, lines);
  if (!request.body.empty() || request.method == "POST" || request.method == "PUT") {
    // With its size given, the body may contain zero bytes. curl doesn't copy it, so it has to
    // stay unchanged until `Release`.
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
  }
  if (request.method == "HEAD") curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
  // This changes only the word in the request line; the options above decide whether a body is
  // sent or awaited.
  curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
  curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
  if (address.scheme == "http") curl_easy_setopt(easy, CURLOPT_PROXY, "");  // this machine

  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);  // or the end of a call waits for a silent name server
  curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, CONNECT_SECONDS);
  curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
  curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, SILENCE_SECONDS);
  // 2.5 seconds become 2500; 0 means no limit to curl. Each redirect gets the whole time anew.
  curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, std::lround(request.timeLimitSeconds * 1000));

  // Has to come after `curl_easy_reset`, which brings the default certificate paths back.
  TrustCertificates(easy);
  transfer.server->Prepare(easy);

  curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.error.data());
  curl_easy_setopt(easy, CURLOPT_PREREQFUNCTION, &Transfer::MaySend);
  curl_easy_setopt(easy, CURLOPT_PREREQDATA, &transfer);
  curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &Transfer::TakeHeader);
  curl_easy_setopt(easy, CURLOPT_HEADERDATA, &transfer);
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Transfer::TakeBody);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
  curl_easy_setopt(easy, CURLOPT_PRIVATE, &transfer);
  curl_multi_add_handle(multi, easy);
}

void CurlHttp::Poll() {
  DropCancelled();
  Advance();
  // Taken out first, because a listener may call `Send`, which can add to `ended`; such an answer
  // waits for the next `Poll`.
  for (Told& told : std::exchange(ended, {})) told.state->Tell(std::move(told.answer));
}

void CurlHttp::Advance() {
  for (auto& [address, server] : servers) server.Watch();
  int number = 0;
  curl_multi_perform(multi, &number);
  while (const CURLMsg* message = curl_multi_info_read(multi, &number)) {
    Transfer* transfer = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
    // `message` is no longer valid once `End` removes the handle, so the result is passed by
    // value.
    End(*transfer, message->data.result);
  }
}

void CurlHttp::End(Transfer& transfer, int result) {
  // First of all, since `Start` may only set up and add a handle that has left `multi`. Its status
  // can still be read.
  Release(transfer);
  if (transfer.startsAgain) return Start(transfer);
  HttpAnswer& answer = transfer.answer;
  long status = 0;
  curl_easy_getinfo(transfer.easy.get(), CURLINFO_RESPONSE_CODE, &status);
  answer.status = static_cast<int>(status);
  hasAnswered = status != 0;

  if (result != CURLE_OK) {
    answer.outcome = HttpOutcome::ConnectionError;
    // Restarts have left above, so an abort at this point is a second sending that `MaySend`
    // refused.
    answer.error = transfer.tooLarge
                       ? fmt::format("The answer is larger than {} bytes", transfer.request.sizeLimit)
                   : result == CURLE_ABORTED_BY_CALLBACK ? "The connection ended without an answer"
                   : transfer.error[0]                   ? transfer.error.data()
                                                         : curl_easy_strerror(static_cast<CURLcode>(result));
  } else if (status >= 400) {
    answer.outcome = HttpOutcome::ProtocolError;
    answer.error = fmt::format("The server answered with status {}", status);
  } else if (Follow(transfer)) {
    return;
  } else if (answer.error.empty()) {
    answer.outcome = HttpOutcome::Success;
  }
  ended.push_back({transfer.state, std::move(answer)});
  // This destroys `transfer`, so nothing may touch it or `answer` afterwards.
  std::erase_if(transfers, [&](const auto& held) { return held.get() == &transfer; });
}

// True when the request is on its way to the next address.
bool CurlHttp::Follow(Transfer& transfer) {
  const char* next = nullptr;
  curl_easy_getinfo(transfer.easy.get(), CURLINFO_REDIRECT_URL, &next);
  if (!next) return false;

  HttpRequest& request = transfer.request;
  // A copy, because `next` points into the handle, which `Start` resets.
  const std::string target = next;
  transfer.answer.outcome = HttpOutcome::ProtocolError;
  // Five redirects are followed; the sixth ends the request.
  if (transfer.redirects++ == MOST_REDIRECTS) {
    transfer.answer.error = "The server sends the request from one address to the next";
    return false;
  }
  if (!MayFollow(request.url, target)) {
    transfer.answer.error = "The server sends the request to an address without https";
    return false;
  }
  const int status = transfer.answer.status;
  // After 303 the body is dropped for each method, after 301 and 302 only for POST. With 307 a
  // POST goes out again as it was.
  if (status == 303 || ((status == 301 || status == 302) && request.method == "POST")) {
    request.method = request.method == "HEAD" ? "HEAD" : "GET";
    request.body.clear();
    request.headers.Remove("Content-Type");
  }
  // Headers such as Authorization were meant for the first server and don't go to another. The
  // comparison needs the old address, so `request.url` changes only afterwards.
  if (!UrlParts::Parse(target)->HasOriginOf(*UrlParts::Parse(request.url))) {
    const std::string* const type = request.headers.Find("Content-Type");
    request.headers = type ? HttpHeaders{{"Content-Type", *type}} : HttpHeaders();
  }
  request.url = target;
  Start(transfer);
  return true;
}

void CurlHttp::Release(Transfer& transfer) { curl_multi_remove_handle(multi, transfer.easy.get()); }

void CurlHttp::DropCancelled() {
  std::erase_if(transfers, [this](const auto& transfer) {
    // Erasing cleans the handle up, so it has to leave `multi` before.
    if (transfer->state->cancelled) Release(*transfer);
    return transfer->state->cancelled;
  });
}

void CurlHttp::Wait(float seconds) {
  // Answers in `ended` only wait for `Poll`, so there is no reason to sleep. Otherwise this
  // returns at the first traffic, or for 0.016 seconds after 16 milliseconds.
  if (ended.empty()) curl_multi_poll(multi, nullptr, 0, static_cast<int>(seconds * 1000), nullptr);
}

Reachability CurlHttp::Reach() const {
  // A server on this very machine needs no network at all.
  if (hasAnswered) return Reachability::Local;
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return Reachability::None;
  Reachability found = Reachability::None;
  for (const ifaddrs* each = first; each && found != Reachability::Local; each = each->ifa_next) {
    const bool hasAddress =
        each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
    if (!hasAddress || !(each->ifa_flags & IFF_RUNNING) || (each->ifa_flags & IFF_LOOPBACK)) continue;
    // Mobile networks have names such as wwan0. `Local` wins and ends the search: wwan0 followed
    // by wlan0 gives `Local`.
    found = std::string_view(each->ifa_name).starts_with("ww") ? Reachability::Carrier : Reachability::Local;
  }
  freeifaddrs(first);
  return found;
}

}  // namespace Velmora
