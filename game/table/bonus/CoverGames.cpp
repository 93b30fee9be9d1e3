/*
 * Plays the games in which three covers trade places until the player picks one. CoverGame::coShow
 * fixes the order of steps, and the virtual calls in it let the cups and the tents put out, remove
 * and reveal their own prizes. The covers are shuffled without the prizes: the outcome is already
 * known from Init, and the reveal puts things where the pick and that outcome demand. This relies
 * on covers staying sorted by seat, so that one index names a seat, its cover and its chip stack.
 */
#include "game/table/bonus/CoverGames.h"

#include "engine/draw/Renderer.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/localization/Language.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/cards/BlackjackPlayingCard.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/controllers/BJCollectibleController.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

constexpr int CUP_ODDS = 3;
/// Over the felt: a cover that shows what it hides, and one that is gone.
constexpr float HOVERING = 290, GONE = 1500;
constexpr float LIFT_SECONDS = 0.2f;
/// The swaps, 7.5 s in all: ever faster, and a last one that the eye can follow.
constexpr float SWAP_SECONDS[] = {0.8f,  0.7f,  0.6f, 0.5f, 0.45f, 0.4f, 0.35f, 0.3f, 0.3f, 0.25f,
                                  0.25f, 0.25f, 0.2f, 0.2f, 0.2f,  0.2f, 0.25f, 0.3f, 0.4f, 0.6f};
/// One passes before the other, so far from the straight way.
constexpr Vector3 SWERVE{0, 190, 0};
constexpr Vector3 CARD_SCALE{1.3f, 1.3f, 1};

void PlayCupSound(const char* name) {
  SoundManager::GetInstance()->playSoundEffect(Config::BUNDLE_BONUS_GAMES_BALL_CUP, name, {.volume = 0.7f});
}

}  // namespace

void CoverGame::Describe(ClassTable& table) {
  TableBonusGame::Describe(table);
  table.Fields<&CoverGame::covers>();
}

// The prizes are put out by a task that runs alongside, within the 2 s before the covers fall.
// They are removed 0.3 s later, when the covers are down and hide it.
FrameTask CoverGame::coShow() {
  for (const auto& cover : covers) Raise(cover, HOVERING, 0.5f, Ease::BackOut);
  ShowMessage(Localized("BONUS_WATCH"));
  StartTask(coShowPrizes());
  co_await GameSeconds(2);
  for (const auto& cover : covers) Raise(cover, 0, 0.3f, Ease::QuadIn);
  co_await GameSeconds(0.3f);
  PlayTableSound("tap_felt");
  HidePrizes();
  HideMessage();
  co_await GameSeconds(0.7f);
  co_await coShuffle();

  const int picked = *co_await coWaitForPick();
  // The step decides which of the two others is lifted first. With seat 1 picked, a step of 1
  // gives 2 and then 0, a step of 2 gives 0 and then 2.
  const int step = 1 + The<Random>().Whole(2);
  // Started before the reveal is awaited; the 0.1 s let coReveal place what the picked cover
  // hides.
  StartTask(
      After(GameSeconds(0.1f), [this, picked] { Raise(covers[picked], HOVERING, 0.4f, Ease::BackOut); }));
  co_await coReveal({picked, (picked + step) % SEAT_COUNT, (picked + 2 * step) % SEAT_COUNT});
  Lift(picked);
  HideMessage();
  co_await coAnimateOut();
}

/// The covers go first: they would come back into sight while the rest shrinks.
FrameTask CoverGame::coAnimateOut() {
  // The last Lift of coShow takes just as long, so the picked cover is out of sight before it is
  // switched off. Shrinking gets the remaining 0.3 s.
  co_await GameSeconds(LIFT_SECONDS);
  for (const auto& cover : covers) cover->SetActive(false);
  co_await ScaleTo(Object(), 0, 0.5f - LIFT_SECONDS);
}

