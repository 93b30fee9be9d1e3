#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

/// The running game as a player sees it and as his finger reaches it.
namespace Velmora::Screen {

/// A text that a player can read just now.
struct ShownText {
  Ref<SceneObject> object;
  std::string text;  ///< without markup, on one line
};
/// Those on and below the object; without one, all.
std::vector<ShownText> Texts(Ref<SceneObject> top = {});
/// The active objects of that name; in "A/B" A is anywhere above B.
std::vector<Ref<SceneObject>> Named(std::string_view name);

/// What a finger means when it aims at the object: the widget that it is, has or is a part of; or itself.
Ref<SceneObject> TouchedBy(Ref<SceneObject> object);
/// Its middle, in pixels from the lower left corner.
Vector2 PointOf(Ref<SceneObject> object);
/// Why a finger doesn't reach it: "is covered by ...". Empty when it does.
std::string ObstacleTo(Ref<SceneObject> object);

/// All that a finger reaches just now: widgets, and what else has a collider.
std::vector<Ref<SceneObject>> Reachable();

/// The texts and the widgets, a line each.
std::string Describe();

}  // namespace Velmora::Screen
