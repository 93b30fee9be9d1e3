#pragma once
#include <string>

#include "engine/value/Color.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/BJBonusController.h"

namespace Velmora {

class Renderer;

/// One of the sounds of Drelm's bundle.
void PlayDrelmSound(const std::string& name);
/// What he says. Of a line with several takes, "bust0" to "bust3", one is chosen by chance.
void DrelmSays(const std::string& line, int takes);

/// The table of Drelm the conjurer. When the dealer's first two cards are too good, his arm comes and makes
/// them vanish; in return a dealer's 22 pushes. He comments on the game, and chatters while nothing happens.
class DrelmJackSubView : public BlackjackSubView {
 public:
  static constexpr int BLACKJACK_BONUS_ID_DRELMJACK = 1;
  static void Describe(ClassTable& table) { BlackjackSubView::Describe(table); }

  /// Of the band round his sleeve; the room's table may have its own.
  Color bandColor{0, 1, 0};

  int BlackjackBonusId() const override { return BLACKJACK_BONUS_ID_DRELMJACK; }
  void LaunchRulesDialog() override;
  void PlayCollectibleSound() override;
  void PlayPlayerSweepSound() override;
  void PlayDealerSweepSound() override;
  void PlayDealerBustSound() override;
  FrameTask coPlayPlayerBustSound();
  FrameTask coPlayerBJSound() override;

 protected:
  TableEndpoint Endpoint() const override;
  void OnRequest() override { RestartIdleTalk(); }
  std::vector<std::string> GetHelpBundles() const override;
  void ConfigureTable() override;
  FrameTask coDealOutCards() override;

 private:
  FrameTask coSlapAway(Blackjack::Hand hand);
  FrameTask coShowArmAnimation();
  void RestartIdleTalk();
  FrameTask coWaitToPlayIdleSound();

  TaskHandle idleTalk;
};

/// Offers the ball game in place of the cups.
class DrelmJackBonusController : public BJBonusController {
 public:
  static void Describe(ClassTable& table) { BJBonusController::Describe(table); }

 protected:
  GameAssets Assets() const override;
  std::string TellPrizes(std::int64_t price) const override;
  void PlayLaunchSound() override;
};

/// On the arm: knows its band.
class DrelmBandColorSetter : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<Renderer> ObjToSet;
  void SetColor(Color color);
};

/// On a room's table.
class DrelmjackColorConfig : public Component {
 public:
  static void Describe(ClassTable& table);
  Color bandColor;
};

}  // namespace Velmora
