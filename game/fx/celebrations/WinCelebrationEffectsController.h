#pragma once
#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "game/fx/celebrations/EffectsControllerBase.h"
#include "game/fx/celebrations/flights/MeterClaim.h"

namespace Velmora {

/// Celebrates wins of chips, from small to epic, and sends them to their meter. `EffectsManager` tells what
/// each is. A celebration whose template is missing takes the same time and settles the same claim.
class WinCelebrationEffectsController : public EffectsControllerBase {
 public:
  static void Describe(ClassTable& table) { EffectsControllerBase::Describe(table); }

  FrameTask coShowSmallWin(std::int64_t totalWin, int claimId, bool playSound);
  FrameTask coShowMediumWin(std::int64_t totalWin, bool isFreeSpin, int claimId, bool playSound,
                            float playLength);
  FrameTask coShowHugeWin(std::int64_t totalWin, bool isFreeSpin, int claimId);
  FrameTask coShowEpicWin(std::int64_t totalWin, bool isFreeSpin, int claimId);
  FrameTask coShowHourlyBonusText(std::int64_t totalWin, bool playSound, float playLength);
  FrameTask coCreateHourlyDoobers(int claimId);
  FrameTask coSpawnBonusCelebrationCoins(std::int64_t chipWin, std::int64_t loyaltyWin, Callback<> finished);
  void CreateSlotsWinCelebrationTransitionForRurezozu(std::int64_t winnings, float yOffset,
                                                      const std::string& title, bool shouldShowShroud,
                                                      int claimId);
  /// A fountain of so many coins a second, doobers, and the window that counts up. Without a title it has
  /// that of its rate.
  void SpawnCelebrationCoins(float rate, std::int64_t chipWin, float yOffset, const std::string& title,
                             int claimId);
  /// Rockets from six places along the lower edge, moved by so much.
  void CreateFireworks(Vector3 translation = {});

  /// As doobers settle it: `NO_CLAIM` means all that are pending. A win has its own sound meanwhile.
  static MeterClaim DooberClaim(int claimId, bool playSound = false);
  /// Raises `DooberFlyComplete` now, and when what starts now has arrived.
  static void TellOfDoober();
  /// The claim is settled when the first chips arrive.
  void SpawnChipDoobersAfter(const std::vector<float>& startDelays, MeterClaim claim);
  void SpawnChipDoobers(int count, MeterClaim claim) {
    SpawnChipDoobersAfter(std::vector<float>(count), std::move(claim));
  }

  /// Also stops what is being celebrated.
  void ClearEffects() override;
  bool IsClearedWithAll() const override { return true; }

 private:
  struct LargeWin;
  FrameTask coShowLargeWin(LargeWin size, std::int64_t totalWin, bool isFreeSpin, int claimId);
  void EndFireworks();

  struct Show {
    Ref<SceneObject> burst, text;
  };
  Show Place(std::string_view burst, std::string_view text, std::int64_t totalWin, float textDepth = 0);
  Show Register(Show show) { return {AddObjToClearList(show.burst), AddObjToClearList(show.text)}; }
  Ref<SceneObject> NewFloor();
  Ref<SceneObject> NewChips(std::string_view name, float rate);

  /// On the main view, not on the page.
  Ref<SceneObject> fireworks;
};

}  // namespace Velmora
