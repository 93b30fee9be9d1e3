#pragma once
#include "game/framework/Manager.h"

namespace Velmora {

class HourlyBonusTickerController;
class HUDElementController;
class VideoAdButtonController;

/// Chooses the button of the lower right corner: the hourly bonus, or while that isn't due a video, if there
/// is one.
class LowerRightCornerBonusController : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<LowerRightCornerBonusController> GetInstance() {
    return Manager::GetInstance<LowerRightCornerBonusController>();
  }
  void Initialize() override;

  void SetVideoAdButton(Ref<VideoAdButtonController> button);
  void SetHourlyBonusButton(Ref<HourlyBonusTickerController> ticker);

  // One of the two holds; the other logs why it doesn't.
  bool ShouldWeShowVideoAdButton() const;
  bool ShouldWeShowHourlyBonusButton() const;
  void UpdateHudItems();

 private:
  bool CanAward() const;

  Ref<HourlyBonusTickerController> hourlyBonus;
  Ref<HUDElementController> hourlyBonusHUDItem, videoAdHUDItem;
};

}  // namespace Velmora
