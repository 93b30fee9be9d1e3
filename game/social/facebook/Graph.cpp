/*
 * Sends a request to Facebook's Graph and turns whatever comes back into one GraphAnswer.
 * AskGraph() adds the token, waits, and hands the result to Read(), which looks for a failure in
 * the SDK, then in the JSON, then in the answer itself. GraphBatch() packs several requests into
 * one text.
 */
#include "game/social/facebook/Graph.h"

#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

GraphAnswer Read(const FacebookSdk::Result& result) {
  if (!result.error.empty()) return {.error = result.error};
  Json json = Json::ParseOrNone(result.raw);
  if (!json.Is(Json::Kind::Object) && !json.Is(Json::Kind::List)) {
    KQLog::LogError("Error deserializing user info from Facebook SDK");
    return {.error = "Response deserialization failure"};
  }
  // The empty error has to be given, as the default "No answer" would make this a failure.
  if (!json["error"].HasValue()) return {std::move(json), ""};
  const std::string_view message = json["error"]["message"].Text();
  // An empty error would test as success, so a text takes its place.
  return {.error = std::string(message.empty() ? "Unknown error" : message)};
}

}  // namespace

Task<std::shared_ptr<GraphAnswer>> AskGraph(FacebookSdk::GraphRequest request) {
  FacebookSdk& sdk = The<FacebookSdk>();
  if (const auto token = sdk.CurrentToken()) request.form["access_token"] = token->text;
  Answer<std::optional<FacebookSdk::Result>> coming;
  sdk.Graph(request, coming.Callback());
  const std::optional<FacebookSdk::Result> result = co_await coming;
  const auto answer = std::make_shared<GraphAnswer>(result ? Read(*result) : GraphAnswer());
  KQLog::LogWithFilter(KQLog::LogFilter::AUTHENTICATION,
                       fmt::format("Facebook SDK: {} {}", request.path, *answer ? "answered" : "failed"));
  co_return answer;
}

std::string GraphBatch(const std::string& method, const std::vector<std::string>& ids,
                       const std::vector<std::string>& fields) {
  const std::string query = fields.empty() ? "" : "?fields=" + Join(fields, ",");
  Json batch = Json::List();
  // Id "12" with the fields id and name gives the relative_url "12?fields=id,name". Escaping keeps
  // a "?" or "&" within an id out of the query.
  for (const std::string& id : ids)
    batch.Add(Json::Object({{"method", method}, {"relative_url", EscapeUrl(id) + query}}));
  return batch.Write();
}

}  // namespace Velmora
