#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/Decimal.h"

namespace Velmora {

class MainView;
class RollUpRichTextField;
class XPMeter;

/// The header bar: it keeps its three meters in step with the player's balances, and hands them to the main
/// view, where rewards are claimed.
class HudMeters : public Component {
 public:
  static void Describe(ClassTable& table);
  /// None before the main view has built it.
  static Ref<HudMeters> Find();

  Ref<RollUpRichTextField> chipsRollUp, loyaltyRollUp;
  Ref<SceneObject> chipIcon, loyaltyIcon;
  Ref<XPMeter> xpMeter;

  void Awake() override;
  void Update() override;

 private:
  void UpdateAll();
  void ResetMeters();
  void ShowChipsAndLoyalty();
  void OnRollUpChip(bool rollup, bool playSound);
  void OnSpendChips(int amount);
  void OnRollUpLoyalty();
  void OnBalancesUpdate();
  FrameTask coCatchUp();
  void OnUpdateXPDisplay();
  void OnClaimXp(int claimId);

  Ref<MainView> view;
  TaskHandle catchingUp;
  /// While the experience is this, or this is 0, its meter makes no fuss.
  Decimal lastXP;
  int chipsCameBack = 0;
};

}  // namespace Velmora
