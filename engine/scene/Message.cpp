/*
 * Converts the loosely typed argument of a call by name into what the function takes, and makes
 * such calls. Call looks the operation up in the component's class table; the stored function then
 * converts the argument through the ArgumentAs functions, which throw when it doesn't fit. Call
 * catches that like any fault of the operation itself, so Send goes on to the object's other
 * components.
 */
#include "engine/scene/Message.h"

#include <charconv>
#include <stdexcept>

#include "engine/scene/ClassTable.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

[[noreturn]] void Refuse(const Argument& argument, const char* wanted) {
  const std::string* text = std::get_if<std::string>(&argument);
  throw std::invalid_argument(std::string("it wants ") + wanted + ", not " +
                              (text ? "\"" + *text + "\"" : "what it was given"));
}

// Numbers are cast, so the fraction 2.5 becomes the whole number 2, but the text "2.5" is refused
// there because parsing stops at the point. No argument (index 0) and an empty text both give 0.
template <class Number>
Number ToNumber(const Argument& argument, const char* wanted) {
  if (const bool* flag = std::get_if<bool>(&argument)) return *flag;
  if (const std::int64_t* whole = std::get_if<std::int64_t>(&argument)) return static_cast<Number>(*whole);
  if (const double* fraction = std::get_if<double>(&argument)) return static_cast<Number>(*fraction);
  const std::string* text = std::get_if<std::string>(&argument);
  if (!text && argument.index() != 0) Refuse(argument, wanted);
  if (!text || text->empty()) return 0;
  Number number = 0;
  const auto [end, fault] = std::from_chars(text->data(), text->data() + text->size(), number);
  if (fault != std::errc() || end != text->data() + text->size()) Refuse(argument, wanted);
  return number;
}

}  // namespace

// Only the exact words are compared; other texts must be numbers, so "0" is false, "0.5" is true
// and "yes" throws.
bool ArgumentAsFlag(const Argument& argument) {
  const std::string* text = std::get_if<std::string>(&argument);
  if (text && (*text == "true" || *text == "false")) return *text == "true";
  return ToNumber<double>(argument, "true or false") != 0;
}

std::int64_t ArgumentAsWhole(const Argument& argument) {
  return ToNumber<std::int64_t>(argument, "a whole number");
}

double ArgumentAsFraction(const Argument& argument) { return ToNumber<double>(argument, "a number"); }

std::string ArgumentAsText(const Argument& argument) {
  if (const std::string* text = std::get_if<std::string>(&argument)) return *text;
  if (const bool* flag = std::get_if<bool>(&argument)) return *flag ? "true" : "false";
  if (const std::int64_t* whole = std::get_if<std::int64_t>(&argument)) return std::to_string(*whole);
  if (const double* fraction = std::get_if<double>(&argument)) {
    // Without a precision, to_chars writes the shortest digits that read back as the same double,
    // at most 24 characters, so the buffer can't overflow.
    char buffer[40];
    return {buffer, std::to_chars(buffer, buffer + sizeof buffer, *fraction).ptr};
  }
  if (argument.index() != 0) Refuse(argument, "a text");
  return {};
}

Ref<SceneObject> ArgumentAsObject(const Argument& argument) {
  if (const Ref<SceneObject>* object = std::get_if<Ref<SceneObject>>(&argument)) return *object;
  if (argument.index() != 0) Refuse(argument, "an object");
  return {};
}

bool Call(Ref<Component> component, std::string_view operation, const Argument& argument) {
  const OperationInfo* const found =
      component ? component->Class().Table().FindOperation(operation) : nullptr;
  if (!found) return false;
  try {
    found->call(component.operator->(), argument);
  } catch (...) {
    LogCaught(component->Object()->Path() + ": " + std::string(component->Class().name) + "." +
              std::string(operation));
  }
  // True means that the operation exists, even if it threw or refused its argument.
  return true;
}

int Send(Ref<SceneObject> object, std::string_view operation, const Argument& argument) {
  if (!object) return 0;
  int called = 0;
  // A component that an earlier call destroyed tests as none by now; it is neither called nor
  // counted.
  for (const auto& component : object->All<Component>()) called += Call(component, operation, argument);
  return called;
}

}  // namespace Velmora
