#pragma once
#include "game/framework/storage/CachedDataManager.h"

namespace Velmora {

/// Texts can change without a new version of the game: the content network's sheet of the player's language
/// is laid over those that the game was shipped with.
class LocalizationLoadController : public ICachedDataController {
 public:
  /// Texts that show already stay as they are.
  Task<bool> FetchData() override;
  /// New popups bring new texts.
  bool IsFetchedAgain() const override { return true; }
  /// The sheet as it came; none when it hasn't.
  const std::optional<std::string>& getDataForString() const { return sheet; }

 private:
  std::optional<std::string> sheet;
};

}  // namespace Velmora
