#pragma once
#include "game/collectibles/CollectibleManager.h"
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// A completed set has opened the next room: its card, which leads there, and what the set has paid.
class UnlockRoomDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  Ref<SceneObject> cardContainer;
  Ref<RichText> loyaltyAwardText, chipAwardText, xpAwardText;

  void Init(std::string gameName, int nextRoomId, SetAwards earned);

 protected:
  void OnAnimateInComplete() override;

 private:
  FrameTask coShowRoomCard(std::string gameName, std::string roomName);
  void FlyAwards();

  SetAwards awards;
  bool hasOpened = false;
};

}  // namespace Velmora
