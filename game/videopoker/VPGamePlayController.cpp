/*
 * Runs a round of video poker between the page, the server and the hands. A press of deal pays the
 * stake, asks the server and deals its first hand to the main player and the grid; holding a card
 * there flips its fellows in the grid, and the next press sends the discards and shows the drawn
 * hands. Each answer passes through coAsk, which lets only hands through that can be shown.
 * Recover takes up a round that was left between deal and draw. `handCount` counts the hands
 * besides the main one, so the server gets one more.
 */
#include "game/videopoker/VPGamePlayController.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/KQLog.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/table/cards/TableSounds.h"
#include "game/videopoker/VPSpeedController.h"
#include "game/videopoker/widgets/VPMultihandGridWidget.h"
#include "game/videopoker/widgets/VPWidgetLayout.h"

namespace Velmora {
namespace {

using VideoPoker::Hand;

// Hands besides the main one, so the player plays 1, 3, 5, 10, 25 or 50.
constexpr int AVAILABLE_HAND_COUNTS[] = {0, 2, 4, 9, 24, 49};
/// The coins of the last deal. The server keeps only what they were worth together.
constexpr std::string_view LAST_BET_KEY = "VideoPokerBet";

const VideoPokerController& Server() { return GameServer::GetInstance()->GetVideoPokerController(); }

bool CanBeShown(const Hand& hand) {
  return hand.cards.size() == VideoPoker::CARDS_IN_HAND &&
         !std::ranges::count(hand.cards, VideoPoker::Rank::Joker, &VideoPoker::Card::rank);
}

enum class Expected { Anything, Dealt, Drawn };

bool Fits(const SwingState& swing, Expected expected) {
  // No round under way is a good answer for a recovery, but not after a deal or a draw.
  if (!swing.state) return expected == Expected::Anything;
  const std::vector<Hand>& drawn = swing.state->drawnHands;
  return CanBeShown(swing.state->initialHand) && std::ranges::all_of(drawn, CanBeShown) &&
         expected != (drawn.empty() ? Expected::Drawn : Expected::Dealt);
}

/// Without an answer that can be shown the session ends: the next one learns how chips and cards stand.
Task<std::optional<SwingState>> coAsk(ServerCall<WireFormatSwingState> call, Expected expected) {
  const ServerAnswer<WireFormatSwingState> answer = co_await call;
  if (answer) {
    SwingState swing = answer->ToSwingState();
    if (Fits(swing, expected)) co_return swing;
    KQLog::LogError(
        "Video poker: the server's answer doesn't have the hands of five cards that were expected");
  }
  // An abandoned call ends quietly with no value; any other failure, and an answer that doesn't
  // fit, is fatal.
  if (answer || answer.WhyNot().reason != ServerFailure::Reason::Abandoned) NetworkManager::FatalFailure();
  co_return std::nullopt;
}

}  // namespace

FrameTask VPGamePlayController::coInit(Ref<VideoPokerSubView> page) {
  subView = page;
  mainPlayer = subView->mpf->Find("mainplayer")->Add<VPPlayer>();
  mainPlayer->Init(subView);
  for (int i = 0; i < VideoPoker::CARDS_IN_HAND; ++i)
    mainPlayer->Cards[i]->HoldChanged.Subscribe(*this, [this, i] { FlipCardsAt(i); });
  // The buttons are subscribed only after this, so no press finds the grids unfinished.
  co_await coPreCreateHands();
  SwitchToCurrentHands();

  subView->DealButtonPressed.Subscribe(*this, &VPGamePlayController::HandleDealButtonPressed);
  subView->HoldButtonPressed.Subscribe(*this, &VPGamePlayController::HandleHoldButtonPressed);
  subView->MultiHandButtonPressed.Subscribe(*this, &VPGamePlayController::ChangeHandCount);
}

FrameTask VPGamePlayController::coPreCreateHands() {
  for (const auto& grid : subView->widgetLayout->GetWidgets<VPMultihandGridWidget>()) {
    grid->CreateHands();
    grid->Object()->SetActive(false);
    // One grid per frame spreads the work of creating them.
    co_await NextFrame();
  }
}

void VPGamePlayController::ChangeHandCount() {
  // Finds the first count above the present one: 4 leads to 9, and 49 back to 0. A recovered count
  // that isn't in the list moves on to the next larger one.
  const auto next = std::ranges::upper_bound(AVAILABLE_HAND_COUNTS, handCount);
  handCount = next == std::end(AVAILABLE_HAND_COUNTS) ? 0 : *next;
  SwitchToCurrentHands();
}

void VPGamePlayController::SwitchToCurrentHands() {
  // The list is emptied here, so it stays empty when no grid has the wanted size, as with the main
  // hand alone.
  for (const Ref<VPHand>& hand : std::exchange(hands, {})) hand->ClearCards();
  for (const auto& grid : subView->widgetLayout->GetWidgets<VPMultihandGridWidget>()) {
    const bool isCurrent = std::ssize(grid->GetHands()) == handCount;
    grid->Object()->SetActive(isCurrent);
    if (isCurrent) hands = grid->GetHands();
  }
  // Only after the comparison above, which counts a grid's empty entries too.
  std::erase_if(hands, [](Ref<VPHand> hand) { return !hand; });
  subView->MultiHandCountChanged.Raise(handCount);
}

void VPGamePlayController::DestroyAllHands() {
  for (const Ref<VPHand>& hand : std::exchange(hands, {})) Destroy(hand->Object());
}

Task<bool> VPGamePlayController::Recover() {
  const std::optional<SwingState> swing = co_await coAsk(Server().GetRecoveryState(), Expected::Anything);
  if (!swing) co_return false;
  // Comes before RecoverWager, which names one of these chips to the page.
  subView->ChipRangeChanged.Raise(swing->vpMeta.chips);
  if (!swing->state) {
    KQLog::Log("No State in Progress");
  } else if (!swing->state->drawnHands.empty()) {
    // Its win is in the balance already.
    Server().AcknowledgeSwingResolution().Send();
  } else {
    RecoverWager(swing->vpMeta);
    co_await coDealCards(swing->state->initialHand);
  }
  co_return true;
}

void VPGamePlayController::RecoverWager(const VPMeta& meta) {
  handCount = std::max(meta.currentWager.numberOfHandsBeingPlayed - 1, 0);
  SwitchToCurrentHands();
  const int lastBet = std::clamp(The<KeyValueStore>().GetInteger(LAST_BET_KEY), 1, VideoPoker::MAX_COINS);
  // The wager per hand may fit several pairs, so the coins of the last deal are tried first. With
  // chips of 1, 5 and 10, a wager of 10 is 2 coins of 5 if the last bet was 2, but 1 coin of 10 if
  // it was 1. When no pair fits, nothing is raised.
  for (const int bet : {lastBet, 5, 4, 3, 2, 1}) {
    for (const int chip : meta.chips) {
      if (Decimal(chip) * bet == meta.currentWager.perHandWager)
        return subView->WagerRecovered.Raise(bet, chip);
    }
  }
}

void VPGamePlayController::HandleDealButtonPressed(int betAmount, int chipAmount) {
  PlayTableSound("button_press");
  // The main hand is paid for as well: 3 coins of 5 with `handCount` 4 cost 75.
  const Decimal total = Decimal(chipAmount) * betAmount * (handCount + 1);
  Stake stake;
  if (total > 0 && PlayerProgressManager::GetInstance()->SpendCredits(total, stake)) {
    StartTask(coDealCardsRequest(betAmount, chipAmount, std::move(stake)));
  } else {
    // Nothing was spent, so the page returns to where a deal can be asked for.
    subView->ChangePlayState(VideoPokerPlayState::Deal);
  }
}

FrameTask VPGamePlayController::coDealCardsRequest(int betAmount, int chipAmount, Stake stake) {
  // Stored before the server is asked, so that RecoverWager finds the coins even if the game ends
  // during the call.
  The<KeyValueStore>().SetInteger(LAST_BET_KEY, betAmount);
  The<KeyValueStore>().Save();
  const std::optional<SwingState> swing = co_await coAsk(
      Server().Deal(Decimal(chipAmount) * betAmount, betAmount, handCount + 1).Paying(std::move(stake)),
      Expected::Dealt);
  if (swing) co_await coDealCards(swing->state->initialHand);
}

FrameTask VPGamePlayController::coDealCards(Hand initialHand) {
  for (const Ref<VPHand>& hand : hands) hand->ClearCards();
  co_await mainPlayer->coDealCards(initialHand);
  for (const Ref<VPHand>& hand : hands) hand->DealCards(initialHand);
  // Cards can be touched only once all hands are dealt, so that no hold flips a grid that is still
  // without its cards.
  mainPlayer->AddButtonCollider();
  subView->ChangePlayState(VideoPokerPlayState::Hold);
}

void VPGamePlayController::FlipCardsAt(int index) {
  const bool isHeld = mainPlayer->Cards[index]->isHold;
  subView->PlaySound(isHeld ? "hold" : "unhold");
  // This toggles and doesn't set, so the grid keeps in step only if each change of `isHold`
  // arrives here exactly once.
  for (const Ref<VPHand>& hand : hands) hand->Cards[index]->SwitchCardFrond();
}

void VPGamePlayController::HandleHoldButtonPressed() {
  PlayTableSound("button_press");
  StartTask(coHoldCards());
}

FrameTask VPGamePlayController::coHoldCards() {
  // What the answer brings besides the cards, a new level for one, comes after them.
  ChoreographyManager::GetInstance()->SuppressChoreographyByPriority();
  drawRequest = StartTask(coAsk(Server().Draw(mainPlayer->TakeDiscards()), Expected::Drawn));
  const std::optional<SwingState> swing = co_await drawRequest;
  if (!swing) co_return;
  // At once: a drawn hand is never shown again, and so who leaves now isn't told its news twice.
  Server().AcknowledgeSwingResolution().Send();
  co_await coShowDraw(swing->state->drawnHands);

  EventManager::OnWagerComplete();
  co_await SubViewController::DrainSuppressionQueue();
  // A recovery may have set the meter to a balance that had the win in it already.
  EventManager::OnUpdateChipDisplay(true, false);
  // Last of all, so the page offers the next deal only when the win and the news held back have
  // been shown.
  subView->ChangePlayState(VideoPokerPlayState::Deal);
}

FrameTask VPGamePlayController::coShowDraw(std::vector<Hand> drawnHands) {
  // There is a first hand, because coAsk refuses a draw without any.
  co_await mainPlayer->coHoldCards(drawnHands[0]);
  // Entry 0 was the main hand, so grid hand 0 takes entry 1. The loop ends with the shorter list.
  for (std::size_t i = 0; i < hands.size() && i + 1 < drawnHands.size(); ++i)
    co_await hands[i]->coHoldCards(drawnHands[i + 1]);

  std::vector<std::shared_ptr<const Hand>> all;
  // Each hand is copied into shared ownership, so a listener may keep it after this task and its
  // list are gone.
  for (const Hand& hand : drawnHands) all.push_back(std::make_shared<const Hand>(hand));
  BlackjackEventManager::OnPokerHoldComplete(all);
}

}  // namespace Velmora
