#include <chrono>
#include <dlfcn.h>
#include <future>
#include <gtest/gtest.h>
#include <httplib.h>
#include <netdb.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include "engine/web/CurlHttp.h"
#include "tests/support/LoggedLines.h"

/// The system's own function, but the server that knows "silent.example" doesn't answer. It gives way to one
/// that is linked beside the tests.
extern "C" [[gnu::weak]] int getaddrinfo(const char* name, const char* service, const addrinfo* hints,
                                         addrinfo** found) {
  if (name && !std::strcmp(name, "silent.example")) {
    std::this_thread::sleep_for(std::chrono::seconds(3));
    return EAI_AGAIN;
  }
  static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return real(name, service, hints, found);
}

namespace {

X509* trustedBesides = nullptr;
std::atomic<int> timesCertificatesWereRead = 0;

}  // namespace

/// The system's own function, which reads the certificates that this machine trusts, and one more.
extern "C" [[gnu::weak]] int X509_STORE_load_file(X509_STORE* store, const char* file) {
  static const auto real =
      reinterpret_cast<decltype(&X509_STORE_load_file)>(dlsym(RTLD_NEXT, "X509_STORE_load_file"));
  ++timesCertificatesWereRead;
  if (trustedBesides) X509_STORE_add_cert(store, trustedBesides);
  return real(store, file);
}

namespace Velmora {
namespace {

using httplib::Request;
using httplib::Response;

constexpr auto PATIENCE = std::chrono::seconds(20);

/// A server of this test; `Held` requests are answered when the test says so, or ends.
class LocalServer {
 public:
  LocalServer() {
    server.set_keep_alive_max_count(1);  // nothing to wait for at the end
    port = server.bind_to_any_port("127.0.0.1");
    listener = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  ~LocalServer() {
    LetGo();
    server.stop();
    listener.join();
  }

  std::string At(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }
  void Hold() { letGo.get_future().wait(); }
  void LetGo() {
    if (!std::exchange(isLetGo, true)) letGo.set_value();
  }

  httplib::Server server;

 private:
  int port = 0;
  std::thread listener;
  std::promise<void> letGo;
  bool isLetGo = false;
};

TEST(MayRequestTest, OnlyThisMachineIsAskedWithoutEncryption) {
  const std::pair<const char*, bool> cases[] = {
      {"https://game.example/index", true},
      {"HTTPS://game.example", true},
      {"http://127.0.0.1:8080/index", true},
      {"http://localhost/index", true},
      {"http://[::1]:80/", true},
      {"http://game.example/", false},
      {"http://127.0.0.1.example.com/", false},
      {"http://127.0.0.1@example.com/", false},
      {"http://example.com#@127.0.0.1/", false},
      {"http://localhost.example.com/", false},
      {"file:///etc/passwd", false},
      {"ftp://127.0.0.1/", false},
      {"game.example", false},
      {"", false},
  };
  for (const auto& [address, may] : cases) EXPECT_EQ(MayRequest(address), may) << address;
  EXPECT_FALSE(MayFollow("https://game.example", "http://127.0.0.1/"));
  EXPECT_TRUE(MayFollow("http://127.0.0.1/", "https://game.example"));
}

struct CurlHttpTest : testing::Test {
  LocalServer server;
  CurlHttp http;

  void PollUntil(const std::function<bool()>& isOver) {
    const auto end = std::chrono::steady_clock::now() + PATIENCE;
    while (!isOver()) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "no answer came";
      http.Wait(0.05f);
      http.Poll();
    }
  }

  HttpAnswer Ask(HttpRequest request) {
    std::optional<HttpAnswer> got;
    http.Send(std::move(request), [&](HttpAnswer answer) { got = std::move(answer); });
    PollUntil([&] { return got.has_value(); });
    return got.value_or(HttpAnswer());
  }

