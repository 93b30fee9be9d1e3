#pragma once
#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/web/HttpClient.h"

namespace Velmora {

class IAuthenticationProvider;
class Json;
class Stake;
struct AnswerType;

enum class HttpMethod { Delete, Get, Put, Post };
/// "DELETE", "GET" ...
std::string_view NameOf(HttpMethod method);
/// Sent twice, such a request does no more than once.
constexpr bool IsIdempotent(HttpMethod method) { return method != HttpMethod::Post; }
/// With those of the others whose names it lacks.
HttpHeaders SupplementedBy(HttpHeaders headers, const HttpHeaders& others);

/// Text or number for a piece of an address. Wherever it comes from, it stays the one piece.
struct UrlValue {
  UrlValue(std::string_view text);
  UrlValue(const std::string& text) : UrlValue(std::string_view(text)) {}
  UrlValue(const char* text) : UrlValue(std::string_view(text)) {}
  template <std::integral T>
  UrlValue(T number) : escaped(std::to_string(number)) {}
  UrlValue(float number);
  std::string escaped;
};

/// What a request says, below the server's root address.
struct RequestBuilder {
  static const HttpHeaders JsonTypeHeaders, NoCacheJsonTypeHeaders, EmptyBodyHeaders;

  HttpMethod method = HttpMethod::Get;
  std::string uri;
  HttpHeaders headers;
  std::string postData;
  /// For logs in its place, when the path itself holds a secret.
  std::string_view loggedUri = {};

  /// As a POST, with a header that names the method it stands for.
  RequestBuilder ToOverloadedPost(bool convertGet) const;
  /// A POST has at least one byte.
  RequestBuilder ToUniWebCompliant() const;
  /// As every request travels.
  RequestBuilder ToEngineCompliant() const { return ToOverloadedPost(true).ToUniWebCompliant(); }
  /// For logs: queries may hold secrets.
  std::string_view UriWithoutQuery() const;
};

/// What puts the session in order before a request that the server refused is sent once more.
enum class Recovery {
  None,       ///< the refusal is final
  Token,      ///< the session gets another token, and nothing else is begun anew
  Refresh,    ///< the start-up answer is fetched again
  Blackjack,  ///< that, and the state of the strip
  Slots,      ///< that, and the state of the machine
};

/// Which failures the caller copes with himself. The others go on to the retry dialog, the recovery or the
/// dialog that restarts the session.
enum class Handles {
  Nothing,
  Everything,
  /// But not 401, unless the session was renewed for it: then it is the request that isn't authorized.
  AllButUnauthorized,
  /// Whatever the server answers, but not 401. For all that the game sends by itself: nobody has asked for
  /// it, so nobody's play ends with it.
  Answers,
  Refusals,         ///< what the server refuses, but not 401; a mere 500 leaves open whether it has acted
  ServerAnswers,    ///< what the server explains in JSON, but not 401
  RefusedIdentity,  ///< 401, 403, and the wish for a new account
};

/// All that is known of a server call before it is sent. A value: it can be sent again and again.
struct Transaction {
  RequestBuilder request;
  Recovery recovery = Recovery::Refresh;
  Handles handles = Handles::Nothing;
  bool isAuthenticationRequired = true;
  /// Instead of the session's.
  std::shared_ptr<IAuthenticationProvider> authenticationProviderOverride;
  /// Why it is not even sent. Such a call is logged and fails at once.
  std::string refusal;

  const AnswerType* answerType = nullptr;
  /// Without these keys an answer can't be read.
  std::vector<std::string_view> mustTell;
  /// The answer may also be empty.
  bool orNothing = false;
  /// The chips that it plays for; only the first to send it has them.
  std::shared_ptr<Stake> stake;
  /// The facade's own part in a success, before the caller's.
  std::function<void(const std::shared_ptr<void>&)> noted;
  /// Runs whenever it leaves the queue, when all that came before it has been answered.
  std::function<void()> leaving;
  /// For what spends something: asks whether the server has acted, before this is sent again.
  std::shared_ptr<const Transaction> question;
  std::function<std::shared_ptr<void>(const std::shared_ptr<void>&)> lostAnswer;
  /// Its answer may be old news, so nobody else hears of it.
  bool isQuestion = false;
  /// Has to succeed before this is sent at all.
  std::shared_ptr<const Transaction> preparation;

  /// There is nothing sensible to send: only the caller hears of it.
  static Transaction Refused(std::string why) {
    return {.handles = Handles::Everything, .refusal = std::move(why)};
  }
  /// Adds to the query: `Get({"State"}).Query("gameId", gameId)`.
  Transaction& Query(std::string_view name, const UrlValue& value);
  Transaction& With(Recovery how) { return recovery = how, *this; }
  Transaction& With(Handles which) { return handles = which, *this; }
  Transaction& MustTell(std::initializer_list<std::string_view> keys) { return mustTell = keys, *this; }
  Transaction& OrNothing() { return orNothing = true, *this; }
  Transaction& LoggedAs(std::string_view literal) { return request.loggedUri = literal, *this; }
  Transaction& WithoutAuthentication() { return isAuthenticationRequired = false, *this; }
  Transaction& As(std::shared_ptr<IAuthenticationProvider> provider) {
    return authenticationProviderOverride = std::move(provider), *this;
  }
};

}  // namespace Velmora
