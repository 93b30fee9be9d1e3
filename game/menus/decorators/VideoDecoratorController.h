#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

class VideoPlayerController;

/// A video in its player. One that can't be had shows the player's error display, and counts as loaded.
class VideoDecoratorController : public DecoratorLoader {
 public:
  static void Describe(ClassTable& table) { DecoratorLoader::Describe(table); }

 private:
  void Build() override;
  FrameTask coLoad();
  FrameTask coPrepareVideoPlayer();
  FrameTask coFetchAgain();

  Ref<VideoPlayerController> player;
};

}  // namespace Velmora
