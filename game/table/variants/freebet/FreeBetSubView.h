#pragma once
#include "game/table/BlackjackSubView.h"
#include "game/table/controllers/BJUIController.h"

namespace Velmora {

/// The table at which the house pays for the best doubles and splits, and a dealer's 22 pushes in return.
class FreeBetSubView : public BlackjackSubView {
 public:
  static void Describe(ClassTable& table) { BlackjackSubView::Describe(table); }

  /// For the active seat; nothing is while there is none.
  bool IsFree(GameActions move) const;
  void LaunchRulesDialog() override;

 protected:
  TableEndpoint Endpoint() const override;
  std::vector<std::string> GetHelpBundles() const override;
  Task<bool> coLoadTable() override;
  void ProcessPlayers() override;
  std::int64_t PriceOf(GameActions move) const override;
  std::int64_t ValueOfDouble(std::int64_t price) const override { return price; }

 private:
  Ref<SceneObject> freebetChip;
};

/// Of the moves, only a free one has a gold button.
class FreeBetUIController : public BJUIController {
 public:
  static void Describe(ClassTable& table) { BJUIController::Describe(table); }
  void EnableButton(Ref<ScalingButton> button) override;
};

}  // namespace Velmora
