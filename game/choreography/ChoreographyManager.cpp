/*
 * Wraps a coroutine, an action or a dialog in a sequence of one term and hands it, with its
 * priority, to the sequencer underneath. Six view transitions share one cleanup, which drops
 * waiting and running sequences unless they are view independent. A map from location names to
 * actions lets a reached location queue its own sequences.
 */
#include "game/choreography/ChoreographyManager.h"

#include "game/events/EventManager.h"

namespace Velmora {
namespace {

// Priority and events aren't stored here: the priority goes along when the sequence is queued, and
// the events belong to the term that the caller appends.
std::shared_ptr<Sequence> NewSequence(const SequenceOptions& options) {
  const auto sequence = std::make_shared<Sequence>();
  sequence->tag = options.tag;
  sequence->viewIndependent = options.viewIndependent;
  return sequence;
}

}  // namespace

void ChoreographyManager::Awake() {
  SingleSequencer::Awake();
  EventManager::TransitionToBonusGame.Subscribe(*this, &ChoreographyManager::CleanupForTransition);
  EventManager::TransitionToGame.Subscribe(*this, &ChoreographyManager::CleanupForTransition);
  EventManager::TransitionToHome.Subscribe(*this, &ChoreographyManager::CleanupForTransition);
  EventManager::TransitionToMenu.Subscribe(*this, &ChoreographyManager::CleanupForTransition);
  EventManager::TransitionToStrip.Subscribe(*this, &ChoreographyManager::CleanupForTransition);
  EventManager::TransitionToPrevious.Subscribe(*this, &ChoreographyManager::CleanupForTransition);
  SuppressChoreographyByPriority();
}

void ChoreographyManager::CleanupForTransition() {
  // The waiting ones go first, so that whatever follows a killed sequence comes from a queue
  // already rid of the old view's.
  RemoveViewDependentSequences();
  if (CurrentSequence() && !CurrentSequence()->viewIndependent) KillSequencer();
}

std::shared_ptr<Sequence> ChoreographyManager::AddSequence(FrameTask routine,
                                                           const SequenceOptions& options) {
  const auto sequence = NewSequence(options);
  sequence->AppendTerm(std::move(routine), options.events);
  // This picks the inherited overload for a finished sequence, not this method again.
  return AddSequence(sequence, options.priority);
}

std::shared_ptr<Sequence> ChoreographyManager::AddSequenceViaAction(Callback<> action,
                                                                    const SequenceOptions& options) {
  const auto sequence = NewSequence(options);
  sequence->AppendTermViaAction(std::move(action), options.events);
  return AddSequence(sequence, options.priority);
}

// `ready` gets the dialog once it has opened, but the sequence lasts until the dialog has closed.
std::shared_ptr<Sequence> ChoreographyManager::AddDialogSequence(std::string bundle, std::string path,
                                                                 Callback<Ref<Dialog>> ready,
                                                                 const SequenceOptions& options) {
  const auto sequence = NewSequence(options);
  sequence->AppendDialogTerm(std::move(bundle), std::move(path), std::move(ready), options.events);
  return Add(sequence, options.priority, "AddDialogSequence");
}

std::shared_ptr<Sequence> ChoreographyManager::AddDialogSequence(PromptDialog prompt,
                                                                 const SequenceOptions& options) {
  const auto sequence = NewSequence(options);
  sequence->AppendDialogTerm(std::move(prompt), options.events);
  return Add(sequence, options.priority, "AddDialogSequence");
}

// Actions add up: registering one twice for a location queues it twice there.
void ChoreographyManager::AddTriggerLocationEventResponder(const std::vector<std::string>& locations,
                                                           const Callback<>& action) {
  for (const std::string& location : locations) responders[location].push_back(action);
}

void ChoreographyManager::HandleTriggerLocation(const std::string& location) {
  // A lookup with find leaves the map alone, where indexing would add an empty entry for each
  // unknown location.
  const auto found = responders.find(location);
  if (found == responders.end()) return;
  // Runs over a copy, so a change to the responders meanwhile can't upset the loop. Each action
  // gets a sequence of its own with default options, which makes it view dependent: a transition
  // drops it if it is still waiting.
  for (const Callback<>& action : std::vector(found->second)) AddSequenceViaAction(action);
}

}  // namespace Velmora
