#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace Velmora {

class ModelTable;

/// What is kept of a sign-in with Apple.
struct AppleLoginInfo {
  std::string userId, jwt, fallbackToken, firstName, lastName, email;
  void Describe(ModelTable& table);
};

/// What is kept of a sign-in with Facebook.
struct FacebookLoginInfo {
  std::int64_t userId = 0;
  void Describe(ModelTable& table);
};

/// All that the device keeps of who is signed in. Only earlier versions have left both identities behind.
struct AuthData {
  std::int64_t version = 1;
  std::optional<AppleLoginInfo> apple;
  std::optional<FacebookLoginInfo> facebook;
  /// The server has been asked to give it the device's account, and nobody knows yet whether it has.
  bool isLinking = false;
  void Describe(ModelTable& table);
};

/// Keeps the record between runs: ids among the settings; tokens, names and the address in the protected
/// store.
struct AuthStore {
  /// An empty one when there is none that can be read.
  static AuthData Load();
  /// A failure is logged.
  static bool Save(const AuthData& data);
};

}  // namespace Velmora
