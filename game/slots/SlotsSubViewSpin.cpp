// What the page shows of a spin: its reels, its lines and its win.
#include <algorithm>

#include "engine/draw/Renderer.h"
#include "game/events/EventManager.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/reels/PayLine.h"
#include "game/slots/reels/PayLineEffectsController.h"
#include "game/slots/reels/SlotReel.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float SECONDS_BETWEEN_REELS = 0.3f, ANTICIPATION_SECONDS = 2;
// Counted from zero, so this is the fourth reel.
constexpr int ANTICIPATED_REEL = 3;
constexpr float PAYLINE_CYCLE_DISPLAY_TIME = 1;
constexpr float BONUS_BOUNCE_SCALE = 1.5f, BONUS_BOUNCE_SECONDS = 5, SWOLLEN_SECONDS = 0.4f;
constexpr int BEFORE_THE_FRAME = 11;

Ref<EffectsManager> Effects() { return EffectsManager::GetInstance(); }
Ref<PayLineEffectsController> Highlights() { return Effects()->Controller<PayLineEffectsController>(); }

/// What the player has, and the chip meter is not yet on its way to.
std::int64_t ChipsNotShown() {
  // The balance is held against the meter's target, not the number it shows at the moment, so
  // chips already rolling up don't count as missing. The result is negative when the target is
  // ahead of the balance.
  const Ref<RollUpRichTextField> meter = ViewManager::GetInstance()->GetMainView()->chipsRollUp;
  if (!meter) return 0;
  return (PlayerProgressManager::GetInstance()->CreditsBalance() - meter->GetRollupTarget()).ToInt64();
}

}  // namespace

// The reels are primed in one pass and set off in another after the wind-up, so they start
// together and none spins unprimed.
FrameTask SlotsSubView::coStartReels(float windUpSeconds) {
  KillPaylineCycle();
  co_await NextFrame();
  for (const Ref<SlotReel>& reel : slotReels) reel->PrimeReel();
  co_await GameSeconds(windUpSeconds);
  for (const Ref<SlotReel>& reel : slotReels) reel->Spin();
}

// Reels are told to stop in index order, 0.3 seconds apart, and none waits for the one before it
// to rest. Their handles are kept so that the task can wait for them all at the end, if
// waitsForReelsToRest is set.
FrameTask SlotsSubView::StopSpin(SpinOutcome result) {
  std::vector<TaskHandle> stopping;
  for (int index = 0; index < NUMBER_OF_REELS; ++index) {
    const Ref<SlotReel> reel = slotReels[index];
    // This asks whether there is a value at all: false holds the reel back for 2 seconds too, only
    // with the effect of a miss.
    if (const std::optional<bool> isHit = Anticipation(index, *result)) {
      using enum SlotReel::AnticipationState;
      reel->anticipationState = *isHit ? ANTICIPATION_HIT : ANTICIPATION_FAIL;
      Effects()->CreateAnticipationEffect(*isHit, GameName(),
                                          reelWindow->ToWorld({reel->Object()->LocalPosition().x, 0}),
                                          cabinet->LocalScale().x);
      co_await GameSeconds(ANTICIPATION_SECONDS);
    }
    stopping.push_back(reel->StopSpin(result->reelsBySymbolIndex[index]));
    std::vector<std::string> names;
    for (const int symbol : result->reelsBySymbolIndex[index])
      names.push_back(symbolsAtIndexPosition[symbol]);
    OnIndexedReelStopped(index, names);
    co_await GameSeconds(SECONDS_BETWEEN_REELS);
  }
  if (waitsForReelsToRest) co_await WhenAll(stopping);
}

// Bonus counts of 1, 1, 1 on the first three reels give true. Counts of 1, 1, 0 give false, and 1,
// 0, 1 give nothing, since the first two reels hold just one. The test for three must come first,
// because 1, 1, 1 would pass the other as well.
std::optional<bool> SlotsSubView::Anticipation(int reel, const SlotsModels::SpinResult& result) const {
  if (reel != ANTICIPATED_REEL) return std::nullopt;
  if (CountBonusSymbols(result, 0, 3) >= 3) return true;
  if (CountBonusSymbols(result, 0, 2) >= 2) return false;
  return std::nullopt;
}

