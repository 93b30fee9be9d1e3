#pragma once
#include <functional>
#include <optional>

#include "engine/scene/SceneObject.h"

namespace Velmora {

template <class T>
class Task;
using FrameTask = Task<void>;
class RichText;
class Sprite;

/// A speech bubble: it pops up, stays for its time, and shrinks away. Hidden until it is shown; its time is
/// the player's, also while the game is paused.
class Tooltip : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Below and above the bubble; one of them shows.
  Ref<SceneObject> downPointer, upPointer;
  Ref<Sprite> background;
  Ref<RichText> text;
  /// Holds bubble and text.
  Ref<SceneObject> body;
  /// The bubble becomes as large as its text.
  bool resizeToText = false;
  /// Of the bubble's drawing, beside what is inside it.
  Vector2 frame;
  bool DestroyOnHide = false;

  void SetText(const std::string& message);
  /// The pointer goes so far to the right, and the bubble to the left.
  void SetPointerOffset(float x);
  void SetUpArrow(bool useUp);

  /// In place of the text that shows; of several that wait for it to go only the last appears. The callback
  /// comes when this text has gone by itself or by `Hide`.
  void Show(std::string message, float pointerOffset, float duration, std::function<void()> callback = {},
            bool forceResize = false);
  void Hide(bool useSetCallback);

  void Awake() override;
  void OnDisable() override;

 private:
  struct Message {
    std::string text;
    float pointerOffset, duration;
    std::function<void()> callback;
    bool resize;
  };
  FrameTask coShow();
  void ResizeToText();

  std::optional<Message> next;
  std::function<void()> hideCallback;
  bool showing = false, hiding = false;
};

/// A bubble that stands still and only fits its text: children "Background" and "Text".
class TooltipBGAutoSize : public Component {
 public:
  static void Describe(ClassTable& table);
  Vector2 frame;
  void Show(std::string message);
};

}  // namespace Velmora
