#pragma once
#include "game/fx/meshes/LineRenderers.h"
#include "game/slots/spin/ISpinController.h"

namespace Velmora {

class SlotsSubView;
namespace SlotsModels {
struct PaylineWin;
}

/// A ribbon that can be drawn from left to right while one looks on.
class SlotsMeshLineRenderer : public MeshLineRenderer {
 public:
  static void Describe(ClassTable& table) { MeshLineRenderer::Describe(table); }
  void DrawLine(std::vector<Vector3> points, bool shouldTrace) override;
};

/// A line across the reels along which a spin has won.
class PayLine : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// On an object of its own in the page's reel window.
  static Ref<PayLine> BuildPayLine(Ref<SlotsSubView> page, int lineId);
  int PayLineId() const { return payLineId; }
  /// From the middle of the window: one on each reel, and one at each edge.
  const std::vector<Vector3>& GetViewRelativeControlPoints() const { return points; }

  void ShowPayLine(bool shouldTrace = false);
  void HidePayLine() { Object()->SetActive(false); }
  /// Draws it, lights the win's symbols one by one, and shows what they pay.
  FrameTask TracePayline(SlotsModels::PaylineWin win, SpinOutcome result);

 private:
  void Light(Ref<SceneObject> symbol, bool isWild, const std::string& suit);
  FrameTask ShowPaylineWin(std::int64_t winnings);

  Ref<SlotsSubView> page;
  int payLineId = 0;
  std::vector<Vector3> points;
  Ref<SlotsMeshLineRenderer> renderedLine;
  Ref<SceneObject> particles;
};

}  // namespace Velmora
