/*
 * Shows a player's picture and level by switching between the children for the default image, the
 * loaded picture and the Apple image. A fetched, copied or preloaded picture ends in `ShowImage`,
 * which puts it on the plane or falls back to the default. `fetching` holds the one running fetch,
 * and a new request, `Clone` or a return to the default image stops it, so that a late answer
 * can't replace what is shown since. The level takes its own way through `SetPlayerLevel`, which
 * also keeps the number for `Awake` and `Clone`.
 */
#include "game/social/ProfilePicController.h"

#include <fmt/format.h>

#include "engine/draw/gpu/Picture.h"
#include "engine/draw/meshes/Solid.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/web/HttpClient.h"
#include "game/assets/WWWImageGet.h"
#include "game/framework/KQLog.h"
#include "game/net/models/Challenges.h"
#include "game/player/VIPColors.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {
namespace {

constexpr std::string_view DEFAULT_IMAGE = "DefaultImage", IMAGE_PLANE = "ImagePlane";
constexpr std::string_view PLACARD = "LevelPlacard", LEVEL_TEXT = "LevelPlacard/LevelText";

}  // namespace

void ProfilePicController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ProfilePicController::appleImage, &ProfilePicController::loadedImage>();
  table.Operations<&ProfilePicController::ShowDefaultUserImage, &ProfilePicController::ShowAppleLoggedInImage,
                   &ProfilePicController::ShowUserLevel, &ProfilePicController::applyImage,
                   &ProfilePicController::unloadImage>();
}

void ProfilePicController::Awake() {
  Component::Awake();
  // It may have been filled while it was switched off.
  ShowImage(image);
  // The level starts at -1, so a controller that nobody has filled hides its placard here.
  SetPlayerLevel(playerLevel);
}

void ProfilePicController::SetPlayerFacebookInfo(const FacebookUserInfo& user, int level) {
  SetPlayerLevel(level);
  GetProfileImage(user.userId);
}

void ProfilePicController::SetStripFriendInfo(const StripFriend& stripFriend) {
  SetPlayerLevel(stripFriend.level);
  GetProfileImage(stripFriend.facebookId);
}

void ProfilePicController::Clone(Ref<ProfilePicController> from) {
  if (!from) return;
  // A fetch still running would otherwise replace the copied picture when it ends.
  fetching.Stop();
  SetPlayerLevel(from->image ? from->playerLevel : 1);
  ShowImage(from->image);
}

/// Hosted by a manager, so that it goes on while a dialog is hidden.
void ProfilePicController::GetProfileImage(std::int64_t fbId) {
  fetching.Stop();
  fetching = FacebookManager::GetInstance()->StartTask(coFetch(fbId));
}

FrameTask ProfilePicController::coFetch(std::int64_t fbId) {
  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  // There is no time limit: until the player logs in to Facebook the task waits, and the picture
  // shown before stays.
  co_await Until([facebook] { return facebook->IsLoggedIn(); });
  const std::optional<FacebookUserInfo> user = co_await facebook->GetFacebookUser(fbId);
  const std::string url = user ? user->profilePicture.url : "";
  std::shared_ptr<Texture> texture;
  // Without a user or a URL that may be requested, the texture stays null and `ShowImage` falls
  // back to the default. Only a URL that isn't empty is reported, as having no picture is no
  // error.
  if (MayRequest(url)) texture = co_await WWWImageGet::GetInstance()->GetDataForImageURL(url);
  if (!texture && !url.empty()) {
    // The query is cut off for the log: "a/b.png?x=1" becomes "a/b.png". Without a "?" `find`
    // gives `npos`, and the whole URL stays.
    KQLog::LogError(fmt::format("[ProfilePicController] - Error loading user profile image[{}]",
                                url.substr(0, url.find('?'))));
  }
  ShowImage(texture);
}

void ProfilePicController::ShowImage(std::shared_ptr<Texture> texture) {
  const Ref<SolidSprite> plane = Object()->Find<SolidSprite>(IMAGE_PLANE);
  // With no plane to show it on, the picture is dropped too, so `HasProfileImage` agrees with what
  // is seen.
  image = plane ? std::move(texture) : nullptr;
  if (!image) return ShowOnly(Object()->Find(DEFAULT_IMAGE));
  plane->collection = CollectionOf(image);
  plane->face = image->name;
  HideDefaultUserImage();
}

void ProfilePicController::applyImage() {
  if (loadedImage) ShowImage(loadedImage);
}

void ProfilePicController::ShowDefaultUserImage() {
  fetching.Stop();
  ShowImage(nullptr);
}

void ProfilePicController::HideDefaultUserImage() { ShowOnly(Object()->Find(IMAGE_PLANE)); }

void ProfilePicController::ShowAppleLoggedInImage() {
  // Gives up the picture and the fetch first. If the template has no Apple image, the default one
  // stays.
  ShowDefaultUserImage();
  if (appleImage) ShowOnly(appleImage);
}

// Switches one of the three on and the others off. Given null, because the wanted child is
// missing, it switches off those that exist.
void ProfilePicController::ShowOnly(Ref<SceneObject> shown) {
  for (const Ref<SceneObject>& one :
       {Object()->Find(DEFAULT_IMAGE), Object()->Find(IMAGE_PLANE), appleImage}) {
    SetActive(one, one == shown);
  }
}

void ProfilePicController::SetPlayerLevel(int level) {
  playerLevel = level;
  if (const auto text = Object()->Find<RichText>(LEVEL_TEXT)) text->text = std::to_string(level);
  if (const auto placard = Object()->Find<Sprite>(PLACARD))
    placard->color = VIPColors::GetColorForLevel(level);
  // This undoes an earlier `ShowUserLevel(false)` whenever the level is above 0, so whoever wants
  // the placard hidden must say so after setting the level.
  ShowUserLevel(level > 0);
}

void ProfilePicController::ShowUserLevel(bool show) {
  if (const auto placard = Object()->Find(PLACARD)) placard->SetActive(show);
}

bool ProfilePicController::IsUserLevelVisible() const {
  const Ref<SceneObject> placard = Object()->Find(PLACARD);
  return placard && placard->IsActive();
}

}  // namespace Velmora
