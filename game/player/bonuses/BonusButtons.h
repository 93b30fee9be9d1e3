#pragma once
#include <optional>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class Animator;
class RichText;

/// The countdown on a bonus button.
class TimerDisplayButtonController : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Shows while there is time left.
  Ref<SceneObject> timeReadout;
  Ref<RichText> timeText;

  void ShowTime(float secondsLeft);

 private:
  std::optional<int> shownSeconds;
};

/// Counts down to the daily bonus and then opens it; it shines brightest when the quest is done, too.
class DailyBonusButtonController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<TimerDisplayButtonController> timerCtrl;
  Ref<SceneObject> activeFXObject, fullyActiveFXObject;
  /// Has the triggers "Idle" and "Ready".
  Ref<Animator> animator;
  /// Pops up at a press that comes too early.
  Ref<Animator> tooltip;

  void OnDailyBonusButtonPressed();
  void OnDailyBonusCooldownPressed();
  void Update() override;

 private:
  std::optional<bool> wasReady;
};

/// Asks for a rewarded video.
class VideoAdButtonController : public Component {
 public:
  static void Describe(ClassTable& table);
  void OnPress();
  void Start() override;
};

/// The place for an offer's countdown. No offer has one, so it hides itself.
class OfferCountdown : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  static bool HasOffer() { return false; }
  static std::string OfferTimeString() { return "00:00:00"; }
  void Update() override { Object()->SetActive(false); }
};

}  // namespace Velmora
