#pragma once
#include <memory>

#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

struct StartUpInfo;

/// Fetches what is configured outside the game. What doesn't come is logged, and the game goes on without it.
class ConfigLoader : public Owner {
 public:
  /// The content network's list of asset bundles, for the bundle manager.
  FrameTask LoadAssetManifest(std::shared_ptr<const StartUpInfo> startUpInfo);
  /// All configuration that CachedDataManager keeps; from the second time on only what changes between
  /// sessions.
  FrameTask LoadLiteConfig(std::shared_ptr<const StartUpInfo> startUpInfo);
};

}  // namespace Velmora
