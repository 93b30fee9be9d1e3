/*
 * Plays the slot machines and their bonus games, and rebuilds answers that were lost. FindMachine
 * gives the address and the answer types for a game's name, and a name it doesn't know becomes a
 * refused call. Each play has a function that compares the machine as the player last saw it with
 * its state on the server: it makes up the missing answer, returns null if the play wasn't
 * received, or throws if the answer can't be known any more. Answers that do arrive are applied to
 * the CurrentMachine, so that the next comparison starts from there.
 */
#include <fmt/format.h>
#include <stdexcept>

#include "engine/world/World.h"
#include "game/net/GameServer.h"
#include "game/net/Ledger.h"
#include "game/net/models/games/Slots.h"
#include "game/net/operations/ServerRow.h"

namespace Velmora {

using GameModels::MetaData;
using SlotsModels::JackpotSpin;
using SlotsModels::SpinRequest;
using SlotsModels::SpinResult;

// What differs between machines. It holds only references, to a controller in the GameServer and
// to static answer types, so it must not outlive the GameServer.
struct GameServer::Machine {
  const ApiController& area;
  int paylines;
  // Both read a subclass for the machine but give it out as the common MetaData or SpinResult.
  const AnswerType &metaData, &spinResult;
};

std::optional<GameServer::Machine> GameServer::FindMachine(std::string_view gameName) const {
  if (gameName == CommonConfig::GAME_RIZAZED) {
    return Machine{games.rizazed, SlotsModels::NUM_PAY_LINES_FOUR_ROWS,
                   ANSWER_TYPE<MetaData, RizazedGameModels::MetaData>,
                   ANSWER_TYPE<SpinResult, RizazedSlotsModels::SpinResult>};
  }
  if (gameName == CommonConfig::GAME_RUREZOZU) {
    return Machine{games.rurezozu, SlotsModels::NUM_PAY_LINES,
                   ANSWER_TYPE<MetaData, RurezozuGameModels::MetaData>,
                   ANSWER_TYPE<SpinResult, RurezozuSlotsModels::SpinResult>};
  }
  // Callers must check for this before they use the machine. A new machine needs a branch of its
  // own above.
  return std::nullopt;
}

namespace {

template <class T>
ServerCall<T> Unknown(std::string_view operation, std::string_view gameName) {
  // A refused call has no answer to read, so the empty answer type will do for every T.
  return {
      Transaction::Refused(fmt::format("Attempt to call {} with unknown gameName[{}]", operation, gameName)),
      ANSWER_TYPE<void>};
}

/// A lost answer is found from the machine as the server has it now and as the player last saw it.
/// `find` makes the answer out of the two, or none when they are the same.
template <class T, class Find>
ServerCall<T> FindLost(ServerCall<T> call, const ServerCall<MetaData>& question, Find find) {
  // The pointer is copied when the call is made. If the CurrentMachine gets new data meanwhile,
  // `before` is still the old one, though changes made within the same object do show.
  return call.template AskFirst<MetaData>(
      question, [before = The<CurrentMachine>().metaData, find](const std::shared_ptr<MetaData>& now) {
        // Null would mean that nothing has changed and invite a second play, so not knowing has to
        // be an error.
        if (!before) throw std::runtime_error("nobody knows how the machine was before");
        return find(*before, *now);
      });
}

const std::vector<std::vector<int>>& ReelsOf(const MetaData& machine) {
  const SlotsModels::State& state = machine.slotsState;
  // The last spin's reels win over the machine's own, which are used only when there was no spin.
  return state.lastSpinResult ? state.lastSpinResult->reelsBySymbolIndex : state.reelsBySymbolIndex;
}
int FreeSpinsOf(const MetaData& machine) {
  const auto& freeSpins = machine.slotsState.freeSpinState;
  return freeSpins ? freeSpins->numRemainingFreeSpins : 0;
}

/// What was at stake, and what the player had before.
struct SentSpin {
  // Zero for a free spin, which costs nothing.
  int wager;
  Balances balances;
};

/// What the reels have won, without the gifts and prizes that came with it, if the server tells of those.
Decimal WinOfReels(const Balances& now, const SentSpin& sent) {
  // The wager is added back because it has already been taken from the credits. With 1000 before,
  // a wager of 100, 1150 now and a gift of 50, the reels have won 1150 - 1000 + 100 - 50 = 200.
  Decimal win = now.credits - sent.balances.credits + sent.wager;
  for (const Balances::Delta& delta : now.deltas) {
    if (delta.currencyType == DeltaCurrencyType::Credits && delta.reason != DeltaReason::SlotsGamePlay)
      win -= delta.amount;
  }
  // A win is never below zero, even if credits have gone elsewhere meanwhile.
  return std::max(win, Decimal());
}

/// The chips that it has won are among the balances; only the lines on which it has won them stay unknown.
/// The reels say little: the server may show any as the machine's.
std::shared_ptr<SpinResult> FindSpin(const MetaData& before, const MetaData& now, const SentSpin& sent,
                                     const AnswerType& type) {
  const int freeSpins = FreeSpinsOf(before);
  const Balances* const balances = now.commonValue ? now.commonValue->balances.get() : nullptr;
  // Credits alone aren't enough: a spin that wins just its wager leaves them as they were, but the
  // experience may have grown. The reels are compared only if the server tells no balances.
  const bool hasChanged = balances ? balances->credits != sent.balances.credits ||
                                         balances->experience != sent.balances.experience
                                   : ReelsOf(before) != ReelsOf(now);
  // A free spin may change neither credits nor experience, but it uses up one of the free spins; a
  // bonus game that was triggered shows in GameToLaunch. Only if all of these are the same was the
  // spin not received.
  if (!hasChanged && freeSpins == FreeSpinsOf(now) && before.GameToLaunch() == now.GameToLaunch())
    return nullptr;
  // An empty object is read with the machine's own type, so the result is of the right subclass
  // and has the components that are looked for below.
  const auto spin = std::static_pointer_cast<SpinResult>(type.read(Json::Object()));
  if (balances) {
    spin->winOfUnknownLines = WinOfReels(*balances, sent).ToInt64();
    const Decimal prize =
        balances->GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::ProgressiveJackpot);
    // WinOfReels has already left the jackpot out, as its reason isn't SlotsGamePlay, so it isn't
    // counted twice.
    if (prize > 0) spin->jackpot = std::make_shared<JackpotSpin>(JackpotSpin{.onWin = {{prize}}});
  }
  spin->commonValue = now.commonValue;
  spin->reelsBySymbolIndex = ReelsOf(now);

