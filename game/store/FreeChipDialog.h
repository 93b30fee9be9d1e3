#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// Queues the offer, if the player's chips with those that he has at stake are fewer than it.
void ShowFreeChipDialog();
/// Opens the store; who closes it without having bought gets that offer. `source` is for the analysts.
void VisitStoreInNeed(std::string source);

/// Offers the server's free chips, with which the player goes back to the lobby; or the store.
class FreeChipDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  /// Ready-made for these amounts, if the template has them.
  Ref<SceneObject> textObject200, textObject1000, textObject4000, textObject5000;
  /// For any other.
  Ref<RichText> chipText;
  Ref<ScalingButton> HomeMenuBtn, StoreBtn;

  void InitDialogWithChipValue(int value);
  void Start() override;

 private:
  FrameTask coCollect();
  void StoreButtonPressed();

  int chipValue = 200;
};

}  // namespace Velmora
