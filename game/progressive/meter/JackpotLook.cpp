/*
 * Loads the art of a jackpot and puts it on sprites. The art asset comes first, then the
 * progressive controller is asked for its level, whose colours and textures DressBanner spreads
 * over a banner's body, edges and letters. Logos go through PutGameLogo to PutPicture, which makes
 * a new sprite below a holder. Nothing is kept here, so callers hold on to the art and the sprites
 * themselves.
 */
#include "game/progressive/meter/JackpotLook.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/progressive/BlackjackProgressiveController.h"

namespace Velmora {
namespace {

using Level = ProgressiveLevelData;

// Pairs each letter sprite's name with its two textures in a level, by member pointer, so that one
// loop can dress all seven.
constexpr struct {
  const char* name;
  std::shared_ptr<Texture> Level::*plain, Level::*bold;
} LETTERS[] = {{"J", &Level::JTex, &Level::JTexBold}, {"A", &Level::ATex, &Level::ATexBold},
               {"C", &Level::CTex, &Level::CTexBold}, {"K", &Level::KTex, &Level::KTexBold},
               {"P", &Level::PTex, &Level::PTexBold}, {"O", &Level::OTex, &Level::OTexBold},
               {"T", &Level::TTex, &Level::TTexBold}};

// If either is missing the sprite keeps the texture it has, so a level with only some of its
// textures still leaves a whole banner.
void Exchange(Ref<Sprite> sprite, const std::shared_ptr<Texture>& texture) {
  if (sprite && texture) sprite->OwnMaterial()->texture = texture;
}

}  // namespace

Task<std::shared_ptr<ProgressiveGameData>> JackpotLook::coLoadArt(std::string jackpotKey,
                                                                  float secondsAfterLevel) {
  const auto art = co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<ProgressiveGameData>(
      "_menus/_progressive/" + jackpotKey, "progressivegamedata",
      {.forceBundleLoad = true, .persistent = true});
  if (!art) co_return nullptr;
  // Noted before the load, since afterwards a level just fetched looks the same as one that was
  // there already.
  const bool hadLevel = bool(art->jackpotLevel);
  co_await BlackjackProgressiveController::GetInstance()->LoadProgressiveData(art);
  if (!hadLevel && secondsAfterLevel > 0) co_await GameSeconds(secondsAfterLevel);
  co_return art;
}

void JackpotLook::Tint(Ref<Sprite> sprite, Color color) {
  sprite->OwnMaterial()->shader = "Custom/OverlayBlend";
  sprite->overrides.Set("_Color", color);
}

void JackpotLook::DressBanner(Ref<Sprite> body, Ref<SceneObject> letters, const Level& level,
                              Letters weight) {
  Tint(body, level.BannerColor);
  for (const char* edge : {"LeftEdge", "RightEdge"})
    Exchange(body->Object()->Find<Sprite>(edge), level.EdgeTexture);
  for (const auto& [name, plain, bold] : LETTERS)
    Exchange(letters->Find<Sprite>(name), level.*(weight == Letters::Bold ? bold : plain));
}

Ref<Sprite> JackpotLook::PutPicture(Ref<SceneObject> holder, std::string name,
                                    std::shared_ptr<Texture> texture, Vector3 offset, Vector3 scale) {
  // The earlier picture goes first, and is gone even when no new sprite can be made.
  Destroy(holder->Find(name));
  const Ref<Sprite> sprite = DynamicSpriteManager::CreateSpriteFromTexture(
      std::move(texture), {std::move(name), holder, offset + Vector3(0, 0, -10)});
  if (!sprite) return nullptr;
  sprite->Object()->layer = holder->layer;
  sprite->Object()->SetLocalScale(scale);
  return sprite;
}

Ref<Sprite> JackpotLook::PutGameLogo(Ref<SceneObject> holder, std::shared_ptr<Texture> texture,
                                     Vector3 offset, Vector3 scale) {
  // PutPicture adds its -10 in z after this halving, so that step stays whole.
  return PutPicture(holder, "GameLogo", std::move(texture), offset * 0.5f, scale * 0.5f);
}

void JackpotLook::Play(SoundList sound) { PlayMainSound(sound, 0.5f); }

}  // namespace Velmora
