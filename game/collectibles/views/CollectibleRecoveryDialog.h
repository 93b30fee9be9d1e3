#pragma once
#include "game/dialogs/Dialog.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

/// Shows cards that the player has won without seeing it. Its buttons acknowledge them.
class CollectibleRecoveryDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  /// At least one.
  void InitializeRecoveredCards(std::vector<PlayerCollectible> items);

  void OnOk() override { OnClose(false); }
  void OnClose(bool force) override;
  /// It acknowledges nothing.
  void ForceClose() { Dialog::OnClose(true); }

 private:
  FrameTask coFill();

  std::vector<PlayerCollectible> recoveredItems;
};

}  // namespace Velmora
