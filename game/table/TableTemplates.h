#pragma once
#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// Of the bundle that all blackjack tables share, which is loaded while one is shown.
Task<Ref<SceneObject>> coLoadTableTemplate(std::string path);
/// Of a bundle that may have to be fetched first.
Task<Ref<SceneObject>> coFetchTemplate(std::string_view bundle, std::string path);

}  // namespace Velmora
