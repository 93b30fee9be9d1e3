#pragma once
#include <optional>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Color.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class RichText;
class RollUpRichTextField;
struct JackpotState;

/// The table's jackpot, in its child "Counter". It begins a little below the server's figure and creeps up to
/// it ever more slowly, so that it never stands still. News of the pot scroll through it, one at a time.
class ProgressiveJackpotCounter : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;
  /// Fits the text into the window, and its shadows to it.
  void LateUpdate() override;

  Ref<RichText> CounterText;
  Ref<RollUpRichTextField> RollUp;

  /// With every answer. One that tells of no pot changes nothing.
  void UpdateCounter(const JackpotState& jackpot);
  /// Goes on from what the player has seen elsewhere.
  void SetCounterStartValue(Decimal currentValue, Decimal targetValue);

  // Other paces than the steady one.
  /// It stands still for 10 to 15 seconds.
  FrameTask coWait();
  /// It stands and runs in turn, each as long, and tells of a new bet whenever it sets off.
  FrameTask coJump();

 private:
  enum class News { NewBet, WonByOther, WonByPlayer };

  void InitializeCounter();
  void SlowDownNearThePot();
  FrameTask coProgress();
  void Announce(News news);
  FrameTask coTellNews();
  FrameTask coDisplayText(News news);
  FrameTask coScroll(float fromX, float toX);
  void Paint(Color color);

  /// Whatever texts the template has below "Counter".
  std::vector<Ref<RichText>> shadowTexts;
  /// As the server has last told it.
  std::optional<Decimal> pot;
  /// For the display under way to end.
  std::optional<News> waitingNews;
  TaskHandle progress, display;
  std::size_t fittedLength = 0;
};

/// The sign on which the counter stands while the player arrives.
class ProgressiveJackpotLogo : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;

  void RevealLogo(float secondsIn);
  void HideLogo(float secondsOut);

 private:
  Ref<SceneObject> Image, Glow;
};

}  // namespace Velmora
