#pragma once
#include <string>

#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Tooltip;

/// The means by which tutorials show the way: a shroud that darkens all but one thing until the player taps,
/// and the wait for a player who doesn't know on. Neither takes a touch away from anybody.
class TutorialManager : public Manager {
 public:
  static constexpr float WAIT_BEFORE_NUDGE_TIME_OUT = 3.5f;
  /// A finger that moves so many pixels doesn't tap.
  static constexpr float MOVE_THRESHOLD = 200;

  struct ShroudData {
    Ref<SceneObject> target;
    /// The bright circle is so many times 170 units across.
    float scale = 1;
    /// A template of "main" below "prefabs/tutorial/" that is put on the target; none when empty.
    std::string effect;
    Vector3 effectPosition, effectRotation;
    /// Words that stand beside the target as long as the shroud does.
    std::string tip;
    /// Otherwise an open dialog lets it be skipped.
    bool onTopOfDialogs = false;
  };

  static void Describe(ClassTable& table) { Manager::Describe(table); }
  void Awake() override;
  void Update() override;

  /// Until it has gone again; at once when it can't be shown.
  FrameTask coActivateShrouding(ShroudData shroud);
  /// As a tap does.
  void DeactivateShroud() { ++taps; }
  /// The player has begun this run as a newcomer.
  bool CanShroud() const;
  /// A bubble that is yet to be placed and shown.
  static Ref<Tooltip> GetTutorialHelpTextWindow();

  /// Until the player has not tapped for a while. Answers false when he leaves the page before.
  Task<bool> coWaitThenNudge();

  /// The game rests while such a one runs; its end is told by `EventManager::TutorialComplete`.
  bool IsTutorialInProgress() const { return tutorialInProgress; }
  void SetTutorialInProgress(bool inProgress);

 protected:
  bool tutorialInProgress = false;

 private:
  /// Both only ever rise: whoever waits for one remembers where it stood.
  int taps = 0, pageLoads = 0;
  Vector2 touchDownPosition;
};

}  // namespace Velmora
