#pragma once
#include <functional>
#include <gtest/gtest.h>
#include <memory>
#include <source_location>
#include <string>
#include <string_view>

#include "engine/scene/Scene.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "engine/value/json/Json.h"
#include "testserver/TestServer.h"

namespace Velmora {

class SoundDiary;

/// The whole game against the test server, played as a person does; see tests/README.md.
///
///     using QuitTest = GameTest;
///     TEST_F(QuitTest, TheBackKeyAsksFirst) {
///       Start({.level = 3, .chips = 1000});
///       Back();
///       Sees("Are you sure you want to quit");
///       Look("quit");
///       Tap("NO");
///       UntilGone("QUIT?");
///     }
///
/// Every step waits for what it needs while the game plays on. One that waits in vain ends the test and tells
/// what was on the screen.
///
/// A name is that of an active object, without "(Clone)"; in "Dialog/OK" the first is anywhere above it.
class GameTest : public testing::Test {
 public:
  using Newcomer = ServerSide::Newcomer;
  using Place = std::source_location;

  GameTest();
  ~GameTest() override;

  // The application
  /// Opens the game on a new device, and plays until its first page has the screen.
  void Start(Newcomer player = {}, Place place = Place::current());
  /// Closes the game and opens it again with what the device has kept, up to its first page.
  void Restart(Place place = Place::current());
  /// These two don't wait: for what happens during the start.
  void Launch(Newcomer player = {});
  void Relaunch();
  /// The player uses another application for so long; no frames are played meanwhile.
  void Leave(double seconds);
  void Resize(int width, int height);

  // What the player does
  /// On the object of that name, or else on that text; as soon as it stands still and a finger reaches it.
  void Tap(std::string_view nameOrText, Place place = Place::current());
  void Tap(Ref<SceneObject> target, Place place = Place::current());
  /// Whatever is there. Points are pixels from the lower left corner of the screen.
  void TapAt(Vector2 point);
  /// From the middle of the object by so many pixels.
  void Drag(std::string_view name, Vector2 way, float seconds = 0.3f, Place place = Place::current());
  void Drag(Vector2 from, Vector2 to, float seconds = 0.3f);
  /// Taps a card of the lobby whose game isn't on the device yet, and waits until it is.
  void Download(std::string_view card, Place place = Place::current());
  void Back();
  /// "\n" is the enter key, "\b" backspace.
  void Type(std::string_view text);

  // What he waits for
  Ref<SceneObject> Find(std::string_view name, Place place = Place::current());
  /// The component on or below the object of that name; without a name, any active one.
  template <class T>
  Ref<T> Find(std::string_view name = {}, Place place = Place::current());
  /// As a part of a text on the screen. Markup doesn't count, and line breaks are blanks.
  void Sees(std::string_view text, Place place = Place::current());
  /// No object has that name, and no text on the screen has it in it.
  void UntilGone(std::string_view nameOrText, Place place = Place::current());
  void Until(const std::function<bool()>& condition, Place place = Place::current());
  /// Until the chip meter has nothing more to come. Expects it and the game to have the server's chips, and
  /// answers those.
  Decimal SettledChips(Place place = Place::current());
  /// Plays a task to its end, and answers what it does.
  template <class T>
  T Finish(Task<T> task, Place place = Place::current());
  /// Fetches the bundle if need be.
  Ref<SceneObject> TemplateOf(std::string bundle, std::string path, Place place = Place::current());
  void Seconds(double seconds);
  void Frames(int count = 1);

  // What is so just now
  bool Has(std::string_view name) const { return !All(name).empty(); }
  std::vector<Ref<SceneObject>> All(std::string_view name) const;
  bool Shows(std::string_view text) const;
  /// The first of them that a finger reaches, or none.
  Ref<SceneObject> Tappable(std::string_view nameOrText) const;
  bool CanTap(std::string_view nameOrText) const { return bool(Tappable(nameOrText)); }
  /// The texts on and below it that are on the screen, with " | " between them. Waits for the object.
  std::string TextOf(std::string_view name, Place place = Place::current());
  /// The middle of it on the screen.
  Vector2 PointOf(Ref<SceneObject> object) const;
  /// A way or a point in units of the interface, of which every screen shows 2048 x 1536 or more.
  Vector2 Pixels(Vector2 units) const;
  /// What he has heard since the game was opened; nothing if the test has brought a speaker of its own.
  const SoundDiary& Heard() const;
  /// The bodies of the requests so far whose paths end so: `Sent("Deal").back()["Wagers"]`.
  std::vector<Json> Sent(std::string_view pathEnd) const;

