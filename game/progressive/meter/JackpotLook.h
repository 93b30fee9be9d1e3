#pragma once
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/audio/SoundManager.h"
#include "game/progressive/ProgressiveArt.h"

namespace Velmora {

class Sprite;

/// How meter, celebration and cards take on the art of a jackpot.
struct JackpotLook {
  enum class Letters { Plain, Bold };

  /// With its level's, if that can be had. None for a jackpot that has no art. It waits so long only when it
  /// had to fetch the level.
  static Task<std::shared_ptr<ProgressiveGameData>> coLoadArt(std::string jackpotKey,
                                                              float secondsAfterLevel = 0);

  /// Of a grey drawing, which keeps its lights and shades.
  static void Tint(Ref<Sprite> sprite, Color color);
  /// The body has the sprites "LeftEdge" and "RightEdge" below it, and `letters` those from "J" to "T".
  static void DressBanner(Ref<Sprite> body, Ref<SceneObject> letters, const ProgressiveLevelData& level,
                          Letters weight);
  /// Below `holder`, in the place of an earlier one of that name. None without a texture.
  static Ref<Sprite> PutPicture(Ref<SceneObject> holder, std::string name, std::shared_ptr<Texture> texture,
                                Vector3 offset, Vector3 scale = Vector3::One());
  /// The same as "GameLogo", at half its size.
  static Ref<Sprite> PutGameLogo(Ref<SceneObject> holder, std::shared_ptr<Texture> texture, Vector3 offset,
                                 Vector3 scale);

  static void Play(SoundList sound);
};

}  // namespace Velmora
