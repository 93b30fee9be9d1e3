/*
 * Binds the session's first answer to its table, answers questions about it and spreads its news.
 * Announcing goes from the account to the particulars: first the ledger is pointed at the player,
 * then old state is reset, and only then do the daily bonus and the common block report theirs.
 */
#include "game/net/models/StartUpInfo.h"

#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/World.h"
#include "game/events/EventManager.h"
#include "game/net/Ledger.h"
#include "game/net/models/Levels.h"
#include "game/net/models/TimedBonuses.h"
#include "game/net/models/games/Jackpots.h"

namespace Velmora {

void Promo::Describe(ModelTable& table) { MODEL_FIELDS(table, enabled, duration, group, id); }

void TermsOfService::Describe(ModelTable& table) { MODEL_FIELDS(table, termsOfServiceUrl, privacyPolicyUrl); }

void Assets::Bundle::Describe(ModelTable& table) { MODEL_FIELDS(table, currentVersion, route, bundle); }

void Assets::Describe(ModelTable& table) { MODEL_FIELDS(table, rootCdnUrl); }

void AuthenticationsActive::Describe(ModelTable& table) {
  MODEL_FIELDS(table, isAppleAuthed, isAnonymous, facebookAuthMode);
}

std::string AuthenticationsActive::GetSingleAuthMode() const {
  // Facebook takes precedence over Apple when both are active. The last case is the fallback for
  // everything else; isAnonymous isn't consulted.
  return facebookAuthMode == "FullyAuthed" ? "FBAU" : isAppleAuthed ? "Apple" : "Anon";
}

void StartUpInfo::Describe(ModelTable& table) {
  ModelWithCommon::Describe(table);
  MODEL_FIELDS(table, accessToken, heartbeatIntervalSeconds, sendDeviceInfo, accountId, accountSupportCode,
               assetManifestUrl, assetRootUrl, canHaveVideoAd, jackpots, finalLevel, dailyBonus,
               washingtonStateFlowEnabled, washingtonStateFlowValue, levelInfo, nextHourlyBonusWheelCollectAt,
               nextVideoBonusCollectAt, promos, sessionId, stripsUnlocked, unlockables, economyVersions,
               pendingTermsOfService, userLTS, lastPurchaseDate, orvaneToken, afToken, playerAuthMode,
               authenticationsActive);
}

void StartUpInfo::Announce() const {
  // Comes first, so that listeners have dealt with a change of account before the news below
  // reaches them.
  if (The<Ledger>().PlayFor(accountId)) EventManager::OnAccountChange();
  // The player may have been elsewhere meanwhile: what isn't told now isn't there any more.
  EventManager::OnDoubleXPBuffUntil(DateTime());
  The<StripStateNotice>().isNeeded = true;
  if (dailyBonus) dailyBonus->Announce();
  // Has to follow the reset above, or that would wipe out what the block has just announced. The
  // base's Announce is hidden, not overridden: called through a ModelWithCommon, it would skip all
  // the steps before this one.
  ModelWithCommon::Announce();
}

int StartUpInfo::InventoryVersion() const {
  // Searches rather than indexes, since operator[] would insert a missing key and can't be used on
  // a const map. A missing version counts as 0.
  const auto found = economyVersions.find("InventoryVersion");
  return found == economyVersions.end() ? 0 : found->second;
}

bool StartUpInfo::IsStripUnlocked() const {
  // One unlocked Blackjack strip is enough; strips of other games don't count, and an empty list
  // gives false.
  return std::ranges::any_of(stripsUnlocked, [](const StripUnlockStatus& strip) {
    return strip.gameType == GameType::Blackjack && strip.stripIsUnlocked;
  });
}

void StartUpInfo::LoadOverrideConfig() {
  // Turns "mobile/SOLVANTA_Blackjack_Mobile/manifest/x" into "manifests/x". Works on the addresses
  // already read, so it has to run after the answer is parsed and before they are used.
  assetManifestUrl = Replace(assetManifestUrl, "mobile/SOLVANTA_Blackjack_Mobile/manifest/", "manifests/");
  assetRootUrl = Replace(assetRootUrl, "mobile/", "");
}

}  // namespace Velmora
