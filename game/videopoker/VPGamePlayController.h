#pragma once
#include "game/net/requests/ServerCall.h"
#include "game/videopoker/VPHands.h"

namespace Velmora {

/// Plays the rounds: deal, hold, draw. The server decides every card and every win; this shows them.
class VPGamePlayController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  FrameTask coInit(Ref<VideoPokerSubView> page);
  /// Asks the server for the chips on offer, and deals again what the player has left undrawn. False without
  /// an answer.
  Task<bool> Recover();

  /// The grid that shows loses its cards for good.
  void DestroyAllHands();

  /// The last draw that the server was asked for.
  TaskResult<std::optional<SwingState>> drawRequest;

  Ref<VPPlayer> mainPlayer;
  /// Those of the grid that shows; none while the main hand plays alone.
  std::vector<Ref<VPHand>> hands;

 private:
  FrameTask coPreCreateHands();
  void ChangeHandCount();
  void SwitchToCurrentHands();
  void RecoverWager(const VPMeta& meta);

  void HandleDealButtonPressed(int betAmount, int chipAmount);
  FrameTask coDealCardsRequest(int betAmount, int chipAmount, Stake stake);
  FrameTask coDealCards(VideoPoker::Hand initialHand);
  void FlipCardsAt(int index);
  void HandleHoldButtonPressed();
  FrameTask coHoldCards();
  FrameTask coShowDraw(std::vector<VideoPoker::Hand> drawnHands);

  Ref<VideoPokerSubView> subView;
  int handCount = 0;
};

}  // namespace Velmora
