/*
 * Fills and runs the dialog that offers one pack of chips or the way to the store. Start hides
 * both choices and hands over to ProductDialog, which calls coShowPackages once purchases are
 * possible; that picks the pack, fills the texts and shows the choices. The picked pack stays in
 * offer, which decides whether the bundle is visible and what the buy button orders.
 */
#include "game/store/LowFundsDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackGameManager.h"
#include "game/store/FreeChipDialog.h"
#include "game/store/purchase/StoreAnalytics.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr std::size_t OFFERED_PLACE = 3;
constexpr const char* SOURCE = "Low_Funds_Dialog";
constexpr float WIDEST_TOTAL = 530;

void Track(TrackingCommon event) {
  UniversalAnalyticsManager::LogEvent(event, {{"st3", BlackjackGameManager::GetInstance()->GetGameName()}});
}

}  // namespace

void LowFundsDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  using This = LowFundsDialog;
  table.Fields<&This::visitStoreButton, &This::buyButton, &This::BaseBundleAmount, &This::BonusPercentage,
               &This::TotalBundleAmount, &This::TotalBundleCost, &This::BundleSceneObject>();
}

void LowFundsDialog::Start() {
  Track(TrackingCommon::LowFundsView);
  The<AnalyticsConfig>().LastStoreViewSource = SOURCE;
  visitStoreButton->ButtonPressedEvent.Subscribe(*this, [this] { OnVisitStore(); });
  buyButton->ButtonPressedEvent.Subscribe(*this, [this] { BuyBundle(); });
  // Hidden before the base start, which sets off the filling: in the other order, a filling that
  // finished at once would be hidden again.
  ShowBundleAndButton(false);
  ProductDialog::Start();
}

void LowFundsDialog::ShowBundleAndButton(bool show) {
  visitStoreButton->Object()->SetActive(show);
  // Without a pack the bundle stays hidden, and the store button is the one choice shown.
  BundleSceneObject->SetActive(show && offer);
}

FrameTask LowFundsDialog::coShowPackages() {
  const std::vector<IapProduct> packs = UniversalIAPManager::GetInstance()->GetChipProducts();
  // Guards the index below: on an empty list, size() - 1 would wrap round to a huge number and
  // place 3 would be read from nothing.
  if (!packs.empty()) {
    // Places count from 0, so this is the fourth pack, or the last of a shorter list: six packs
    // give place 3, two give place 1.
    offer = packs[std::min(OFFERED_PLACE, packs.size() - 1)];
    BaseBundleAmount->text = Util::formatNumber(offer->baseCredits);
    BonusPercentage->text = Localized("LOW_FUNDS_BONUS", offer->bonusCreditsPercent);
    TotalBundleAmount->text = Util::formatNumber(offer->creditsTotal);
    RichTextHelper::ShrinkTo(TotalBundleAmount, WIDEST_TOTAL);
    // The price is a ready-made string, so it is escaped to keep its characters from being read as
    // markup.
    TotalBundleCost->text = EscapeMarkup(offer->formattedPrice);
  }
  ShowBundleAndButton(true);
  co_return;
}

void LowFundsDialog::BuyBundle() {
  if (!offer) return;
  UniversalAnalyticsManager::LogEvent(StoreEvent(TrackingCommon::LowFundsBundleClick, *offer),
                                      {{"st2", "Low_Funds"}});
  BuyProduct(*offer);
}

void LowFundsDialog::OnVisitStore() {
  Track(TrackingCommon::LowFundsGoToStore);
  // Set before OnClose, so that the store opens once this dialog has gone.
  dismissedCallback = [] { VisitStoreInNeed(SOURCE); };
  OnClose(false);
}

}  // namespace Velmora
