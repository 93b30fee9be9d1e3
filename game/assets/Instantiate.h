#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

// A copy of a bundle's template, without a parent. One that isn't there is logged and gives none.
Task<Ref<SceneObject>> InstantiateFromBundle(std::string bundle, std::string path);
/// At once, for bundles that are built in.
Ref<SceneObject> InstantiateFromResourceBundle(const std::string& bundle, const std::string& path);

}  // namespace Velmora
