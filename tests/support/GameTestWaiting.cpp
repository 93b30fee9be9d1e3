/*
 * Makes a test's steps wait while the game plays on. The waiting steps hand Await a check that
 * names what is still in the way; it alternates this check with Frames until nothing is left or
 * patience runs out. Frames moves the device's clock, by which both Await and the network reckon.
 * The remaining methods read the screen or the recorded requests as they are.
 */
#include "engine/draw/gpu/Gpu.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTestDevice.h"
#include "tests/support/Screen.h"

namespace Velmora {
namespace {

constexpr float FRAME_SECONDS = 1.f / FRAMES_PER_SECOND;

}  // namespace

Ref<SceneObject> GameTest::Find(std::string_view name, Place place) {
  Await([&] { return Has(name) ? "" : "There is no object " + Quoted(name); }, place);
  // No frame passes between the check that ended the wait and this call, so the list isn't empty.
  return All(name).front();
}

void GameTest::Sees(std::string_view text, Place place) {
  Await([&] { return Shows(text) ? "" : "No text on the screen says " + Quoted(text); }, place);
}

void GameTest::UntilGone(std::string_view nameOrText, Place place) {
  Await([&] { return Has(nameOrText) || Shows(nameOrText) ? Quoted(nameOrText) + " stays" : ""; }, place);
}

void GameTest::Until(const std::function<bool()>& condition, Place place) {
  Await([&] { return condition() ? "" : "The condition does not come true"; }, place);
}

void GameTest::Await(const std::function<std::string()>& obstacle, Place place) {
  const double end = device->seconds + patienceSeconds;
  // The check comes before the first frame, so a step that finds what it needs costs no time. It
  // also comes once more after the last frame.
  for (std::string inTheWay = obstacle(); !inTheWay.empty(); inTheWay = obstacle()) {
    if (device->seconds < end) {
      Frames();
      continue;
    }
    const std::string told =
        fmt::format("After {} seconds: {}\n{}", patienceSeconds, Trim(inTheWay), Report());
    // This records the failure at the caller's line. The exception only leaves the test through
    // whatever calls lie between; gtest takes it as already reported, hence its empty message.
    ADD_FAILURE_AT(place.file_name(), int(place.line())) << told;
    throw testing::AssertionException({testing::TestPartResult::kFatalFailure, place.file_name(), 0, ""});
  }
}

Decimal GameTest::SettledChips(Place place) {
  const Ref<RollUpRichTextField> meter = ViewManager::GetInstance()->GetMainView()->chipsRollUp;
  Until([&] { return !meter->IsThereClaimsToBeHandled(); }, place);
  const testing::ScopedTrace trace(place.file_name(), int(place.line()), "at rest");
  const Decimal chips = server.Chips();
  EXPECT_EQ(PlayerProgressManager::GetInstance()->CreditsBalance(), chips);
  // The meter is compared in whole chips, the player's balance above exactly.
  EXPECT_EQ(meter->DisplayedValue().ToInt64(), chips.ToInt64());
  return chips;
}

Ref<SceneObject> GameTest::TemplateOf(std::string bundle, std::string path, Place place) {
  return Finish(AssetBundleManager::GetInstance()->GetTemplate(std::move(bundle), std::move(path),
                                                               {.forceBundleLoad = true}),
                place);
}

void GameTest::Seconds(double seconds) { Frames(int(std::lround(seconds * FRAMES_PER_SECOND))); }

void GameTest::Frames(int count) {
  for (int i = 0; i < count; ++i) {
    // The clock moves first, so that what reads it during the frame, as the network does, sees the
    // frame's own time.
    device->seconds += FRAME_SECONDS;
    device->hasStarted ? device->frameTimes.Play(FRAME_SECONDS) : device->world->Frame(FRAME_SECONDS);
  }
}

std::vector<Ref<SceneObject>> GameTest::All(std::string_view name) const { return Screen::Named(name); }

bool GameTest::Shows(std::string_view text) const {
  // Unlike a tap's text, this may be a part but must match in case: "quit" is not found in
  // "QUIT?".
  return std::ranges::any_of(Screen::Texts(),
                             [&](auto& shown) { return shown.text.find(text) != text.npos; });
}

std::string GameTest::TextOf(std::string_view name, Place place) {
  std::vector<std::string> texts;
  for (const Screen::ShownText& shown : Screen::Texts(Find(name, place))) texts.push_back(shown.text);
  return Join(texts, " | ");
}

Vector2 GameTest::PointOf(Ref<SceneObject> object) const { return Screen::PointOf(object); }

Vector2 GameTest::Pixels(Vector2 units) const {
  // The width gives the scale for both directions: on a screen 1280 pixels wide that shows 2560
  // units, (100, 40) becomes (50, 20).
  return units * (The<Gpu>().Size().x / CameraUtils::GetScaledResolution().x);
}

std::vector<Json> GameTest::Sent(std::string_view pathEnd) const {
  std::vector<Json> bodies;
  for (const Device::Exchange& exchange : device->exchanges) {
    // Only the end has to match, so "Deal" also finds a path ending in "ReDeal". Requests that
    // failed count too, and a body that can't be parsed still has its entry.
    if (exchange.path.ends_with(pathEnd)) bodies.push_back(Json::ParseOrNone(exchange.body));
  }
  return bodies;
}

}  // namespace Velmora
