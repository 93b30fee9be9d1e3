/*
 * Raises three of the hub's events with a step of their own: listeners hear of quitting before the
 * world is told to quit, a completed challenge first sets the shared strip notice, and null
 * progress raises nothing.
 */
#include "game/events/EventManager.h"

namespace Velmora {

void EventManager::Quit() {
  ApplicationQuit.Raise();
  World::Get().Quit();
}

void EventManager::OnChallengeCompleted(const std::shared_ptr<Challenge>& completed,
                                        const std::shared_ptr<Challenge>& next) {
  The<StripStateNotice>().isNeeded = true;
  ChallengeCompleted.Raise(completed, next);
}

void EventManager::OnChallengeProgress(const std::shared_ptr<Challenge>& progress) {
  if (progress) ChallengeProgress.Raise(progress);
}

}  // namespace Velmora
