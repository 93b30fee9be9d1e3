/*
 * Plays the phone's native library for the tests: it writes down the calls made to it as text,
 * gives the answers a test has set, and calls listeners back. Objects it hands out forward their
 * calls to Called, which is where the record, the listeners and the answers come together. A test
 * reads the record with Calls and then drives the game through CallBack or Send, so a listener
 * must have been handed over before it can be called.
 */
#include "tests/game/platform/orvane/OrvaneLibrary.h"

#include <fmt/format.h>
#include <functional>
#include <future>

#include "engine/scene/Message.h"
#include "engine/scene/Scene.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"

namespace Velmora {
namespace {

constexpr const char* DOMAINS[] = {"ads",      "attribution",   "auth",    "coupon",
                                   "customer", "eCommerce",     "game",    "identity",
                                   "Aurelle",  "notifications", "rewards", "packageManagement"};

/// So that its kind shows: 1, 1L, 1f, 1d, '1'; a listener by its interface.
struct Written {
  std::string operator()(std::monostate) const { return "null"; }
  std::string operator()(bool flag) const { return flag ? "true" : "false"; }
  std::string operator()(std::int32_t number) const { return fmt::format("{}", number); }
  std::string operator()(std::int64_t number) const { return fmt::format("{}L", number); }
  std::string operator()(float number) const { return fmt::format("{}f", number); }
  std::string operator()(double number) const { return fmt::format("{}d", number); }
  std::string operator()(const std::string& text) const { return "'" + text + "'"; }
  std::string operator()(const NativeRef& object) const {
    return std::string(object->Interface().empty() ? "object" : object->Interface());
  }
};

// Turns a call on a handed-out object into a call of the function in `to`.
struct Forwarding : NativeObject {
  std::function<NativeValue(std::string_view, const NativeValues&)> to;
  NativeValue Call(std::string_view method, const NativeValues& arguments) override {
    return to(method, arguments);
  }
};

}  // namespace

// The World owns the library, so the reference is good only as long as that World keeps it.
OrvaneLibrary& OrvaneLibrary::Install() {
  auto& library =
      static_cast<OrvaneLibrary&>(World::Get().Provide<NativeRuntime>(std::make_unique<OrvaneLibrary>()));
  // Asking for "game" gives an object whose calls are noted as "game.method".
  for (const char* domain : DOMAINS) library.answers[domain] = library.Object(domain);
  return library;
}

// The proxy's object has no name, so its methods are noted without a prefix; another class gives
// null.
NativeRef OrvaneLibrary::Class(std::string_view name) {
  return name.ends_with(".OrvaneEngineProxy") ? Object("") : nullptr;
}

// Only the part after the last dot is kept, so a class ending in ".Integer" is noted as "new
// Integer".
NativeRef OrvaneLibrary::New(std::string_view className, const NativeValues& arguments) {
  const std::string name(Split(className, ".").back());
  Called("new " + name, arguments);
  return Object(name);
}

NativeRef OrvaneLibrary::Object(std::string name) {
  const auto object = std::make_shared<Forwarding>();
  // The function holds a plain pointer to the library, so the object must not be called once the
  // library is gone.
  object->to = [this, prefix = name.empty() ? name : name + "."](std::string_view method,
                                                                 const NativeValues& arguments) {
    return Called(prefix + std::string(method), arguments);
  };
  return object;
}

NativeValue OrvaneLibrary::Called(const std::string& call, const NativeValues& arguments) {
  std::vector<std::string> written;
  // Only the listeners of the latest call are kept; a repeated call drops the earlier ones.
  listeners[call].clear();
  for (const NativeValue& argument : arguments) {
    written.push_back(std::visit(Written(), argument));
    if (const NativeRef listener = NativeAs<NativeRef>(argument)) listeners[call].push_back(listener);
  }
  calls += fmt::format("{}{}({})", calls.empty() ? "" : " ", call, Join(written, ", "));
  // Without a set answer, operator[] stores and returns a default NativeValue.
  return answers[call];
}

NativeValue OrvaneLibrary::CallBack(const std::string& call, std::string_view method,
                                    const NativeValues& arguments, std::size_t place) {
  // Throws std::out_of_range if the call was not made or handed over too few listeners.
  const NativeRef listener = listeners.at(call).at(place);
  // The listener runs on another thread while this one waits, so the captured references stay
  // valid and an exception comes back through get.
  return std::async(std::launch::async, [&] { return listener->Call(method, arguments); }).get();
}

void OrvaneLibrary::Activate() {
  // Both answers are set before the message goes out, so a handler that asks at once already finds
  // them.
  answers["isInitialized"] = true;
  answers["getCurrentUserCredentials"] = R"({"identities": [{"6": "mara@example.com"}]})";
  Send("ActivationOnSuccess", "{}");
}

void OrvaneLibrary::Send(std::string_view message, const std::string& json) {
  Velmora::Send(The<Scene>().Find("OrvaneInternalCallbackObject"), message, json);
}

}  // namespace Velmora
