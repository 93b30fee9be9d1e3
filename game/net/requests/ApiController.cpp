/*
 * Turns an area's path and a verb into a Transaction; the verbs differ only in method, headers and
 * body, and leave the rest to Make.
 */
#include "game/net/requests/ApiController.h"

#include "engine/value/json/Json.h"

namespace Velmora {

Transaction ApiController::Make(HttpMethod method, Pieces pieces, HttpHeaders headers,
                                std::string body) const {
  Transaction made;
  made.request = {method, basePath, std::move(headers), std::move(body)};
  // With the base path /rewards, the pieces purchased and 7 give /rewards/purchased/7; without
  // pieces the base path stands alone.
  for (const UrlValue& piece : pieces) made.request.uri += "/" + piece.escaped;
  // The Transaction is returned even so, with the refusal inside it, so callers can go on chaining
  // options.
  if (basePath.empty()) made.refusal = "the server's index has no path for this area";
  return made;
}

Transaction ApiController::Get(Pieces pieces) const {
  return Make(HttpMethod::Get, pieces, RequestBuilder::JsonTypeHeaders);
}
Transaction ApiController::Post(Pieces pieces) const {
  return Make(HttpMethod::Post, pieces, RequestBuilder::JsonTypeHeaders);
}
Transaction ApiController::Post(Pieces pieces, const Json& body) const {
  return Make(HttpMethod::Post, pieces, RequestBuilder::JsonTypeHeaders, body.Write());
}
Transaction ApiController::Put(Pieces pieces, const Json& body) const {
  return Make(HttpMethod::Put, pieces, RequestBuilder::JsonTypeHeaders, body.Write());
}
Transaction ApiController::Delete(Pieces pieces) const {
  return Make(HttpMethod::Delete, pieces, RequestBuilder::EmptyBodyHeaders);
}

}  // namespace Velmora
