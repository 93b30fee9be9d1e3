#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"

namespace Velmora {

class RichText;

/// Advertises the store's best bonus, or the log-in. It also answers the texts that ask for that bonus or for
/// the largest jackpot (`LocalizeDynamicText`).
class PromoBanner : public Component {
 public:
  static void Describe(ClassTable& table);

  /// The second has a "StoreBtn" and a "PercentageDiscountText". Both may be missing.
  Ref<SceneObject> facebookView, storeView;

  /// Shows the first to who isn't logged in, or else the second.
  void Prepare();

  void Awake() override;

 private:
  void OpenStore();
  void ConfigureStoreView();
  void OnSetIAPValueText(Ref<RichText> text);
  void OnSetJackpotValueText(Ref<RichText> text);
  void SetLocked(bool isLocked);
  FrameTask coShowJackpot();

  Ref<RichText> jackpotTextMesh;
  TaskHandle jackpotText;
};

}  // namespace Velmora
