/*
 * Plays the blackjack tables' effects from their common bundle. PlayCardSound draws a number,
 * makes a name of it and passes that to PlayTableSound, which puts the shared path before it.
 */
#include "game/table/cards/TableSounds.h"

#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {

void PlayTableSound(std::string_view name, float volume) {
  SoundManager::GetInstance()->playSoundEffect(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC,
                                               "Audio/SFX/bj_audio_SFX_" + std::string(name),
                                               {.volume = volume});
}

// If 2 is drawn, the name is "single_card_deal_02".
void PlayCardSound() { PlayTableSound("single_card_deal_0" + std::to_string(The<Random>().Whole(1, 4))); }

}  // namespace Velmora
