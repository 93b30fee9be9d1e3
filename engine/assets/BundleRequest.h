#pragma once
#include <memory>
#include <string>

#include "engine/web/HttpClient.h"

namespace Velmora {

class Bundle;
class BundleCache;

/// A bundle on its way: out of the cache, or else from the network and into the cache. Letting go of the
/// request ends it.
class BundleRequest {
 public:
  BundleRequest(HttpClient& http, BundleCache& cache, const std::string& address, const std::string& version);
  ~BundleRequest();
  BundleRequest(const BundleRequest&) = delete;
  BundleRequest& operator=(const BundleRequest&) = delete;

  bool IsDone() const { return done; }
  /// From 0 to 1.
  float Progress() const { return done ? 1 : call.Progress(); }
  /// Empty unless it failed.
  const std::string& Error() const { return error; }
  /// None before it is done, or when it failed.
  const std::shared_ptr<Bundle>& Result() const { return bundle; }

 private:
  HttpCall call;
  bool done = false;
  std::string error;
  std::shared_ptr<Bundle> bundle;
};

}  // namespace Velmora
