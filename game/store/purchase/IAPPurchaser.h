#pragma once
#include "engine/tasks/Callback.h"
#include "engine/tasks/TaskHandle.h"
#include "game/store/purchase/IapProduct.h"

namespace Velmora {

/// A purchase as the player sees it: the alert that he waits behind, and then his chips or the bad news.
struct IAPPurchaser {
  /// `handling` is called when the alert is up, `success` when all dialogs are closed and the celebration has
  /// begun. While one purchase runs, another is ignored.
  static TaskHandle BuyCredits(std::string productId, Callback<> handling = {}, Callback<> success = {});
  /// Finishes an order that the server has not heard of, as soon as nothing else has the screen. Should it
  /// refuse it, it waits for the next start, or for the next purchase of its product; the player is told when
  /// that happens again.
  static void PendingPurchaseRecovery(const std::string& transactionId);
};

}  // namespace Velmora