FrameTask CoverGame::coShuffle() {
  SetEffect("Dust", true);
  for (const float seconds : SWAP_SECONDS) {
    // The partner is the next seat round the circle: 0 with 1, 1 with 2, 2 with 0. So a cover is
    // never paired with itself.
    const int first = The<Random>().Whole(SEAT_COUNT), second = (first + 1) % SEAT_COUNT;
    const Vector3 from = covers[first]->LocalPosition(), to = covers[second]->LocalPosition();
    const Vector3 middle = (from + to) / 2;
    // Between the outer seats the way leads round the middle one.
    const Vector3 swerve = SWERVE * (std::abs(first - second) == 2 ? 1.8f : 1);
    // The entries change before the covers move, so covers[second] is now the one that starts from
    // the first seat. Waiting for both moves lets the next round read settled positions.
    std::swap(covers[first], covers[second]);
    co_await Together({MoveAlong(covers[second], {from, middle + swerve, to}, seconds, Ease::SineInOut),
                       MoveAlong(covers[first], {to, middle - swerve, from}, seconds, Ease::SineInOut)});
  }
  SetEffect("Dust", false);
}

Task<std::optional<int>> CoverGame::coWaitForPick() {
  isWaitingForPick = true;
  SetEffect("PickMe", true);
  ShowMessage(Localized("BONUS_PICK"));
  auto picked = covers.end();
  // A tap shows only in the frame in which the finger leaves the screen, so the covers are asked
  // again each frame. The result is filled whenever this returns, which lets coShow unwrap it
  // unchecked.
  while (picked == covers.end()) {
    co_await NextFrame();
    picked = std::ranges::find_if(covers, [this](auto cover) { return IsTapped(cover); });
  }
  isWaitingForPick = false;
  SetEffect("PickMe", false);
  HideMessage();
  co_return int(picked - covers.begin());
}

void CoverGame::Lift(int seat) { Raise(covers[seat], GONE, LIFT_SECONDS, Ease::QuadIn); }

void CoverGame::Raise(Ref<SceneObject> cover, float height, float seconds, Ease ease) {
  // Moves the body below the cover, not the cover itself, so PlaceOf stays right while a cover is
  // up. The shadow goes by exact comparison, so 0 and GONE must be passed as they are; another
  // height gives 0.35.
  MoveTo(cover->Find("Upright/Body"), {0, height, 0}, seconds, ease);
  FadeTo(cover->Find<Renderer>("Shadow"), height == 0 ? 1 : height == GONE ? 0 : 0.35f, seconds);
}

void CoverGame::SetEffect(std::string_view name, bool on) {
  for (const auto& cover : covers) cover->Find(name)->SetActive(on);
}

void CupGame::Describe(ClassTable& table) {
  CoverGame::Describe(table);
  table.Fields<&CupGame::ballAsset, &CupGame::mothAsset>();
}

/// What is won is the price of the next game, if there is one.
std::int64_t CupGame::Prize() const {
  // A price of 1000 wins 3000, or 2500 if the next game costs 2500. If the payout isn't chips, the
  // prize is 0 whatever the next price says.
  if (!IsGettingChips()) return 0;
  return NextWager() != 0 ? NextWager() : PrizeFor(Wager());
}

std::int64_t CupGame::PrizeFor(std::int64_t price) { return CUP_ODDS * price; }

Ref<SceneObject> CupGame::PutAt(int seat, Ref<SceneObject> source) {
  return Copy(source, {.parent = Object(), .position = Object()->ToLocal(PlaceOf(seat))});
}

FrameTask CupGame::coShowPrizes() {
  co_await GameSeconds(0.5f);
  ball = PutAt(LEFT_SEAT, ballAsset);
}

FrameTask CupGame::coReveal(Pick pick) {
  SoundManager::GetInstance()->StopSoundEffect("bj_cups_bonus_intro_shuffle_sequence_01");
  PlayCupSound("bj_cups_bonus_select_sequence_02");
  const bool isFound = IsGettingChips();
  PlayCupSound(isFound ? "bj_cups_bonus_correctGuess_flourish" : "bj_cups_bonus_IncorrectGuess_flourish");
  // The picked cup is still down here, so the pearl or the moth is in place before it rises. After
  // a wrong pick the first other cup turns out empty, and the pearl comes under the second one 0.1
  // s before that is lifted.
  if (isFound) {
    ball = PutAt(pick.picked, ballAsset);
    covers[pick.picked]->Find("Confetti")->SetActive(true);
    StartTask(StackOf(pick.picked)->coPlayBetWinningsTextEffect(Prize()));
  } else {
    PutAt(pick.picked, mothAsset);
  }
  co_await GameSeconds(1);
  ShowMessage(isFound ? Localized("BONUS_FOUND_PEARL") : Localized("BONUS_NO_LUCK"));
  co_await GameSeconds(2);
  Lift(pick.firstOther);
  co_await GameSeconds(0.4f);
  if (!isFound) ball = PutAt(pick.secondOther, ballAsset);
  co_await GameSeconds(0.1f);
  Lift(pick.secondOther);
  co_await GameSeconds(2);
  Destroy(ball);
}

