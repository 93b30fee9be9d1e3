#pragma once
#include <map>

#include "game/net/models/games/VideoPoker.h"
#include "game/videopoker/widgets/VPWidget.h"

namespace Velmora {

/// A table with a heading, and a row for each win, the best at the top.
class VPPaytableRows : public VPWidget {
 public:
  static void Describe(ClassTable& table) { VPWidget::Describe(table); }

 protected:
  FrameTask Decorate(std::string tablePath, std::string rowPath, Paytable paytable);
  /// From the top of the body to where a further row would lie.
  float Height() const;
  /// None for a hand that pays nothing.
  Ref<SceneObject> RowOf(HandWinType winType) const;

  Ref<SceneObject> paytableView, body;

 private:
  void PlaceHeading(Ref<SceneObject> row);

  std::map<HandWinType, Ref<SceneObject>> WinRowMap;
};

/// With a column for each number of coins. It blinks what was dealt, lights what was drawn, and makes way for
/// the grids.
class VPPaytableWidget : public VPPaytableRows {
 public:
  static void Describe(ClassTable& table) { VPPaytableRows::Describe(table); }
  FrameTask Initialize(Paytable paytable);

 private:
  Ref<SceneObject> PayColumn(int bet) const { return body->Find("Pay" + std::to_string(bet)); }
  void HighlightPayColumn(int bet);
  void TogglePaytable(bool show);
  void HighlightPayRow(HandWinType winType);
  void BlinkPayRow(HandWinType winType);
  FrameTask BlinkingPayRowRoutine();

  bool isVisible = true;
  int handCount = 0;
  Ref<SceneObject> currentHighlightedPayRow;
  TaskHandle payRowBlinkRoutine;
};

/// A narrow one, with the pays of the current bet alone. No template uses it yet.
class VPPaytableWidgetSingle : public VPPaytableRows {
 public:
  static void Describe(ClassTable& table) { VPPaytableRows::Describe(table); }
  FrameTask Initialize(Paytable paytable);
};

}  // namespace Velmora
