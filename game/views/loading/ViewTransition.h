#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/TaskHandle.h"
#include "game/events/ViewTransitionType.h"

namespace Velmora {

/// What the one who exchanges a page wants of the transition before it. Each callback comes once, in this
/// order; what isn't going to come any more is dropped.
struct TransitionPlan {
  /// The screen is covered: the old page may go.
  Callback<> readyToLoad;
  /// From now on it only waits for the new page.
  Callback<> waitingForLoad;
  /// The new page has the screen.
  Callback<> completion;
  /// Seconds of play. A new page that is ready within `minStartDelay` comes without a loading screen; one
  /// that was shown stays for `minWaitDelay`.
  float minStartDelay = 0, minWaitDelay = 0;
};

/// What is seen while one page takes the place of another. This base shows nothing; subclasses animate its
/// four stages.
class ViewTransition : public Component {
 public:
  NAMED_MEMBER_ENUM(State, IDLE, PREPARINGTOLOAD, READYTOLOAD, LOADING, WAITINGFORLOAD, LOADED, ENDING);
  static void Describe(ClassTable& table);

  ViewTransitionType type = ViewTransitionType::NONE;
  /// The game or the journey that comes; empty before a menu.
  std::string gameName;

  /// One that covers the screen already goes on, now for this plan.
  void StartTransition(TransitionPlan plan);
  /// The new page is ready. When the session restarts instead, nobody is called any more, and the transition
  /// goes with what it hangs on.
  void EndTransition(bool restartingSession = false);
  State GetState() const { return state; }

  void OnDisable() override;

 protected:
  /// Covers the screen.
  virtual FrameTask PrepareToLoad();
  /// Only when the new page keeps the player waiting.
  virtual FrameTask OnLoading();
  virtual FrameTask PrepareToExit();
  /// Takes away what `OnLoading` has shown.
  virtual FrameTask OnEnding();

  /// The object is hidden while the network rests.
  void FollowNetwork(Ref<SceneObject> loadingText);
  /// It goes, with what it hangs on.
  void Remove();
  /// No new page comes any more, and it goes when `PrepareToExit` and `OnEnding` are over.
  bool isRestarting = false;

 private:
  FrameTask coPlay();

  State state = State::IDLE;
  TransitionPlan plan;
  TaskHandle playing;
};

}  // namespace Velmora
