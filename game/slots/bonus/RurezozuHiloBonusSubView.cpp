/*
 * Runs the hi-lo game from the machine's saved state to the payout. PrepareView builds six places,
 * each with a card and a pair of targets, and replays the past guesses onto them. From then on a
 * tap reaches HiLoPick, coGuess asks the server, and its answer either opens the next guess or
 * leads to the end of the game. `state` is the index of the last open card, so the card and the
 * targets in play are those at `state + 1`. `totalWinnings` is raised at once, while the number on
 * the sign follows.
 */
#include "game/slots/bonus/RurezozuHiloBonusSubView.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/net/models/games/Slots.h"
#include "game/slots/bonus/CardController.h"
#include "game/slots/bonus/RurezozuBonus.h"
#include "game/slots/bonus/RurezozuHiLoTargetController.h"

namespace Velmora {
namespace {

using enum SoundList;
using namespace RurezozuBonus;

constexpr int LAST_PLACE = CardController::PLACES - 1;
constexpr float LOWER_SIGN_Y = -670;
constexpr float COUNT_SECONDS = 2, CELEBRATION_SECONDS = 7.5f;

int Sum(int chips, int more) { return (Decimal(chips) + more).ToInt(); }

}  // namespace

void RurezozuHiloBonusSubView::Describe(ClassTable& table) {
  BonusSubView::Describe(table);
  // The targets' buttons have this view's object as their target, and HiLoPick is the operation it
  // offers them.
  table.Operations<&RurezozuHiloBonusSubView::HiLoPick>();
}

std::string RurezozuHiloBonusSubView::GameName() const { return std::string(CommonConfig::GAME_RUREZOZU); }

FrameTask RurezozuHiloBonusSubView::PrepareView() {
  // A machine without a saved game gets a default one, which is a fresh start. The copy stays the
  // same through the loading below.
  const HiLoGameInProgress game =
      The<CurrentMachine>().metaData->hiloBonusState.value_or(HiLoGameInProgress());
  co_await BuildGameView();
  // This needs the cards and targets that BuildGameView has just put in place.
  InitializeHiLoGame(game);
  co_await BonusSubView::PrepareView();
}

FrameTask RurezozuHiloBonusSubView::BuildGameView() {
  BG = co_await coAddScenery("prefabs/HiloBonus/BPF-Hi Low",
                             viewAnchors->At(NinePointAnchor::Location::MiddleCenter));
  winningsNumber = BG->Find<RichText>("Winnings/Number");
  for (int place = 0; place <= LAST_PLACE; ++place) {
    const Ref<SceneObject> location = BG->Find("Middle Things/Location" + std::to_string(place));
    const Ref<SceneObject> targets = co_await coAdd("prefabs/HiloBonus/Target Arrangment", location);
    hiloTargets.push_back(targets->Add<RurezozuHiLoTargetController>());
    hiloTargets.back()->init(Object());
    const Ref<SceneObject> card = co_await coAdd("prefabs/HiloBonus/PlayingCard", location, {0, 0, -2});
    cards.push_back(card->Add<CardController>());
    cards.back()->init(place);
  }
  // Nothing is guessed about the first card. Its targets exist all the same, so that one index
  // serves both cards and targets.
  hiloTargets.front()->hideTargets();
}

void RurezozuHiloBonusSubView::InitializeHiLoGame(const HiLoGameInProgress& game) {
  // With two past cards `state` is 2: cards 0 and 1 show them, the targets at 1 and 2 are shot,
  // card 2 shows the current value, and the next guess is for card 3. The past decisions and pays
  // must be at least as long as `state`.
  state = std::min(int(game.pastShown.size()), LAST_PLACE);
  for (int place = 0; place < state; ++place) {
    cards[place]->setCard(game.pastShown[place]);
    hiloTargets[place + 1]->SetTargetShot(game.pastDecisions[place], true);
    totalWinnings = Sum(totalWinnings, game.pastPays[place]);
  }
  // A negative current value means that there is none; the last value turned up stands in for it
  // once a guess has been made.
  cards[state]->setCard(game.currentShown < 0 && state > 0 ? game.pastActuals.back() : game.currentShown);
  winningsNumber->text = Util::formatNumber(totalWinnings);
}

FrameTask RurezozuHiloBonusSubView::PlayOpeningAnimation() {
  AwaitNextGuess();
  co_await BonusSubView::PlayOpeningAnimation();
}

void RurezozuHiloBonusSubView::AwaitNextGuess() {
  if (state < LAST_PLACE) {
    awaitsGuess = true;
    return hiloTargets[state + 1]->SetTargetsEnabled(true);
  }
  // Five answered guesses use up the row, so there is no `state + 1` to offer. The game is then
  // closed as won, with the whole total as its single pay.
  KQLog::LogError("The hi-lo game has no card left, and the server has not ended it");
  GameOver gameOver;
  gameOver.won = true;
  gameOver.pastPays = {totalWinnings};
  StartTask(ExecuteGameOverState(gameOver));
}

void RurezozuHiloBonusSubView::HiLoPick(const std::string& choice) {
  if (choice != "high" && choice != "low") return KQLog::LogError("Unexpected HiLo pick choice");
  // Taking the flag back lets one shot through for each card. An unknown choice has returned above
  // and leaves the guess open.
  if (std::exchange(awaitsGuess, false)) StartTask(coGuess(choice == "high"));
}

FrameTask RurezozuHiloBonusSubView::coGuess(bool isHigh) {
  Slide(BG->Find("Winnings"), LOWER_SIGN_Y, 0.8f);
  Slide(BG->Find("Rule"), -OUT_OF_SIGHT_Y, 0.8f);
  Play(SFX_rurezozu_hilo_ricochet);
  Play(SFX_rurezozu_hilo_cardspin, true);
  hiloTargets[state + 1]->SetTargetShot(isHigh, false);
  cards[state + 1]->spinCard();

  const auto answer = co_await GameServer::GetInstance()->Rurezozu_Hilo_Advance(isHigh);
  if (!answer) co_return;  // the session starts anew
  const std::optional<GameOver> gameOver = answer->gameOver;
  // `state` moves on only now that the server has answered; until then the spinning card is still
  // at `state + 1`. A turn is a success unless it ended the game without a win.
  co_await cards[++state]->FinalizeSpin(answer->actualValueFlipped, !gameOver || gameOver->won);

  const int oldTotal = totalWinnings;
  totalWinnings =
      Sum(Sum(oldTotal, answer->awardForSuccessfulFlip), gameOver ? gameOver->possibleGameOverPrize : 0);
  // Replacing the earlier count keeps two of them from writing to the same sign.
  ReplaceTask(counting, IncrementWinnings(oldTotal));
  if (!gameOver) co_return AwaitNextGuess();
  co_await ExecuteGameOverState(*gameOver);
}

// It counts two thirds of the way, and jumps the rest.
FrameTask RurezozuHiloBonusSubView::IncrementWinnings(int oldTotal) {
  // From 1000 to 4000 it shows 2000 after one second and nearly 3000 at the end of the second; the
  // line after the loop then sets 4000.
  for (double elapsed = 0; elapsed < COUNT_SECONDS; elapsed += Object()->StepSeconds()) {
    winningsNumber->text = Util::formatNumber(oldTotal + int((totalWinnings - oldTotal) * elapsed / 3));
    co_await NextFrame();
  }
  winningsNumber->text = Util::formatNumber(totalWinnings);
}

FrameTask RurezozuHiloBonusSubView::ExecuteGameOverState(GameOver gameOver) {
  // The server is told before anything is shown, and the show doesn't wait for its reply.
  GameServer::GetInstance()->Rurezozu_Hilo_Acknowledge_Gameover(gameOver.TotalWon()).Send();
  Play(SFX_rurezozu_award_large);
  if (gameOver.won) {
    co_await GameSeconds(2);
  } else {
    co_await BurnCards();
  }

  const Ref<SceneObject> readout = BG->Find("Readout");
  // A lost game has two texts: one for a prize below 1, the other for a consolation prize.
  readout->Find<RichText>("Text")->text = Localized(gameOver.won                         ? "HILO_WON"
                                                    : gameOver.possibleGameOverPrize < 1 ? "HILO_LOST"
                                                                                         : "HILO_CONSOLED");
  co_await Slide(readout, 0, 0.5f, Ease::BackOut);
  co_await GameSeconds(1);
  co_await Slide(readout, -OUT_OF_SIGHT_Y, 0.5f, Ease::CubicIn);

  Slide(BG->Find("Winnings"), -OUT_OF_SIGHT_Y, 0.3f);
  Slide(BG->Find("Title"), OUT_OF_SIGHT_Y, 0.8f);
  co_await coCelebrate(BG, totalWinnings, gameOver.won);
  isReadyToExit = true;
  co_await GameSeconds(CELEBRATION_SECONDS);
  // The flag is looked at again after the wait, so the view leaves from here only if it is still
  // set.
  if (isReadyToExit) Exit();
}

FrameTask RurezozuHiloBonusSubView::BurnCards() {
  Play(SFX_rurezozu_card_burning, true);
  // `state` is the card just guessed wrongly, so it burns first and then those never reached: a
  // loss at 2 burns cards 2 to 5, 0.3 seconds apart.
  for (int place = state; place <= LAST_PLACE; ++place) {
    StartTask(cards[place]->coBurn());
    co_await GameSeconds(0.3f);
  }
  co_await GameSeconds(1);
  StopLoop(SFX_rurezozu_card_burning);
}

void RurezozuHiloBonusSubView::Exit() {
  // The winnings are stored before the return to the machine begins.
  ReportPayout(CommonConfig::CommonGameTypes::HiLoBonus, totalWinnings);
  ReturnToMachine();
}

}  // namespace Velmora
