/*
 * Plays the player's finger and keys by feeding Touches and then letting frames pass in which the
 * game can respond. A tap by name or text goes from Targets, which lists candidates, to TapOn,
 * which waits within Await for one that is reachable and at rest, and on to Press, whose answer
 * decides whether to try again. TapAt and Drag between points skip these checks.
 */
#include "engine/input/Touches.h"
#include "engine/value/Text.h"
#include "game/ui/buttons/BaseButton.h"
#include "tests/support/GameTestDevice.h"
#include "tests/support/Screen.h"

namespace Velmora {
namespace {

/// What moves no more pixels than this in a frame stands still for a finger.
constexpr float STILL_PIXELS = 1;
/// A press takes a button so long to notice.
constexpr int PRESS_FRAMES = 3;

}  // namespace

void GameTest::Tap(std::string_view nameOrText, Place place) {
  TapOn([&] { return Targets(nameOrText); }, nameOrText, place);
}

void GameTest::Tap(Ref<SceneObject> target, Place place) {
  TapOn([&] { return target ? std::vector{Screen::TouchedBy(target)} : std::vector<Ref<SceneObject>>(); },
        target ? target->name : "none", place);
}

// Matches by name come first, then objects whose whole text is the wanted one in any case: "quit"
// finds "QUIT" but not "QUIT?".
std::vector<Ref<SceneObject>> GameTest::Targets(std::string_view nameOrText) const {
  std::vector<Ref<SceneObject>> targets = All(nameOrText);
  for (const auto& [object, text] : Screen::Texts()) {
    if (EqualIgnoringCase(text, nameOrText)) targets.push_back(object);
  }
  for (Ref<SceneObject>& target : targets) target = Screen::TouchedBy(target);
  // A title may say what a button says.
  const auto isWidget = [](const Ref<SceneObject>& target) { return bool(target->Get<GuiWidgetBase>()); };
  // With a title "Quit" and a button "QUIT", only the button stays. When none of them is a widget,
  // all stay.
  if (std::ranges::any_of(targets, isWidget)) std::erase_if(targets, std::not_fn(isWidget));
  return targets;
}

void GameTest::TapOn(const std::function<std::vector<Ref<SceneObject>>()>& candidates, std::string_view what,
                     Place place) {
  // Far off the screen, so that the first look at a target counts as movement and a tap needs two
  // looks at the same place.
  Vector2 aimedAt(-1000, -1000);
  const auto obstacle = [&]() -> std::string {
    std::string obstacles;
    for (const Ref<SceneObject>& target : candidates()) {
      const std::string path = target->Path(), inTheWay = Screen::ObstacleTo(target);
      if (!inTheWay.empty()) {
        obstacles += fmt::format("{} {}\n", path, inTheWay);
        continue;
      }
      const Vector2 point = PointOf(target), moved = point - std::exchange(aimedAt, point);
      if (std::hypot(moved.x, moved.y) > STILL_PIXELS) return path + " does not stand still";
      // Press plays frames itself, inside Await's check. When it fails, Await lets another frame
      // pass and the search begins anew while patience lasts.
      return Press(target) ? "" : path + " does not take the press";
    }
    return obstacles.empty() ? "There is nothing to tap that is called " + Quoted(what) : obstacles;
  };
  Await(obstacle, place);
}

/// A button may be deaf for a moment, as after its last press.
bool GameTest::Press(Ref<SceneObject> target) {
  const Ref<BaseButton> button = target->Get<BaseButton>();
  The<Touches>().Press(PointOf(target));
  Frames(PRESS_FRAMES);
  // What has no BaseButton can't tell whether it noticed, so its press counts as taken. A press
  // that a button ignored is cancelled, not released, before TapOn repeats it.
  const bool isTaken = !button || button->CurrentState() == BaseButton::ButtonStateEnum::Down;
  isTaken ? The<Touches>().Release() : The<Touches>().Cancel();
  Frames(2);
  return isTaken;
}

Ref<SceneObject> GameTest::Tappable(std::string_view nameOrText) const {
  const std::vector<Ref<SceneObject>> targets = Targets(nameOrText);
  const auto found =
      std::ranges::find_if(targets, [](auto target) { return Screen::ObstacleTo(target).empty(); });
  return found == targets.end() ? nullptr : *found;
}

void GameTest::TapAt(Vector2 point) {
  The<Touches>().Press(point);
  Frames(PRESS_FRAMES);
  The<Touches>().Release();
  Frames(2);
}

void GameTest::Drag(std::string_view name, Vector2 way, float seconds, Place place) {
  const Vector2 from = PointOf(Find(name, place));
  Drag(from, from + way, seconds);
}

void GameTest::Drag(Vector2 from, Vector2 to, float seconds) {
  The<Touches>().Press(from);
  Frames();
  // At least one step, so a drag of 0 seconds still moves. The last step ends on `to`: four steps
  // go to 0.25, 0.5, 0.75 and 1 of the way.
  const int steps = std::max(1, int(seconds * FRAMES_PER_SECOND));
  for (int step = 1; step <= steps; ++step) {
    The<Touches>().Move(from + (to - from) * (float(step) / steps));
    Frames();
  }
  The<Touches>().Release();
  Frames(2);
}

void GameTest::Download(std::string_view card, Place place) {
  Tap(card, place);
  Until([&] { return Contains(TextOf(card, place), "READY TO PLAY"); }, place);
}

void GameTest::Back() {
  The<Touches>().ReleaseKey(Key::Back);
  Frames(2);
}

void GameTest::Type(std::string_view text) {
  The<Touches>().Type(text);
  Frames(2);
}

}  // namespace Velmora
