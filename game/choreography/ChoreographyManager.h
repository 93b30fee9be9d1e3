#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/choreography/SingleSequencer.h"

namespace Velmora {

/// How a sequence takes its place in the queue.
struct SequenceOptions {
  int priority = PriorityConfig::LOWEST;
  std::string tag;
  bool viewIndependent = false;
  /// Of its first term.
  Sequence::Events events;
};

/// Where everything queues that takes the screen for a while and must not overlap: dialogs, celebrations,
/// tutorials.
///
///     ChoreographyManager::GetInstance()->AddDialogSequence(
///         "main", "prefabs/Dialogs/UnlockRoomDialog", [this](Ref<Dialog> dialog) { ... },
///         {.priority = PriorityConfig::ROOM_UNLOCK});
///
/// It holds everything back until the first release. When the player moves to another page, it forgets what
/// belongs to the one that is left.
class ChoreographyManager : public SingleSequencer {
 public:
  static Ref<ChoreographyManager> GetInstance() { return Manager::GetInstance<ChoreographyManager>(); }
  void Awake() override;

  using SingleSequencer::AddSequence;
  std::shared_ptr<Sequence> AddSequence(FrameTask routine, const SequenceOptions& options = {});
  std::shared_ptr<Sequence> AddSequenceViaAction(Callback<> action, const SequenceOptions& options = {});
  std::shared_ptr<Sequence> AddDialogSequence(std::string bundle, std::string path,
                                              Callback<Ref<Dialog>> ready = nullptr,
                                              const SequenceOptions& options = {});
  std::shared_ptr<Sequence> AddDialogSequence(PromptDialog prompt, const SequenceOptions& options = {});

  /// The action is queued, at the lowest priority, whenever the player reaches one of these places.
  void AddTriggerLocationEventResponder(const std::vector<std::string>& locations, const Callback<>& action);
  void HandleTriggerLocation(const std::string& location);

 private:
  void CleanupForTransition();

  std::map<std::string, std::vector<Callback<>>> responders;
};

}  // namespace Velmora
