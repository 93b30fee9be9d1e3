/*
 * Keeps a player's chips in piles: stake and winnings for the main and the split bet, and the
 * insurance. A chip's place follows from its pile's offset and its height, so stacking, sliding,
 * hopping and swapping all ask PlaceIn. Amounts become chips through ChipsFor, Build and Stack.
 * Initialize has to come first, as seat, table and chip box are reached through what it stores.
 * Piles are emptied as soon as their chips begin to vanish, so new ones can be put down during the
 * animation. While the table is recovering, Build and Slide put chips in place at once.
 */
#include "game/table/chips/BetChipStack.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/ChipBox.h"
#include "game/table/chips/OverTable.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/hands/BlackjackDealer.h"

namespace Velmora {
namespace {

struct SeatLayout {
  /// Of the line on which the two piles of a split stand.
  float splitDegrees;
  /// On the felt's insurance band, clear of the cards.
  Vector2 insurance;
};
/// By `PlayerAnchor`.
constexpr SeatLayout SEAT_LAYOUTS[] = {{-8, {355, 520}}, {0, {-200, 585}}, {8, {-412, 515}}};

/// Two piles that stand side by side are each so far from the place of one.
constexpr float CHIP_SPLIT_OFFSET = 90;
/// Piles that stand one before the other keep so much further from the cards.
constexpr float STEP_FROM_CARDS = 22;
/// The dealer's chips lie so far behind his cards; swept chips go so far to the player.
constexpr float DEALER_REACH = 500, SWEEP_DISTANCE = 1500;
/// From the middle of the page.
constexpr Vector2 GATHERING_SPOT{0, -500};
constexpr float POP_SCALE = 1.25f, PUSH_HOP = 10, WINNINGS_TEXT_RISE = 110, WINNINGS_TEXT_LINE = 100;

/// Slips and turns, by height, so that a pile looks put down by hand.
struct Slip {
  Vector2 way;
  float degrees;
};
constexpr Slip SLIPS[] = {{{0, 0}, 4},    {{3, 2}, -13}, {{-2, 3}, 9}, {{2, -3}, -6},
                          {{-4, -1}, 15}, {{1, 3}, -9},  {{-2, -2}, 2}};
// After seven chips the pattern repeats: heights 0 and 7 share a slip. As it depends on height
// alone, a pile laid out again looks the same.
const Slip& SlipAt(std::size_t height) { return SLIPS[height % std::size(SLIPS)]; }

/// It appears after the delay, a little too large at first.
void Pop(Ref<SceneObject> chip, float delay, float seconds) {
  // Scale 0 hides a chip that waits its turn. Without a delay it grows from the scale it has.
  if (delay > 0) chip->SetLocalScale(0);
  InSequence({ScaleTo(chip, POP_SCALE, seconds).After(delay), ScaleTo(chip, 1, seconds)});
}

}  // namespace

void BetChipStack::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&BetChipStack::isNarrow>();
}

void BetChipStack::Initialize(Ref<BlackjackSubView> page, Ref<BlackjackHand> hand) {
  table = page;
  player = hand;
  // Set once: emptying a pile keeps its offset, so later insurance chips land on the same spot.
  insurance.offset = SEAT_LAYOUTS[int(player->anchor)].insurance;
}

std::vector<int> BetChipStack::Chips(bool split) const {
  std::vector<int> values;
  for (const Chip& chip : (split ? splitBet : mainBet).stake.chips) values.push_back(chip.value);
  return values;
}

Decimal BetChipStack::Worth() const {
  Decimal worth;
  for (const Pile* pile :
       {&mainBet.stake, &mainBet.winnings, &splitBet.stake, &splitBet.winnings, &insurance}) {
    for (const Chip& chip : pile->chips) {
      // For tokens and half chips the value is a mark, not an amount: a token adds nothing, a half
      // chip 0.5. Chips of 25 and 5 with a half chip are worth 30.5.
      if (chip.value != TOKEN) worth += chip.value == HALF_CHIP ? 0.5_dec : Decimal(chip.value);
    }
  }
  return worth;
}

