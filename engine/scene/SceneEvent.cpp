/*
 * Turns an event's JSON into calls of a target, an operation and an argument, makes those calls
 * when the event is raised, and carries them into copies. Reading looks up the operation on the
 * target at once, so a wrong name fails there and not at the raise. A copied call starts out with
 * the source's references, which are then led over one by one.
 */
#include "engine/scene/SceneEvent.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {
namespace {

Argument ReadArgument(const Json& json, const FieldContext& context) {
  switch (json.Is()) {
    case Json::Kind::Flag:
      return As<bool>(json);
    case Json::Kind::Number:
      // The spelling decides the type: 5 becomes an integer, 5.0 and 5e0 become doubles.
      if (json.Text().find_first_of(".eE") == std::string_view::npos) return As<std::int64_t>(json);
      return As<double>(json);
    case Json::Kind::Text:
      return As<std::string>(json);
    case Json::Kind::Object:
      return context.Object(json["object"]);
    case Json::Kind::List:
      Unexpected(json, "a flag, a number, a text or an object");
    default:
      return {};
  }
}

SceneEvent::Call ReadCall(const Json& json, const FieldContext& context) {
  const std::string operation = As<std::string>(json["call"]);
  const Ref<SceneObject> target = context.Object(json["target"]);
  if (!target || operation.empty()) Unexpected(json, "a target and a call");
  for (const auto& component : target->All<Component>()) {
    // The first component with such an operation gets the call; a second one on the same object is
    // not called.
    if (component->Class().Table().FindOperation(operation))
      return {component, operation, ReadArgument(json["with"], context)};
  }
  throw JsonError(json.Line(), target->Path() + " has no operation \"" + operation + "\"");
}

}  // namespace

void SceneEvent::Raise() const {
  // A copy: a call may change the list.
  for (const Call& call : std::vector<Call>(calls)) Velmora::Call(call.target, call.operation, call.argument);
  Event::Raise();
}

void FieldType<SceneEvent>::Read(SceneEvent& field, const Json& json, FieldContext& context) {
  // Reading replaces the calls there were, it doesn't add to them.
  field.calls.clear();
  const auto add = [&](const Json& call) { field.calls.push_back(ReadCall(call, context)); };
  if (json.Is(Json::Kind::Object)) return add(json);
  std::size_t index = 0;
  for (const Json& call : ListItems(json))
    context.Part("[" + std::to_string(index++) + "]", call, [&] { add(call); });
}

void FieldType<SceneEvent>::Copy(SceneEvent& to, const SceneEvent& from, const CopyMap& copies) {
  to.calls = from.calls;
  for (SceneEvent::Call& call : to.calls) {
    call.target = copies.Lead(call.target);
    // An object given as the argument is led over too, or the copy's call would still pass the
    // source's.
    if (Ref<SceneObject>* object = std::get_if<Ref<SceneObject>>(&call.argument))
      *object = copies.Lead(*object);
  }
}

}  // namespace Velmora
