/*
 * Shows the dealer's part of a swing from cards and a result that are handed in. The peek at the
 * hole card stands alone; coDealerHit is the main path, which turns that card over, draws the rest
 * through the base class, shows the result and lays the hand down. The steps await each other, so
 * the order on screen is the order in the code. During a replay, voices and the bust sound are
 * left out.
 */
#include "game/table/hands/BlackjackDealer.h"

#include "engine/scene/ClassTable.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/controllers/VoiceManager.h"

namespace Velmora {
namespace {

// How the hole card is held for a peek.
constexpr float PEEK_SCALE = 1.2f;
constexpr Vector3 PEEK_LIFT{0, 0, -20}, PEEK_TURN{0, 0, 20};
constexpr Vector3 PUSH_TEXT_POSITION{0, 175, -3};

}  // namespace

void BlackjackDealer::Describe(ClassTable& table) { BlackjackHand::Describe(table); }

int BlackjackDealer::UpCardValue() const {
  return cardListController->cardList.empty() ? 0 : cardListController->cardList[0]->Value();
}

FrameTask BlackjackDealer::coDealerCheckCard() {
  if (cardListController->Count() < 2) co_return;
  const Ref<BlackjackPlayingCard> card = cardListController->cardList[1];
  // The card must lie still before its place is read, or the peek would later put it back
  // somewhere along its flight.
  co_await card->UntilLanded();
  const Ref<SceneObject> hole = card->Object();
  const Vector3 position = hole->LocalPosition(), scale = hole->LocalScale(), angles = hole->LocalAngles();
  // Part 1 holds the card up, part 0 brings it back. Both start from the values saved above, so
  // repeated peeks don't shift it. The three movements run side by side and are not awaited here.
  const auto hold = [&](float part) {
    const float seconds = table->HAND_ANIMATE_INTERVAL();
    ScaleTo(hole, scale * Lerp(1, PEEK_SCALE, part), seconds);
    MoveTo(hole, position + PEEK_LIFT * part, seconds);
    TurnTo(hole, angles + PEEK_TURN * part, seconds);
  };
  hold(1);
  co_await GameSeconds(table->INSURANCE_CHECK_ANIMATE_INTERVAL());
  hold(0);
  co_await GameSeconds(table->INSURANCE_CHECK_ANIMATE_INTERVAL() / 2);
}

FrameTask BlackjackDealer::coDealerHit(std::vector<int> numbers, HandResult result, bool insuranceTaken) {
  EventManager::OnLockView();
  const Ref<CardList> cards = cardListController;
  // Without numbers, or without a hole card, no card is shown, but the result still is.
  if (!numbers.empty() && cards->Count() >= 2) {
    co_await cards->coRevealCard(numbers[0]);
    co_await GameSeconds(table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL());
    // Cards that lie there already, after a replay, are not drawn again.
    for (int next = cards->Count() - 1; next < std::ssize(numbers); ++next) {
      // With {10, 5, 3} and two cards on the table, 10 is revealed and `next` starts at 1, so 5
      // and 3 are drawn. If three cards lie there already, it starts at 2 and just 3 is drawn.
      co_await coHit(numbers[next]);
      co_await GameSeconds(table->HAND_MARKER_UPDATE_ANIMATE_INTERVAL());
    }
  }
  isEnded = true;
  isCurrentActive = false;
  co_await coShowResult(result, insuranceTaken);
  AnimateCardsToInactivePosition();
}

FrameTask BlackjackDealer::coShowResult(HandResult result, bool insuranceTaken) {
  if (result == HandResult::Blackjack) {
    isBlackjack = true;
    co_await cardListController->coSetBlackjack();
    co_await coSay(VoiceLine::DealerBlackjack);
    if (insuranceTaken) co_await coSay(VoiceLine::InsurancePays);
  } else if (result == HandResult::Push && Has22()) {
    cardListController->marker->SetColor(HandMarker::COLOR_CARD_COUNT_PUSH_22);
    cardListController->marker->StartTask(cardListController->marker->coShowBanner("FreebetPush"));
    // Not awaited, so the hand is laid down while the text is still on screen.
    StartTask(coShowPushText());
  } else if (result == HandResult::Busted) {
    cardListController->SetBust();
    if (!table->isRecovering) table->PlayDealerBustSound();
  }
}

FrameTask BlackjackDealer::coShowPushText() {
  const Ref<SceneObject> source = co_await AssetBundleManager::GetInstance()->GetTemplate(
      BlackJackConfig::GetBundleForGame(BlackjackGameManager::GetInstance()->gameID),
      "Prefabs/Effects/FreebetPushText");
  const Ref<SceneObject> text = Copy(source, {.parent = table->Object(), .position = PUSH_TEXT_POSITION});
  if (!text) co_return;
  // Starts from nothing, so that the pop has its full range to grow.
  text->SetLocalScale(0);
  co_await ScaleTo(text, 1, table->FB_POP_INTERVAL(), Ease::BackOut);
  co_await GameSeconds(table->FB_STAY_INTERVAL());
  co_await ScaleTo(text, 0, table->FB_POP_INTERVAL(), Ease::BackIn);
  Destroy(text);
}

}  // namespace Velmora
