/*
 * Builds the store's tracking events and reports accepted sales. An event reads the store's source
 * and the top view when it is built, so build it when the thing happens. A stored flag tells the
 * first sale from later ones.
 */
#include "game/store/purchase/StoreAnalytics.h"

#include "engine/device/FacebookSdk.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/store/purchase/UniversalIAPManager.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr std::string_view PLAYER_PREFS_FIRST_PURCHASE = "hasMadeFirstPurchase";

// In US cents, whatever the store's currency: 4.99 gives "499".
std::string CentsOf(const IapProduct& product) { return (product.usdAmount * 100).Round().Text(); }

}  // namespace

TrackingEvent StoreEvent(TrackingCommon id) {
  TrackingEvent event(id);
  event.Set("st2", The<AnalyticsConfig>().LastStoreViewSource);
  event.Set("GameView", ViewManager::GetInstance()->GetTopViewName());
  return event;
}

TrackingEvent StoreEvent(TrackingCommon id, const IapProduct& product) {
  TrackingEvent event = StoreEvent(id);
  event.Set("st3", UniversalIAPManager::GetShortProductId(product.productId));
  event.Set("v", CentsOf(product));
  if (id != TrackingCommon::MonetizationValidationAttempt)
    event.Set("chips", std::to_string(product.creditsTotal));
  return event;
}

void TrackSale(const IapProduct& product) {
  using enum TrackingCommon;
  KeyValueStore& settings = The<KeyValueStore>();
  // The key names no player, so the flag counts for everyone who plays with these settings.
  const bool isFirst = settings.GetInteger(PLAYER_PREFS_FIRST_PURCHASE) != 1;
  UniversalAnalyticsManager::LogEvent(
      StoreEvent(isFirst ? MonetizationTransaction_First : MonetizationTransaction, product));
  // Saved at once, so that a crash later on can't make the next sale a first one again.
  settings.SetInteger(PLAYER_PREFS_FIRST_PURCHASE, 1);
  settings.Save();
  UniversalAnalyticsManager::LogEvent(
      Sale, {{"adxParam1", CentsOf(product)}, {"adxParam2", "USD"}, {"saleAmount", CentsOf(product)}});
  // Takes dollars, not the cents of the events above.
  The<FacebookSdk>().LogPurchase(float(product.usdAmount));
}

// Passes the caller's place on; otherwise each line would seem to come from here.
void LogPurchasing(std::string_view line, KQLog::Place place) {
  KQLog::LogWithFilter(KQLog::LogFilter::PURCHASING, line, true, place);
}

}  // namespace Velmora
