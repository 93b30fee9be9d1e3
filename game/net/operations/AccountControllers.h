#pragma once
#include "game/net/requests/ApiController.h"
#include "game/net/requests/ServerCall.h"

namespace Velmora {

struct AssetManifest;
struct DeviceAccountCredentials;

/// Where accounts are made, and given to social identities.
class UsersController : public ApiController {
 public:
  using ApiController::ApiController;

  ServerCall<DeviceAccountCredentials> PostDeviceUser(std::string_view deviceId,
                                                      std::string_view deviceAdId) const;
  ServerCall<> PutFacebookUser(std::string_view facebookAccessToken) const;
  ServerCall<> PutAppleUser(std::string_view accessToken) const;
};

/// Where a session is ended. The game doesn't use it yet.
class LogoutController : public ApiController {
 public:
  using ApiController::ApiController;

  ServerCall<> Logout() const;
};

/// The content's table of contents, where the game's own server has it. The game doesn't use it yet.
class AssetManifestController : public ApiController {
 public:
  using ApiController::ApiController;

  const std::string& Path() const { return BasePath(); }
  /// Without an address only the built-in one counts.
  bool IsLocal() const { return Path().empty(); }
  ServerCall<AssetManifest> GetManifest() const;
};

}  // namespace Velmora
