#pragma once
#include <initializer_list>
#include <string>

#include "game/net/requests/Transaction.h"

namespace Velmora {

/// One area of the server. It makes requests below the path that the server's index gives for the area:
///
///     balances.Get()
///     rewards.Delete({"purchased", transactionId})
///     coupon.Post({code, "analytics"}).With(Handles::ServerAnswers)
///
/// Without a path its requests are never sent and fail at once.
class ApiController {
 public:
  using Pieces = std::initializer_list<UrlValue>;

  ApiController() = default;
  explicit ApiController(std::string basePath) : basePath(std::move(basePath)) {}
  const std::string& BasePath() const { return basePath; }
  void SetBasePath(std::string path) { basePath = std::move(path); }

  Transaction Get(Pieces pieces = {}) const;
  Transaction Post(Pieces pieces = {}) const;
  Transaction Post(Pieces pieces, const Json& body) const;
  Transaction Put(Pieces pieces, const Json& body) const;
  Transaction Delete(Pieces pieces = {}) const;

 private:
  Transaction Make(HttpMethod method, Pieces pieces, HttpHeaders headers, std::string body = "") const;

  std::string basePath;
};

}  // namespace Velmora
