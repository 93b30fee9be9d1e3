#pragma once
#include <functional>
#include <map>

#include "engine/device/NativeRuntime.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/MainThreadQueue.h"

namespace Velmora::Orvane {

/// Who wants to know how an operation has ended. Either may be missing.
template <class Failure, class... Result>
struct Outcome {
  Callback<Result...> OnSuccess;
  Callback<Failure> OnFailure;
};

/// A kind of listener, as it is called here and over there.
struct ProxyRow {
  const char *name, *listener;
  const char *nativeInterface, *onSuccess = "OnSuccess", *onFailure = "OnFailure";
  /// How the line about a missing `OnSuccess` ends.
  const char* successEnding = "..";
};

/// A listener of the game's in the form that the library calls: by method name, and on any thread. A call for
/// which the game has given no function is logged.
class Proxy : public NativeObject {
 public:
  explicit Proxy(const ProxyRow& row) : row(row) {}

  /// The callback is called on the main thread, with each argument as its reader makes it.
  template <class... Values, class... Readers>
  Proxy& Pass(const char* method, const char* ownName, Callback<Values...> callback, Readers... read) {
    if (!callback) return Missing(method, ownName, {});
    const auto pass = FromAnyThread([=](NativeValues arguments) {
      arguments.resize(sizeof...(Readers));
      [&]<std::size_t... place>(std::index_sequence<place...>) {
        callback(read(arguments[place])...);
      }(std::index_sequence_for<Readers...>());
    });
    return Add(method, [pass](const NativeValues& arguments) { return pass(arguments), NativeValue(); });
  }
  Proxy& Success(const auto& callback, auto... read) {
    return Pass(row.onSuccess, "OnSuccess", callback, read...);
  }
  Proxy& Failure(const auto& callback, auto... read) {
    return Pass(row.onFailure, "OnFailure", callback, read...);
  }

  /// For a method whose result the library waits for: `answer` runs on the library's thread, and is given the
  /// first argument.
  Proxy& Answer(const char* method, const char* ownName, bool isProvided, NativeValue otherwise,
                std::function<NativeValue(const NativeValue&)> answer);
  /// From now on this method does nothing at all when its first argument is none.
  Proxy& IgnoreNone(const char* method);

  NativeRef Made() { return std::make_shared<Proxy>(std::move(*this)); }
  NativeValue Call(std::string_view method, const NativeValues& arguments) override;
  std::string_view Interface() const override { return row.nativeInterface; }

 private:
  using Method = std::function<NativeValue(const NativeValues&)>;
  Proxy& Add(const char* method, Method run);
  Proxy& Missing(const char* method, const char* ownName, NativeValue result);

  ProxyRow row;
  std::map<std::string, Method, std::less<>> methods;
};

/// The proxy of an operation that succeeds or fails.
template <class Failure, class... Result>
NativeRef Wrap(const ProxyRow& row, const Outcome<Failure, Result...>& then, auto readFailure,
               auto... readResult) {
  return Proxy(row).Success(then.OnSuccess, readResult...).Failure(then.OnFailure, readFailure).Made();
}

}  // namespace Velmora::Orvane
