/*
 * Loads and copies prefabs of one machine's bundle, slides signs in and out, plays its sounds, and
 * ends a bonus game with a celebration and a report. The hi-lo and the match game both build on
 * these functions, which keep no state of their own. What is loaded hangs below the scenery or
 * another given parent.
 */
#include "game/slots/bonus/RurezozuBonus.h"

#include <stdexcept>

#include "engine/draw/sprites/Sprite.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/player/BlackjackGameManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora::RurezozuBonus {
namespace {

constexpr std::string_view GAME = CommonConfig::GAME_RUREZOZU;

std::string Bundle() { return BlackJackConfig::GetBundleForGame(GAME); }

}  // namespace

Task<Ref<SceneObject>> coAdd(std::string path, Ref<SceneObject> parent, Vector3 position) {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(Bundle(), path);
  // The parent is tested only after the wait, since it may be destroyed while the template loads.
  co_return parent ? Copy(source, {.parent = parent, .position = position}) : nullptr;
}

Task<Ref<SceneObject>> coAddScenery(std::string path, Ref<SceneObject> parent) {
  const Ref<SceneObject> scenery = co_await coAdd(path, parent);
  if (!scenery) throw std::runtime_error("A bonus game can't be played without " + path);
  // The ambient effect is optional, unlike the scenery: without it the game goes on.
  const Ref<SceneObject> ambient = co_await coAdd("prefabs/Slots/MPF/AmbientFF", scenery, {0, -100, 0});
  if (ambient) Destroy(ambient->Find("TumbleWeed1"));
  co_return scenery;
}

void Play(SoundList sound, bool loop) {
  SoundManager::GetInstance()->playSoundEffect(Bundle(), sound, {.volume = 0.5f, .loop = loop});
}

void StopLoop(SoundList sound) { SoundManager::GetInstance()->stopLoopingSoundEffect(sound); }

Tween Slide(Ref<SceneObject> sign, float y, float seconds, Ease ease) {
  // A sign that slid away earlier is inactive, so it is switched on before it moves. At the end it
  // stays on only within 1100 of the middle: -670 leaves it active, -1100 switches it off.
  sign->SetActive(true);
  return MoveTo(sign, {0, y, sign->LocalPosition().z}, seconds, ease).Then([=] {
    sign->SetActive(std::abs(y) < OUT_OF_SIGHT_Y);
  });
}

FrameTask coCelebrate(Ref<SceneObject> scenery, int winnings, bool withFireworks) {
  if (withFireworks) co_await coAdd("Prefabs/WinningFireworksFF", scenery, {0, 0, -51});
  const Ref<SceneObject> shroud = co_await coAdd("Prefabs/Shroud", scenery, {0, 0, -50});
  if (shroud) FadeTo(shroud->Get<Sprite>(), 0.5f, 0.3f);
  // Nothing here waits for the count to finish; the callers allow seconds of their own for it.
  EffectsManager::GetInstance()->CreateRurezozuSlotsWinCelebrationTransition(
      winnings, 0, "", false, ViewManager::GetInstance()->GetMainView()->AddChipClaim(winnings));
}

void ReportPayout(CommonConfig::CommonGameTypes game, int winnings) {
  BlackjackGameManager::GetInstance()->lastBonusGameWinnings = winnings;
  UniversalAnalyticsManager::LogEvent(TrackingCommon::BonusPayout,
                                      {{"st1", "Games"},
                                       {"st2", std::string(GAME)},
                                       {"st3", CommonConfig::GetGameName(GAME, game)},
                                       {"n", "paid"},
                                       {"v", std::to_string(winnings)}});
}

}  // namespace Velmora::RurezozuBonus
