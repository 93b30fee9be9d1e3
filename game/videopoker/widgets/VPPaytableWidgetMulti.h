#pragma once
#include <map>

#include "engine/value/Color.h"
#include "game/net/models/games/VideoPoker.h"
#include "game/videopoker/widgets/VPWidget.h"

namespace Velmora {

/// One kind of win: what one such hand pays, and how many have made it.
class WinPayCounter : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// The count starts at 1.
  void SetPayType(const std::string& payTitle, Decimal payAmount, Color payColor);
  void AddToCount();
  int GetCount() const { return payCount; }

 private:
  int payCount = 0;
};

/// The counters beside the main hand, which fill while several hands draw.
class VPPaytableWidgetMulti : public VPWidget {
 public:
  static void Describe(ClassTable& table) { VPWidget::Describe(table); }
  FrameTask Initialize();

 private:
  void HideCounters();
  void OnHandHeld(const std::shared_ptr<const VideoPoker::Hand>& hand);

  std::vector<Ref<WinPayCounter>> WinPayCounters;
  std::map<HandWinType, Ref<WinPayCounter>> activeWinPayCounters;
  bool singleHandMode = true;
};

}  // namespace Velmora
