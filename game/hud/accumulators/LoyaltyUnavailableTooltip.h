#pragma once
#include "engine/value/DateTime.h"
#include "game/ui/text/Tooltip.h"

namespace Velmora {

/// Counts down to the daily bonus.
class LoyaltyTooltipTimer : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> TimerText;
  /// With nothing left the text stays as it is.
  void UpdateTimer(TimeSpan timeRemaining);
};

/// What a locked loyalty bar says: how long it is to the daily bonus, or that this is ready.
class LoyaltyUnavailableTooltip : public Tooltip {
 public:
  static void Describe(ClassTable& table);

  /// With a `LoyaltyTooltipTimer`.
  Ref<SceneObject> textContainer;
  Ref<SceneObject> dailyBonusMessageContainer;

  void Show(float duration);
  void UpdateTimer(TimeSpan timeRemaining);
  void OpenDailyBonus();

  void Update() override;
};

}  // namespace Velmora
