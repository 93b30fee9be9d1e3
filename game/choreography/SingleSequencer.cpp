/*
 * Waiting sequences sit in a priority queue, and a single coroutine, coPlay, takes them out and
 * plays them one after another. Additions, releases and some checks for pending work go through
 * StartNext, which starts that coroutine only when currentSequence is null, so this pointer is
 * also the busy flag. The suppressionLevel is the bar that a waiting sequence must exceed to be
 * taken. Raising it changes what is taken next and leaves the sequence that already plays alone.
 */
#include "game/choreography/SingleSequencer.h"

#include <fmt/format.h>

#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr KQLog::Category Trace{KQLog::LogFilter::SEQUENCE};

constexpr float PENDING_CHECK_SECONDS = 0.05f;
constexpr double SUPPRESSED_LINE_SECONDS = 120;

}  // namespace

std::shared_ptr<Sequence> SingleSequencer::Add(std::shared_ptr<Sequence> sequence, int priority,
                                               std::string_view operation) {
  waiting.Enqueue(sequence, priority);
  StartNext();
  Trace(fmt::format("SingleSequencer: {}: with Priority {}", operation, priority));
  return sequence;
}

void SingleSequencer::StartNext() {
  if (currentSequence || waiting.Empty()) return;
  TakeNext();
  if (currentSequence) {
    // TakeNext has filled currentSequence before the task starts, so a sequence added from within
    // the first step finds the sequencer busy and no second coPlay begins.
    StartTask(coPlay());
    return;
  }
  // Something waits here, but nothing above the level. The line is logged at most once in 120
  // seconds of real time, however often StartNext is called.
  const double now = RealTime();
  if (now < nextSuppressedLine) return;
  nextSuppressedLine = now + SUPPRESSED_LINE_SECONDS;
  Trace("SingleSequencer: checkForNewSequenceToRun: Sequencing suppressed");
}

void SingleSequencer::TakeNext() { currentSequence = waiting.DequeueIfAbovePriority(suppressionLevel); }

FrameTask SingleSequencer::coPlay() {
  while (currentSequence) {
    Trace("SingleSequencer: startNextSequence: New sequence starting");
    co_await Sequence::coRunSequence(currentSequence);
    Trace("SingleSequencer: startNextSequence: sequence finished");
    TakeNext();
  }
}

void SingleSequencer::SuppressChoreographyByPriority(int level) {
  // Set even if the level doesn't rise: at level 5, a call with 3 sets the flag and keeps 5.
  isSuppressed = true;
  level = std::min(level, PriorityConfig::SUPPRESS_ALL);
  if (level <= suppressionLevel) return;
  suppressionLevel = level;
  Trace(fmt::format("SingleSequencer: SuppressSequencingByPriority: Suppression increased to{}", level));
}

void SingleSequencer::ReleaseChoreographyByPriority(int level) {
  if (level < 0) {
    isSuppressed = false;
    suppressionLevel = PriorityConfig::RELEASE_ALL;
    Trace("SingleSequencer: ReleaseSequencingByPriority: Release all choreography");
  } else if (level < suppressionLevel) {
    // One below the given priority, as only what is above the level is taken: releasing 5 at level
    // 8 sets 4, so 5 can play and 4 still waits. isSuppressed stays set.
    suppressionLevel = level - 1;
    Trace(fmt::format("SingleSequencer: ReleaseSequencingByPriority: Suppression decreased to{}",
                      suppressionLevel));
  }
  // A coPlay that found nothing above the level has ended, so what waits needs a new start.
  StartNext();
}

TaskHandle SingleSequencer::SuppressAllUntilCoroutineFinishes(FrameTask routine, bool releaseAllWhenDone) {
  return StartTask(coSuppressAll(std::move(routine), releaseAllWhenDone));
}

TaskHandle SingleSequencer::SuppressAllUntilCoroutineFinishes(TaskHandle task, bool releaseAllWhenDone) {
  return SuppressAllUntilCoroutineFinishes(WhenAll({std::move(task)}), releaseAllWhenDone);
}

FrameTask SingleSequencer::coSuppressAll(FrameTask routine, bool releaseAllWhenDone) {
  // A destructor puts both values back, so this also happens when the routine throws. The object
  // must exist before the suppression below, or it would remember the raised level.
  struct LevelBefore {
    SingleSequencer& sequencer;
    const int level = sequencer.suppressionLevel;
    const bool wasSuppressed = sequencer.isSuppressed;
    ~LevelBefore() {
      sequencer.suppressionLevel = level;
      sequencer.isSuppressed = wasSuppressed;
    }
  };
  {
    const LevelBefore before{*this};
    SuppressChoreographyByPriority();
    const TaskHandle running = StartTask(std::move(routine));
    co_await running;
  }
  // Stands after the block, since the destructor would otherwise put the old level back over the
  // release.
  if (releaseAllWhenDone) ReleaseChoreographyByPriority();
}

bool SingleSequencer::IsTherePendingChoreography(bool includingSuppressed) {
  const int threshold = includingSuppressed ? PriorityConfig::SUPPRESS_ALL : suppressionLevel;
  if (!waiting.ItemsExistWithHigherPriority(threshold)) return currentSequence != nullptr;
  // The question has a side effect: if nothing plays, it starts what is free to play.
  StartNext();
  return true;
}

TaskHandle SingleSequencer::WaitForPendingChoreography() { return StartTask(coWaitForPendingChoreography()); }

FrameTask SingleSequencer::coWaitForPendingChoreography() {
  // Waits before it checks, so the task takes at least one interval even when nothing is pending.
  do co_await GameSeconds(PENDING_CHECK_SECONDS);
  while (IsTherePendingChoreography(false));
  Trace("SingleSequencer: coWaitForPendingSequencing: All Pending choreography finished!");
}

std::vector<std::shared_ptr<Sequence>> SingleSequencer::GetSequencesByTag(std::string_view tag) const {
  std::vector<std::shared_ptr<Sequence>> found;
  if (currentSequence && currentSequence->tag == tag) found.push_back(currentSequence);
  for (int i = waiting.Count() - 1; i >= 0; --i) {
    const std::shared_ptr<Sequence> sequence = waiting.GetItem(i);
    if (sequence->tag == tag) found.push_back(sequence);
  }
  return found;
}

bool SingleSequencer::RemoveSequence(const std::shared_ptr<Sequence>& sequence) {
  const bool isRemoved = waiting.Remove(sequence);
  if (isRemoved) Trace("SingleSequencer: RemoveSequence: ");
  return isRemoved;
}

int SingleSequencer::RemoveSequencesByPriority(int priority) {
  Trace(fmt::format("SingleSequencer: RemoveSequence: via priority {}", priority));
  return waiting.DequeueWithPriority(priority);
}

int SingleSequencer::RemoveSequencesByTag(std::string_view tag) {
  Trace(fmt::format("SingleSequencer: RemoveSequence: via Tag {}", tag));
  return waiting.RemoveIf([tag](const auto& sequence) { return sequence->tag == tag; });
}

int SingleSequencer::RemoveViewDependentSequences() {
  Trace("SingleSequencer: RemoveViewDependentSequences:");
  return waiting.RemoveIf([](const auto& sequence) { return !sequence->viewIndependent; });
}

void SingleSequencer::KillSequencer() {
  StopAllTasks();
  // The stopped coPlay no longer reaches TakeNext; without this line StartNext would take the
  // sequencer for busy and return early. The queue is kept.
  currentSequence = nullptr;
}

}  // namespace Velmora
