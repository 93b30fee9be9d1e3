#pragma once
#include <memory>

#include "game/hud/accumulators/BaseAccumulator.h"

namespace Velmora {

class GameSidebarController;
struct LoyaltyAccumulator;
class ParticleSystem;

/// A coin that fills from below, with sparkles along its level.
class AccumulatorCoin : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Initialize();
  float CoinFill() const { return currentCoinFill; }
  void SetCoinFill(float newFill);
  /// At its own pace.
  Tween FillCoinTo(float newFill);
  Tween CoinFillInTime(float newFill, float duration);
  void ToggleParticles(bool isEnabled);

 private:
  Ref<Sprite> coinFull;
  Ref<SceneObject> fillEffect;
  Ref<ParticleSystem> fillParticles;
  float currentCoinFill = 0;
};

/// How near play has brought the next loyalty points: wagers fill the coin, each full coin moves the bar in
/// the tray, and a full bar pays. Locked while the server gives no points.
class LoyaltyBarAccumulator : public BaseAccumulator {
 public:
  using Model = std::shared_ptr<const LoyaltyAccumulator>;
  static void Describe(ClassTable& table);

  Ref<SceneObject> LockIcon, LoyaltyUnavailableTooltip;

  /// The icon has an `AccumulatorCoin`.
  void Initialize(Ref<SceneObject> accumIconTemplate, Ref<SceneObject> meterEffect) override;
  void SetIconScale(Vector2) override {}

  // Without a model these two do nothing.
  /// Shown at once.
  void Setup(Model model, bool isLoyaltyAvailable);
  /// Shows what an answer of the server has changed, and lets an award fly to its meter.
  FrameTask HandleLoyaltyAccumulation(Model model, bool isLoyaltyAvailable);
  void SetLoyaltyAvailability(bool available);
  float BarFill() const { return currentBarFill; }

 protected:
  void TrayMoves(bool opening) override;

 private:
  void SetLoyaltyRewardText(const LoyaltyAccumulator& model);
  void SetBarFill(float fill);
  void BarFillInTime(float fill, float seconds);
  void ToggleBarEffects(bool activate);
  FrameTask coPourCoinIntoBar(Model model, float barFill);

  Ref<Sprite> progressFrame, progressFill, progressCoin;
  Ref<AccumulatorCoin> fillCoin;
  float currentBarFill = 0;
};

/// Builds the side bar's loyalty meter.
struct AccumulatorFactory {
  /// Adds it to the side bar as "LoyaltyAccumulator"; none when one of its templates is missing.
  static Task<Ref<LoyaltyBarAccumulator>> CreateLoyaltyAccumulator(Ref<GameSidebarController> sidebar);
};

}  // namespace Velmora
