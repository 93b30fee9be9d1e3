/*
 * Turns an HTTP response into the answer of a call or the reason why there is none, and writes the
 * log lines about it. ReadResponse relies on ErrorCodeOf and IsJson to tell a readable answer from
 * a refusal or a lost one, and leaves the parsing to the reader in the transaction's answerType.
 * LogResponse gets its bodies from BodyOf, which sends them through WithoutSecrets and Shown, so
 * that secret values are replaced before they are written.
 */
#include "game/net/requests/ServerResponse.h"

#include <fmt/format.h>

#include "engine/value/DateTime.h"
#include "engine/value/Text.h"
#include "game/framework/KQLog.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {
namespace {

constexpr int FIRST_ERROR_STATUS = 300;
constexpr int UNKNOWN_SERVER_ERROR = 500;

/// What a key contains, in any letter case, whose value belongs in no log.
constexpr std::string_view SECRET_KEYS[] = {"token",     "password", "secret",     "authorization", "jwt",
                                            "firstname", "lastname", "friendname", "email",         "phone"};
/// Answers that are long, or worth money.
constexpr std::string_view UNSHOWN_AREAS[] = {"rewards", "collectibles", "challenges"};

// A part of the key is enough: "accessToken" becomes "accesstoken", which contains "token".
// Harmless keys such as "tokenCount" are hidden as well.
bool IsSecret(std::string_view key) {
  const std::string small = ToLower(key);
  return std::ranges::any_of(SECRET_KEYS, [&](std::string_view part) { return Contains(small, part); });
}

/// For logs.
std::string BodyOf(std::string_view uri, const HttpAnswer& response) {
  const auto isShown = [uri](std::string_view area) { return !uri.starts_with(area); };
  // One matching prefix hides the whole body: "rewards/daily" gives an empty text.
  if (!std::ranges::all_of(UNSHOWN_AREAS, isShown)) return "";
  Json body = Json::ParseOrNone(response.body);
  if (uri.starts_with("startup")) {  // without its longest parts
    body.Remove("Jackpots");
    if (body["Common"].HasValue()) body.Slot("Common").Remove("CollectibleEvent");
  }
  return body.HasValue() ? WithoutSecrets(body.Write()) : "";
}

Json Shown(const Json& json) {
  if (json.Is(Json::Kind::List)) {
    Json list = Json::List();
    for (const Json& item : json.Items()) list.Add(Shown(item));
    return list;
  }
  if (!json.Is(Json::Kind::Object)) return json;
  Json object = Json::Object();
  for (const auto [key, value] : json.Members()) {
    // A secret key hides its whole value, even a list or an object, without looking inside. A key
    // without a value stays as it is, so the log still shows that nothing was there.
    // {"user":{"Email":"x"}} becomes {"user":{"Email":"***"}}.
    object.Set(key, value.HasValue() && IsSecret(key) ? Json("***") : Shown(value));
  }
  return object;
}

/// The first three digits in a row.
std::optional<int> StatusIn(std::string_view text) {
  // Any other character starts the count anew. In "HTTP/1.1 404 Not Found" the single digits of
  // the version never reach three; the third digit in a row is at index 11, so the three
  // characters from index 9 give 404.
  for (std::size_t i = 0, digits = 0; i < text.size(); ++i) {
    digits = text[i] >= '0' && text[i] <= '9' ? digits + 1 : 0;
    if (digits == 3) return std::stoi(std::string(text.substr(i - 2, 3)));
  }
  return std::nullopt;
}

}  // namespace

std::optional<int> ErrorCodeOf(const HttpAnswer& response) {
  // Redirects count as errors too, since the limit is 300. Below it, the STATUS header is only
  // consulted when the client reports an error text. If that header holds no three digits in a
  // row, the code is 500, which ReadResponse takes to mean that the server may have acted.
  if (response.status >= FIRST_ERROR_STATUS) return response.status;
  const std::string* status = response.headers.Find("STATUS");
  if (response.error.empty() || !status || status->empty()) return std::nullopt;
  return StatusIn(*status).value_or(UNKNOWN_SERVER_ERROR);
}

bool IsJson(const HttpAnswer& response) {
  const std::string* type = response.headers.Find("Content-Type");
  // Searched for, not compared, because the type may carry more, as in "application/json;
  // charset=utf-8".
  return type && Contains(*type, "application/json");
}

