/*
 * Each function builds one request with its route and body and hands it back as a ServerCall. All
 * of them use Recovery::None, and the device registration alone goes out without authentication.
 */
#include "game/net/operations/AccountControllers.h"

#include "game/assets/AssetManifest.h"
#include "game/net/models/Account.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {

ServerCall<DeviceAccountCredentials> UsersController::PostDeviceUser(std::string_view deviceId,
                                                                     std::string_view deviceAdId) const {
  // This call brings the credentials themselves, so it can't be authenticated with them. An answer
  // without the password counts as lost.
  return Post({"device"}, Json::Object({{"DeviceAdId", deviceAdId}, {"DeviceId", deviceId}}))
      .With(Recovery::None)
      .MustTell({"Password"})
      .WithoutAuthentication();
}

ServerCall<> UsersController::PutFacebookUser(std::string_view facebookAccessToken) const {
  return Put({"facebook"}, facebookAccessToken).With(Recovery::None);
}

ServerCall<> UsersController::PutAppleUser(std::string_view accessToken) const {
  return Put({"apple"}, accessToken).With(Recovery::None);
}

ServerCall<> LogoutController::Logout() const { return Post().With(Recovery::None); }

ServerCall<AssetManifest> AssetManifestController::GetManifest() const { return Get().With(Recovery::None); }

}  // namespace Velmora
