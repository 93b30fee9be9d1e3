#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/analytics/TrackingIds.h"

namespace Velmora {

NAMED_ENUM(TrackingEventTypes, None, Store, Games, Collections, Dialog, Navigation, Tutorial, Rewards, Strip,
           FBConnect, MarketingBlocker, Wallet, Error, RewardedVideoAd, InterstitialAd, SignInWithApple,
           Other);
/// For whom an event is meant.
NAMED_FLAGS(ThirdParty, None = 0, RECORD_STREAM = 4, OTHER_ATTRIBUTION = 16, ATTRIBUTION = 32);

/// In the order in which they are written.
using TrackingParameters = std::vector<std::pair<std::string, std::string>>;

/// Something to tell the analysts: a fresh copy of its row in the tables, to which the caller adds what he
/// knows. An id without a row is logged and makes one that is meant for nobody.
struct TrackingEvent {
  TrackingEvent() = default;
  TrackingEvent(TrackingCommon id);
  TrackingEvent(TrackingBlackjack id);
  TrackingEvent(TrackingSlots id);

  std::string eventIdStr, eventName;
  TrackingEventTypes eventType = TrackingEventTypes::None;
  ThirdParty thirdPartyFlags = ThirdParty::None;
  TrackingParameters parameters;

  /// In the place of one that is there.
  void Set(std::string_view key, std::string value);
};

}  // namespace Velmora
