#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

class HttpHeaders;

/// Puts the player's identity on requests.
class IAuthenticationProvider {
 public:
  virtual ~IAuthenticationProvider() = default;
  /// Without them it need not be tried.
  virtual bool HasCredentials() const { return true; }
  /// Adds "Authorization".
  virtual void AddHeaders(HttpHeaders& headers) const = 0;
  virtual void ClearSavedCredentials() {}
  /// A session has begun under this identity.
  virtual void PlayerAuthenticated() {}
  /// None can: it sees to it that the player is told, and how he goes on.
  virtual void PlayerAuthenticationFailed() {}

  /// Who is tried next when the server doesn't know this one.
  std::shared_ptr<IAuthenticationProvider> otherwise;
};

/// The session's token, from the start-up answer on.
class TokenAuthenticationProvider : public IAuthenticationProvider {
 public:
  explicit TokenAuthenticationProvider(std::string_view token);
  void AddHeaders(HttpHeaders& headers) const override;
  void ClearSavedCredentials() override;
  void PlayerAuthenticationFailed() override;

 private:
  std::string header;
};

/// The account that the device itself has: its id, and the password that the server gave it once.
class DeviceAuthenticationProvider : public IAuthenticationProvider {
 public:
  /// None until the device is registered.
  static std::shared_ptr<DeviceAuthenticationProvider> CreateRegistered();
  static void SaveCredentials(std::string_view password);
  /// At the next connection the device registers anew.
  static void ClearCredentials();

  DeviceAuthenticationProvider(std::string_view deviceId, std::string_view password);
  void AddHeaders(HttpHeaders& headers) const override;
  void ClearSavedCredentials() override { ClearCredentials(); }
  void PlayerAuthenticationFailed() override;

 private:
  std::string header;
};

/// Finds the identity with which a connection begins: `The<AuthenticationProviderFactory>()`.
class AuthenticationProviderFactory {
 public:
  /// Answers a provider when the player has such an identity.
  using Create = std::function<std::shared_ptr<IAuthenticationProvider>()>;

  /// Identities are asked for in this order, and after them the device's own account.
  void RegisterProvider(Create createRegistered) { providers.push_back(std::move(createRegistered)); }
  std::shared_ptr<IAuthenticationProvider> GetRegisteredProvider() const;

 private:
  std::vector<Create> providers;
};

}  // namespace Velmora
