/*
 * Takes the bundle from the cache at once, or sends a request whose answer is opened, stored and
 * then opened again from the cache.
 */
#include "engine/assets/BundleRequest.h"

#include "engine/assets/Bundle.h"
#include "engine/assets/BundleCache.h"
#include "engine/world/Log.h"

namespace Velmora {

BundleRequest::BundleRequest(HttpClient& http, BundleCache& cache, const std::string& address,
                             const std::string& version)
    : bundle(cache.Open(address, version)) {
  if (bundle) {
    done = true;
    return;
  }
  // Address and version are copied for the later call; the cache is only referred to and must
  // outlive the request.
  call = http.Send({.url = address, .sizeLimit = MAX_BUNDLE_BYTES}, [=, this, &cache](HttpAnswer answer) {
    done = true;
    if (answer.outcome != HttpOutcome::Success) {
      error = answer.error;
      return;
    }
    bundle = Bundle::Open(answer.body);
    if (!bundle) {
      error = "what " + address + " answered is no bundle";
      return;
    }
    if (!cache.Store(address, version, answer.body))
      LogWarning("The bundle of " + address + " can't be kept on this device");
    // From a file it needs no memory for what isn't read.
    if (const std::shared_ptr<Bundle> kept = cache.Open(address, version)) bundle = kept;
  });
}

// The callback writes to this object, so it mustn't run once that is gone.
BundleRequest::~BundleRequest() { call.Cancel(); }

}  // namespace Velmora
