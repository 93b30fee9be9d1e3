/*
 * Holds the chosen pace and hands out the pauses that belong to it. Each press of the speed button
 * moves on to the next row's speed and tells the page, whose widgets show it.
 */
#include "game/videopoker/VPSpeedController.h"

namespace Velmora {
namespace {

using enum VideoPoker::PlaySpeed;

/// In the order of `PlaySpeed`.
constexpr struct {
  // Looked up by the number of the speed, while `next` closes the circle: Slow, Normal, Fast, and
  // Slow again.
  float betweenCardsMain, betweenCards, betweenHands;
  VideoPoker::PlaySpeed next;
} SPEEDS[] = {
    {0.2f, 0.05f, 0.05f, Normal},
    {0.1f, 0.02f, 0.02f, Fast},
    {0.05f, 0, 0.02f, Slow},
};

}  // namespace

void VPSpeedController::Init(Ref<VideoPokerSubView> page) {
  subView = page;
  subView->SpeedButtonPressed.Subscribe(*this, &VPSpeedController::ChangeSpeed);
  // Raised without a press, so that listeners already subscribed show the starting speed.
  subView->SpeedChanged.Raise(playSpeed);
}

void VPSpeedController::ChangeSpeed() {
  playSpeed = SPEEDS[int(playSpeed)].next;
  subView->SpeedChanged.Raise(playSpeed);
}

float VPSpeedController::IntervalBetweenCardsMain() const { return SPEEDS[int(playSpeed)].betweenCardsMain; }
float VPSpeedController::IntervalBetweenCards() const { return SPEEDS[int(playSpeed)].betweenCards; }
float VPSpeedController::IntervalBetweenHands() const { return SPEEDS[int(playSpeed)].betweenHands; }

}  // namespace Velmora