  // Answers with what arrived: method, the named headers and the body, a line each.
  static void Echo(const Request& request, Response& response) {
    std::string seen = request.method + "\n";
    for (const char* name :
         {"Authorization", "X-Device-ID", "Content-Type", "Content-Length", "Transfer-Encoding"}) {
      seen += request.get_header_value(name) + "\n";
    }
    response.set_content(seen + request.body, "text/plain");
  }
};

TEST_F(CurlHttpTest, NoAnswerAPartOfOneAndAnErrorStatusAreToldApart) {
  server.server.Get("/good",
                    [](const Request&, Response& response) { response.set_content("good", "text/plain"); });
  server.server.Get("/wrong", [](const Request&, Response& response) {
    response.status = 409;
    response.set_content("{\"ErrorCode\":7}", "application/json");
  });
  server.server.Get("/broken", [](const Request&, Response& response) {
    response.set_content_provider(1000, "text/plain",
                                  [](std::size_t at, std::size_t, httplib::DataSink& sink) {
                                    return at == 0 && sink.write("part", 4);
                                  });
  });
  server.server.Get("/silent", [this](const Request&, Response&) { server.Hold(); });
  server.server.Get("/large", [](const Request&, Response& response) {
    response.set_content(std::string(3000, 'x'), "text/plain");
  });
  const std::string closed = [] { return LocalServer().At("/"); }();

  struct Case {
    std::string url;
    HttpOutcome outcome;
    int status;
    std::string_view body;
  };
  const Case cases[] = {
      {server.At("/good"), HttpOutcome::Success, 200, "good"},
      {server.At("/wrong"), HttpOutcome::ProtocolError, 409, "{\"ErrorCode\":7}"},
      {server.At("/missing"), HttpOutcome::ProtocolError, 404, ""},
      {server.At("/broken"), HttpOutcome::ConnectionError, 200, "part"},
      {server.At("/silent"), HttpOutcome::ConnectionError, 0, ""},
      {server.At("/large"), HttpOutcome::ConnectionError, 200, ""},
      {closed, HttpOutcome::ConnectionError, 0, ""},
      {"http://velmora.example/", HttpOutcome::ConnectionError, 0, ""},
      {"file:///etc/hostname", HttpOutcome::ConnectionError, 0, ""},
  };
  for (const Case& each : cases) {
    const bool isSilent = each.url == server.At("/silent");
    const HttpAnswer answer =
        Ask({.url = each.url, .timeLimitSeconds = isSilent ? 0.1f : 0, .sizeLimit = 2000});
    EXPECT_EQ(answer.outcome, each.outcome) << each.url << ": " << answer.error;
    EXPECT_EQ(answer.status, each.status) << each.url;
    EXPECT_EQ(answer.body, each.body) << each.url;
    EXPECT_EQ(answer.error.empty(), each.outcome == HttpOutcome::Success) << each.url;
  }
}

TEST_F(CurlHttpTest, ABodyIsSentWholeWithItsLengthAndHeadersStayOnTheirLine) {
  server.server.Post("/move", Echo);
  EXPECT_EQ(Ask({.method = "POST", .url = server.At("/move"), .body = " "}).body,
            "POST\n\n\napplication/x-www-form-urlencoded\n1\n\n ");
  const std::string large(3'000'000, 'b');
  const HttpAnswer answer =
      Ask({.method = "POST",
           .url = server.At("/move"),
           .headers = {{"content-type", "application/json"}, {"X-Device-ID", "a\r\nAuthorization: b"}},
           .body = large});
  EXPECT_EQ(answer.body, "POST\n\na  Authorization: b\napplication/json\n3000000\n\n" + large);
  ASSERT_TRUE(answer.headers.Has("CONTENT-type"));
  EXPECT_EQ(*answer.headers.Find("CONTENT-type"), "text/plain");
}

TEST_F(CurlHttpTest, ARedirectToAnotherServerTakesNothingAlongThatTellsWhoAsks) {
  LocalServer other;
  for (auto* each : {&server.server, &other.server}) each->Get("/end", Echo).Post("/end", Echo);
  struct Case {
    int status;
    bool toOther;
    std::string_view seen;
  };
  const Case cases[] = {
      {307, false, "POST\nBasic c2VjcmV0\nphone\napplication/x-www-form-urlencoded\n4\n\nmove"},
      {307, true, "POST\n\n\napplication/x-www-form-urlencoded\n4\n\nmove"},
      {302, false, "GET\nBasic c2VjcmV0\nphone\n\n\n\n"},
      {303, true, "GET\n\n\n\n\n\n"},
  };
  for (const Case& each : cases) {
    const std::string path = "/" + std::to_string(each.status) + (each.toOther ? "/other" : "/same");
    server.server.Post(path, [&](const Request&, Response& response) {
      response.set_redirect(each.toOther ? other.At("/end") : "/end", each.status);
    });
    const HttpAnswer answer = Ask({.method = "POST",
                                   .url = server.At(path),
                                   .headers = {{"authorization", "Basic c2VjcmV0"}, {"X-Device-ID", "phone"}},
                                   .body = "move"});
    EXPECT_EQ(answer.body, each.seen) << path;
  }
}

TEST_F(CurlHttpTest, RedirectsInACircleOrToUnencryptedServersEnd) {
  server.server.Get("/circle", [](const Request&, Response& response) { response.set_redirect("/circle"); });
  server.server.Get(
      "/away", [](const Request&, Response& response) { response.set_redirect("http://velmora.example/"); });
  for (const char* path : {"/circle", "/away"}) {
    const HttpAnswer answer = Ask({.url = server.At(path)});
    EXPECT_EQ(answer.outcome, HttpOutcome::ProtocolError) << path;
    EXPECT_EQ(answer.status, 302) << path;
  }
}

TEST_F(CurlHttpTest, NoFrameWaitsForASilentNameServer) {
  using Clock = std::chrono::steady_clock;
  HttpCall call = http.Send({.url = "https://silent.example"}, [](HttpAnswer) {});
  http.Send({.url = "https://silent.example", .timeLimitSeconds = 0.2f}, [&](HttpAnswer) { call.Cancel(); });
  Clock::duration longest{};
  while (call.IsRunning()) {
    const auto start = Clock::now();
    http.Poll();
    longest = std::max(longest, Clock::now() - start);
  }
  http.Poll();
  EXPECT_LT(longest, std::chrono::seconds(1));
}

TEST_F(CurlHttpTest, ManyLargeAnswersArriveSideBySideWithTheirProgress) {
  server.server.Get(R"(/bundle/(\d))", [](const Request& request, Response& response) {
    response.set_content(std::string(4'000'000, request.matches[1].str()[0]), "application/octet-stream");
  });
  std::vector<HttpCall> calls;
  int right = 0;
  bool sawPart = false;
  for (const char digit : std::string("12345")) {
    calls.push_back(http.Send(
        {.url = server.At(std::string("/bundle/") + digit)},
        [&right, digit](HttpAnswer answer) { right += answer.body == std::string(4'000'000, digit); }));
  }
  PollUntil([&] {
    for (const HttpCall& call : calls) sawPart |= call.Progress() > 0 && call.Progress() < 1;
    return std::ranges::none_of(calls, &HttpCall::IsRunning);
  });
  EXPECT_EQ(right, 5);
  EXPECT_TRUE(sawPart);
  EXPECT_EQ(calls[0].Progress(), 1);
}

TEST_F(CurlHttpTest, ACancelledCallLetsGoOfItsCallbackAtOnceAndAForgottenOneStillReachesTheServer) {
  std::atomic<int> moves = 0;
  server.server.Post("/move", [&](const Request&, Response&) { ++moves; });
  server.server.Get("/silent", [this](const Request&, Response&) { server.Hold(); });
  const auto waiting = std::make_shared<int>();

  HttpCall silent = http.Send({.url = server.At("/silent")}, [waiting](HttpAnswer) { FAIL(); });
  silent.Cancel();
  EXPECT_EQ(waiting.use_count(), 1);
  EXPECT_FALSE(silent.IsRunning());

  HttpCall move = http.Send({.method = "POST", .url = server.At("/move")}, [waiting](HttpAnswer) { FAIL(); });
  move.Forget();
  EXPECT_EQ(waiting.use_count(), 1);
  PollUntil([&] { return !move.IsRunning(); });
  EXPECT_EQ(moves, 1);
}

TEST_F(CurlHttpTest, WithoutFramesARequestGoesOnAndItsEndIsToldByTheNextPoll) {
  std::atomic<int> moves = 0;
  server.server.Post("/move", [&](const Request&, Response&) { ++moves; });
  bool isTold = false;
  http.Send({.method = "POST", .url = server.At("/move")}, [&](HttpAnswer) { isTold = true; });
  while (moves == 0) http.Advance();
  for (int i = 0; i < 10; ++i) {
    http.Wait(0.05f);
    http.Advance();
  }
  EXPECT_FALSE(isTold);
  http.Poll();
  EXPECT_TRUE(isTold);
}

/// A certificate for this machine, which trusts it as long as the test runs.
class Certificate {
 public:
  Certificate() {
    X509_set_version(certificate.get(), X509_VERSION_3);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_NAME* const owner = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_NID(owner, NID_commonName, MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    X509_set_issuer_name(certificate.get(), owner);
    const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> address(
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1"), X509_EXTENSION_free);
    X509_add_ext(certificate.get(), address.get(), -1);
    X509_set_pubkey(certificate.get(), key.get());
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    SSL_CTX_use_certificate(context.get(), certificate.get());
    SSL_CTX_use_PrivateKey(context.get(), key.get());
    trustedBesides = certificate.get();
  }
  ~Certificate() { trustedBesides = nullptr; }

  SSL_CTX* Context() const { return context.get(); }

 private:
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{EVP_EC_gen("P-256"), EVP_PKEY_free};
  const std::unique_ptr<X509, decltype(&X509_free)> certificate{X509_new(), X509_free};
  const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context{SSL_CTX_new(TLS_server_method()),
                                                                  SSL_CTX_free};
};

/// Ends connections without a word: each at once, each after its first answer, or that of the second request,
/// which gets none. With a certificate it speaks https.
class CurtServer {
 public:
  enum class End { AtOnce, AfterAnswer, InPlaceOfAnswer };

  CurtServer(End end, const Certificate* certificate) : end(end), certificate(certificate) {
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    listen(listener, 10);
    thread = std::thread([this] { Serve(); });
  }
  ~CurtServer() {
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
  }
  std::string Address() const {
    return (certificate ? "https" : "http") + ("://127.0.0.1:" + std::to_string(ntohs(address.sin_port)));
  }

  std::atomic<int> requests = 0;
  std::atomic<int> ended = 0;
  std::mutex turn;  ///< who holds it keeps the server from the next connection

 private:
  void Serve() {
    for (int connection; (connection = accept(listener, nullptr, nullptr)) >= 0; ++ended) {
      const std::lock_guard own(turn);
      BIO* wire = BIO_new_socket(connection, BIO_CLOSE);
      if (certificate) wire = BIO_push(BIO_new_ssl(certificate->Context(), 0), wire);
      if (end != End::AtOnce) Answer(wire);
      BIO_free_all(wire);
    }
  }
  void Answer(BIO* wire) {
    std::string seen;
    for (char letter; BIO_read(wire, &letter, 1) == 1;) {
      if (!(seen += letter).ends_with("\r\n\r\n!")) continue;
      if (++requests > 1 && end == End::InPlaceOfAnswer) return;
      BIO_puts(wire, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
      if (end == End::AfterAnswer) return;
    }
  }

  const End end;
  const Certificate* const certificate;
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  const int listener = socket(AF_INET, SOCK_STREAM, 0);
  std::thread thread;
};

TEST_F(CurlHttpTest, AMoveWhoseAnswerIsLostIsNotSentAgainUnasked) {
  const Certificate own;
  for (const bool isSecure : {false, true}) {
    CurtServer server(CurtServer::End::InPlaceOfAnswer, isSecure ? &own : nullptr);
    const HttpRequest move{.method = "POST", .url = server.Address(), .body = "!"};
    EXPECT_EQ(Ask(move).outcome, HttpOutcome::Success) << move.url;
    EXPECT_EQ(Ask(move).outcome, HttpOutcome::ConnectionError) << move.url;
    EXPECT_EQ(server.requests, 2) << move.url;
  }
}

TEST_F(CurlHttpTest, AServerThatHasHungUpMeanwhileIsCalledAgain) {
  const Certificate own;
  for (const bool isSecure : {false, true}) {
    CurtServer server(CurtServer::End::AfterAnswer, isSecure ? &own : nullptr);
    const HttpRequest move{.method = "POST", .url = server.Address(), .body = "!"};
    constexpr int SIDE_BY_SIDE = 7;  // the library itself would try no more than five dead connections
    int good = 0;
    const auto count = [&](const HttpAnswer& answer) { good += answer.outcome == HttpOutcome::Success; };
    {
      const std::lock_guard wait(server.turn);  // or the second would take the first one's connection
      for (int i = 0; i < SIDE_BY_SIDE; ++i) http.Send(move, count);
    }
    PollUntil([&] { return good == SIDE_BY_SIDE && server.ended == SIDE_BY_SIDE; });
    const HttpAnswer answer = Ask(move);
    EXPECT_EQ(answer.outcome, HttpOutcome::Success) << move.url << ": " << answer.error;
    EXPECT_EQ(server.requests, SIDE_BY_SIDE + 1) << move.url;
  }
}

/// What is on its way in that moment would be lost.
TEST_F(CurlHttpTest, NothingIsSentJustBeforeTheServerWillHangUp) {
  int port = 0;
  server.server.set_keep_alive_max_count(10).set_keep_alive_timeout(2);
  server.server.Post("/move", [&](const Request& request, Response&) { port = request.remote_port; });
  server.server.Get("/long", [](const Request&, Response&) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1200));
  });
  const struct {
    double restSeconds;
    bool isNew;
    const char* because;
    bool isAfterLong = false, sleeps = false;
  } cases[] = {
      {0, true, "the first"},
      {0.1, false, "it is alive"},
      {2.3, true, "it had hung up"},
      {0, true, "it may have rested since it has sent its long answer", true},
      {1.3, true, "it was about to"},
      {2.3, false, "it has become patient"},
      {1.3, false, "that is known now"},
      {2.3, true, "it may have ended while the device slept, and nobody would have told", false, true},
      {1.3, false, "a sleep tells nothing of the server's patience"}};
  for (const auto& [restSeconds, isNew, because, isAfterLong, sleeps] : cases) {
    if (isAfterLong) EXPECT_EQ(Ask({.url = server.At("/long")}).outcome, HttpOutcome::Success);
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(restSeconds);
    if (sleeps) std::this_thread::sleep_until(end);
    PollUntil([&] { return std::chrono::steady_clock::now() > end; });
    if (restSeconds == 1.3) server.server.set_keep_alive_timeout(10);
    const int before = port;
    EXPECT_EQ(Ask({.method = "POST", .url = server.At("/move")}).outcome, HttpOutcome::Success);
    EXPECT_EQ(port != before, isNew) << because;
  }
}

TEST_F(CurlHttpTest, AServerThatEndsEveryConnectionIsNotCalledForever) {
  CurtServer server(CurtServer::End::AtOnce, nullptr);
  HttpOutcome outcome = HttpOutcome::Success;
  HttpCall call = http.Send({.method = "POST", .url = server.Address(), .body = "!"},
                            [&](const HttpAnswer& answer) { outcome = answer.outcome; });
  while (server.ended == 0) std::this_thread::yield();
  PollUntil([&] { return !call.IsRunning(); });
  EXPECT_EQ(outcome, HttpOutcome::ConnectionError);
  EXPECT_EQ(server.ended, 1);
}

/// There are many: that takes longer than a frame may.
TEST_F(CurlHttpTest, TheTrustedCertificatesAreReadOnce) {
  const Certificate own;
  CurtServer server(CurtServer::End::AfterAnswer, &own);
  timesCertificatesWereRead = 0;
  for (int connection = 1; connection <= 3; ++connection) {
    EXPECT_EQ(Ask({.method = "POST", .url = server.Address(), .body = "!"}).outcome, HttpOutcome::Success);
    PollUntil([&] { return server.ended == connection; });
  }
  EXPECT_EQ(timesCertificatesWereRead, 1);
}

TEST_F(CurlHttpTest, AFailingCallbackKeepsNoAnswerFromTheOthers) {
  World world;
  LoggedLines log;
  int told = 0;
  for (int i = 0; i < 3; ++i) {
    http.Send({.url = "ftp://velmora.example"}, [&](HttpAnswer) {
      if (++told == 2) throw std::runtime_error("a faulty page");
    });
  }
  http.Poll();
  EXPECT_EQ(told, 3);
  EXPECT_EQ(log.size(), 1);
}

TEST_F(CurlHttpTest, AServerWithoutAKnownCertificateIsNotTalkedTo) {
  const Certificate unknown;
  trustedBesides = nullptr;
  CurtServer stranger(CurtServer::End::AfterAnswer, &unknown);
  const HttpAnswer answer = Ask({.method = "POST", .url = stranger.Address(), .body = "!"});
  EXPECT_EQ(answer.outcome, HttpOutcome::ConnectionError);
  EXPECT_NE(answer.error.find("certificate"), std::string::npos) << answer.error;
  EXPECT_EQ(stranger.requests, 0);
}

}  // namespace
}  // namespace Velmora
