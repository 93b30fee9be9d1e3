#pragma once
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"

namespace Velmora {

class SlotsSubView;
class SlotSymbolController;

/// A column of symbols that runs downward: who leaves it below comes back at the top with another face. It
/// has one more above and below than are seen. Rows count from the top.
class SlotReel : public Component {
 public:
  enum class AnticipationState { NONE, ANTICIPATION_FAIL, ANTICIPATION_HIT };
  struct Plan {
    Ref<SceneObject> symbolTemplate;
    /// The names of all faces, by the server's numbers; and of those that fly by.
    std::vector<std::string> indexedSymbols, spinningSymbols;
    int rows = 3, reelIndex = 0;
    float symbolHeight = 330;
    Ref<SlotsSubView> parentSubView;
  };
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Without faces to show it shows any. It waits above its place, where its rows are around the middle of
  /// its parent.
  void CreateReel(Plan newPlan, const std::vector<int>& visibleSymbolIndices);
  void IntroAnimation();
  void SkipIntro() { Object()->SetLocalY(RestingY()); }

  /// Winds up.
  void PrimeReel();
  void Spin();
  /// The task ends when it rests with these faces in its rows.
  TaskHandle StopSpin(std::vector<int> visibleSymbolIndices);
  bool IsSpinning() const { return isSpinning; }

  /// None, and empty, while no face of the server's is in that row.
  Ref<SceneObject> getSymbolByLocation(int row) const;
  std::string_view NameAt(int row) const;
  /// The lowest that shows this face of the server's, or none.
  Ref<SceneObject> getSymbolByIndex(int index) const;
  /// All show any face, and none is the server's.
  void randomizeSymbols();
  const std::vector<Ref<SlotSymbolController>>& Symbols() const { return symbols; }

  /// Until it rests.
  AnticipationState anticipationState = AnticipationState::NONE;
  /// One wild symbol in its middle row stands for all its rows.
  bool isExpandedWild = false;

 private:
  float RestingY() const { return -plan.symbolHeight * float(plan.rows + 1) / 2; }
  Ref<SlotSymbolController> At(int row) const;
  /// A frame's way down. Answers who has come back at the top, if anybody has.
  Ref<SlotSymbolController> Scroll();
  void SetBlur(float value);
  FrameTask SpinReel();
  FrameTask FinishSpinToVisibleIndices(std::vector<int> visibleSymbolIndices);
  FrameTask animateToDelta(float targetDelta, float duration);

  Plan plan;
  std::vector<Ref<SlotSymbolController>> symbols;
  TaskHandle motion;
  bool isSpinning = false;
};

}  // namespace Velmora
