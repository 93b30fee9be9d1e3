/*
 * Supplies the Authorization header that names the player, either from a session token or from the
 * device's own id and password. The factory asks the registered creators first and falls back on
 * the device's account. That account's password lives in ProtectedStore under one key, which
 * saving, reading and clearing share. Both providers build their header once, in the constructor,
 * so a new token or password needs a new provider.
 */
#include "game/net/requests/AuthenticationProvider.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/net/NetworkManager.h"
#include "game/net/requests/DeviceProfile.h"

namespace Velmora {
namespace {

constexpr std::string_view PASSWORD_KEY = "user_password";

constexpr KQLog::Category Trace{KQLog::LogFilter::AUTHENTICATION};

std::string StoredPassword() {
  // Earlier versions kept it among the settings.
  KeyValueStore& settings = The<KeyValueStore>();
  if (settings.Has(PASSWORD_KEY)) {
    const std::string old = settings.GetText(PASSWORD_KEY);
    // The old copy is deleted only after the protected store has taken the password. If that write
    // fails the copy stays, and the next call tries the move again; an empty one is dropped
    // without a move.
    if (old.empty() || The<ProtectedStore>().Set(PASSWORD_KEY, old)) {
      settings.Delete(PASSWORD_KEY);
      settings.Save();
    }
  }
  return The<ProtectedStore>().Get(PASSWORD_KEY);
}

}  // namespace

TokenAuthenticationProvider::TokenAuthenticationProvider(std::string_view token)
    : header("Token " + std::string(token)) {
  Trace("TokenAuthenticationProvider created!");
}

void TokenAuthenticationProvider::AddHeaders(HttpHeaders& headers) const {
  Trace("TokenAuthenticationProvider is adding its header.");
  headers.Set("Authorization", header);
}

// This class keeps the token only in the object, so there is nothing stored to delete.
void TokenAuthenticationProvider::ClearSavedCredentials() {
  Trace("TokenAuthenticationProvider is clearing credentials.");
}

void TokenAuthenticationProvider::PlayerAuthenticationFailed() {
  Trace("TokenAuthenticationProvider auth failed.");
}

DeviceAuthenticationProvider::DeviceAuthenticationProvider(std::string_view deviceId,
                                                           std::string_view password)
    : header(AuthenticationUtils::GetAuthorizationHeaderValue("device-" + std::string(deviceId), password)) {
  Trace("DeviceAuthenticationProvider created!");
}

void DeviceAuthenticationProvider::AddHeaders(HttpHeaders& headers) const {
  Trace("DeviceAuthenticationProvider is adding the authentication header.");
  headers.Set("Authorization", header);
}

void DeviceAuthenticationProvider::PlayerAuthenticationFailed() {
  // Cleared before the failure is raised, so that the next start doesn't offer the refused
  // password again.
  ClearCredentials();
  NetworkManager::FatalFailure();
}

std::shared_ptr<DeviceAuthenticationProvider> DeviceAuthenticationProvider::CreateRegistered() {
  const std::string password = StoredPassword();
  if (password.empty()) {
    KQLog::LogWarning(
        "DeviceAuthenticationProvider failed to create a registered provider: No stored password found.");
    return nullptr;
  }
  Trace("DeviceAuthenticationProvider is creating a registered provider.");
  return std::make_shared<DeviceAuthenticationProvider>(AuthenticationUtils::GetDeviceId(), password);
}

void DeviceAuthenticationProvider::SaveCredentials(std::string_view password) {
  if (!The<ProtectedStore>().Set(PASSWORD_KEY, password)) {
    KQLog::LogError("The device's password can't be stored: the next start registers it again.");
  }
}

void DeviceAuthenticationProvider::ClearCredentials() {
  Trace("DeviceAuthenticationProvider is clearing saved credentials");
  The<ProtectedStore>().Delete(PASSWORD_KEY);
  // The settings must be cleared too, or StoredPassword would move an old copy back into the
  // protected store.
  The<KeyValueStore>().Delete(PASSWORD_KEY);
  The<KeyValueStore>().Save();
}

std::shared_ptr<IAuthenticationProvider> AuthenticationProviderFactory::GetRegisteredProvider() const {
  for (const Create& create : providers) {
    // The first creator that gives a provider wins, and later ones aren't called. If none does,
    // the device's account may still answer null.
    if (auto provider = create()) return provider;
  }
  return DeviceAuthenticationProvider::CreateRegistered();
}

}  // namespace Velmora
