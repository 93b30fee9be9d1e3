#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

/// A friend's row in a list. Below it: "VIPIcon/LevelText", and "DefaultFriendIcon" until "ImagePlane" has
/// his picture.
class FriendEntry : public Component {
 public:
  void SetVipLevel(int level);
  void LoadFriendImage(std::string url);
  void DisplayTempImage() { ShowPicture(false); }

  void Awake() override;

 private:
  FrameTask coLoad(std::string url);
  void ShowPicture(bool show);

  TaskHandle loading;
};

}  // namespace Velmora