int SlotsSubView::CountBonusSymbols(const SlotsModels::SpinResult& result, int first, int end) const {
  int count = 0;
  for (int reel = first; reel < end; ++reel) {
    for (const int symbol : result.reelsBySymbolIndex[reel]) count += IsCardBonus(symbol);
  }
  return count;
}

std::vector<Ref<SceneObject>> SlotsSubView::SymbolsShowing(std::string_view name) const {
  std::vector<Ref<SceneObject>> found;
  for (const Ref<SlotReel>& reel : slotReels) {
    for (int row = 0; row < getVisibleSymbolsPerReel(); ++row) {
      if (reel->NameAt(row) == name) found.push_back(reel->getSymbolByLocation(row));
    }
  }
  return found;
}

FrameTask SlotsSubView::ShowAllPaylineWin(SpinOutcome result) {
  for (const SlotsModels::PaylineWin& win : result->PaylineWins()) PaylineOf(win.payline)->ShowPayLine();
  co_await ShowWinFlyoff(result->TotalPayout());
  ClearPayLines();
}

// Takes the entry with the lowest bound still above the win, or the highest entry once the win
// reaches every bound. With bounds of 100, 500 and 2000, a win of 99 takes the first, 100 the
// second and 9000 the third. Entries may stand in any order; paylines must not be zero.
std::string SlotsSubView::WinLevel(const SlotsModels::WinCelebrationThresholds& thresholds, std::int64_t win,
                                   int wagerPerLine, int paylines) {
  const auto bound = [&](const SlotsModels::CelebrationThreshHolds& entry) {
    // The share of one line is cut to a whole number before it is multiplied: 1000 over 30 lines
    // is 33, which at 50 a line makes 1650.
    return std::int64_t(entry.threshHold / paylines) * wagerPerLine;
  };
  const SlotsModels::CelebrationThreshHolds *lowestAbove = nullptr, *highest = nullptr;
  for (const auto& entry : thresholds.entries) {
    if (win < bound(entry) && (!lowestAbove || bound(entry) < bound(*lowestAbove))) lowestAbove = &entry;
    if (!highest || bound(entry) > bound(*highest)) highest = &entry;
  }
  return lowestAbove ? lowestAbove->level : highest ? highest->level : "";
}

FrameTask SlotsSubView::ShowWinFlyoff(std::int64_t totalWinnings) {
  return AllPaylineLevelCelebration(WinLevel(metaData->slotsState.winCelebrationThresholds, totalWinnings,
                                             CurrentSpinController->WagerPerLine(), NumberOfPaylines()),
                                    totalWinnings);
}

FrameTask SlotsSubView::AllPaylineLevelCelebration(std::string level, std::int64_t totalWinnings) {
  const bool isBusy = CurrentSpinController->IsFreeSpinMode() || CurrentSpinController->IsAutoSpinMode();
  // After a recovery or a new level the meter has the win already.
  const auto claim = [&] {
    // Claims what the meter lacks, but no more than this win: for a win of 500, a meter 300 behind
    // gets 300, one 800 behind gets 500 and one already ahead gets 0. A level without an effect
    // below makes no claim.
    return ViewManager::GetInstance()->GetMainView()->AddChipClaim(
        std::clamp<std::int64_t>(ChipsNotShown(), 0, totalWinnings));
  };
  PlayWinSound(level);
  if (level == "SMALL") {
    co_await Effects()->coAllPaylineWinSmall(totalWinnings, claim());
  } else if (level == "MEDIUM") {
    co_await Effects()->coAllPaylineWinMedium(totalWinnings, isBusy, claim());
  } else if (level == "HUGE") {
    co_await Effects()->coAllPaylineWinHuge(totalWinnings, isBusy, claim());
  } else if (level == "EPIC") {
    co_await Effects()->coAllPaylineWinEpic(totalWinnings, isBusy, claim());
  }
}

void SlotsSubView::SettleChipMeter() {
  if (ChipsNotShown() != 0) EventManager::OnUpdateChipDisplay(true, true);
}

// A line is built when first asked for and kept until ClearPayLines, so asking again gives the
// same one.
Ref<PayLine> SlotsSubView::PaylineOf(int payline) {
  for (const Ref<PayLine>& line : payLines) {
    if (line->PayLineId() == payline) return line;
  }
  return payLines.emplace_back(PayLine::BuildPayLine(this, payline));
}