  std::optional<FreeSpinPackage> package;
  // The spin itself may have used one, which is taken off first. From 3 to 12 means 12 - 2 = 10
  // won; from 3 to 2 means none; from 0 to 10 means all 10, since the count can't go below zero.
  const int won = FreeSpinsOf(now) - std::max(freeSpins - 1, 0);
  if (won > 0) {
    // There is a state to read here: without one, FreeSpinsOf gives 0 and nothing would have been
    // won.
    const FreeSpinState& batch = *now.slotsState.freeSpinState;
    package = {won, batch.requiredWager, batch.sampleCompliantFreeSpinWagers};
  }
  // Which components exist depends on the machine's kind of result; those it lacks are passed
  // over.
  if (const auto component = spin->GetComponent<InstantFreeSpinsSpinResult>())
    component->freeSpinsTriggerInstant = package;
  if (const auto component = spin->GetComponent<AccumulatedFreeSpinsSpinResult>()) {
    component->freeSpinsTriggerInstant = package;
    // The answer tells only the symbols that this spin added, while the machine keeps the sum: 7
    // before and 9 now make 2.
    component->accumulatedSymbols =
        now.slotsState.freeSpinAccumulatorSymbols - before.slotsState.freeSpinAccumulatorSymbols;
  }
  if (const auto component = spin->GetComponent<PickBonusTriggeredComponent>())
    component->bonusState = now.pickBonusState;
  if (const auto component = spin->GetComponent<HiLoBonusTriggeredComponent>())
    component->bonusState = now.hiloBonusState;
  return spin;
}

// Every guess adds an entry to the history, so the last entry is the lost answer if there are more
// than before. With 2 pays known and 3 now, the third is taken.
std::shared_ptr<HiLoAdvanceResponse> FindGuess(const MetaData& before, const MetaData& now) {
  const std::size_t known = before.hiloBonusState ? before.hiloBonusState->pastPays.size() : 0;
  const auto answer = std::make_shared<HiLoAdvanceResponse>();
  answer->commonValue = now.commonValue;
  answer->gameOver = now.hiloGameOverState;
  // A finished game has its history in the game over state, so that is looked at first. If there
  // is neither state, the history is empty.
  const HiLoHistory history = now.hiloGameOverState ? HiLoHistory(*now.hiloGameOverState)
                              : now.hiloBonusState  ? HiLoHistory(*now.hiloBonusState)
                                                    : HiLoHistory();
  // Only a game still running can show that the guess wasn't received. Once it is over, the count
  // doesn't matter.
  if (now.hiloBonusState && history.pastPays.size() == known) return nullptr;
  // Nothing is left to read the card from, and back() needs at least one entry.
  if (history.pastPays.empty()) throw std::runtime_error("the game is over");
  answer->actualValueFlipped = history.pastActuals.back();
  answer->awardForSuccessfulFlip = history.pastPays.back();
  return answer;
}

// The first pick stays in the bonus state until the second, so its value can be read from there.
// Without a bonus state the value is gone, and without a first pick the request wasn't received.
std::shared_ptr<PickGameAResponse> FindFirstPick(const MetaData&, const MetaData& now) {
  if (!now.pickBonusState) throw std::runtime_error("the game is over");
  if (!now.pickBonusState->firstPickIndex) return nullptr;
  const auto answer = std::make_shared<PickGameAResponse>();
  answer->commonValue = now.commonValue;
  answer->flippedValue = now.pickBonusState->FirstPickId();
  return answer;
}

std::shared_ptr<PickGameBResponse> FindSecondPick(const MetaData&, const MetaData& now) {
  // While the first pick is still open, the second wasn't received and may be sent again.
  // Otherwise it was played, but the state no longer tells what it showed, so this function never
  // makes up an answer.
  if (now.pickBonusState && now.pickBonusState->firstPickIndex) return nullptr;
  throw std::runtime_error("both doors are closed again");
}

}  // namespace

