#include "game/net/models/StartUpInfo.h"

#include "engine/value/ModelTable.h"
#include "engine/value/Text.h"

namespace Velmora {

void StartUpInfo::Describe(ModelTable& table) {
  MODEL_FIELDS(table, accessToken, heartbeatIntervalSeconds, sendDeviceInfo, accountId, accountSupportCode,
               sessionId, assetManifestUrl, assetRootUrl, canHaveVideoAd, finalLevel,
               washingtonStateFlowEnabled, washingtonStateFlowValue, nextHourlyBonusWheelCollectAt,
               nextVideoBonusCollectAt, economyVersions, userLTS, lastPurchaseDate, orvaneToken);
}

void StartUpInfo::LoadOverrideConfig() {
  assetManifestUrl = Replace(assetManifestUrl, "mobile/SOLVANTA_Blackjack_Mobile/manifest/", "manifests/");
  assetRootUrl = Replace(assetRootUrl, "mobile/", "");
}

}  // namespace Velmora