// No cycle begins while a spin is running or the next will come by itself. The result must also
// still be the latest, or the cycle would show the lines of an older spin.
void SlotsSubView::StartPaylineCycle(SpinOutcome result) {
  const bool goesOn =
      CurrentSpinController->IsSpinning() || CurrentSpinController->IsFreeSpinMode() ||
      (CurrentSpinController->IsAutoSpinMode() && !CurrentSpinController->WillExitAutoSpinMode());
  if (!goesOn && result == metaData->slotsState.lastSpinResult)
    ReplaceTask(paylineCycle, CyclePaylines(result));
}

FrameTask SlotsSubView::CyclePaylines(SpinOutcome result) {
  const std::vector<SlotsModels::PaylineWin> wins = result->PaylineWins();
  // With three wins the turns go 0, 1, 2, 0 and so on until the task is stopped. Without wins the
  // loop is never entered, which also keeps the remainder below from dividing by zero.
  for (std::size_t turn = 0; !wins.empty(); ++turn) {
    const SlotsModels::PaylineWin& win = wins[turn % wins.size()];
    if (!popsicle->IsOpen()) {
      ShowMessage(Localized("SLOTS_LINE_PAYS", Util::formatNumber(result->TotalPayout()), win.payline + 1,
                            Util::formatNumber(win.amount)));
    }
    const Ref<PayLine> line = PaylineOf(win.payline);
    co_await line->TracePayline(win, result);
    co_await GameSeconds(PAYLINE_CYCLE_DISPLAY_TIME);
    // ClearPayLines may have destroyed it during the waits.
    if (line) line->HidePayLine();
  }
}

// The task has to stop too: left running, it would build a line again at its next turn.
void SlotsSubView::KillPaylineCycle() {
  paylineCycle.Stop();
  ClearPayLines();
  Highlights()->ClearEffects();
}

void SlotsSubView::ClearPayLines() {
  // The list is emptied before anything is destroyed, so PaylineOf can't hand out a line that is
  // going.
  for (const Ref<PayLine>& line : std::exchange(payLines, {})) Destroy(line->Object());
}

void SlotsSubView::createHighlightEffectForPayline(Ref<SceneObject> symbol, bool isWildCard, Vector2 size) {
  if (isWildCard) {
    Highlights()->CreateWildParticleEffect(symbol->WorldPosition());
  } else {
    Highlights()->CreateBoxParticleEffect(symbol->WorldPosition(), size * cabinet->LocalScale().x);
  }
}

// Rows of the result are taken as places on the reels, so the reels must already have stopped on
// this result.
void SlotsSubView::HandleBonusHighlights(SpinOutcome result) {
  for (int reel = 0; reel < NUMBER_OF_REELS; ++reel) {
    for (int row = 0; row < getVisibleSymbolsPerReel(); ++row) {
      if (IsCardBonus(result->reelsBySymbolIndex[reel][row]))
        HighlightBonusSymbol(slotReels[reel]->getSymbolByLocation(row));
    }
  }
}

void SlotsSubView::HighlightBonusSymbol(Ref<SceneObject> symbol) {
  if (!symbol) return;
  // Passing true picks the particles of a wild, for which the size is not used.
  createHighlightEffectForPayline(symbol, true, {REEL_SPACING, SymbolHeight()});
  Highlights()->HighLightSymbol(this, symbol);
  Effects()->BounceTargetObject(symbol, {}, BONUS_BOUNCE_SCALE, symbol->layer, BONUS_BOUNCE_SECONDS);

  // The window cuts what swells beyond it, so for that moment a double stands before the frame.
  const Ref<SceneObject> swelling = Copy(symbol, {.parent = cabinet});
  swelling->name = "SwellingSymbol";
  // The double hangs from the cabinet, so its place is carried over in world coordinates.
  swelling->SetWorldPosition(symbol->WorldPosition());
  swelling->Add<SortingGroup>()->sortingOrder = BEFORE_THE_FRAME;
  Effects()->BounceTargetObject(swelling, {}, BONUS_BOUNCE_SCALE, symbol->layer, 0);
  DestroyAfter(swelling, SWOLLEN_SECONDS);
}

}  // namespace Velmora