Vector3 BetChipStack::TopOfBet() const {
  // The number of chips is the height of the next one, so this is where another chip would land;
  // for an empty pile it is the lowest place.
  return Object()->ToWorld(PlaceIn(mainBet.stake, mainBet.stake.chips.size()));
}

Vector3 BetChipStack::PlaceIn(const Pile& pile, std::size_t height) const {
  return {pile.offset + SlipAt(height).way, -CHIP_HEIGHT * float(height)};
}

// Leaves out the insurance, so sweeping and gathering don't touch it.
std::vector<Ref<SceneObject>> BetChipStack::BetsAndWinnings() const {
  std::vector<Ref<SceneObject>> all;
  for (const Pile* pile : {&mainBet.stake, &mainBet.winnings, &splitBet.stake, &splitBet.winnings}) {
    for (const Chip& chip : pile->chips) all.push_back(chip.object);
  }
  return all;
}

Vector2 BetChipStack::GetChipSplitOffset() const {
  const float angle = SEAT_LAYOUTS[int(player->anchor)].splitDegrees * RADIANS;
  // At 0 degrees this is {90, 0}; at -8 it is about {89, -12.5}. The main bet goes to the negative
  // side, the split bet to the positive one.
  return Vector2{std::cos(angle), std::sin(angle)} * CHIP_SPLIT_OFFSET;
}

float BetChipStack::SecondsBetweenChips() const {
  const bool allAtOnce = table->isRecovering || table->playSpeed == BlackjackSubView::PlaySpeed::Turbo;
  return allAtOnce ? 0 : table->BET_CHIP_POP_ANIMATE_INTERVAL();
}

void BetChipStack::Stack(Pile& pile, Ref<SceneObject> chip, int value) {
  const std::size_t height = pile.chips.size();
  chip->SetLocalPosition(PlaceIn(pile, height));
  chip->SetLocalAngles({0, 0, SlipAt(height).degrees});
  // The lowest chip carries the pile's shadow as its child, so the shadow moves and vanishes with
  // it. Plaques get none from here.
  if (height == 0 && value < SMALLEST_PLAQUE) table->chipsController->box->New(ChipBox::Prop::Shadow, chip);
  pile.chips.push_back({chip, value});
}

// Answers when a further chip would appear. Three chips with a delay of 0.5 and 0.2 between them
// start at 0.5, 0.7 and 0.9, and the answer is 1.1. All of them are in the pile when this returns,
// even those still hidden. In recovery, or for chips that can't be made, no time is added.
float BetChipStack::Build(Pile& pile, const std::vector<int>& values, float secondsBetween, float delay) {
  for (const int value : values) {
    const Ref<SceneObject> chip = table->chipsController->box->NewChip(value, Object());
    if (!chip) continue;
    Stack(pile, chip, value);
    if (table->isRecovering) continue;
    Pop(chip, delay, table->BET_CHIP_POP_ANIMATE_INTERVAL());
    delay += secondsBetween;
  }
  return delay;
}

void BetChipStack::Slide(Pile& pile, Vector2 offset, float seconds) {
  // Changed before the tweens end, so that a chip stacked during the slide already goes to the new
  // place.
  pile.offset = offset;
  for (std::size_t height = 0; const Chip& chip : pile.chips) {
    const Vector3 place = PlaceIn(pile, height++);
    const Tween slide = MoveTo(chip.object, place, seconds);
    if (table->isRecovering) slide.Complete();
  }
}

void BetChipStack::Remove(Pile& pile) {
  for (const Chip& chip : std::exchange(pile.chips, {})) Destroy(chip.object);
}

void BetChipStack::ShrinkAway(Pile& pile) {
  const float seconds = table->BET_CHIP_FADE_ANIMATE_INTERVAL();
  // The pile is empty from here on, while the objects live until they have shrunk. The next chip
  // therefore starts again at height 0.
  for (const Chip& chip : std::exchange(pile.chips, {})) {
    ScaleTo(chip.object, 0, seconds, Ease::BackIn);
    DestroyAfter(chip.object, seconds);
  }
}

