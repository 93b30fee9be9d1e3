/*
 * Checks that a page looks the same whether it was opened at a screen size or resized to it, and
 * that its buttons stay within reach. The test runs once for each entry of PAGES, whose function
 * leads from the lobby to the page and whose landmark shows that it is there. Shown maps each
 * visible picture to its place on the screen, and Still keeps only those at rest. The resized
 * layouts are gathered first, then each is compared with that of a fresh opening.
 */
#include <map>

#include "engine/draw/Camera.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/motion/ParticleSystem.h"
#include "game/events/EventManager.h"
#include "game/ui/buttons/BaseButton.h"
#include "game/ui/scrolling/Slider.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"
#include "tests/support/Screen.h"

namespace Velmora {
namespace {

void GoToGame(const char* name) {
  EventManager::OnTransitionToGame(name, {}, ViewTransitionType::GAME, false);
}

struct Page {
  const char* name;
  /// From the lobby.
  std::function<void(GameTest&)> open;
  /// Something that is there when it is.
  const char* landmark;
};
const Page PAGES[] = {
    {"Home", [](GameTest&) {}, "HomeView"},
    {"Rooms", [](GameTest&) { EventManager::OnTransitionToMenu("Rooms", false); }, "RoomsView"},
    {"Strip", [](GameTest& test) { test.Tap("StripQuest"); }, "mePin"},
    {"Bets", [](GameTest&) { GoToGame("SingleDeck"); }, "BetMax"},
    {"Hand",
     [](GameTest& test) {
       GoToGame("SingleDeck");
       // One test opens the page three times, so a hand from an earlier opening may still be
       // waiting. Then Stand can be tapped right away and there is nothing to bet.
       test.Until([&] { return test.CanTap("BetMax") || test.CanTap("Stand"); });
       if (test.CanTap("Stand")) return;  // the hand of the last time
       test.Tap("BetMax");
       // The cards have to be set before the tap on Deal that asks for them.
       test.server.DealNext("TS 9H 6D 7C");
       test.Tap("Deal");
     },
     "Stand"},
    {"Town", [](GameTest&) { GoToGame("Rurezozu"); }, "SpinButton"},
    {"Jungle", [](GameTest&) { GoToGame("Rizazed"); }, "SpinButton"},
    {"Poker", [](GameTest&) { GoToGame("VideoPoker"); }, "BetMaxButton"},
    {"Store", [](GameTest&) { ViewManager::GetInstance()->GetMainView()->BuyButtonPressed(); },
     "MerchDialog"},
};

/// Of a picture, in pixels.
struct Place {
  Vector2 point;
  /// Of one unit.
  float size;
  // Equal within two pixels and one percent: sizes 100.9 and 100 match, 102 and 100 don't. Shown
  // leaves out pictures scaled to zero in x, which would divide zero by zero here.
  bool operator==(const Place& o) const {
    return (point - o.point).Length() < 2 && std::abs(size / o.size - 1) < 0.01f;
  }
};
/// By path; none of those that share one, like the tiles of a map.
using Layout = std::map<std::string, Place>;

Layout Shown() {
  Layout layout;
  std::set<std::string> shared;
  for (const Ref<SceneObject>& root : The<Scene>().Roots()) {
    for (const Ref<Renderer>& picture : root->AllBelow<Renderer>()) {
      const Ref<SceneObject> object = picture->Object();
      const Ref<Camera> camera = CameraOfLayer(object->layer);
      if (!picture->IsActive() || !camera || picture->color.a == 0 || object->WorldScale().x == 0) continue;
      const Vector2 point = camera->WorldToScreen(object->WorldPosition()).XY();
      // The size is the distance on the screen between the object's origin and the point one unit
      // along its own x axis. It thus covers the scale of its parents and of the camera alike.
      const Vector2 next = camera->WorldToScreen(object->ToWorld(Vector3(1, 0, 0))).XY();
      const auto [entry, isNew] = layout.try_emplace(object->Path(), point, (next - point).Length());
      if (!isNew) shared.insert(entry->first);
    }
  }
  // Shared paths are removed only after the loop. If they were erased at once, a third picture of
  // the same path would count as new again.
  std::erase_if(layout, [&](const auto& picture) { return shared.contains(picture.first); });
  return layout;
}

class ScreenShapesTest : public GameTest, public testing::WithParamInterface<Page> {
 protected:
  void OpenAt(Vector2 size) {
    // The size is set before the start, so the page is laid out for it from the beginning.
    Resize(int(size.x), int(size.y));
    Start({.level = 30, .chips = 5000});
    Seconds(3);
    GetParam().open(*this);
    Find(GetParam().landmark);
    Seconds(8);
  }

  /// Without what moves by itself.
  Layout Still() {
    // Five looks over 1.5 seconds are compared with the first one, so even a slow drift adds up
    // and is found. A picture that vanishes in between is dropped too.
    Layout still = Shown();
    for (int look = 0; look < 5; ++look) {
      Seconds(0.3);
      const Layout now = Shown();
      std::erase_if(still, [&](const auto& picture) {
        const auto found = now.find(picture.first);
        return found == now.end() || found->second != picture.second;
      });
    }
    return still;
  }

  /// The buttons that a finger reaches, but for those of a row that slides.
  static std::set<std::string> Buttons() {
    std::set<std::string> buttons;
    for (const Ref<SceneObject>& object : Screen::Reachable()) {
      if (object->Get<BaseButton>() && !object->Above<Slider>()) buttons.insert(object->Path());
    }
    return buttons;
  }
};

TEST_P(ScreenShapesTest, APageLooksTheSameWhetherItWasOpenedAtASizeOrHasComeToIt) {
  // One shape is wider than the phone's 16:9 and one narrower. The second is reached straight from
  // the first, without going back to the phone's size.
  constexpr Vector2 PHONE{1280, 720}, SHAPES[] = {{1600, 720}, {864, 720}};
  OpenAt(PHONE);
  const std::set<std::string> buttons = Buttons();
  std::vector<Layout> resized;
  for (const Vector2 shape : SHAPES) {
    Resize(int(shape.x), int(shape.y));
    Seconds(1);
    resized.push_back(Still());
    const std::set<std::string> left = Buttons();
    // Buttons may be added at the new shape, but none that could be reached on the phone may be
    // lost.
    for (const std::string& button : buttons) {
      EXPECT_TRUE(left.contains(button)) << button << " on a screen " << shape.x << " wide";
    }
  }
  for (std::size_t i = 0; i < std::size(SHAPES); ++i) {
    OpenAt(SHAPES[i]);
    const Layout opened = Still();
    for (const auto& [name, place] : resized[i]) {
      const auto found = opened.find(name);
      // A picture that is absent after the fresh opening is passed over, as it can't be compared.
      // The message reads found->second only on failure, when found is known to be valid.
      EXPECT_TRUE(found == opened.end() || found->second == place)
          << name << " at " << place.point.x << ", " << place.point.y << " instead of "
          << found->second.point.x << ", " << found->second.point.y << " on a screen " << SHAPES[i].x
          << " wide";
    }
  }
}

// The page's name becomes part of the test's name, so it must be unique and made only of letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(, ScreenShapesTest, testing::ValuesIn(PAGES),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
}  // namespace Velmora
