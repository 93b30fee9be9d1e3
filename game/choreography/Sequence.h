#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "engine/tasks/FrameTask.h"
#include "game/dialogs/PromptDialog.h"

namespace Velmora {

/// What begins with a term of a sequence and ends with it, also when the term is cut off: mostly a
/// subscription. Each of the two actions runs once at most, whatever it is attached to.
class EventTermContainer {
 public:
  EventTermContainer(std::function<void()> registerAction, std::function<void()> unregisterAction);
  /// Both answer whether they ran their action now.
  bool RegisterEvent();
  bool UnRegisterEvent();

 private:
  std::function<void()> registerAction, unregisterAction;  // empty when it has run
};

/// Presentation that belongs together: terms that play one after another, each until it has ended. A term
/// that fails is logged, and the next one plays. More can be appended as long as the last has not ended.
class Sequence {
 public:
  using Events = std::shared_ptr<EventTermContainer>;

  std::string tag;
  /// A change of the page neither drops nor stops it.
  bool viewIndependent = false;

  void AppendTerm(FrameTask routine, Events events = nullptr);
  /// For an amount that isn't known before its turn has come.
  void AppendTerm(std::function<FrameTask(std::int64_t)> routine, std::function<std::int64_t()> value,
                  Events events = nullptr);
  /// A frame later than its turn.
  void AppendTermViaAction(Callback<> action, Events events = nullptr);
  /// Until the dialog has gone; a dialog that can't be had ends the term.
  void AppendDialogTerm(std::string bundle, std::string path, Callback<Ref<Dialog>> ready = nullptr,
                        Events events = nullptr);
  void AppendDialogTerm(PromptDialog prompt, Events events = nullptr);
  /// Seconds that pass in a paused game, too.
  void AppendWaitTime(float seconds, Events events = nullptr);

  bool IsSequenceFinished() const { return isFinished; }
  static FrameTask coRunSequence(std::shared_ptr<Sequence> sequence);

 private:
  std::deque<FrameTask> terms;
  bool isFinished = false;
};

}  // namespace Velmora