ServerCall<MetaData> GameServer::Game_GetMetaData(std::string_view gameName, bool allowRecovery) const {
  const auto machine = FindMachine(gameName);
  if (!machine) return Unknown<MetaData>("Game_GetMetaData", gameName);
  // The questions after a lost answer pass false for allowRecovery and so ask with Recovery::None.
  // The reels are demanded because ReelsOf compares them.
  return {machine->area.Get({"state"})
              .With(allowRecovery ? Recovery::Refresh : Recovery::None)
              .MustTell({"ReelsBySymbolIndex"}),
          machine->metaData};
}

ServerCall<SpinResult> GameServer::Slots_Spin(std::string_view gameName, int wagerPerLine) const {
  const auto machine = FindMachine(gameName);
  if (!machine) return Unknown<SpinResult>("Slots_Spin", gameName);
  return Spin(gameName, SpinRequest::Paid(machine->paylines, wagerPerLine));
}

ServerCall<SpinResult> GameServer::Slots_FreeSpin(std::string_view gameName, int wagerPerLine,
                                                  int freeSpinsRemaining,
                                                  const std::vector<int>& freeSpinTotals) const {
  // Spin takes the machine without a check, so an unknown name has to be stopped here.
  if (!FindMachine(gameName)) return Unknown<SpinResult>("Slots_FreeSpin", gameName);
  return Spin(gameName, SpinRequest::Free(wagerPerLine, freeSpinsRemaining, freeSpinTotals));
}

