#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/tasks/FrameTask.h"

namespace Velmora {

class Bundle;

/// Reads beside the frames all that a template or an asset is made of, so that no frame is late when it is
/// asked for. Each part is taken from the first of the bundles that has it.
FrameTask coReadAhead(std::vector<std::shared_ptr<Bundle>> bundles, std::string path);

}  // namespace Velmora
