// A swing, from the deal to the last chip. The server decides every card and result; these tasks show them.
#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/EventManager.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/BJBonusController.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJDialogController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/controllers/VoiceManager.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"
#include "game/table/hands/CardList.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr std::string_view FIRST_DEAL_KEY = "FirstDeal", LAST_DEAL_AMOUNT_KEY = "LastDealAmount";
constexpr int FIRST_DEAL_MAX_LEVEL = 2;

/// What an answer has queued and nothing holds back, a level-up for one, plays before any card moves.
TaskHandle PendingChoreography() { return ChoreographyManager::GetInstance()->WaitForPendingChoreography(); }

// The option is stored as a number and cast without a check. A number that fits neither Always nor
// BlackjackOnly, such as that of Never, ends in false, so insurance is declined.
bool IsInsuranceWanted(bool hasBlackjack) {
  const auto option = InsuranceOption(The<KeyValueStore>().GetInteger(INSURANCE_OPTION_KEY));
  return option == InsuranceOption::Always || (option == InsuranceOption::BlackjackOnly && hasBlackjack);
}

}  // namespace

FrameTask BlackjackSubView::coPlaySwing(bool isRebet) {
  if (!co_await coDeal(isRebet)) co_return;
  co_await coTakeDealAction();
  co_await coPlayOn();
}

/// From the moment in which all have their cards; a swing that the player had left goes on here, too.
FrameTask BlackjackSubView::coPlayOn() {
  // Insurance comes ahead of the turns because its answer can end the swing: if the dealer has
  // blackjack, the loop below may not run at all.
  if (state->Allows(GameActions::Insurance)) {
    if (!co_await coInsure()) co_return;
  }
  while (!state->IsSwingOver()) {
    co_await handController->coProceed();
    const Ref<BlackjackPlayer> seat = handController->GetActivePlayer();
    if (!seat) break;
    // False means that a request has failed, not that the seat has lost. Nothing more is shown
    // then, neither the dealer's cards nor a payout.
    if (!co_await coPlaySeat(seat)) co_return;
  }
  activeIndex = -1;
  co_await coDealerDrawing();
  if (!co_await coHandleEndGameValue()) co_return;
  co_await coEndSwing();
}

// A deal out of bet mode has to wait for the camera, while a rebet has to clear the last cards
// first. The result is that of the request; false stops coPlaySwing.
Task<bool> BlackjackSubView::coDeal(bool isRebet) {
  if (!isRebet) co_await GameSeconds(BET_MODE_CAMERA_TRANSITION_INTERVAL);
  uiController->ShowPlayButtons(isRebet);
  collectibleController->ClearCollectible();
  EffectsManager::GetInstance()->ClearAllEffects();
  handController->PlayDealSound();
  if (isRebet) co_await coGatherCards();

  nextBonusGame.clear();
  NoteDeal();
  handController->FormatBettingIntoLists(wager, sideBets);
  // Started before it is awaited, so that AutoRebet can run while the answer is on its way. The
  // lists are filled above and hold the bets as they were before AutoRebet.
  const TaskResult<bool> request = StartTask(coRequest(GameActions::Deal));
  if (isRebet) handController->AutoRebet(true);
  co_return co_await request;
}

// The amount is overwritten at each deal, while the event goes out once. The stored key ends later
// calls early. So does a level of 3 or more, which leaves the key unwritten; level 2 still counts.
void BlackjackSubView::NoteDeal() const {
  KeyValueStore& store = The<KeyValueStore>();
  store.SetInteger(LAST_DEAL_AMOUNT_KEY, Decimal(handController->GetTotalMainBet()).ToInt());
  if (PlayerProgressManager::GetInstance()->currentLevel > FIRST_DEAL_MAX_LEVEL || store.Has(FIRST_DEAL_KEY))
    return;
  store.SetInteger(FIRST_DEAL_KEY, 1);
  UniversalAnalyticsManager::LogEvent(TrackingCommon::FirstDeal);
}

FrameTask BlackjackSubView::coTakeDealAction() {
  co_await PendingChoreography();
  co_await coDealOutCards();
  handController->LogDeal();
  co_await coShowBlackjacks();
  if (state->Allows(GameActions::Insurance)) co_await DrainSuppressionQueue();
}

/// They are paid at once, unless the dealer has one, too, or may have.
FrameTask BlackjackSubView::coShowBlackjacks() {
  // Blackjacks held back by an open insurance question are left to coSwitchOutOfInsureMode, which
  // goes on to coPayOutChips if the dealer has none.
  const bool areSafe = !state->Allows(GameActions::Insurance) && !state->HasDealerBlackjack();
  return handController->coHandlePlayerBlackjack(areSafe);
}