  // The test itself
  /// Saves the screen as NAME.png in the folder VELMORA_PICTURES; nothing when that isn't set.
  void Picture(std::string_view name);
  /// The same, when what is moving has had time to arrive.
  void Look(std::string_view name, double afterSeconds = 0.6);
  /// An area's rigging or hooks: `OnServer<ServerSide::RiggedMarks>().next = {"11111"}`.
  template <class T>
  T& OnServer() {
    T* thing = nullptr;
    server.Rig([&](auto& casino) { thing = &casino.template The<T>(); });
    return *thing;
  }
  /// The player lacks a point to that level, which his next round brings then.
  void ComeNearLevel(int level);
  /// An error with this in it is logged during the test. Any other fails it.
  void ExpectError(std::string part);
  /// Errors with this in them may be logged or not.
  void AllowError(std::string part);
  /// For subscribing to events; it ends with this run of the game.
  Owner& Listener();

  /// `server.DealNext("AS 9H")`, `server.Fail({.path = "Hit", .noAnswer = true})`. Its clock is the test's.
  TestServer server;
  /// Called at each launch, when the World has its services and the first scene isn't loaded yet.
  std::function<void()> beforeFirstScene;
  /// Otherwise the player has closed the home page's invitation to sign in for the last time.
  bool hasLoginReminder = false;
  /// Otherwise the player has switched off the popups that come unasked, and knows what loyalty points are.
  bool hasPopups = false;
  /// The same for the store that greets who has played before.
  bool hasStoreBlocker = false;
  /// The ad service is there, as its stand-in.
  bool hasAds = false;
  /// Sees each request before the server does.
  std::function<void(const HttpRequest&)> beforeRequest;
  /// The device has no network.
  bool isOffline = false;
  /// How long a step waits, on the game's clock.
  double patienceSeconds = 30;

 protected:
  void TearDown() override;
  /// What is on the screen, who waits, and the last requests; leaves a picture.
  std::string Report();

 private:
  struct Device;
  class Network;

  DateTime Now() const;
  void ListenToLog();
  void ProvideDevice(World& world);
  std::unique_ptr<HttpClient> MakeNetwork();
  /// Of what comes unasked, unless the test wants it.
  void SpareThePlayer() const;
  void Quit();
  void UntilStarted(Place place);
  /// `obstacle` says what is still in the way, or nothing.
  void Await(const std::function<std::string()>& obstacle, Place place);
  void TapOn(const std::function<std::vector<Ref<SceneObject>>()>& candidates, std::string_view what,
             Place place);
  bool Press(Ref<SceneObject> target);
  std::vector<Ref<SceneObject>> Targets(std::string_view nameOrText) const;
  void ResizeScreen(int width, int height);
  bool SaveScreen(const std::filesystem::path& file);

  std::unique_ptr<Device> device;
};

template <class T>
T GameTest::Finish(Task<T> task, Place place) {
  const auto running = Listener().StartTask(std::move(task));
  Until([&] { return running.IsOver(); }, place);
  if constexpr (!std::is_void_v<T>) return running.Value();
}

template <class T>
Ref<T> GameTest::Find(std::string_view name, Place place) {
  Ref<T> found;
  const auto obstacle = [&]() -> std::string {
    for (const Ref<SceneObject>& object : name.empty() ? The<Scene>().Roots() : All(name)) {
      if (object->IsActive() && (found = object->template FirstBelow<T>())) return {};
    }
    return "There is no such component" + (name.empty() ? "" : " at \"" + std::string(name) + '"');
  };
  Await(obstacle, place);
  return found;
}

}  // namespace Velmora
