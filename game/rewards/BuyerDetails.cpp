/*
 * Reads, writes and deletes the buyer's three details in the ProtectedStore, with one table
 * driving all three operations so that they cannot disagree about the keys.
 */
#include "game/rewards/BuyerDetails.h"

#include "engine/storage/ProtectedStore.h"
#include "engine/world/World.h"
#include "game/framework/config/CommonConfig.h"

namespace Velmora {
namespace {

// Pairs a storage key with the member it fills. A new detail needs a row here, and IsComplete must
// be extended separately.
constexpr struct {
  std::string_view key;
  std::string BuyerDetails::* detail;
} KEYS[] = {
    {CommonConfig::LOCAL_PREFS_REWARD_INFO_FIRST_NAME, &BuyerDetails::firstName},
    {CommonConfig::LOCAL_PREFS_REWARD_INFO_LAST_NAME, &BuyerDetails::lastName},
    {CommonConfig::LOCAL_PREFS_REWARD_INFO_EMAIL, &BuyerDetails::email},
};

}  // namespace

BuyerDetails BuyerDetails::Stored() {
  BuyerDetails buyer;
  for (const auto& [key, detail] : KEYS) buyer.*detail = The<ProtectedStore>().Get(key);
  return buyer;
}

void BuyerDetails::Clear() {
  for (const auto& row : KEYS) The<ProtectedStore>().Delete(row.key);
}

void BuyerDetails::Store() const {
  for (const auto& [key, detail] : KEYS) The<ProtectedStore>().Set(key, this->*detail);
}

}  // namespace Velmora