void BetChipStack::PutDownChip(int value) { Build(mainBet.stake, {value}, 0); }

void BetChipStack::PutDownToken(Ref<SceneObject> token, bool split, float delaySeconds) {
  const Ref<SceneObject> chip = CopyOnto(token, Object());
  if (!chip) return;
  Stack(BetOf(split).stake, chip, TOKEN);
  if (!table->isRecovering) Pop(chip, delaySeconds, table->BET_CHIP_POP_ANIMATE_INTERVAL());
}

void BetChipStack::RecreateChipStack(std::int64_t amount) {
  const std::size_t before = mainBet.stake.chips.size();
  Remove(mainBet.stake);
  Build(mainBet.stake, ChipsFor(amount), 0);
  // The amount may be made up of other chips than before; the sound is left out if their number is
  // the same.
  if (mainBet.stake.chips.size() != before && !table->isRecovering) PlayTableSound("chip_multiple");
}

void BetChipStack::SortChipList() {
  Pile& pile = mainBet.stake;
  // An empty pile counts as sorted and leaves here, which makes `sorted[0]` below valid.
  if (std::ranges::is_sorted(pile.chips, std::greater(), &Chip::value)) return;
  std::vector<Chip> sorted = std::exchange(pile.chips, {});
  // Another chip may come to lie lowest. Stack gives that one a shadow, so the old shadow has to
  // go first.
  if (const Ref<ChipShadow> shadow = sorted[0].object->FirstBelow<ChipShadow>()) Destroy(shadow->Object());
  std::ranges::sort(sorted, std::greater(), &Chip::value);
  for (const Chip& chip : sorted) Stack(pile, chip.object, chip.value);
}

FrameTask BetChipStack::coAutoRebetChips(std::int64_t amount, Vector2 offset) {
  // A bet that is already there is neither replaced nor added to.
  if (!mainBet.stake.chips.empty()) co_return;
  mainBet.stake.offset = offset;
  const float between = table->BET_CHIP_POP_ANIMATE_INTERVAL() + table->BET_CHIP_BET_ANIMATE_INTERVAL();
  const float seconds = Build(mainBet.stake, ChipsFor(amount), between);
  // The time runs one interval past the start of the last chip. In recovery Build answers 0 and
  // there is no wait.
  if (seconds > 0) co_await GameSeconds(seconds);
}

void BetChipStack::AddChips(Decimal amount, bool split) {
  Build(BetOf(split).stake, ChipsFor(amount), SecondsBetweenChips());
}

void BetChipStack::RecreateChipStackAtAmount(Decimal amount, bool split) {
  // Changes a bet but doesn't create one; the new pile stands at the old one's offset.
  if (BetOf(split).stake.chips.empty()) return;
  Remove(BetOf(split).stake);
  AddChips(amount, split);
}

void BetChipStack::CreateSplitBet(std::int64_t amount) {
  if (!splitBet.stake.chips.empty()) return;
  const float seconds = table->BET_CHIP_SPLIT_ANIMATE_INTERVAL();
  splitBet.stake.offset = GetChipSplitOffset();
  Slide(mainBet.stake, -GetChipSplitOffset(), seconds);
  // The slide's duration is the delay of the first chip, so the second pile grows once the main
  // bet has made room.
  Build(splitBet.stake, ChipsFor(amount), table->BET_CHIP_BET_ANIMATE_INTERVAL(), seconds);
}