FrameTask BlackjackSubView::coGatherCards() { return handController->ClearPlayersAndDealer(); }

FrameTask BlackjackSubView::coDealOutCards() {
  co_await handController->coDealOutCards();
  co_await coDealHoleCard();
}

// A ten up may hide a blackjack, so the dealer looks at once, after a full deal interval in two
// halves; other cards take half of it. Where insurance is offered, the look comes in
// coSwitchOutOfInsureMode.
FrameTask BlackjackSubView::coDealHoleCard() {
  const Ref<BlackjackDealer> dealer = handController->dealer;
  dealer->DrawCard(FACE_DOWN);
  co_await GameSeconds(DEAL_ANIMATE_INTERVAL() / 2);
  if (dealer->UpCardValue() != 10) co_return;
  co_await GameSeconds(DEAL_ANIMATE_INTERVAL() / 2);
  co_await dealer->coDealerCheckCard();
}

// The callback is set before either branch because InsureDone is called at once when the stored
// option declines. The request goes to the server in both cases, with what the seats have chosen
// in insureList.
Task<bool> BlackjackSubView::coInsure() {
  Answer<> decided;
  insuranceWanted = decided.Callback();
  if (IsInsuranceWanted(handController->IsBlackjack())) {
    co_await coSwitchIntoInsureMode();
  } else {
    InsureDone();
  }
  co_await decided;

  // AddInsureStatusToList adds to the list, so entries of an earlier swing have to go first.
  insureList.clear();
  handController->AddInsureStatusToList(insureList);
  handController->LogInsurance();
  if (!co_await coRequest(GameActions::Insurance)) co_return false;
  co_await coSwitchOutOfInsureMode();
  co_return true;
}

FrameTask BlackjackSubView::coSwitchIntoInsureMode() {
  // Read before the await: coTakeGetStateAction clears isRecovering soon after recovery has
  // started coPlayOn. Read later, a resumed question would be spoken as if it were new.
  const bool isNews = !isRecovering;
  co_await uiController->coSwitchToInsureMode();
  if (isNews) VoiceManager::GetInstance()->Say(VoiceLine::Insurance);
  handController->ShowInsureButton();
}

FrameTask BlackjackSubView::coSwitchOutOfInsureMode() {
  uiController->SwitchOutOfInsureMode();
  co_await GameSeconds(UI_ANIMATE_INTERVAL());
  co_await handController->dealer->coDealerCheckCard();

  const bool isLost = handController->HandleInsureDone(state->HasDealerBlackjack());
  // With a dealer's blackjack nothing is paid here; coDealerDrawing shows the cards and tells the
  // dealer whether insurance pays.
  if (state->HasDealerBlackjack()) co_return;
  if (isLost) co_await GameSeconds(INSURANCE_RESOLVE_ANIMATE_INTERVAL());
  co_await handController->coPayOutChips();
}

Task<bool> BlackjackSubView::coPlaySeat(Ref<BlackjackPlayer> seat) {
  co_await Until([this] { return inputEnabled; });
  while (!seat->isEnded && !state->IsSwingOver()) {
    co_await DrainSuppressionQueue();
    // A new Answer for each pass, with its callback in place before the buttons are enabled, so
    // that a quick tap finds it.
    Answer<std::optional<Choice>> chosen;
    moveWanted = chosen.Callback();
    // A seat can be split once; GameState::From refuses an answer with three hands in one.
    uiController->EnableButtons(seat->cardListController->hasAPair && !seat->isSplit);
    const std::optional<Choice> choice = co_await chosen;

    // Doubling shows before the server has answered; the other moves wait for coShowMove.
    if (choice->move == GameActions::DoubleDown) seat->DoubleDown();
    if (!co_await coRequest(choice->move)) co_return false;
    co_await PendingChoreography();
    co_await coShowMove(seat, *choice);
  }
  co_return true;
}

FrameTask BlackjackSubView::coShowMove(Ref<BlackjackPlayer> seat, Choice choice) {
  const bool split = seat->IsCurrentHandTheSplitHand();
  // Taken from the cards on the table, before the new one is drawn. A hit on 10 and 2 that brings
  // a 5 logs 12, not 17.
  const int valueBefore = seat->CurrentCards()->value.low;
  const std::optional<Blackjack::Card> card = GetJustHitCard(split);
  switch (choice.move) {
    case GameActions::Hit:
      LogForSeat(TrackingBlackjack::Hit, activeIndex, split, valueBefore);
      if (card) co_await seat->coHit(GetValueFromCard(*card));
      break;
    case GameActions::DoubleDown:
      LogForSeat(TrackingBlackjack::DoubleDown, activeIndex, split, ValueOfDouble(choice.price));
      if (card) co_await seat->coHit(GetValueFromCard(*card), true);
      break;
    case GameActions::Split:
      LogForSeat(TrackingBlackjack::Split, activeIndex, false, choice.price);
      co_await seat->coSplit();
      break;
    default:
      LogForSeat(TrackingBlackjack::Stand, activeIndex, split, valueBefore);
      co_await seat->coStand();
  }
}