void TentGame::MoveCollectibleTo(int seat, float seconds) {
  const Ref<BlackjackPlayingCard> card = table->collectibleController->ReservedCard();
  // Without a reserved card nothing moves, and the game goes on. A time of 0, the default, places
  // the card at once.
  if (!card) return;
  card->Object()->SetActive(true);
  const BlackjackPlayingCard::Pose pose{.position = PlaceOf(seat) + Vector3::Back(), .scale = CARD_SCALE};
  seconds > 0 ? card->Glide(pose, seconds) : card->Place(pose);
}

FrameTask TentGame::coShowPrizes() {
  MoveCollectibleTo(MIDDLE_SEAT, table->DEAL_ANIMATE_INTERVAL());
  co_await GameSeconds(0.5f);
  co_await StackOf(LEFT_SEAT)->coInstantiateChipsInCenter(ChipAmount());
}

void TentGame::HidePrizes() {
  StackOf(LEFT_SEAT)->ClearChips(true);
  // The card comes from the collectible controller, so it is merely switched off;
  // MoveCollectibleTo switches it on again for the reveal.
  if (const auto card = table->collectibleController->ReservedCard()) card->Object()->SetActive(false);
}

FrameTask TentGame::coReveal(Pick pick) {
  SoundManager::GetInstance()->playSoundEffect(Config::BUNDLE_BONUS_GAMES_TENT, "tents/TentPick");
  co_await (WinsCollectible() ? coRevealCard(pick) : coRevealNoCard(pick));
  SoundManager::GetInstance()->StopSoundEffect("TentLaunch");
}

FrameTask TentGame::coRevealCard(Pick pick) {
  MoveCollectibleTo(pick.picked);
  covers[pick.picked]->Find("Confetti")->SetActive(true);
  // These chips aren't won: they are laid out before the first other tent is lifted, and are taken
  // away at the end.
  co_await StackOf(pick.firstOther)->coInstantiateChipsInCenter(ChipAmount());
  co_await GameSeconds(0.5f);
  ShowMessage(Localized("BONUS_FOUND_CARD"));
  PlayMainSound(SoundList::SFX_level_window_appear, 0.5f);
  co_await GameSeconds(2.5f);
  HideMessage();
  Lift(pick.firstOther);
  co_await GameSeconds(0.5f);
  Lift(pick.secondOther);
  co_await GameSeconds(1);
  StackOf(pick.firstOther)->PlayChipLoseAnimation();
  UniversalAnalyticsManager::LogEvent(TrackingBlackjack::BonusPayout,
                                      {{"st1", "Collections"},
                                       {"st2", table->GetSubviewName()},
                                       {"st3", "BonusGame"},
                                       {"n", "collectible_win"},
                                       {"v", table->collectibleController->collectibleID}});
}

FrameTask TentGame::coRevealNoCard(Pick pick) {
  const bool hasChips = IsGettingChips();
  // Half the price, 500 of 1000 and also of 1001, lies under the picked tent if it is won,
  // otherwise under the second other one. The card comes under the first other tent and is lost in
  // both cases.
  const Ref<BetChipStack> chips = StackOf(hasChips ? pick.picked : pick.secondOther);
  if (hasChips) {
    StartTask(chips->coInstantiateChipsInCenter(ChipAmount()));
    StartTask(chips->coPlayBetWinningsTextEffect(ChipAmount()));
  }
  co_await GameSeconds(1);
  ShowMessage(hasChips ? Localized("BONUS_FOUND_CHIPS") : Localized("BONUS_NO_LUCK"));
  co_await GameSeconds(2);
  MoveCollectibleTo(pick.firstOther);
  Lift(pick.firstOther);
  co_await GameSeconds(0.4f);
  // Not awaited, so the tent rises 0.1 s later however long the chips take.
  if (!hasChips) StartTask(chips->coInstantiateChipsInCenter(ChipAmount()));
  co_await GameSeconds(0.1f);
  Lift(pick.secondOther);
  co_await GameSeconds(1);
  co_await table->collectibleController->coLoseCollectible(true);
  if (!hasChips) co_return chips->PlayChipLoseAnimation();
  chips->ClearChips(false);
  LogBonus(TrackingBlackjack::BonusPayout, ChipAmount());
}

}  // namespace Velmora
