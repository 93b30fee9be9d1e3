#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "engine/scene/SceneObject.h"

namespace Velmora {

/// What a button, an animation or the device hands to an operation called by name: nothing, a flag, a whole
/// number, a fraction, a text or an object.
using Argument = std::variant<std::monostate, bool, std::int64_t, double, std::string, Ref<SceneObject>>;

/// Calls the operation on every component of the object that has one of that name, and answers how many had.
/// Operations stand in the classes' `Describe`. One that fails is logged, and the others are called.
int Send(Ref<SceneObject> object, std::string_view operation, const Argument& argument = {});
/// The same for one component; false when it has no such operation.
bool Call(Ref<Component> component, std::string_view operation, const Argument& argument = {});

}  // namespace Velmora
