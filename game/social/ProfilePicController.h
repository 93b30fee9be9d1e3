#pragma once
#include <cstdint>
#include <memory>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class Texture;
struct FacebookUserInfo;
struct StripFriend;

/// Somebody's picture with his level, as in the template "social/ProfilePicture". Any of its children may be
/// missing: "DefaultImage", "ImagePlane" (a `SolidSprite`, whose shape the picture takes), "LevelPlacard" and
/// "LevelPlacard/LevelText".
class ProfilePicController : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> appleImage;
  /// A picture that the template brings along, for `applyImage`.
  std::shared_ptr<Texture> loadedImage;

  void Awake() override;

  void SetPlayerFacebookInfo(const FacebookUserInfo& user, int level);
  void SetStripFriendInfo(const StripFriend& stripFriend);
  /// Fetches his picture as soon as the player is logged in to Facebook; the last one asked for counts.
  void GetProfileImage(std::int64_t fbId);
  /// Of one without a picture it takes nothing, and shows level 1.
  void Clone(Ref<ProfilePicController> from);
  bool HasProfileImage() const { return image != nullptr; }

  /// Shows `loadedImage`, if there is one.
  void applyImage();
  bool isImageLoaded() const { return loadedImage != nullptr; }
  void unloadImage() { loadedImage = nullptr; }

  void HideDefaultUserImage();
  /// These two give up the picture, and one that is on its way.
  void ShowDefaultUserImage();
  void ShowAppleLoggedInImage();

  int PlayerLevel() const { return playerLevel; }
  /// Below 1 there is no placard.
  void SetPlayerLevel(int level);
  void ShowUserLevel(bool show);
  bool IsUserLevelVisible() const;

 private:
  FrameTask coFetch(std::int64_t fbId);
  void ShowImage(std::shared_ptr<Texture> texture);
  void ShowOnly(Ref<SceneObject> shown);

  std::shared_ptr<Texture> image;
  int playerLevel = -1;
  TaskHandle fetching;
};

}  // namespace Velmora