void BetChipStack::SwapChipsDuringSplit(bool atOnce) {
  constexpr int STEPS = 6;
  for (Pile* pile : {&mainBet.stake, &splitBet.stake}) {
    const Vector3 from = pile->offset;
    // Just the places are exchanged: `mainBet` and `splitBet` keep their chips. The offset has to
    // change before PlaceIn is asked for the new places.
    pile->offset = -pile->offset;
    for (std::size_t height = 0; const Chip& chip : pile->chips) {
      const Vector3 place = PlaceIn(*pile, height++);
      if (atOnce) {
        chip.object->SetLocalPosition(place);
        continue;
      }
      std::vector<Vector3> halfCircle;
      for (int step = 0; step <= STEPS; ++step) {
        // Seven points, 30 degrees apart, around the middle between the piles. With `from` at {90,
        // 0} and no slip, `place` is {-90, 0}: the first point is x = -90 + 90 + 90 = 90, where
        // the chip lies now, and the last is -90 + 90 - 90 = -90, where it belongs.
        halfCircle.push_back(place + from +
                             Rotation::About(Vector3::Forward(), 180.0f * step / STEPS) * from);
      }
      MoveAlong(chip.object, halfCircle, table->BET_CHIP_SPLIT_ANIMATE_INTERVAL(), Ease::Linear);
    }
  }
}

void BetChipStack::CreateInsuranceChipStack(Decimal amount) {
  Remove(insurance);
  Build(insurance, ChipsFor(amount), 0);
}

void BetChipStack::ResolveInsuranceChipStack() { ShrinkAway(insurance); }

void BetChipStack::PlayChipWinAnimation(Decimal amount, bool split) {
  // The winnings repeat the chips of the stake; the amount goes into the text alone.
  BringWinnings(BetOf(split), Chips(split));
  Announce(amount, split, 1);
}

FrameTask BetChipStack::coPayWinnings(Decimal amount, bool split) {
  const std::vector<int> values = ChipsFor(amount);
  if (!table->isRecovering)
    co_await GameSeconds(float(values.size()) * table->BET_CHIP_POP_ANIMATE_INTERVAL());
  BringWinnings(BetOf(split), values);
  Announce(amount, split, 0.25f);
}

void BetChipStack::BringWinnings(Bet& bet, const std::vector<int>& values) {
  // Winnings need a stake to lie beside; without one no chips are brought.
  if (bet.stake.chips.empty()) return;
  const Vector3 dealer = table->handController->dealer->Object()->WorldPosition();
  const Vector2 origin = Object()->ToLocal(dealer + Vector3::Up() * DEALER_REACH).XY();
  // The bet moves aside for the first winnings; later ones go on top of these.
  if (bet.winnings.chips.empty()) {
    // The bet makes room: to the side, or toward the player where a neighbour is in the way.
    const Vector2 across = GetChipSplitOffset();
    const bool hasRoomBeside = !player->isSplit && !isNarrow;
    // Turned by a quarter: {90, 0} becomes {0, 90}. For a single bet at the middle seat the
    // winnings then stand at {0, 68} and the bet at {0, -112}, both 22 lower than without the
    // step; with room beside they are at {90, 0} and {-90, 0}.
    const Vector2 way = hasRoomBeside ? across : Vector2{-across.y, across.x};
    const Vector2 middle = bet.stake.offset - Vector2{0, hasRoomBeside ? 0 : STEP_FROM_CARDS};
    bet.winnings.offset = middle + way;
    Slide(bet.stake, middle - way, table->BET_CHIP_FADE_ANIMATE_INTERVAL());
  }
  for (const int value : values) {
    const Ref<SceneObject> chip = table->chipsController->box->NewChip(value, Object());
    if (!chip) continue;
    Stack(bet.winnings, chip, value);
    // Stack has put the chip at its goal. That place is read before the chip is sent back to the
    // dealer's side, and its z is kept so that the chips travel at their own heights.
    const Vector3 place = chip->LocalPosition();
    chip->SetLocalPosition({origin, place.z});
    MoveTo(chip, place, table->BET_CHIP_FADE_ANIMATE_INTERVAL());
  }
}

void BetChipStack::Announce(Decimal amount, bool split, float blackjackVolume) {
  if (!player->isBlackjack) {
    PlayTableSound("chip_win_short");
  } else if (!table->isRecovering) {
    PlayTableSound("bj_win", blackjackVolume);
  }
  // Runs as a task of its own, so neither caller waits for the text.
  StartTask(coPlayBetWinningsTextEffect(amount, split));
}

