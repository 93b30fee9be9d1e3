#pragma once
#include "game/table/BlackjackSubView.h"

namespace Velmora {

/// The plain game. Its one deck is shuffled before every deal.
class SingleDeckSubView : public BlackjackSubView {
 public:
  static void Describe(ClassTable& table) { BlackjackSubView::Describe(table); }

  void OnViewDidAppear() override;
  void LaunchRulesDialog() override;

 protected:
  TableEndpoint Endpoint() const override;
  FrameTask coGatherCards() override;
};

}  // namespace Velmora
