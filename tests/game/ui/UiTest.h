#pragma once
#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/input/BoxCollider.h"
#include "engine/input/Touches.h"
#include "tests/support/TestWorld.h"

namespace Velmora {

/// A screen of 2048 x 1536 on which one pixel is one unit, and its middle the origin.
class UiTest : public TestWorld {
 protected:
  Ref<Camera> camera = NewObject("MainCamera", NewObject("Viewport"))->Add<Camera>();
  Touches& touches = The<Touches>();

  UiTest() { camera->Object()->SetLocalZ(-400); }

  static Vector2 ScreenPoint(Vector2 world) { return world + Vector2(1024, 768); }
  void Press(Vector2 world, int finger = 0) { touches.Press(ScreenPoint(world), finger); }
  void Move(Vector2 world, int finger = 0) { touches.Move(ScreenPoint(world), finger); }
  void Tap(Vector2 world) {
    Press(world);
    touches.Release();
    Frames(2);
  }
  /// A box of 200 x 100 with the widget on it; it is measured from there.
  template <class Widget>
  Ref<Widget> NewWidget(Vector3 position = {}, std::string_view name = "Widget") {
    const Ref<SceneObject> object = NewObject(name);
    object->SetLocalPosition(position);
    object->Add<BoxCollider>()->size = {200, 100, 0};
    return object->Add<Widget>();
  }
};

}  // namespace Velmora
