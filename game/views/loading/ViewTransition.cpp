/*
 * Runs a page change through its stages in one task, coPlay, which calls the plan's callbacks and
 * awaits the stages that subclasses animate. StartTransition starts that task or gives a running
 * one a new plan. EndTransition mostly just sets the state to LOADED, which the task looks for
 * while it waits. All of them share the state and the plan, so each change of state decides what a
 * later call may do.
 */
#include "game/views/loading/ViewTransition.h"

#include <utility>

#include "engine/scene/ClassTable.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/net/NetworkManager.h"

namespace Velmora {
namespace {

/// It may start the next transition, so it is forgotten first.
void CallOnce(Callback<>& callback) { std::exchange(callback, {})(); }

}  // namespace

void ViewTransition::Describe(ClassTable& table) { Component::Describe(table); }

FrameTask ViewTransition::PrepareToLoad() { co_await NextFrame(); }
FrameTask ViewTransition::OnLoading() { co_return; }
FrameTask ViewTransition::PrepareToExit() { co_await NextFrame(); }
FrameTask ViewTransition::OnEnding() { co_return; }

void ViewTransition::StartTransition(TransitionPlan next) {
  plan = std::move(next);
  isRestarting = false;
  switch (state) {
    case State::PREPARINGTOLOAD:
      // The running task hasn't called anything yet and will find the new plan when it does.
      break;
    case State::READYTOLOAD:
    case State::LOADING:
    case State::WAITINGFORLOAD:
      // The screen is covered already, so the new plan's first two callbacks come at once.
      CallOnce(plan.readyToLoad);
      CallOnce(plan.waitingForLoad);
      break;
    default:
      ReplaceTask(playing, coPlay());
  }
}

FrameTask ViewTransition::coPlay() {
  state = State::PREPARINGTOLOAD;
  co_await PrepareToLoad();
  state = State::READYTOLOAD;
  CallOnce(plan.readyToLoad);
  const double loadingTime = GameTime() + plan.minStartDelay;
  // With a delay of 0.5, a page that is ready after 0.3 seconds skips OnLoading, waitingForLoad
  // and OnEnding.
  co_await Until([=, this] { return state == State::LOADED || GameTime() >= loadingTime; });

  const bool showsLoading = state != State::LOADED;
  if (showsLoading) {
    state = State::LOADING;
    co_await OnLoading();
    if (plan.minWaitDelay > 0) co_await GameSeconds(plan.minWaitDelay);
    CallOnce(plan.waitingForLoad);
    // The page may have become ready during OnLoading or the delay; overwriting LOADED would make
    // the wait below endless.
    if (state == State::LOADING) state = State::WAITINGFORLOAD;
    co_await Until([this] { return state == State::LOADED; });
  }

  state = State::ENDING;
  co_await PrepareToExit();
  if (showsLoading) co_await OnEnding();
  state = State::IDLE;
  if (isRestarting) co_return Remove();
  CallOnce(plan.completion);
}

void ViewTransition::EndTransition(bool restartingSession) {
  if (restartingSession) {
    plan = {};
    isRestarting = true;
  }
  switch (state) {
    case State::IDLE:
    case State::PREPARINGTOLOAD:
      // The screen isn't covered yet, so the rest is cut short: the old page may go and the change
      // is complete, without waitingForLoad.
      playing.Stop();
      state = State::IDLE;
      if (isRestarting) return Remove();
      CallOnce(plan.readyToLoad);
      CallOnce(plan.completion);
      break;
    case State::ENDING:
      break;
    default:
      // Picked up by the waits in coPlay, which then goes on to the ending.
      state = State::LOADED;
  }
}

void ViewTransition::OnDisable() {
  Component::OnDisable();
  // Its task has ended.
  state = State::IDLE;
  plan = {};
}

void ViewTransition::FollowNetwork(Ref<SceneObject> loadingText) {
  NetworkManager::OnNetworkPaused.Subscribe(*this, [loadingText] { loadingText->SetActive(false); });
  NetworkManager::OnNetworkRestored.Subscribe(*this, [loadingText] { loadingText->SetActive(true); });
  NetworkManager::OnNetworkRequestComplete.Subscribe(*this, [loadingText] { loadingText->SetActive(true); });
}

void ViewTransition::Remove() {
  const Ref<SceneObject> holder = Object()->Parent();
  Destroy(holder ? holder : Object());
}

}  // namespace Velmora
