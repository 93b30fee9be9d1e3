/*
 * Runs a game of finding two matching bottles behind fifteen doors, with the server naming each
 * bottle. `cardA` holds the first door of a pair and decides whether a tap counts as a first or a
 * second pick. A miss closes both doors and starts over, while a win goes on through coEnd to the
 * celebration and the machine. The doors take no taps while an answer is awaited. `triedBefore`
 * and `progress` together say how many pairs have been tried, and so which prize is announced.
 */
#include "game/slots/bonus/RurezozuMatchTwoBonusSubView.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/net/models/games/Slots.h"
#include "game/slots/bonus/RurezozuBonus.h"
#include "game/slots/bonus/RurezozuMatchBonusCard.h"

namespace Velmora {
namespace {

using enum SoundList;
using namespace RurezozuBonus;

/// Where the message stands.
constexpr float BEFORE_THE_DOORS = 0, BELOW_THE_DOORS = -630;
constexpr float READING_SECONDS = 2.5f, CELEBRATION_SECONDS = 8;

}  // namespace

std::string RurezozuMatchTwoBonusSubView::GameName() const {
  return std::string(CommonConfig::GAME_RUREZOZU);
}

FrameTask RurezozuMatchTwoBonusSubView::PrepareView() {
  const auto& machine = *The<CurrentMachine>().metaData;
  // The state is copied because it is read again after the scenery has loaded; a machine without
  // one gets the defaults.
  const auto state = machine.pickBonusState.value_or(RurezozuPickBonusModels::State());
  // A negative index turns into a huge unsigned number and fails the test, which leaves the list
  // of prizes empty.
  if (const auto series = std::size_t(state.chipPrizeSeriesIndex); series < machine.matchBonusPrizes.size()) {
    // The product is made in 64 bits: a factor of 50000 times 100000 chips is 5000000000, too much
    // for 32.
    for (const int factor : machine.matchBonusPrizes[series])
      prizes.push_back(std::int64_t(factor) * state.chipFactor);
  }
  scenery = co_await coAddScenery("prefabs/PickBonus/BPF-Picker",
                                  viewAnchors->At(NinePointAnchor::Location::MiddleCenter));
  playField = scenery->Find("playfield");
  message = scenery->Find("Message");
  // The offsets have to be set before LayoutCards reads them. The negative one raises the doors by
  // 15.
  headerYOffset = -15;
  leftXOffset = 23;
  LayoutCards();
  SetCardsInteractive(false);
  // The saved progress is one ahead of the tries made: 3 means two tries, while 0 and 1 both mean
  // none. The message below already depends on it.
  triedBefore = std::max(0, state.progressThroughChipPrizeSeries - 1);
  SetMessageAndPrize("MATCH_RULE");
  // A first pick made in an earlier session is opened again, so that the next tap counts as the
  // second. An index outside the grid, or a pick without a bottle, is passed over.
  const int openDoor = state.firstPickIndex.value_or(-1);
  if (openDoor >= 0 && openDoor < CARDS && !state.FirstPickId().empty())
    OpenFirst(cards[openDoor].As<RurezozuMatchBonusCard>(), state.FirstPickId());
  InitializationHasCompleted();

  co_await GameSeconds(READING_SECONDS);
  MoveMessage(BELOW_THE_DOORS);
  // A door opened again above stays off here, because its card refuses taps while it is revealed.
  SetCardsInteractive(true);
}

void RurezozuMatchTwoBonusSubView::OnCardSelected(Ref<PickBonusCard> card) {
  // All doors go off until the server answers, so a second tap can't come before `cardA` is set.
  SetCardsInteractive(false);
  const Door door = card.As<RurezozuMatchBonusCard>();
  StartTask(cardA ? coPickSecond(door) : coPickFirst(door));
  PickBonusSubView::OnCardSelected(card);
}

// Its own message says what to do.
FrameTask RurezozuMatchTwoBonusSubView::coShowHint() { co_return; }

void RurezozuMatchTwoBonusSubView::OpenFirst(Door door, std::string_view bottle) {
  cardA = door;
  door->showBottle(bottle);
  StartTask(door->openDoors());
}

FrameTask RurezozuMatchTwoBonusSubView::coPickFirst(Door door) {
  Play(SFX_rurezozu_pickbonus_first_pick);
  const auto answer = co_await GameServer::GetInstance()->Rurezozu_MatchBonus_PickA(door->CardIndex);
  if (!answer) co_return;  // the session starts anew
  OpenFirst(door, answer->flippedValue);
  SetCardsInteractive(true);
}

FrameTask RurezozuMatchTwoBonusSubView::coPickSecond(Door door) {
  // Emptying `cardA` makes the pick after a miss a first one again; the local copy keeps the door
  // for the effect or the closing.
  const Door first = std::exchange(cardA, {});
  Play(SFX_rurezozu_pickbonus_second_pick);
  const auto answer = co_await GameServer::GetInstance()->Rurezozu_MatchBonus_PickB(door->CardIndex);
  if (!answer) co_return;
  door->showBottle(answer->flippedValue);
  co_await door->openDoors();
  // Counted before the texts are made, since both the prize announced after a miss and the praise
  // after a win read it.
  ++progress;

  // An award above zero is what tells a match; none at all, or zero, is a miss.
  if (const int winnings = answer->chipsAwarded.value_or(0); winnings > 0) {
    Play(SFX_rurezozu_bonus_right_answer);
    co_await coAdd("Prefabs/PickBonus/DoorFrameWinEffect", first->Object());
    co_await coAdd("Prefabs/PickBonus/DoorFrameWinEffect", door->Object());
    co_await GameSeconds(0.5f);
    co_await coEnd(winnings);
    co_return;
  }
  Play(SFX_rurezozu_bonus_wrong_answer);
  StartTask(WrongPickText());
  co_await GameSeconds(1);
  // Both doors must be shut before the cards are enabled. Closing clears `revealed`, and a card
  // enabled earlier would keep its button off.
  co_await WhenAll({StartTask(first->closeDoors()), StartTask(door->closeDoors())});
  SetCardsInteractive(true);
}

FrameTask RurezozuMatchTwoBonusSubView::coEnd(int winnings) {
  ReportPayout(CommonConfig::CommonGameTypes::PickBonus, winnings);
  MoveMessage(-OUT_OF_SIGHT_Y);
  // The message takes 0.3 seconds to leave, so its text changes out of sight.
  co_await GameSeconds(0.4f);
  // `progress` leaves out tries from before this view, so the praise by number is given only when
  // there were none.
  SetMessage(triedBefore > 0 ? Localized("MATCH_FOUND")
             : progress == 1 ? Localized("MATCH_PERFECT")
                             : Localized("MATCH_TRIES", progress));
  MoveMessage(BEFORE_THE_DOORS);
  co_await GameSeconds(READING_SECONDS);
  MoveMessage(BELOW_THE_DOORS);
  co_await GameSeconds(1.25f);
  co_await coCelebrate(scenery, winnings, true);
  co_await GameSeconds(CELEBRATION_SECONDS);
  ReturnToMachine();
}

FrameTask RurezozuMatchTwoBonusSubView::WrongPickText() {
  MoveMessage(-OUT_OF_SIGHT_Y);
  co_await GameSeconds(0.5f);
  SetMessageAndPrize("MATCH_MISSED");
  MoveMessage(BELOW_THE_DOORS);
}

void RurezozuMatchTwoBonusSubView::MoveMessage(float y) { Slide(message, y, 0.3f); }

void RurezozuMatchTwoBonusSubView::SetMessage(std::string text) {
  message->Find<RichText>("Text")->text = std::move(text);
}

void RurezozuMatchTwoBonusSubView::SetMessageAndPrize(const std::string& key) {
  std::string text = Localized(key);
  if (!prizes.empty()) {
    const std::size_t tried = std::size_t(triedBefore) + std::size_t(progress);
    // With prizes of 500, 300 and 100, one try before and one now give index 2, which is 100.
    // Further tries stay at that last prize.
    text += '\n' + Localized("MATCH_PAYS", prizes[std::min(tried, prizes.size() - 1)]);
  }
  SetMessage(std::move(text));
}

}  // namespace Velmora
