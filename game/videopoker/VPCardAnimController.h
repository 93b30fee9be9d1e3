#pragma once
#include "game/videopoker/PokerPlayingCard.h"

/// The cards of video poker don't fly: each jumps to its place, and the pace comes from the waits between
/// them.
namespace Velmora::VPCardAnimController {

constexpr float CARD_SCALE = 1.75f, CARD_ANIMATE_TIME = 0.05f;

/// Where it lies, face up.
void DealCard(const VideoPoker::Card& value, Ref<PokerPlayingCard> card);
/// To a place of the world; ends a moment later.
FrameTask coPlayCardAnimation(Ref<PokerPlayingCard> card, bool showFront, Vector3 position, Vector3 angles,
                              float scale);
inline FrameTask coPlayCardDealtAnimation(Ref<PokerPlayingCard> card, Vector3 destination) {
  return coPlayCardAnimation(card, true, destination, {}, CARD_SCALE);
}

}  // namespace Velmora::VPCardAnimController
