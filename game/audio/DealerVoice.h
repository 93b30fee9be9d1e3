#pragma once
#include "game/framework/storage/PersistentLocalPrefsManager.h"

namespace Velmora {

/// Whose voice the dealer has, as the player chose it: "None", "Female" or "Male".
inline const std::string_view DEALER_VOICE_KEY = PersistentLocalPrefsManager::Keep("VoiceType", "Female");

}  // namespace Velmora
