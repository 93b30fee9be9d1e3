/*
 * Keeps the list of jackpots and runs their displayed counters frame by frame, while following the
 * player from menu to machine through bets and spins. Server data comes in by events, is filed
 * under a key, and is looked up again by that key in all the getters. Set-up chooses the current
 * machine, and an empty key stands for the menu or a machine without a jackpot. Wins that arrive
 * are held until processSpinEnd, which hands them to the meter and the listeners. Whoever runs a
 * spin therefore has to call setSpinStarted first and processSpinEnd last.
 */
#include "game/progressive/BlackjackProgressiveController.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "engine/value/Format.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/net/GameServer.h"
#include "game/net/models/StartUpInfo.h"
#include "game/net/models/games/Jackpots.h"
#include "game/net/models/games/Slots.h"
#include "game/progressive/ProgressiveArt.h"

namespace Velmora {
namespace {

// Valid bet levels run from 0 to BET_LEVELS - 1.
constexpr int BET_LEVELS = std::size(BlackJackConfig::SlotsLineBets);

}  // namespace

void BlackjackProgressiveController::Awake() {
  Manager::Awake();
  EventManager::AppStart.AddListener(*this, [this](const std::shared_ptr<const StartUpInfo>& info) {
    // The flag is true here, so wins that happened before the start are filed but not announced.
    setProgressiveData(info->jackpots, true);
  });
  EventManager::JackpotsUpdate.Subscribe(*this, &BlackjackProgressiveController::setProgressiveData);
  EventManager::JackpotSpin.Subscribe(*this, &BlackjackProgressiveController::setSpinResult);
}

void BlackjackProgressiveController::Update() {
  for (ProgressiveDataModelElement& jackpot : gameJackpots) {
    // In the menu the key is empty and all counters run; at a machine the others stand still.
    if (currentGameId.empty() || jackpot.gameId == currentGameId)
      jackpot.Count(World::Get().clock.realStep, pace);
  }
}

void BlackjackProgressiveController::setProgressiveData(const std::shared_ptr<const JackpotInfo>& info,
                                                        bool shouldClearWinEvents) {
  // Without info everything stays as it was, the switch included.
  if (!info) return;
  shouldDisableFeature(info->isDisabled);
  // While the feature is off nothing is filed, but the known jackpots stay in the list and Find
  // hides them.
  if (isEnabled) parseIncomingProgressiveData(info->gameJackpots, shouldClearWinEvents);
  pace = {info->boundLowPercent, info->boundHighPercent, info->clientChangeRate / 10};
}

void BlackjackProgressiveController::parseIncomingProgressiveData(const std::vector<GameJackpot>& jackpots,
                                                                  bool shouldClearWinEvents) {
  for (const GameJackpot& jackpot : jackpots) {
    // Entries without a game are dropped, so no stored key is empty and the empty key can stand
    // for "no machine".
    if (!jackpot.gameId.empty()) File(jackpot, shouldClearWinEvents);
  }
}

void BlackjackProgressiveController::File(const GameJackpot& jackpot, bool shouldClearWinEvents) {
  const std::string key = ProgressiveDataModelElement::KeyOf(jackpot);
  const auto known = std::ranges::find(gameJackpots, key, &ProgressiveDataModelElement::gameId);
  // A new jackpot takes over its wins whatever the flag says, and returns before any could be
  // announced as news.
  if (known == gameJackpots.end()) return gameJackpots.emplace_back().setBalance(jackpot, pace.lower, true);
  known->setBalance(jackpot, pace.lower, shouldClearWinEvents);

  // Only the current machine's jackpot can bring news of somebody else's win.
  if (key != currentGameId || jackpot.winEvents.empty()) return;
  const auto newest = ProgressiveWinEventModel::Of(jackpot.winEvents.front());
  // If setBalance has just replaced the list, its front is this very win and nothing is announced.
  // Otherwise, with 500 at the front and a win of 700 sent, the 700 is put before it and queued;
  // the next update with the same 700 stops here.
  if (!known->winEvents.empty() && known->winEvents.front().IsSameWin(newest)) return;
  known->winEvents.insert(known->winEvents.begin(), newest);
  queueRemoteWinEvent(newest);
}

void BlackjackProgressiveController::updateProgressiveData() {
  const double now = World::Get().clock.SteadyTime();
  // The first call passes, as no time is noted yet. After a request at second 1000, one at 1300 is
  // still refused and one at 1301 goes out.
  if (!isEnabled || (lastRequestSeconds && now - *lastRequestSeconds <= UPDATE_PROGRESSIVE_VALUE_WAIT_TIME))
    return;
  // Noted before sending, so a request that fails also has to wait its time.
  lastRequestSeconds = now;
  GameServer::GetInstance()->ProgressiveGetState("").Send();
}

const ProgressiveDataModelElement* BlackjackProgressiveController::Find(std::string_view key) const {
  const auto found = std::ranges::find(gameJackpots, key, &ProgressiveDataModelElement::gameId);
  // The pointer leads into the vector, so it must not be kept: a jackpot added by File may move
  // them all.
  return isEnabled && found != gameJackpots.end() ? &*found : nullptr;
}

const ProgressiveDataModelElement* BlackjackProgressiveController::FindOrLog(std::string_view key,
                                                                             std::string_view attempt) const {
  const ProgressiveDataModelElement* jackpot = Find(key);
  if (!jackpot)
    KQLog::LogError(Format("Progressive for GameId:{0} Could not be found (Attempt to {1})", key, attempt));
  return jackpot;
}

std::int64_t BlackjackProgressiveController::getProgressiveValue(std::string_view key) const {
  const auto* jackpot = FindOrLog(key);
  return jackpot ? jackpot->displayedBalance.ToInt64() : 0;
}

std::int64_t BlackjackProgressiveController::getProgressiveActualValue(std::string_view key) const {
  const auto* jackpot = FindOrLog(key);
  return jackpot ? jackpot->balance : 0;
}

bool BlackjackProgressiveController::getProgressiveDisabled(std::string_view key) const {
  const auto* jackpot = FindOrLog(key, "deterime if disabled");
  // An unknown jackpot counts as disabled.
  return !jackpot || jackpot->disabled;
}

Decimal BlackjackProgressiveController::getProgressiveMinBet(std::string_view key) const {
  const auto* jackpot = FindOrLog(key);
  // With a minimum of 100 on a line and 30 lines this is 3000. The lines are those of the last
  // machine with a jackpot that was set up.
  return jackpot ? jackpot->minLineBet * numLines : 0;
}

std::string BlackjackProgressiveController::getMaximumProgressiveValue() const {
  const auto fullest = std::ranges::max_element(gameJackpots, {}, &ProgressiveDataModelElement::balance);
  // Of equally full jackpots the first in the list wins. An empty list or a highest pot of 0 gives
  // the empty key.
  return isEnabled && fullest != gameJackpots.end() && fullest->balance > 0 ? fullest->gameId : "";
}

void BlackjackProgressiveController::SetupControllerForMenu() {
  // The empty key returns early there, so lines and symbol size keep their values.
  SetupControllerForGame("", numLines, symbolSize);
  firstEntry = true;
}

void BlackjackProgressiveController::SetupControllerForGame(const std::string& gameId, int numberOfPaylines,
                                                            int symbolHeight) {
  // A machine whose jackpot is unknown, or switched off with the feature, is treated like the
  // menu.
  const std::string key = getGameHasProgressive(gameId) ? gameId : "";
  if (key != currentGameId) {
    // News of the machine that was left in the middle of a spin is not this one's.
    heldWin.reset();
    heldRemoteWin.reset();
  }
  currentGameId = key;
  // IsNewGameForMeter has stored the machine before this call. It is kept only if that machine is
  // the one set up; after a menu the same machine counts as new again.
  if (previousGameId != key) previousGameId.clear();
  if (key.empty()) {
    didWinProgressive = false;
    return;
  }
  numLines = numberOfPaylines;
  symbolSize = symbolHeight;
}

std::optional<ProgressiveDataModelElement>
BlackjackProgressiveController::GetProgressiveDataModelElementForCurrentGame() const {
  const auto* jackpot = Find(currentGameId);
  return jackpot ? std::optional(*jackpot) : std::nullopt;
}

std::int64_t BlackjackProgressiveController::getCurrentProgressiveValue() const {
  // Find is asked first because it logs nothing; in the menu the getter alone would log an error
  // at each call.
  return Find(currentGameId) ? getProgressiveValue(currentGameId) : 0;
}

Decimal BlackjackProgressiveController::getCurrentProgressiveMinBet() const {
  return Find(currentGameId) ? getProgressiveMinBet(currentGameId) : 0;
}

void BlackjackProgressiveController::setCurrentBetLevel(int betLevel, bool isBetMax) {
  // The level is kept in the menu too; only the event depends on a machine with a jackpot.
  currentBetLevel = betLevel;
  if (getProgressiveActiveOnGame()) BetChanged.Raise(isBetMax);
}

int BlackjackProgressiveController::GetBetPerLineForBetLevel(int level) {
  return level >= 0 && level < BET_LEVELS ? BlackJackConfig::SlotsLineBets[level] : 0;
}

bool BlackjackProgressiveController::progressiveCanIncreaseBetLevel() const {
  return currentBetLevel == BET_LEVELS - 1;
}

int BlackjackProgressiveController::progressiveQualifyingLevel(std::string_view key) const {
  if (currentBetLevel >= BET_LEVELS) return 0;
  const Decimal minimum = getProgressiveMinBet(key);
  int count = 0;
  // Compares the bet on all lines. With 30 lines, a minimum of 15000 and line bets of, say, 100,
  // 500 and 1000, the bets are 3000, 15000 and 30000, so level 2 gives 2.
  for (int level = 0; level <= currentBetLevel; ++level) count += GetBetAmountForBetLevel(level) >= minimum;
  return count;
}

bool BlackjackProgressiveController::progressiveIsQualified() const {
  // Find has to come first: an unknown jackpot has a minimum of 0, which every level would reach.
  return Find(currentGameId) && progressiveQualifyingLevel(currentGameId) > 0;
}

void BlackjackProgressiveController::setSpinStarted() {
  // Cleared before the check, so that the last spin's symbols are gone at machines without a
  // jackpot too.
  symbolIndices.clear();
  if (!getProgressiveActiveOnGame()) return;
  isSpinning = true;
  didWinProgressive = false;
  SpinStarted.Raise();
}

void BlackjackProgressiveController::setSpinResult(
    const std::shared_ptr<const SlotsModels::JackpotSpin>& result) {
  symbolIndices.clear();
  for (const std::vector<int>& rows : result->perReelRowNumbersContainingSymbols) {
    // Each reel keeps its place even without a symbol, so that the index stays the reel's number.
    // Rows {1}, {} and {0, 2} become 1, none and 0.
    symbolIndices.push_back(rows.empty() ? std::nullopt : std::optional(rows.front()));
  }
  if (result->onWin) queueWinEvent(result->onWin->jackpotWinAmount.Round().ToInt64());
}

void BlackjackProgressiveController::queueWinEvent(std::int64_t amount) {
  // Several wins before the end of the spin add up: 5000 and then 2000 are presented as 7000.
  heldWin = heldWin.value_or(0) + amount;
  didWinProgressive = true;
}

void BlackjackProgressiveController::queueRemoteWinEvent(const ProgressiveWinEventModel& win) {
  if (!heldRemoteWin) heldRemoteWin = win;
}

FrameTask BlackjackProgressiveController::loadFacebookUserInfoForId(
    std::shared_ptr<ProgressiveWinEventModel> win) const {
  // The win is shared with the caller, who reads the flag from the same object.
  if (!getProgressiveActiveOnGame()) win->hasBeenDisplayedToUser = true;
  co_await NextFrame();
}

bool BlackjackProgressiveController::shouldShowSymbolAtIndex(int reelIndex, int symbolIndex) const {
  // A reel without a symbol holds an empty optional, which equals no row.
  return reelIndex >= 0 && reelIndex < std::ssize(symbolIndices) && symbolIndices[reelIndex] == symbolIndex;
}

bool BlackjackProgressiveController::processSpinEnd() {
  // Taken out before it is handled, so a second call can't present the same win again.
  const auto win = std::exchange(heldWin, std::nullopt);
  const bool isCelebrated = win && handleWinEvent(*win);
  const auto remoteWin = std::exchange(heldRemoteWin, std::nullopt);
  if (remoteWin && remoteWin->amountWon > 0) RemoteWin.Raise(*remoteWin);
  // Set only after the events, so their listeners still see the spin as running.
  isSpinning = false;
  return isCelebrated;
}

bool BlackjackProgressiveController::handleWinEvent(std::int64_t amount) {
  // Won is raised in either case; the answer only tells whether a meter took the win.
  const bool hasMeter = winPresenter && !winPresenter.IsOwnerGone();
  if (hasMeter) {
    winPresenter(amount);
    UniversalAnalyticsManager::LogEvent(TrackingCommon::ProgressivesWinEvent,
                                        {{"st2", currentGameId},
                                         {"st3", "ProgressiveJackpot"},
                                         {"n", "chips_award"},
                                         {"v", std::to_string(amount)}});
  }
  Won.Raise(amount);
  return hasMeter;
}

FrameTask BlackjackProgressiveController::LoadProgressiveData(std::shared_ptr<ProgressiveGameData> gameData) {
  // Art that already has its level is not loaded again.
  if (!gameData->jackpotLevel) {
    gameData->jackpotLevel =
        co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<ProgressiveLevelData>(
            "_menus/_progressive/_progressivelevels/" + gameData->JackpotLevelString, "progressiveleveldata",
            {.forceBundleLoad = true, .persistent = true});
  }
  // If the level could not be loaded, the former art stays in place.
  if (gameData->jackpotLevel) progressiveGameData = gameData;
}

}  // namespace Velmora
