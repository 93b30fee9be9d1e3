/*
 * Builds the store's buyable items out of the chip products, either in prepared slots or as rows
 * one below the other. Both `coLoad` methods take the same path: wait for a template, copy it,
 * fill its texts by path, connect its button, and at the end log the view. A pack's decoration
 * type picks a row of `DRESSINGS`, which says what parts make it stand out. Pressing a button only
 * logs and calls the `BuyCallback`; the purchase itself is up to the caller.
 */
#include "game/store/StoreItemList.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/framework/text/Util.h"
#include "game/store/purchase/StoreAnalytics.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

using enum IapProductDecorationTypes;

constexpr float WIDEST_TOTAL = 500;

/// What shows a pack's decoration: in a slot, and in a row.
struct Dressing {
  // Paths in a slot's item. An empty one means that the dressing has no such part.
  const char *frame, *ribbon, *baseCredits;
  // For rows: the name of the template behind the item, and the words on its burst, as paths in
  // that container.
  const char* container;
  std::vector<const char*> burstTexts;
};
// `DressingOf` picks by position: plain, most popular, best value. Keep that order.
const Dressing DRESSINGS[] = {
    {"Frame", "", "Payout/BaseCredits", "BasicContainer", {}},
    {"FramePurple",
     "MostPopularRibbon",
     "Payout/BaseCredits",
     "MostPopularContainer",
     {"Burst/MostText", "Burst/PopularText"}},
    {"FrameGold",
     "BestValueRibbon",
     "Payout/BaseCreditsGold",
     "BestValueContainer",
     {"Burst/BestText", "Burst/ValueText"}},
};

// Decoration types other than those two, such as the first payer ones, fall back to the plain row.
const Dressing& DressingOf(const IapProduct& product) {
  return DRESSINGS[product.decorationType == MOST_POPULAR ? 1 : product.decorationType == BEST_VALUE ? 2 : 0];
}

void Show(Ref<SceneObject> item, std::string_view path, bool show) {
  // An empty path or an absent part is ignored, which the plain dressing with its empty ribbon
  // relies on.
  if (const Ref<SceneObject> part = path.empty() ? nullptr : item->Find(path)) part->SetActive(show);
}

void Write(Ref<SceneObject> item, std::string_view path, const std::string& text) {
  RichTextHelper::SetTextWithUnderlay(item->Find<RichText>(path), text);
}

std::string Chips(std::int64_t amount) {
  return ExtensionUltilities::FormatNumberWithSeperators(amount, CommonConfig::CHIP_FORMAT);
}
std::string Bonus(const IapProduct& product) { return Util::formatNumber(product.bonusCreditsPercent) + "%"; }

void SellBy(const TaskHost& list, Ref<ScalingButton> button, const IapProduct& product,
            const BuyCallback& buy) {
  // Captures copies, because the handler outlives the list of packs that `coLoad` holds.
  button->ButtonPressedEvent.Subscribe(list, [product, buy] {
    // Logged before the callback, so a press counts even if no purchase comes of it.
    UniversalAnalyticsManager::LogEvent(StoreEvent(TrackingCommon::StoreBundleClick, product));
    UniversalAnalyticsManager::LogEvent(TrackingCommon::BundleClick);
    buy(product);
  });
}

void TrackView(const std::vector<IapProduct>& shown) {
  // Starts at 0, so an empty list logs a best bonus of 0; packs with 0, 20 and 50 log 50.
  int bestBonus = 0;
  for (const IapProduct& product : shown) bestBonus = std::max(bestBonus, product.bonusCreditsPercent);
  UniversalAnalyticsManager::LogEvent(StoreEvent(TrackingCommon::StoreView),
                                      {{"st3", "CREDITS"}, {"v", std::to_string(bestBonus)}});
  UniversalAnalyticsManager::LogEvent(TrackingCommon::PurchaseDialogView);
}