FrameTask BetChipStack::coPlayBetWinningsTextEffect(Decimal amount, bool split) {
  co_await GameSeconds(table->BET_CHIP_FADE_ANIMATE_INTERVAL());
  const Ref<SceneObject> effect =
      table->chipsController->box->New(ChipBox::Prop::WinningsText, table->Object());
  if (!effect) co_return;
  // Ordered before the tweens, which take the same time: the text rises throughout and fades in
  // the second half.
  DestroyAfter(effect, BET_WINNINGS_EFFECT_TIME);
  OverTable::Pin(effect, table, Object());
  const Ref<RichText> text = effect->FirstBelow<RichText>();
  // The fraction is cut off, so 7.5 is shown as "+7".
  text->text = "+" + Util::formatNumber(amount.Truncate());
  // Both texts are pinned to the same object; the lower line keeps that of the split bet clear of
  // the other.
  if (split) text->Object()->SetLocalY(text->Object()->LocalPosition().y - WINNINGS_TEXT_LINE);
  MoveBy(text->Object(), Vector3::Up() * WINNINGS_TEXT_RISE, BET_WINNINGS_EFFECT_TIME);
  FadeTo(text, 0, BET_WINNINGS_EFFECT_TIME / 2, Ease::Linear).After(BET_WINNINGS_EFFECT_TIME / 2);
}

void BetChipStack::PlayChipLoseAnimation(bool split) { ShrinkAway(BetOf(split).stake); }

void BetChipStack::PlayChipPushAnimation(bool split) {
  const float seconds = table->BET_CHIP_POP_ANIMATE_INTERVAL();
  const Pile& pile = BetOf(split).stake;
  for (std::size_t height = 0; const Chip& chip : pile.chips) {
    const Vector3 place = PlaceIn(pile, height++);
    // Both targets come from PlaceIn rather than from where the chip is, so it ends in its proper
    // place even if it was moving.
    InSequence({MoveTo(chip.object, place + Vector3::Up() * PUSH_HOP, seconds),
                MoveTo(chip.object, place, seconds)});
  }
}

void BetChipStack::ClearChips(bool immediate) {
  const float seconds = table->BET_CHIP_FADE_ANIMATE_INTERVAL();
  const Vector3 dealer = table->handController->dealer->Object()->WorldPosition();
  for (const Ref<SceneObject> chip : BetsAndWinnings()) {
    if (immediate) {
      Destroy(chip);
      continue;
    }
    // The target takes over the chip's local z, so a pile keeps its layers on the way out.
    MoveWorldTo(chip, dealer + Vector3(0, -SWEEP_DISTANCE, chip->LocalPosition().z), seconds);
    DestroyAfter(chip, seconds);
  }
  // Offsets are reset along with the lists: the next bet starts in the middle again, even while
  // the old chips are still moving. The insurance stays.
  mainBet = splitBet = {};
}

void BetChipStack::PositionChipsToCenter() {
  // One shift for all chips keeps the piles' arrangement. The offsets stay as they are, so a later
  // Slide would bring the chips back to their own seat.
  const Vector3 way =
      table->handController->players[MIDDLE_SEAT]->Object()->WorldPosition() - Object()->WorldPosition();
  for (const Ref<SceneObject> chip : BetsAndWinnings())
    MoveWorldBy(chip, way, table->GetAnimateInterval(0.3f));
}

FrameTask BetChipStack::coPositionChipsToCenterCircle() {
  const float seconds = table->END_GAME_CHIP_COLLECT_ANIMATE_INTERVAL();
  const Vector2 spot = table->Object()->WorldPosition().XY() + GATHERING_SPOT;
  for (const Ref<SceneObject> chip : BetsAndWinnings())
    MoveWorldTo(chip, {spot, chip->WorldPosition().z}, seconds);
  co_await GameSeconds(seconds);
  // Started once the chips have arrived, and as the player's own task, so this one ends without
  // waiting for it.
  player->StartTask(player->coClear(true));
}

}  // namespace Velmora