FrameTask BlackjackSubView::coDealerDrawing() {
  const Blackjack::Hand hand = state->state.dealerHand;
  if (state->HasDealerBlackjack()) themeController->UpdateBJCounterText(0, 1);
  uiController->ShowUI(uiController->uiRootPlay, false);
  co_await GameSeconds(HAND_ANIMATE_INTERVAL());

  std::vector<int> fromHoleCardOn;
  // Card 0 already lies face up, so the list starts with the hole card: 10, 6, 5 gives 6, 5. With
  // fewer than two cards it stays empty.
  for (std::size_t i = 1; i < hand.cards.size(); ++i)
    fromHoleCardOn.push_back(GetValueFromCard(hand.cards[i]));
  const bool insurancePays = state->HasDealerBlackjack() && handController->IsInsure();
  co_await handController->dealer->coSetStatusActive();
  co_await handController->dealer->coDealerHit(fromHoleCardOn, hand.handResult, insurancePays);
}

Task<bool> BlackjackSubView::coHandleEndGameValue() {
  const HandResult result = state->state.dealerHand.handResult;
  const bool hasDealerSpoken =
      result == HandResult::Busted || result == HandResult::Push || result == HandResult::Blackjack;
  // If the dealer has busted, pushed or got blackjack, the && skips HandleSweepSoundPlay
  // altogether and false is passed on.
  co_await handController->coHandleEndGameValue(!hasDealerSpoken && handController->HandleSweepSoundPlay());
  // With an offer the swing stays unacknowledged here, as in coTakeRecoveryAction; a bonus game
  // that is played settles it later by a claim or by its own acknowledgement.
  if (!bonusController->HasOffer()) {
    if (!co_await AcknowledgeSwingResolutionRequest()) co_return false;
  }
  ViewManager::GetInstance()->GetMainView()->AddChip(state->GetGameplayWinning());
  co_return true;
}

FrameTask BlackjackSubView::coEndSwing() {
  // A new level may open what is taught next.
  co_await PendingChoreography();
  // Whatever is to be shown to the player stops the automatic deals.
  const bool hasNews = dialogController->QueueUnlocks();
  if (hasNews || bonusController->HasOffer() || state->IsLadyLuckTriggered()) AutoBetCount = 0;
  EventManager::OnWagerComplete();
  co_await DrainSuppressionQueue();
  // Claims are whole chips; this brings in the halves, and whatever came with an answer that was lost.
  EventManager::OnUpdateChipDisplay(true, false);
  EventManager::OnUnlockView();

  co_await coVisit(EventTriggerLocation::PostHand);
  co_await coVisit(RoomAndGame() + "PostHand");
  // AutoBetCount is read anew after each wait, since it may have dropped to 0 meanwhile; then the
  // buttons come instead of the next deal.
  if (AutoBetCount > 0) co_await coUntilFree();
  if (AutoBetCount == 0 && !isBetMode) co_await uiController->coHandleEndGameButtons();
  // Needed before ShowOffer, because BJBonusController::Launch ignores taps while it is false.
  isGameEnded = true;
  bonusController->ShowOffer();
  if (AutoBetCount > 0) co_return Deal();
  StartTask(dialogController->coTeachAutoBet());
}

void BlackjackSubView::PlayCollectibleSound() { VoiceManager::GetInstance()->Say(VoiceLine::Collectible); }

void BlackjackSubView::PlayPlayerSweepSound() { VoiceManager::GetInstance()->Say(VoiceLine::PlayerSweep); }

void BlackjackSubView::PlayDealerSweepSound() {
  // The total decides, not the number of cards: 10, 6, 5 gets the line for 21, 10 and 9 the other.
  const bool has21 = state->state.dealerHand.value == 21;
  VoiceManager::GetInstance()->Say(has21 ? VoiceLine::DealerSweep21 : VoiceLine::DealerSweep);
}

void BlackjackSubView::PlayDealerBustSound() { VoiceManager::GetInstance()->Say(VoiceLine::DealerBust); }

FrameTask BlackjackSubView::coPlayerBJSound() {
  return VoiceManager::GetInstance()->coSay(VoiceLine::PlayerBlackjack);
}

}  // namespace Velmora