void BuildVendingStoreItem(Ref<SceneObject> item, const IapProduct& product, std::size_t chipStackValue) {
  Write(item, "Payout/BuyPriceText", EscapeMarkup(product.formattedPrice));
  Write(item, "Payout/BonusVIPIcon/PercentText", Bonus(product));
  Write(item, "Payout/CreditsTotal", Chips(product.creditsTotal));
  // Follows the writing of the total, so that the limit applies to the new text.
  RichTextHelper::ShrinkTo(item->Find<RichText>("Payout/CreditsTotal"), WIDEST_TOTAL);
  // Leaves one stack on: for a value of 3 that is "ChipStack3", and its siblings go off.
  for (const Ref<SceneObject>& stack : item->Find("ChipStacks")->Children())
    stack->SetActive(stack->name == "ChipStack" + std::to_string(chipStackValue));

  const Dressing& worn = DressingOf(product);
  // First hides the parts of all dressings, then shows the worn ones. Doing both in one pass would
  // fail, as the first two dressings share "Payout/BaseCredits" and the later row would hide it
  // again.
  for (const Dressing& other : DRESSINGS) {
    for (const char* part : {other.frame, other.ribbon, other.baseCredits}) Show(item, part, false);
  }
  Show(item, worn.frame, true);
  Show(item, worn.ribbon, true);
  Write(item, worn.baseCredits, Chips(product.baseCredits));
  // "0% more" sells nothing.
  for (const char* part : {worn.baseCredits, "Payout/BonusVIPIcon"})
    Show(item, part, product.bonusCreditsPercent > 0);
}

void BuildStoreItem(Ref<SceneObject> item, Ref<SceneObject> container, const IapProduct& product,
                    const Dressing& worn) {
  Write(item, "BuyButton/Text", EscapeMarkup(product.formattedPrice));
  Write(item, "BaseCredits", Util::formatNumber(product.baseCredits));
  Write(item, "BonusCreditsPercent", Bonus(product));
  Write(item, "CreditsTotal", Util::formatNumber(product.creditsTotal));

  // The wheel takes the place of the words on the burst.
  Show(container, "Burst/BonusWheel", product.spinEnabled);
  for (const char* word : worn.burstTexts) Show(container, word, !product.spinEnabled);
  // The plain container has no words for its burst, so without a wheel the whole burst goes.
  if (worn.burstTexts.empty()) Show(container, "Burst", product.spinEnabled);
}

}  // namespace

void VendingStoreItemList::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&VendingStoreItemList::placementObjects>();
}

FrameTask VendingStoreItemList::coLoad(BuyCallback buy) {
  const Ref<SceneObject> itemTemplate =
      co_await AssetBundleManager::GetInstance()->GetTemplate("main", "UIRefresh/System/Merch/MerchItem");
  // Without the template no slot is filled and no view is logged.
  if (!itemTemplate) co_return;
  std::vector<IapProduct> packs = UniversalIAPManager::GetInstance()->GetChipProducts();
  // Sorted before the cut below, so that the smallest packs are the ones left out. The vector is
  // this method's own, so the sorting stays here.
  std::ranges::sort(packs, std::greater(), &IapProduct::creditsTotal);
  // With 8 packs and 6 slots, 6 remain; with 4 packs the last 2 slots stay unfilled. `TrackView`
  // then counts only what is shown.
  packs.resize(std::min(packs.size(), placementObjects.size()));
  for (std::size_t i = 0; i < packs.size(); ++i) {
    const Ref<SceneObject> item = Copy(itemTemplate, {.parent = placementObjects[i], .position = Vector3()});
    // The chip stack shrinks from slot to slot: of 6 slots the first gets 6 and the last 1.
    BuildVendingStoreItem(item, packs[i], placementObjects.size() - i);
    SellBy(*this, item->Get<ScalingButton>(), packs[i], buy);
  }
  TrackView(packs);
}

void StoreItemList::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&StoreItemList::useBasicContainerOnly>();
}

FrameTask StoreItemList::coLoad(BuyCallback buy, std::string bundleName) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string folder = "prefabs/Widgets/";
  const std::vector<IapProduct> packs = UniversalIAPManager::GetInstance()->GetChipProducts();
  for (std::size_t i = 0; i < packs.size(); ++i) {
    const Ref<SceneObject> row = co_await bundles->GetTemplate(bundleName, folder + "StoreItem");
    // Rows go downwards from the list's own origin: the third, with `i` at 2, sits at -290.
    const Ref<SceneObject> item =
        Copy(row, {.parent = Object(), .position = Vector3(0, -ITEM_SPACING * float(i), 0)});
    // Refers to the static table, so it stays valid across the wait below.
    const Dressing& worn = useBasicContainerOnly ? DRESSINGS[0] : DressingOf(packs[i]);
    const Ref<SceneObject> container = co_await bundles->GetTemplate(bundleName, folder + worn.container);
    // Ends the whole load: rows finished earlier stay, later packs don't appear, and no view is
    // logged.
    if (!item || !container) co_return;
    BuildStoreItem(item, Copy(container, {.parent = item, .position = CONTAINER_POSITION}), packs[i], worn);
    SellBy(*this, item->Find<ScalingButton>("BuyButton"), packs[i], buy);
  }
  TrackView(packs);
}

}  // namespace Velmora