ServerCall<SpinResult> GameServer::Spin(std::string_view gameName, const SpinRequest& request) const {
  const Machine machine = *FindMachine(gameName);
  // Shared, because the balances are filled in later, when the request leaves, and read later
  // still, if its answer is lost.
  const auto sent =
      std::make_shared<SentSpin>(SentSpin{request.freeSpins.empty() ? request.wagers.front() : 0});
  Transaction spin = machine.area.Post({"spin"}, ToJson(request))
                         .With(Recovery::Slots)
                         .MustTell({"ReelIndex", "ReelsBySymbolIndex"});
  // The balances are taken at the moment of sending. Had they been taken when the call was made,
  // whatever came in between would look like this spin's win.
  spin.leaving = [sent] { sent->balances = The<Ledger>().Told(); };
  // `type` refers to the static answer type and not to the local `machine`, so it still holds when
  // the question is answered.
  return FindLost(ServerCall<SpinResult>(spin, machine.spinResult), Game_GetMetaData(gameName, false),
                  [sent, &type = machine.spinResult](const MetaData& before, const MetaData& now) {
                    return FindSpin(before, now, *sent, type);
                  });
}

ServerCall<HiLoAdvanceResponse> GameServer::Rurezozu_Hilo_Advance(bool high) const {
  ServerCall<HiLoAdvanceResponse> guess = games.rurezozu.Post({"hiloadvance"}, ToJson(HiLoAdvance{high}))
                                              .With(Recovery::Slots)
                                              .MustTell({"ActualValueFlipped"});
  // Brings the player's machine up to date, as FindGuess counts the pays it knows. There may be no
  // current machine any more, and then there is nothing to do.
  guess.Note([high](const auto& answer) {
    if (const auto& machine = The<CurrentMachine>().metaData) machine->ApplyGuess(high, *answer);
  });
  return FindLost(guess, Game_GetMetaData(CommonConfig::GAME_RUREZOZU, false), FindGuess);
}

ServerCall<> GameServer::Rurezozu_Hilo_Acknowledge_Gameover(int knownMoneyWon) const {
  ServerCall<> acknowledgement =
      games.rurezozu.Post({"hiloackgameover"}, ToJson(HiLoAckGameOver{knownMoneyWon})).With(Recovery::Slots);
  // The server has closed the game, so it is removed from the player's machine too.
  acknowledgement.Note([](const auto&) {
    if (const auto& machine = The<CurrentMachine>().metaData) machine->hiloGameOverState.reset();
  });
  // FindLost isn't needed, since the server's state says enough by itself: if the game over state
  // is still there, the acknowledgement wasn't received; if it is gone, it was.
  return acknowledgement.AskFirst<MetaData>(
      Game_GetMetaData(CommonConfig::GAME_RUREZOZU, false),
      [](const std::shared_ptr<MetaData>& now) { return now->hiloGameOverState ? nullptr : now; });
}

ServerCall<PickGameAResponse> GameServer::Rurezozu_MatchBonus_PickA(int index) const {
  ServerCall<PickGameAResponse> pick = games.rurezozu.Post({"pickgamepicka"}, ToJson(PickRequest{index}))
                                           .With(Recovery::Slots)
                                           .MustTell({"Flipped"});
  // The answer doesn't tell which door was opened, so the index is kept from the request.
  pick.Note([index](const auto& answer) {
    if (const auto& machine = The<CurrentMachine>().metaData) machine->ApplyFirstPick(index, *answer);
  });
  return FindLost(pick, Game_GetMetaData(CommonConfig::GAME_RUREZOZU, false), FindFirstPick);
}

ServerCall<PickGameBResponse> GameServer::Rurezozu_MatchBonus_PickB(int index) const {
  ServerCall<PickGameBResponse> pick = games.rurezozu.Post({"pickgamepickb"}, ToJson(PickRequest{index}))
                                           .With(Recovery::Slots)
                                           .MustTell({"Flipped"});
  pick.Note([](const auto& answer) {
    if (const auto& machine = The<CurrentMachine>().metaData) machine->ApplySecondPick(*answer);
  });
  // After a lost answer this ends either in a second try or in an error, as FindSecondPick has no
  // value to give.
  return FindLost(pick, Game_GetMetaData(CommonConfig::GAME_RUREZOZU, false), FindSecondPick);
}

}  // namespace Velmora
