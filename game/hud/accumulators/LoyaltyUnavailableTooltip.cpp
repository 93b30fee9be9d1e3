/*
 * Shows either a countdown to the daily bonus or a message that it is ready. Update passes the
 * time left to UpdateTimer, which picks the bubble's size and place and the container to show. A
 * bonus that becomes ready while the bubble is open therefore changes it on the spot.
 */
#include "game/hud/accumulators/LoyaltyUnavailableTooltip.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/player/TimedBonusManager.h"

namespace Velmora {

namespace {

/// What the bubble has room for, and where its middle is: it grows from its upper left corner.
struct Bubble {
  Vector2 size;
  Vector3 position;
};
// Size and place belong together: 128 - 414.04 / 2 and 287 - 732 / 2 both put the left edge at
// about -79, and both tops lie at about 35. A new size needs a new middle, or the corner moves.
constexpr Bubble COUNTDOWN{{414.04f, 69.74f}, {128, 0, 0}}, MESSAGE{{732, 202}, {287, -66, 0}};

}  // namespace

void LoyaltyTooltipTimer::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LoyaltyTooltipTimer::TimerText>();
}

void LoyaltyTooltipTimer::UpdateTimer(TimeSpan timeRemaining) {
  if (timeRemaining > TimeSpan()) TimerText->text = Util::GetTimerString(timeRemaining, "{0}:{1}:{2}");
}

void LoyaltyUnavailableTooltip::Describe(ClassTable& table) {
  Tooltip::Describe(table);
  table.Fields<&LoyaltyUnavailableTooltip::textContainer,
               &LoyaltyUnavailableTooltip::dailyBonusMessageContainer>();
  table.Operations<&LoyaltyUnavailableTooltip::OpenDailyBonus>();
}

void LoyaltyUnavailableTooltip::Show(float duration) {
  Tooltip::Show(Localized("LOYALTY_RETURNS_IN"), 0, duration);
}

void LoyaltyUnavailableTooltip::UpdateTimer(TimeSpan timeRemaining) {
  // Exactly 0 counts as ready.
  const bool isCounting = timeRemaining > TimeSpan();
  const Bubble& bubble = isCounting ? COUNTDOWN : MESSAGE;
  background->size = bubble.size + frame;
  background->Object()->SetLocalPosition(bubble.position);
  textContainer->SetActive(isCounting);
  dailyBonusMessageContainer->SetActive(!isCounting);
  textContainer->Get<LoyaltyTooltipTimer>()->UpdateTimer(timeRemaining);
}

void LoyaltyUnavailableTooltip::OpenDailyBonus() {
  TimedBonusManager::GetInstance()->ShowDailyBonusOverlay();
  Hide(false);
}

void LoyaltyUnavailableTooltip::Update() {
  UpdateTimer(TimeSpan::FromSeconds(TimedBonusManager::GetInstance()->GetSecondsUntilDailyBonusIsReady()));
}

}  // namespace Velmora
