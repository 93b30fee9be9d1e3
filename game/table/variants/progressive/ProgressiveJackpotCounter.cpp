/*
 * Shows the jackpot as a number that rolls up towards the server's figure, and scrolls words
 * through its place when the pot changes. UpdateCounter compares each figure with the stored pot
 * and passes what happened to Announce, which keeps one waiting piece of news and starts
 * coTellNews if it isn't running. That task pauses the roll-up while the words pass, then brings
 * the number back. Beside it, coProgress stretches the last part of the roll. The logo only scales
 * and fades when its owner says so.
 */
#include "game/table/variants/progressive/ProgressiveJackpotCounter.h"

#include <algorithm>

#include "engine/motion/Tween.h"
#include "engine/text/RichText.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/framework/text/RichTextHelper.h"
#include "game/localization/Language.h"
#include "game/net/models/games/BlackjackTables.h"
#include "game/ui/text/RollUpRichTextField.h"

namespace Velmora {
namespace {

/// In parts of the pot.
constexpr float LOWEST_START = 0.85f, HIGHEST_START = 0.91f;
constexpr int ROLL_SECONDS = 650, SLOWING_SECONDS = 100;
constexpr float SLOWS_DOWN_AT = 0.95f, SHORTEST_STEP_SECONDS = 3, LONGEST_STEP_SECONDS = 7;

constexpr Color NUMBER_COLOR = Color::Hex(0xa63fe7), JACKPOT_WON_TEXT_COLOR = Color::Hex(0xe80f2d),
                NEW_BET_TEXT_COLOR = Color::Hex(0x2bea4c);
/// The letters glow: so much whiter is their top.
constexpr float TOP_LIGHT = 0.75f;
/// At most.
constexpr float TEXT_SIZE = 96, TEXT_WIDTH = 460;
/// The way out of the window, and how much of it a fixed step takes.
constexpr float OFFSCREEN_X = 480, TEXT_SCROLL_RATE = 18;

// coDisplayText picks an entry by int(news), so the entries of DISPLAYS must stay in the order of
// the News values.
struct Display {
  const char* textKey;
  Color color;
  float holdSeconds;
};
/// By `News`.
constexpr Display DISPLAYS[] = {{"TABLE_JACKPOT_NEW_BET", NEW_BET_TEXT_COLOR, 1.2f},
                                {"TABLE_JACKPOT_WON", JACKPOT_WON_TEXT_COLOR, 2.5f},
                                {"TABLE_JACKPOT_WON", JACKPOT_WON_TEXT_COLOR, 4}};

constexpr float LOGO_START_SCALE = 0.9f, LOGO_END_SCALE = 1.1f, LOGO_SHRINK_SECONDS = 0.2f;

float RestSeconds() { return The<Random>().Float(10, 15); }

}  // namespace

void ProgressiveJackpotCounter::Awake() {
  Component::Awake();
  CounterText = Object()->Find<RichText>("Counter");
  RollUp = CounterText->Object()->Add<RollUpRichTextField>();
  shadowTexts = CounterText->Object()->AllBelow<RichText>();
  // CounterText must not count as its own shadow, or Paint would overwrite its lighter top with
  // the flat color.
  std::erase(shadowTexts, CounterText);
  Paint(NUMBER_COLOR);
}

void ProgressiveJackpotCounter::UpdateCounter(const JackpotState& jackpot) {
  if (jackpot.balance.actual <= 0) return;
  // The first figure has nothing to be compared with: it starts the roll-up but is no news by
  // itself. A jackpot among the payouts is announced even then.
  const std::optional<Decimal> before = std::exchange(pot, jackpot.balance.actual);
  if (!before) InitializeCounter();
  if (std::ranges::any_of(jackpot.payouts, &JackpotHandPayout::isJackpot)) return Announce(News::WonByPlayer);
  if (before && *pot != *before) Announce(*pot > *before ? News::NewBet : News::WonByOther);
}

void ProgressiveJackpotCounter::InitializeCounter() {
  // A pot of 1,000,000 starts somewhere between 850,000 and 910,000.
  SetCounterStartValue(*pot * Decimal(The<Random>().Float(LOWEST_START, HIGHEST_START)), *pot);
}

// The target becomes the pot too, so the next UpdateCounter compares with it. ReplaceTask keeps a
// single coProgress at work however often the counter starts anew.
void ProgressiveJackpotCounter::SetCounterStartValue(Decimal currentValue, Decimal targetValue) {
  pot = targetValue;
  RollUp->SetLerpTargetTime(ROLL_SECONDS);
  RollUp->ForceJumpToValue(currentValue);
  RollUp->RollOnTo(targetValue);
  ReplaceTask(progress, coProgress());
}

void ProgressiveJackpotCounter::SlowDownNearThePot() {
  const Decimal done = RollUp->GetCompletionRatio();
  // Past 0.95 the rest gets its share of the present time plus 100 seconds: at 0.96 of a
  // 650-second roll that is 650 * 0.04 + 100 = 126 seconds.
  if (done <= Decimal(SLOWS_DOWN_AT)) return;
  // From the number that shows, so that it doesn't fall back.
  RollUp->SetLerpTargetTime(RollUp->GetLerpTargetTime() * (1 - done) + SLOWING_SECONDS);
  RollUp->RollOnTo(RollUp->GetRollupTarget());
}

FrameTask ProgressiveJackpotCounter::coProgress() {
  while (true) {
    SlowDownNearThePot();
    co_await GameSeconds(The<Random>().Float(SHORTEST_STEP_SECONDS, LONGEST_STEP_SECONDS));
  }
}

FrameTask ProgressiveJackpotCounter::coWait() {
  RollUp->Paused = true;
  co_await GameSeconds(RestSeconds());
  // If news is on display by now, the number stays paused, and coTellNews lets it go at its end.
  RollUp->Paused = display.IsRunning();
}

FrameTask ProgressiveJackpotCounter::coJump() {
  // The announcement below makes coTellNews read the pot, so there must be one first.
  co_await Until([this] { return pot.has_value(); });
  while (true) {
    // A running counter is just stopped here. One that already stood announces a new bet instead,
    // and the end of coTellNews sets it running.
    if (std::exchange(RollUp->Paused, true)) Announce(News::NewBet);
    co_await GameSeconds(RestSeconds());
  }
}

void ProgressiveJackpotCounter::Announce(News news) {
  // A win is the greater news, and the counter must begin anew after it.
  waitingNews = std::max(waitingNews.value_or(news), news);
  if (!display.IsRunning()) display = StartTask(coTellNews());
}

FrameTask ProgressiveJackpotCounter::coTellNews() {
  RollUp->Paused = true;
  // News that comes in during a display is told in the next round. Of several, only the greatest
  // is left by then.
  while (waitingNews) {
    const News news = *std::exchange(waitingNews, std::nullopt);
    if (news == News::NewBet) RollUp->UpdateRollUpTarget(*pot);
    // The words have replaced the number in the text. After a new bet the same value is therefore
    // written again, while a win starts a new roll below the present pot.
    co_await coDisplayText(news);
    // What comes back is never the pot that has just been won.
    news == News::NewBet ? RollUp->SetDisplayedValue(RollUp->DisplayedValue()) : InitializeCounter();
    Paint(NUMBER_COLOR);
    co_await coScroll(-OFFSCREEN_X, 0);
  }
  RollUp->Paused = false;
}

/// The number leaves; the words come, stay and leave.
FrameTask ProgressiveJackpotCounter::coDisplayText(News news) {
  const Display& shown = DISPLAYS[int(news)];
  co_await coScroll(0, OFFSCREEN_X);
  CounterText->text = Localized(shown.textKey);
  Paint(shown.color);
  co_await coScroll(-OFFSCREEN_X, 0);
  co_await GameSeconds(shown.holdSeconds);
  co_await coScroll(0, OFFSCREEN_X);
}

FrameTask ProgressiveJackpotCounter::coScroll(float fromX, float toX) {
  // Each way of 480 takes 27 fixed steps of 18. The last would overshoot, so the end position is
  // set exactly after the loop.
  for (float x = fromX; x < toX; x += TEXT_SCROLL_RATE) {
    CounterText->Object()->SetLocalPosition({x, 0, 0});
    co_await FixedStep();
  }
  CounterText->Object()->SetLocalPosition({toX, 0, 0});
}

void ProgressiveJackpotCounter::Paint(Color color) {
  CounterText->top = Lerp(color, Color(), TOP_LIGHT);
  CounterText->bottom = color;
  for (const Ref<RichText>& shadow : shadowTexts) shadow->top = shadow->bottom = color;
}

void ProgressiveJackpotCounter::LateUpdate() {
  Component::LateUpdate();
  // The size is fitted again only when the length of the text changes, and from the full size, so
  // that a shorter text can grow back.
  if (const std::size_t length = CounterText->text.size(); length != std::exchange(fittedLength, length)) {
    CounterText->size = TEXT_SIZE;
    RichTextHelper::ShrinkTo(CounterText, TEXT_WIDTH);
  }
  for (const Ref<RichText>& shadow : shadowTexts) {
    shadow->text = CounterText->text;
    shadow->size = CounterText->size;
  }
}

void ProgressiveJackpotLogo::Awake() {
  Component::Awake();
  Image = Object()->Find("Image");
  Glow = Object()->Find("Glow");
  Image->SetLocalScale(LOGO_START_SCALE);
}

void ProgressiveJackpotLogo::RevealLogo(float secondsIn) { ScaleTo(Image, LOGO_END_SCALE, secondsIn); }

// The image is gone after 0.2 seconds, whatever time the glow is given.
void ProgressiveJackpotLogo::HideLogo(float secondsOut) {
  ScaleTo(Image, 0, LOGO_SHRINK_SECONDS);
  FadeAllTo(Glow, 0, secondsOut);
}

}  // namespace Velmora
