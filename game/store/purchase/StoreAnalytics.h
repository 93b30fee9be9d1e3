#pragma once
#include "game/analytics/TrackingEvent.h"
#include "game/framework/KQLog.h"
#include "game/store/purchase/IapProduct.h"

namespace Velmora {

/// An event of the store: it tells from where the store was opened, and on which page.
TrackingEvent StoreEvent(TrackingCommon id);
/// The same with the product's short id, its price in cents and its chips.
TrackingEvent StoreEvent(TrackingCommon id, const IapProduct& product);
/// The server has accepted its receipt.
void TrackSale(const IapProduct& product);

/// Lines name products, never receipts.
void LogPurchasing(std::string_view line, KQLog::Place place = KQLog::Place::current());

}  // namespace Velmora
