/*
 * Shows what lay in a gift box, either as a prize won or as one the player might have had.
 * coShowReward brings the reward into view, fades in its amount, holds it, pays it if asked and
 * then has it destroyed; coReveal only shows it and shrinks it away. Paying is the one step that
 * the derived rewards replace, through coDooberReward. GiftAmount has to be set before either is
 * started, since the text is made from it.
 */
#include "game/player/bonuses/gifts/GiftBoxReward.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundClip.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/flights/ChipFlyOff.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

constexpr float SHOW_SECONDS = 0.75f, TEXT_SECONDS = 0.15f, VANISH_SECONDS = 0.35f, LINGER_SECONDS = 1;
/// What paying takes of the time for which a reward is held.
constexpr float DOOBER_SECONDS = 0.75f;
constexpr float SECONDS_BETWEEN_FADES = 0.1f, SECONDS_BETWEEN_FLIGHTS = 0.15f;

}  // namespace

void GiftBoxReward::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&GiftBoxReward::DooberSound, &GiftBoxReward::RewardPassiveSound, &GiftBoxReward::RewardText,
               &GiftBoxReward::ShouldMoveRewardToCenterWhenShowing, &GiftBoxReward::PostMoveScale,
               &GiftBoxReward::RewardFlyTime>();
}

void GiftBoxReward::ShowAmount() {
  RewardText->text = Util::formatNumber(GiftAmount);
  RewardText->Object()->SetActive(true);
}

// The object is left at scale zero and isn't destroyed here; GiftBox::Reset does that.
FrameTask GiftBoxReward::coReveal(float revealScale, float holdTime) {
  Object()->SetLocalScale(revealScale);
  Object()->SetActive(true);
  ShowAmount();
  co_await GameSeconds(holdTime);
  co_await ScaleTo(Object(), 0, VANISH_SECONDS, Ease::BackIn);
}

FrameTask GiftBoxReward::coShowReward(float revealHoldTime, bool includeDoober) {
  Object()->SetLocalScale(1);
  Object()->SetActive(true);
  RewardText->Object()->SetActive(false);
  SoundManager::GetInstance()->playSoundEffect(RewardPassiveSound, 0.15f);
  Vector3 centre = ScreenUtils::ScreenCenterPosition();
  // With the reward's own depth the flight stays in its plane, and the test below compares only
  // the place on the screen.
  centre.z = Object()->WorldPosition().z;
  if (!ShouldMoveRewardToCenterWhenShowing) {
    co_await GameSeconds(SHOW_SECONDS);
  } else if (centre != Object()->WorldPosition()) {
    co_await Together({ScaleTo(Object(), PostMoveScale, RewardFlyTime, Ease::ElasticInOut),
                       MoveWorldTo(Object(), centre, RewardFlyTime, Ease::ElasticInOut)});
  }
  ShowAmount();
  // Cleared before the fade, so that the amount doesn't flash up at full strength.
  RewardText->color.a = 0;
  co_await FadeTo(RewardText, 1, TEXT_SECONDS);
  // Paying counts as part of the hold: 2 seconds with the doober leave 1.25 here, and 0.5 seconds
  // leave none.
  co_await GameSeconds(std::max(revealHoldTime - (includeDoober ? DOOBER_SECONDS : 0), 0.f));
  if (includeDoober) co_await coDooberReward();
  DestroyAfter(Object(), LINGER_SECONDS);
}

FrameTask GiftBoxReward::coDooberReward() {
  SoundManager::GetInstance()->playSoundEffect(DooberSound, 0.5f);
  co_await NextFrame();
}

void DailyBonusChipReward::Describe(ClassTable& table) {
  GiftBoxReward::Describe(table);
  table.Fields<&DailyBonusChipReward::ChipStackRenderers>();
}

FrameTask DailyBonusChipReward::coDooberReward() {
  // The loop runs over a copy, because it pauses between stacks and the list could change
  // meanwhile. Fades overlap: three stacks start at 0, 0.1 and 0.2 seconds.
  for (const Ref<Renderer>& stack : std::vector(ChipStackRenderers)) {
    FadeTo(stack, 0, VANISH_SECONDS);
    co_await GameSeconds(SECONDS_BETWEEN_FADES);
  }
  co_await GameSeconds(VANISH_SECONDS);
}

void HourlyBonusChipReward::Describe(ClassTable& table) {
  GiftBoxReward::Describe(table);
  table.Fields<&HourlyBonusChipReward::ChipStack>();
}

FrameTask HourlyBonusChipReward::coDooberReward() {
  // The base step plays the sound before the stacks leave.
  co_await GiftBoxReward::coDooberReward();
  for (std::size_t i = 0; i < ChipStack.size(); ++i) {
    // Launches aren't awaited, so the stacks follow each other at 0, 0.15 and 0.3 seconds.
    ChipStackFly::Launch(ChipStack[i], float(i) * SECONDS_BETWEEN_FLIGHTS,
                         ShareOfChip(GiftAmount, i, ChipStack.size()));
  }
  co_await GameSeconds(DOOBER_SECONDS);
}

}  // namespace Velmora
