/*
 * Runs the chip store's opening: the content is hidden, the packs are loaded, a promotion is
 * applied if the bundle has one, and only then is the content shown. `Start` hides "Base" before
 * it hands over to the base class, and `coShowPackages` shows it again as its last step.
 */
#include "game/store/VendingStoreDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/store/PromoStoreGroup.h"
#include "game/store/StoreItemList.h"

namespace Velmora {

void VendingStoreDialog::Start() {
  PlayMainSound(SoundList::SFX_miscl_cha_ching, 0.5f);
  bodyTransform->Find("Base")->SetActive(false);
  ProductDialog::Start();
}

FrameTask VendingStoreDialog::coShowPackages() {
  const std::string bundle =
      BlackJackConfig::GetBundleForStore(BlackJackConfig::BUNDLE_STORE_VENDING_DEFAULT);
  const auto promotion = co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<PromoStoreData>(
      bundle, "promostore", {.forceBundleLoad = true, .persistent = true, .logMissingAssetError = false});
  if (!dismissedCallback)
    dismissedCallback = [bundle] {
      AssetBundleManager::GetInstance()->SetBundleRefPersistence(bundle, false);
    };

  const Ref<SceneObject> base = bodyTransform->Find("Base");
  co_await base->Find<VendingStoreItemList>("VendingStoreList")
      ->coLoad({*this, [this](const IapProduct& product) {
                  The<KeyValueStore>().SetText("LastView", std::to_string(product.baseCredits));
                  BuyProduct(product);
                }});
  // Must follow the loading of the list: `apply` finds its parts by name in the tree, so packs
  // copied later would keep their old colours.
  if (promotion && !promotion->groups.empty() && promotion->groups.front())
    promotion->groups.front()->apply(Object());
  base->SetActive(true);
}

FrameTask VendingStoreDialog::coAnimateOut() {
  PlayMainSound(SoundList::SFX_message_click_vanish_generic_V2_flourish);
  co_await Dialog::coAnimateOut();
}

}  // namespace Velmora
