#pragma once
#include <functional>
#include <map>

#include "engine/device/NativeRuntime.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/MainThreadQueue.h"

namespace Velmora::Orvane {

/// "Orvane::Class::message" in the log.
void Log(std::string_view className, std::string_view message);

/// Who wants to know how an operation has ended. Either may be missing.
template <class Failure, class... Result>
struct Outcome {
  Callback<Result...> OnSuccess;
  Callback<Failure> OnFailure;
};

/// A listener of the game's in the form that the library calls: by method name, and on any thread.
class Proxy : public NativeObject {
 public:
  /// For the log: the game's name for this kind of listener.
  explicit Proxy(std::string listenerName) : listenerName(std::move(listenerName)) {}

  /// The callback is called on the main thread, with each argument as its reader makes it.
  template <class... Values, class... Readers>
  Proxy& Pass(const std::string& method, Callback<Values...> callback, Readers... read) {
    return Answer(method, [pass = FromAnyThread([=, listener = listenerName](NativeValues arguments) {
                             if (!callback) return LogMissing(listener, method);
                             arguments.resize(sizeof...(Readers));
                             [&]<std::size_t... place>(std::index_sequence<place...>) {
                               callback(read(arguments[place])...);
                             }(std::index_sequence_for<Readers...>());
                           })](const NativeValues& arguments) { return pass(arguments), NativeValue(); });
  }
  /// For a method whose result the library waits for: it runs on the library's thread.
  Proxy& Answer(const std::string& method, std::function<NativeValue(const NativeValues&)> answer);

  NativeRef Made() { return std::make_shared<Proxy>(std::move(*this)); }
  NativeValue Call(std::string_view method, const NativeValues& arguments) override;

 private:
  static void LogMissing(std::string_view listener, std::string_view method);

  std::string listenerName;
  std::map<std::string, std::function<NativeValue(const NativeValues&)>, std::less<>> methods;
};

}  // namespace Velmora::Orvane
