#include "engine/tasks/Event.h"

#include <algorithm>

#include "engine/world/Log.h"

namespace Velmora {

std::uint64_t EventHandler::Now() {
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
    // A new list, for a raise that reads the old one or for more room; those that have ended stay behind.
    const std::shared_ptr<Handlers> old = std::exchange(handlers, std::make_shared<Handlers>());
    const std::size_t count = old ? old->size() : 0;
    handlers->reserve(count * 2 + 1);
    for (std::size_t i = 0; i < count; ++i) {
      if ((*old)[i]->IsSubscribed()) handlers->push_back((*old)[i]);
    }
  }
  Subscription subscription{handler};
  handlers->push_back(std::move(handler));
  return subscription;
}

void EventBase::End(const EventHandler::Identity& identity) {
  if (!handlers) return;
  const auto last = std::find_if(handlers->rbegin(), handlers->rend(), [&](const auto& handler) {
    return handler->identity == identity && handler->IsSubscribed();
  });
  if (last != handlers->rend()) (*last)->End();
}

void EventBase::LogFailure() { LogCaught("A handler of an event broke off"); }

}  // namespace Velmora
