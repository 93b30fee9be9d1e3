#pragma once
#include "engine/tasks/Owner.h"

namespace Velmora {

/// Texts can change without a new version of the game: the content network's sheet of the player's language
/// is laid over those that the game was shipped with.
class LocalizationLoadController : public Owner {
 public:
  /// Answers whether there was one. Texts that show already stay as they are.
  Task<bool> FetchData();
};

}  // namespace Velmora
