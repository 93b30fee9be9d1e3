#pragma once
#include "game/table/BlackjackSubView.h"

namespace Velmora {

class ProgressiveJackpotCounter;
class ProgressiveJackpotLogo;

/// The table whose side bet plays for a jackpot that all players share.
class ProgressiveSubView : public BlackjackSubView {
 public:
  static void Describe(ClassTable& table);

  Ref<ProgressiveJackpotCounter> JackpotCounter;
  Ref<ProgressiveJackpotLogo> JackpotLogo;
  /// Where the counter first shows, in the interface, and how large.
  Vector3 JACKPOT_COUNTER_UI_POS{0, 0, -20};
  float JACKPOT_COUNTER_UI_SCALE = 2.5f;

  void OnViewDidAppear() override;
  Ref<BlackjackPlayingCard> CreateCard(int number) override;
  void LaunchRulesDialog() override;

 protected:
  TableEndpoint Endpoint() const override;
  Task<bool> coLoadTable() override;
  void ProcessPlayers() override;
  void ProcessState() override;

 private:
  FrameTask coLoadSideBets();
  Task<bool> coLoadMeter();
  FrameTask coKeepMeterInSight();
  FrameTask AnimateProgressiveCounter();

  /// Where on the felt the counter ends up.
  Ref<SceneObject> meterWindow;
  Ref<SceneObject> progressiveSwipeHitTemplate, aceTemplate, markerTemplate;
  bool hasHadAnswer = false;
};

}  // namespace Velmora
