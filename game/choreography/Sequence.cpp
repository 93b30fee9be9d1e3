/*
 * Builds a sequence as a list of coroutines and runs them one after another. The Append methods
 * wrap an action, a dialog, a prompt or a wait in a coroutine and end in the first AppendTerm,
 * which adds the events if there are some. A dialog's term lasts until the dialog has closed,
 * which holds back the next. A term that throws is logged, and the sequence goes on.
 */
#include "game/choreography/Sequence.h"

#include <fmt/format.h>

#include "engine/tasks/Answer.h"
#include "engine/world/Log.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr KQLog::Category Trace{KQLog::LogFilter::SEQUENCE};

FrameTask coRunWithEvents(FrameTask routine, Sequence::Events events) {
  struct Registration {
    const Sequence::Events& events;
    explicit Registration(const Sequence::Events& events) : events(events) { events->RegisterEvent(); }
    // Runs when the routine ends, throws or is destroyed halfway, so the events end in each case.
    // An exception must not leave a destructor, as that would terminate the program.
    ~Registration() {
      try {
        events->UnRegisterEvent();
      } catch (...) {
        LogCaught("The end of a term's events broke off");
      }
    }
  };
  const Registration registration(events);
  co_await std::move(routine);
}

// The value is asked for when the term runs, not when it is appended, so it can depend on earlier
// terms.
FrameTask coRunWithValue(std::function<FrameTask(std::int64_t)> routine,
                         std::function<std::int64_t()> value) {
  co_await routine(value());
}

FrameTask coRunAction(Callback<> action) {
  // The action runs a frame later, even as the first term.
  co_await NextFrame();
  Trace("TermContainer: Running Term with simple Action");
  action();
}

FrameTask coWait(float seconds) {
  // Zero or less doesn't wait at all, not even a frame.
  if (seconds > 0) co_await RealSeconds(seconds);
}

FrameTask coUntilClosed(Ref<Dialog> dialog, std::string name) {
  // A default life means that no dialog was ever given. The term then ends with a logged error, as
  // waiting for it to close would hold up the queue.
  if (dialog.Life() == LifeId()) {
    KQLog::LogError(fmt::format("{} did not open; what is queued after it goes on", name));
    co_return;
  }
  co_await UntilClosed(dialog);
  Trace("DialogTermContainer: Dialog closed! Ending dialog term.");
}

FrameTask coShowDialog(std::string bundle, std::string path, Callback<Ref<Dialog>> ready) {
  Trace(fmt::format("DialogTermContainer: Running Term: dialog in bundle: {} path: {}", bundle, path));
  Answer<Ref<Dialog>> opened;
  DialogManager::GetInstance()->ShowDialogInAssetBundle(
      bundle, path, [ready, give = opened.Callback()](const Ref<Dialog>& dialog) {
        // The answer comes before `ready`, so an exception there can't leave the term waiting. It
        // is given for a failed opening too, while `ready` runs only with a dialog.
        give(dialog);
        if (dialog) ready(dialog);
      });
  const Ref<Dialog> dialog = co_await opened;
  co_await coUntilClosed(dialog, fmt::format("The dialog {} of the bundle {}", path, bundle));
}

FrameTask coShowPrompt(PromptDialog prompt) {
  Trace("DialogTermContainer: Running Term: dialog in bundle:  path: ");
  const Ref<Dialog> dialog = DialogManager::GetInstance()->ShowDialog(prompt);
  co_await coUntilClosed(dialog, fmt::format("The prompt \"{}\"", prompt.title));
}

}  // namespace

EventTermContainer::EventTermContainer(std::function<void()> registerAction,
                                       std::function<void()> unregisterAction)
    : registerAction(std::move(registerAction)), unregisterAction(std::move(unregisterAction)) {}

bool EventTermContainer::RegisterEvent() {
  if (!registerAction) return false;
  // The action is emptied before it is called, so it runs once at most, even if it throws or calls
  // back into here.
  std::exchange(registerAction, nullptr)();
  return true;
}

bool EventTermContainer::UnRegisterEvent() {
  // Refuses while a registration is still pending, so an end can't come before its beginning.
  // Without a register action there is nothing to wait for, and the unregister action may run at
  // once.
  if (registerAction || !unregisterAction) return false;
  std::exchange(unregisterAction, nullptr)();
  return true;
}

void Sequence::AppendTerm(FrameTask routine, Events events) {
  terms.push_back(events ? coRunWithEvents(std::move(routine), std::move(events)) : std::move(routine));
}

void Sequence::AppendTerm(std::function<FrameTask(std::int64_t)> routine, std::function<std::int64_t()> value,
                          Events events) {
  AppendTerm(coRunWithValue(std::move(routine), std::move(value)), std::move(events));
}

void Sequence::AppendTermViaAction(Callback<> action, Events events) {
  AppendTerm(coRunAction(std::move(action)), std::move(events));
}

void Sequence::AppendDialogTerm(std::string bundle, std::string path, Callback<Ref<Dialog>> ready,
                                Events events) {
  AppendTerm(coShowDialog(std::move(bundle), std::move(path), std::move(ready)), std::move(events));
}

void Sequence::AppendDialogTerm(PromptDialog prompt, Events events) {
  AppendTerm(coShowPrompt(std::move(prompt)), std::move(events));
}

void Sequence::AppendWaitTime(float seconds, Events events) {
  AppendTerm(coWait(seconds), std::move(events));
}

// Holding the shared pointer keeps the sequence alive while it runs, even if its other owners let
// go.
FrameTask Sequence::coRunSequence(std::shared_ptr<Sequence> sequence) {
  while (!sequence->terms.empty()) {
    Trace("Sequence: coRunSequence: beginning next term in sequence term list");
    // The term leaves the list before it runs. Terms appended meanwhile join the end and are still
    // run, as the loop looks at the list again.
    FrameTask term = std::move(sequence->terms.front());
    sequence->terms.pop_front();
    try {
      co_await std::move(term);
    } catch (...) {
      LogCaught("A term of a sequence broke off");
    }
  }
  // Reached after failed terms as well, so finished means that the list ran out, not that each
  // term succeeded.
  sequence->isFinished = true;
  Trace("Sequence: coRunSequence: Sequence finished!");
}

}  // namespace Velmora
