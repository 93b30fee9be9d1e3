#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/tasks/FrameTask.h"
#include "game/choreography/PriorityQueue.h"
#include "game/choreography/Sequence.h"
#include "game/framework/Manager.h"
#include "game/framework/config/PriorityConfig.h"

namespace Velmora {

/// Plays sequences one at a time: the highest priority first, equals in the order in which they were added,
/// and only those above the level of suppression.
class SingleSequencer : public Manager {
 public:
  /// When it is its turn, it begins inside this call. More terms can be appended to what it answers.
  std::shared_ptr<Sequence> AddSequence(std::shared_ptr<Sequence> sequence,
                                        int priority = PriorityConfig::LOWEST) {
    return Add(std::move(sequence), priority, "AddSequence");
  }

  /// Holds back this priority and all below it. The level only rises.
  void SuppressChoreographyByPriority(int level = PriorityConfig::SUPPRESS_ALL);
  /// Lets this priority and all above it play; a negative one stands for all.
  void ReleaseChoreographyByPriority(int level = PriorityConfig::RELEASE_ALL);
  /// From a suppression until all is released.
  bool IsChoreographySuppressed() const { return isSuppressed; }
  /// Holds back everything as long as the task runs; then the level is what it was, or all is released.
  TaskHandle SuppressAllUntilCoroutineFinishes(FrameTask routine, bool releaseAllWhenDone = false);
  TaskHandle SuppressAllUntilCoroutineFinishes(TaskHandle task, bool releaseAllWhenDone = false);

  /// Whether a sequence plays or is free to play. Asked for suppressed ones, too, it counts only what plays.
  bool IsTherePendingChoreography(bool includingSuppressed = true);
  /// Runs until nothing plays or is free to play, at least for a moment.
  TaskHandle WaitForPendingChoreography();

  /// The one that plays, then the waiting ones: high priorities first, in each the newest first.
  std::vector<std::shared_ptr<Sequence>> GetSequencesByTag(std::string_view tag) const;
  // Of those that wait; they answer whether there was one, or how many.
  bool RemoveSequence(const std::shared_ptr<Sequence>& sequence);
  int RemoveSequencesByPriority(int priority);
  int RemoveSequencesByTag(std::string_view tag);

 protected:
  /// `operation` is for the log.
  std::shared_ptr<Sequence> Add(std::shared_ptr<Sequence> sequence, int priority, std::string_view operation);
  int RemoveViewDependentSequences();
  /// None between two sequences.
  const std::shared_ptr<Sequence>& CurrentSequence() const { return currentSequence; }
  /// Cuts off the one that plays and all tasks that run here. The next begins with an addition or release.
  void KillSequencer();

 private:
  void StartNext();
  void TakeNext();
  FrameTask coPlay();
  FrameTask coSuppressAll(FrameTask routine, bool releaseAllWhenDone);
  FrameTask coWaitForPendingChoreography();

  PriorityQueue<std::shared_ptr<Sequence>> waiting;
  std::shared_ptr<Sequence> currentSequence;
  int suppressionLevel = PriorityConfig::RELEASE_ALL;
  bool isSuppressed = false;
  double nextSuppressedLine = 0;  // in real time
};

}  // namespace Velmora
