/*
 * Registers the store's component classes and links the store to events from elsewhere. StoreSetUp
 * makes the links when it wakes: news of an order goes to IAPPurchaser, and the low-funds trigger
 * goes to the free-chip offer.
 */
#include "engine/scene/ClassList.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/store/FreeChipDialog.h"
#include "game/store/LowFundsDialog.h"
#include "game/store/PromoBanner.h"
#include "game/store/StoreItemList.h"
#include "game/store/VendingStoreDialog.h"
#include "game/store/purchase/IAPPurchaser.h"
#include "game/store/purchase/SuccessfulChipPurchaseController.h"
#include "game/store/purchase/UniversalIAPManager.h"

namespace Velmora {

/// What the store does unasked: it shows what has come of an order, and offers free chips.
class StoreSetUp : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override {
    Component::Awake();
    UniversalIAPManager::GetInstance()->OrderTold.Subscribe(*this, IAPPurchaser::ShowOrder);
    // The responder compares the player's chips with the offer itself, so a trigger that comes
    // while he has enough shows nothing.
    ChoreographyManager::GetInstance()->AddTriggerLocationEventResponder({"LowFundsDialog"},
                                                                         ShowFreeChipDialog);
  }
};

// StoreSetUp has to be in this list like the dialogs, as the subscriptions are made by its Awake.
void InstallStore(ClassList& classes) {
  classes.Add<FreeChipDialog>();
  classes.Add<LowFundsDialog>();
  classes.Add<PromoBanner>();
  classes.Add<StoreItemList>();
  classes.Add<StoreSetUp>();
  classes.Add<SuccessfulChipPurchaseController>();
  classes.Add<UniversalIAPManager>();
  classes.Add<VendingStoreDialog>();
  classes.Add<VendingStoreItemList>();
}

}  // namespace Velmora
