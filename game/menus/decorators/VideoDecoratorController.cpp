/*
 * Loads a video template and gives its player either a clip from a bundle or a downloaded file.
 * Preparation ends in the player's error display when neither can be had, so the card becomes
 * Ready all the same. Later player errors start the fetch and the preparation again, on the same
 * player.
 */
#include "game/menus/decorators/VideoDecoratorController.h"

#include "engine/assets/Bundle.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/ui/VideoPlayerController.h"

namespace Velmora {

void VideoDecoratorController::Build() {
  SetState(DecoratorState::Initialized);
  StartLoading(coLoad());
}

FrameTask VideoDecoratorController::coLoad() {
  BeginLoad();
  // Requested before the template is loaded, so that the download needn't wait for it;
  // coPrepareVideoPlayer waits for its outcome.
  DecoratorAs<VideoDecorator>().FetchFile();
  const Ref<SceneObject> holder = co_await coLoadTemplate();
  if (holder) {
    holder->SetActive(false);
    // The holder has just been switched off, so the search has to include inactive objects.
    player = holder->FirstBelow<VideoPlayerController>(Inactive::Include);
    if (!player) KQLog::LogError("The template of the video " + holder->name + " has no player");
  }
  if (player) {
    // Subscribed before the preparation, so that an error raised during it is heard too.
    player->ErrorOccurred.Subscribe(*this, [this] { StartLoading(coFetchAgain()); });
    co_await coPrepareVideoPlayer();
  }
  EndLoad(player ? holder : nullptr);
  SetState(DecoratorState::Ready);
}

FrameTask VideoDecoratorController::coPrepareVideoPlayer() {
  const VideoDecorator& video = DecoratorAs<VideoDecorator>();
  const AssetLoadInfo& file = video.androidVideoFile;
  if (file.type == AssetLoaderType::AssetBundle) {
    const auto clip = co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<TextAsset>(
        file.bundle, file.path, {.forceBundleLoad = true});
    co_return clip ? player->InitWithVideoClip(clip) : player->InitWithError();
  }
  co_await Until([&video] { return video.IsFileSettled(); });
  const bool isHere = file.type == AssetLoaderType::LiteConfig && !video.errorRetrievingVideo;
  isHere ? player->InitWithVideoURL(video.GetLocalSavePath()) : player->InitWithError();
}

FrameTask VideoDecoratorController::coFetchAgain() {
  VideoDecorator& video = DecoratorAs<VideoDecorator>();
  // Only a downloaded file is worth fetching anew; a bundled clip keeps its error display.
  if (video.androidVideoFile.type != AssetLoaderType::LiteConfig) co_return;
  video.VideoErrorEncountered();
  co_await coPrepareVideoPlayer();
}

}  // namespace Velmora
