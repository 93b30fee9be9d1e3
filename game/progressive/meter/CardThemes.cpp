/*
 * Puts a jackpot's art on menu cards. Load notes the key and starts a task in place of the one
 * before; after a wait the task fetches the art and passes it to the subclass's Show. Cards for
 * the fullest jackpot load anew when the jackpot values change.
 */
#include "game/progressive/meter/CardThemes.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "game/events/EventManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/JackpotLook.h"

namespace Velmora {

void JackpotCardArt::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&JackpotCardArt::gameId, &JackpotCardArt::dynamicType>();
}

void JackpotCardArt::Awake() {
  Component::Awake();
  if (!gameId.empty()) Load(gameId);
  if (dynamicType != dynamicTypes::eHighestJackpotValue) return;
  // Replaces the load of a fixed key just begun, if a fullest jackpot is known already.
  OnJackpotValueUpdated();
  EventManager::SetJackpotValueUpdated.Subscribe(*this, &JackpotCardArt::OnJackpotValueUpdated);
}

void JackpotCardArt::OnJackpotValueUpdated() {
  std::string fullest = BlackjackProgressiveController::GetInstance()->getMaximumProgressiveValue();
  // While none is known the card keeps what it has.
  if (!fullest.empty()) Load(std::move(fullest));
}

void JackpotCardArt::Load(std::string jackpotKey) {
  gameId = std::move(jackpotKey);
  // There it goes on while the card is out of sight.
  BlackjackProgressiveController::GetInstance()->ReplaceTask(loading, coLoad());
}

FrameTask JackpotCardArt::coLoad() {
  co_await GameSeconds(1);
  // The key is read after the wait. Without art Show is not called and the card stays as it is.
  if (const auto art = co_await JackpotLook::coLoadArt(gameId, SecondsAfterLevel())) Show(*art);
}

void ThemeAssetDynamic::LoadProgressiveTheme(std::string jackpotKey) {
  // The card may be switched off until it is given a theme.
  Object()->SetActive(true);
  Load(std::move(jackpotKey));
}

void ThemeAssetDynamic::Show(const ProgressiveGameData& art) {
  const Ref<Sprite> base = Object()->Get<Sprite>();
  const auto& level = art.jackpotLevel;
  if (!base || !level) return;
  // Colour and letter belong to the level, so they are set only when it changes. The pieces and
  // the logo below differ from game to game and are set each time.
  if (std::exchange(previousProgressiveLevel, level) != level) {
    JackpotLook::Tint(base, level->CardColor);
    if (const Ref<SceneObject> holder = Object()->Find("PlaceholderJ"); holder && level->JTexGamesMenu)
      JackpotLook::PutPicture(holder, "J", level->JTexGamesMenu, level->JTexGamesMenuOffset);
  }
  if (const Ref<Sprite> pieces = Object()->Find<Sprite>("JackpotColorPieces")) pieces->color = art.colorTop;
  if (const Ref<SceneObject> holder = Object()->Find("Logo"); holder && level->JTexGamesMenu)
    JackpotLook::PutPicture(holder, "Logo", art.LogoTexture, art.LogoOffSet, art.LogoScale);
}

void SetGameLogoDynamic::Show(const ProgressiveGameData& art) {
  JackpotLook::PutGameLogo(Object(), art.LogoTexture, art.LogoOffSet, art.LogoScale);
}

}  // namespace Velmora
