/*
 * Fills a friend's row with his level and picture, showing the default icon until the picture has
 * been loaded.
 */
#include "game/strip/FriendEntry.h"

#include "engine/text/RichText.h"
#include "game/assets/WWWImageGet.h"
#include "game/framework/KQLog.h"
#include "game/framework/scene/SceneObjectUtils.h"

namespace Velmora {

void FriendEntry::Awake() {
  Component::Awake();
  DisplayTempImage();
}

void FriendEntry::SetVipLevel(int level) {
  Object()->Find<RichText>("VIPIcon/LevelText")->text = std::to_string(level);
}

void FriendEntry::LoadFriendImage(std::string url) {
  DisplayTempImage();
  // An earlier load is stopped, so that a slow answer for the previous friend can't replace the
  // picture of the present one. An empty address leaves the default icon.
  loading.Stop();
  if (!url.empty()) loading = StartTask(coLoad(std::move(url)));
}

FrameTask FriendEntry::coLoad(std::string url) {
  const std::shared_ptr<Texture> picture = co_await WWWImageGet::GetInstance()->GetDataForImageURL(url);
  // Returning here leaves the default icon on, because only ShowPicture(true) below switches it
  // off.
  if (!picture) co_return KQLog::LogError("Error loading friend image[" + url + "]: it can't be had");
  SceneObjectExtensions::SetMaterialTexture(Object()->Find("ImagePlane"), picture);
  ShowPicture(true);
}

void FriendEntry::ShowPicture(bool show) {
  Object()->Find("ImagePlane")->SetActive(show);
  Object()->Find("DefaultFriendIcon")->SetActive(!show);
}

}  // namespace Velmora
