#pragma once
#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "game/analytics/TrackingIds.h"
#include "game/net/requests/ServerCall.h"
#include "game/slots/spin/ISpinController.h"

namespace Velmora {

class Popsicle;
class SlotsSubView;
class SpinButton;
class SpinCompleteHandler;

/// What paid and free spins have in common: from the start of the reels until they rest on the server's
/// symbols. It stands on the page's object.
class ReelSpinController : public Component, public ISpinController {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  void Awake() override;
  void Activate() override;
  bool IsSpinning() const override { return isSpinning; }

 protected:
  /// Locks the view and starts the reels. An empty message leaves the panel's as it is.
  void Spin(std::string message, float windUpSeconds);
  /// Sends the spin and stops the reels on its answer. Without one they run on, until the session's restart
  /// takes the page away.
  Task<SpinOutcome> coLand(ServerCall<SlotsModels::SpinResult> request);
  /// The reels rest.
  virtual FrameTask coReelsStopped() { co_return; }
  /// Ends the spin with its win, its jackpot and its bonuses. A next one may begin meanwhile.
  FrameTask coShowWinAndBonuses(SpinOutcome result);

  /// The second, if the bet plays for the jackpot.
  void Track(TrackingSlots event, TrackingSlots withJackpot, std::int64_t value) const;

  Ref<SlotsSubView> SubView;
  Ref<Popsicle> popsicle;
  Ref<SpinButton> spinButton;
  Ref<SpinCompleteHandler> handler;
  /// Of a jackpot that the last spin has won, until the player has collected it.
  std::optional<TaskHandle> jackpotCelebration;
  /// Otherwise the analysts aren't told whether its bets play for the jackpot.
  bool tracksJackpot = true;

 private:
  bool isSpinning = false;
  double spinStartTime = 0;
};

}  // namespace Velmora
