#pragma once
#include <string>
#include <vector>

#include "engine/scene/FieldType.h"
#include "engine/scene/Message.h"
#include "engine/tasks/Event.h"

namespace Velmora {

/// An event whose template can say what it calls: operations of components near it, each with a fixed
/// argument or none. Code subscribes to it as to any other.
class SceneEvent : public Event<> {
 public:
  struct Call {
    Ref<Component> target;
    std::string operation;
    Argument argument;
  };
  std::vector<Call> calls;

  SceneEvent() = default;
  /// Subscribers stay behind.
  SceneEvent(const SceneEvent& other) : calls(other.calls) {}
  SceneEvent& operator=(const SceneEvent& other) {
    calls = other.calls;
    return *this;
  }

  /// The template's calls first, then the subscribers.
  void Raise() const;
};

/// {"target": "../Tabs", "call": "TabButtonPressed", "with": 5}, or a list of such. The argument is a flag, a
/// number, a text, or {"object": "../Title"}.
template <>
struct FieldType<SceneEvent> {
  static void Read(SceneEvent& field, const Json& json, FieldContext& context);
  static void Copy(SceneEvent& to, const SceneEvent& from, const CopyMap& copies);
};

}  // namespace Velmora
