/*
 * Keeps an event's handlers and the clock that orders raises against ends, so handlers may come
 * and go while a raise walks the list. Ending a handler only stamps it; its entry stays until
 * `Add` or `Clear` lets go of the list. A raise reads the list it began with, and the clock
 * decides whom it still calls.
 */
#include "engine/tasks/Event.h"

#include <algorithm>

#include "engine/world/Log.h"

namespace Velmora {

std::uint64_t EventHandler::Now() {
  // A handler ended at 5 is still called by raise 4, but not by raise 6.
  static std::uint64_t now = 0;
  return ++now;
}

bool EventBase::HasSubscribers() const {
  return handlers && std::any_of(handlers->begin(), handlers->end(),
                                 [](const auto& handler) { return handler->IsSubscribed(); });
}

void EventBase::Clear() {
  if (!handlers) return;
  for (const auto& handler : *handlers) handler->End();
  handlers.reset();
}

Subscription EventBase::Add(const TaskHost& owner, std::shared_ptr<EventHandler> handler) {
  handler->owner = owner.Life();
  if (handler->owner.expired()) return {};
  if (!handlers || handlers.use_count() > 1 || handlers->size() == handlers->capacity()) {
    // A new list, because a raise reads the old one or for more room; those that have ended stay behind.
    auto next = std::make_shared<Handlers>();
    if (handlers) {
      std::copy_if(handlers->begin(), handlers->end(), std::back_inserter(*next),
                   [](const auto& present) { return present->IsSubscribed(); });
    }
    // With 3 live handlers this makes room for 7: outside a raise, this one and the next three
    // need no new list.
    next->reserve(next->size() * 2 + 1);
    handlers = std::move(next);
  }
  Subscription subscription{handler};
  handlers->push_back(std::move(handler));
  return subscription;
}

void EventBase::End(const EventHandler::Identity& identity) {
  if (!handlers) return;
  // Backwards, past those already ended: after subscribing twice, two calls end both, the later
  // one first.
  const auto last = std::find_if(handlers->rbegin(), handlers->rend(), [&](const auto& handler) {
    return handler->identity == identity && handler->IsSubscribed();
  });
  if (last != handlers->rend()) (*last)->End();
}

void EventBase::LogFailure() { LogCaught("A handler of an event broke off"); }

}  // namespace Velmora
