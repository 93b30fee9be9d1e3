#pragma once
#include "engine/tasks/Callback.h"
#include "engine/tasks/TaskHandle.h"
#include "game/store/purchase/UniversalIAPManager.h"

namespace Velmora {

/// A purchase as the player sees it: the alert that he waits behind, and then his chips or the bad news.
struct IAPPurchaser {
  /// `handling` is called when the alert is up, `success` when the server has paid and the dialogs from which
  /// he bought are closed; the celebration comes next. While one purchase runs, another is ignored.
  static TaskHandle BuyCredits(std::string productId, Callback<> handling = {}, Callback<> success = {});
  /// Shows what has come of telling the server of an order, as soon as nothing else has the screen: chips
  /// always, bad news to who waits for it, and once to who has waited long.
  static void ShowOrder(const UniversalIAPManager::Outcome& outcome);
};

}  // namespace Velmora
