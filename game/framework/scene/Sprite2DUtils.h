#pragma once
#include <functional>
#include <string>

#include "engine/scene/SceneObject.h"

namespace Velmora {

template <class T>
class Task;
using FrameTask = Task<void>;
class Renderer;
enum class MaskInteraction : int;
enum class SortingLayer : int;
class RichText;
class Sprite;

/// For whatever is drawn. Fading evenly is the engine's `FadeTo`, which takes a text's shadow along.
struct Sprite2DUtils {
  /// In so many steps at most, of which a hurried frame leaves none out.
  static FrameTask Fade(Ref<Renderer> sprite, float targetAlpha, float fadeTime, int fadeIntervals,
                        std::function<void()> callback = {});
  /// Evenly, by its material's "_Alpha", so that its own colour stays.
  static FrameTask ShaderBasedAlphaTweenTo(Ref<Renderer> renderer, float alpha, float duration);
  /// The name of the same drawing in another colour: "button_grey" for a "button_gold". Empty when it isn't
  /// drawn in that colour.
  static std::string InColor(Ref<Sprite> sprite, std::string_view color);
  /// All that is drawn on and below the object goes to this layer, by so much higher than it was.
  static void SetSortingOrderRecursively(Ref<SceneObject> object, int by, SortingLayer sortingLayer);
  /// All sprites on and below the object show only within the `SpriteMask` above them, only around it, or
  /// whole.
  static void SetMaskInteraction(Ref<SceneObject> object, MaskInteraction interaction);
};

/// For texts that must fit their place.
struct Sprite2DTextMeshUtils {
  /// As much of it as has room, with "..." for the rest.
  static void SetTextInBounds(Ref<RichText> textMesh, std::string_view text, float width, float height);
};

}  // namespace Velmora