std::optional<DateTime> DateOf(const HttpAnswer& response) {
  const std::string* date = response.headers.Find("Date");
  const auto parsed = date ? DateTime::Parse(*date) : std::nullopt;
  return parsed ? std::optional(parsed->ToUtc()) : std::nullopt;
}

ServerAnswer<> ReadResponse(const Transaction& transaction, const HttpAnswer& response) {
  // Checks the required keys before the reader sees the JSON. The exception for a missing one ends
  // in the catch below, so the call fails as Unreadable.
  const auto read = [&transaction](const Json& json) {
    for (const std::string_view key : transaction.mustTell) {
      if (!json.AnyCase(key).HasValue()) throw JsonError(json.Line(), "is missing", std::string(key));
    }
    return transaction.answerType->read(json);
  };
  const bool isRead = transaction.answerType->read;
  const bool isJson = IsJson(response), saysNothing = transaction.orNothing && response.body.empty();
  ServerFailure failure{.errorCode = ErrorCodeOf(response), .errorString = response.error};
  // A successful response still counts as a failure when a reader expects JSON and something else
  // came, such as an HTML page. With status 200 and no error text it has no error code, so it ends
  // below as NoAnswer.
  if (response.outcome == HttpOutcome::Success && (isJson || !isRead || saysNothing)) {
    const NewNames newNames([](std::string_view type, std::string_view name) {
      KQLog::LogErrorOnce(fmt::format("The server names a {} that is unknown here: {}", type, name));
    });
    try {
      // An empty body is read as an empty object, past the check for required keys, which it could
      // not meet.
      if (saysNothing) return transaction.answerType->read(Json::Object());
      // Without a reader the body is ignored. The bool only makes the pointer non-null, since a
      // null answer would look like a failure.
      return isRead ? read(Json::Parse(response.body)) : std::make_shared<bool>(true);
    } catch (const std::exception& error) {
      failure.reason = ServerFailure::Reason::Unreadable;
      failure.mayHaveActed = true;
      // Where, and what should be there. What was found instead may be a secret.
      failure.errorString = error.what();
      // Without ", found " the search gives npos, and the minimum then keeps the text whole.
      failure.errorString.resize(std::min(failure.errorString.find(", found "), failure.errorString.size()));
      return failure;
    }
  }
  // A code below 500 means that the server declined, so 403 gives Refused and not acted. 503 is
  // Refused too, but the server may have acted; without a code it is NoAnswer, and it may have
  // acted as well.
  failure.mayHaveActed = !failure.errorCode || failure.errorCode >= FIRST_SERVER_ERROR;
  failure.reason = failure.errorCode ? ServerFailure::Reason::Refused : ServerFailure::Reason::NoAnswer;
  if (isJson) failure.json = response.body;
  return failure;
}

std::string WithoutSecrets(std::string_view json) {
  const Json parsed = Json::ParseOrNone(json);
  return parsed.HasValue() ? Shown(parsed).Write() : "";
}

void LogResponse(const RequestBuilder& request, const HttpAnswer& response, bool isSuccess) {
  const bool showsBody = KQLog::IsFilterActive(KQLog::LogFilter::SERVER_RESPONSE);
  const std::string_view method = NameOf(request.method), uri = request.UriWithoutQuery();
  // Failures come first, so that a failed heartbeat is logged although successful ones are not.
  if (!isSuccess) {
    const auto code = ErrorCodeOf(response);
    KQLog::LogError(fmt::format("[SERVER RESPONSE FAILURE]: {} {}\nerrorCode[{}] errorString[{}]{}", method,
                                uri, code ? std::to_string(*code) : "", response.error,
                                showsBody ? " ResponseBody[" + BodyOf(uri, response) + "]" : ""));
  } else if (uri.starts_with("heartbeat")) {
    return;
  } else if (showsBody) {
    KQLog::LogWithFilter(KQLog::LogFilter::SERVER_RESPONSE,
                         fmt::format("[SUCCESS]: {} {}\n{}", method, uri, BodyOf(uri, response)));
  } else {
    KQLog::Log(fmt::format("[SERVER RESPONSE SUCCESS]: {} {}", method, uri));
  }
}

}  // namespace Velmora
