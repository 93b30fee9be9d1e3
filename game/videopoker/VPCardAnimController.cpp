/*
 * Puts value, side and place on a card at once; only the wait at the end of coPlayCardAnimation
 * takes time, and callers that await it get their cards one after another.
 */
#include "game/videopoker/VPCardAnimController.h"

namespace Velmora::VPCardAnimController {

void DealCard(const VideoPoker::Card& value, Ref<PokerPlayingCard> card) {
  card->ApplyValue(value);
  card->EnableCardFront(true);
}

FrameTask coPlayCardAnimation(Ref<PokerPlayingCard> card, bool showFront, Vector3 position, Vector3 angles,
                              float scale) {
  card->Object()->SetWorldPosition(position);
  card->Object()->SetLocalAngles(angles);
  card->Object()->SetLocalScale(scale);
  card->EnableCardFront(showFront);
  co_await GameSeconds(CARD_ANIMATE_TIME);
}

}  // namespace Velmora::VPCardAnimController
