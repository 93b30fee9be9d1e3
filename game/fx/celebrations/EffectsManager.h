#pragma once
#include "engine/motion/Tween.h"
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "game/audio/PlayerSwitch.h"
#include "game/framework/Manager.h"
#include "game/fx/celebrations/EffectsControllerBase.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

constexpr PlayerSwitch BACKGROUND_EFFECTS{"PlayerPrefs_BgFxOn"};

/// Where the game asks for effects. Places are in the world; a claim's id is one of the main view, or
/// `NO_CLAIM`, and is settled whatever becomes of the effect.
///
///     const int claim = ViewManager::GetInstance()->GetMainView()->AddLoyaltyClaim(points);
///     EffectsManager::GetInstance()->CreateLoyaltyChipsWithClaim(label->WorldPosition(), claim);
class EffectsManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<EffectsManager> GetInstance() { return Manager::GetInstance<EffectsManager>(); }

  /// The one controller of this class, made when it is first asked for. Games bring their own.
  template <class T>
  Ref<T> Controller() {
    return Controllers()->GetOrAdd<T>();
  }
  /// Cuts celebrations short.
  void ClearAllEffects();
  // It plays on while the game is paused.
  static void ForceTweenPlay(Tween tween) { tween.OnRealTime().Resume(); }
  static FrameTask coForceTweenPlay(Tween tween);

  // Switches
  bool bgFxEnabled() const { return BACKGROUND_EFFECTS.IsOn(); }
  void toggleFx() { BACKGROUND_EFFECTS.Set(!bgFxEnabled()); }
  /// For the slot machines.
  bool shouldShowShroud = true, shouldShowPaylineParticles = true, shouldShowPaylineMesh = true;

  // To the meters
  /// `DooberFlyComplete` is raised when the chips start, and again when they have arrived.
  void SpawnChipDoobersWithClaim(Vector3 position, int claimId);
  /// Settles all chip claims that there are.
  void SpawnChipDoobers(Vector3 position) { SpawnChipDoobersWithClaim(position, NO_CLAIM); }
  // `complete` is called after 3.25 s.
  void CreateLoyaltyChipsWithClaim(Vector3 position, int claimId, Callback<> complete = {});
  void CreateXpIcons(Vector3 position, int claimId, Callback<> complete = {});
  /// The meter's icon spins, and after two seconds the new level shows.
  void CreateXPMeterLevelUpEffect(Ref<SceneObject> xpIcon);

  // Wins. In a free spin only a small one settles its claim.
  FrameTask coAllPaylineWinSmall(std::int64_t totalWin, int claimId, bool playSound = true);
  FrameTask coAllPaylineWinMedium(std::int64_t totalWin, bool isFreeSpin, int claimId, bool playSound = true,
                                  float playLength = 1);
  // These two end when their promotions have.
  FrameTask coAllPaylineWinHuge(std::int64_t totalWin, bool isFreeSpin, int claimId);
  FrameTask coAllPaylineWinEpic(std::int64_t totalWin, bool isFreeSpin, int claimId);

  /// The amount of a table's bonus game, and its chips.
  void ShowHourlyBonusText(std::int64_t totalWin, bool playSound, float playLength);
  void CreateHourlyDoobers(int claimId);
  /// Counts the amounts up in the reward dialog, which adds their claims itself.
  void CreateBonusCelebration(std::int64_t chipWin, std::int64_t loyaltyWin, Callback<> finished = {});
  /// The window at the end of a machine's bonus game. An empty title is the usual one.
  void CreateRurezozuSlotsWinCelebrationTransition(std::int64_t winnings, float yOffset,
                                                   const std::string& title, bool shouldShowShroud,
                                                   int claimId);

  // Small things
  /// A copy of a built-in template; none when there is none.
  Ref<SceneObject> CreateAndAttachEffects(std::string_view path, Ref<SceneObject> parent,
                                          Vector3 offset = {});
  void BounceTargetObject(Ref<SceneObject> object, Vector3 offset, float scale, int layer, float shownTime);
  /// Around a reel that may bring a bonus.
  void CreateAnticipationEffect(bool isWin, std::string_view gameName, Vector3 position, float scale = 1);
  /// For a spin button that has taken a press.
  void PlayEffectWhenSpin(Ref<SceneObject> button);
  /// After four seconds; the button hears of its glow.
  void AddGlowEffectToButton(Ref<SceneObject> button, std::string bundle, std::string path,
                             Callback<Ref<SceneObject>> attached = {});
  void AddParticleEffectToMouse();

 private:
  Ref<SceneObject> Controllers();

  Ref<SceneObject> controllers;
};

}  // namespace Velmora
