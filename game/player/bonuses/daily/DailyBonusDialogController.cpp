/*
 * Drives the daily bonus from its first page to the collected sum, with `stage` and a table of
 * transitions deciding which page may follow. Awake takes the day's state, on which all later
 * steps rest. OfferBoxes asks for the prize, coPickPrize opens the boxes, and then the prize page
 * or coAdsUpgradeOffer leads to Finish, which has the prize confirmed. Its success callback stores
 * the meter claims and frees the collect button, and SummaryCollect sends the claims flying. Outro
 * can cut in at any stage; the success callbacks check for Gone before they touch the pages.
 */
#include "game/player/bonuses/daily/DailyBonusDialogController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "engine/value/Format.h"
#include "engine/value/Random.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/PromoManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/localization/Language.h"
#include "game/player/TimedBonusManager.h"
#include "game/player/bonuses/daily/DailyBonusSummary.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {
namespace {

using Self = DailyBonusDialogController;
using Stage = Self::DailyBonusDialogStage;

/// The animator's trigger for each way there is.
constexpr struct {
  Stage from, to;
  const char* trigger;
} TRANSITIONS[] = {
    {Stage::Init, Stage::Quest, "Initial_To_Quest"},
    {Stage::Init, Stage::Pick, "Initial_To_Pick"},
    {Stage::Quest, Stage::Pick, "Quest_To_Pick"},
    {Stage::Pick, Stage::Prize, "Pick_To_Prize"},
    {Stage::Pick, Stage::AdsUpgrade, "Pick_To_AdUpgrade"},
    {Stage::Pick, Stage::Sumary, "Pick_To_Summary"},
    {Stage::Prize, Stage::Sumary, "Prize_To_Summary"},
    {Stage::AdsUpgrade, Stage::Sumary, "AdUpgrade_To_Summary"},
};
/// By prize level; higher ones have none.
constexpr const char* OPEN_BOX_SOUNDS[] = {"audio/Open_Box_1", "audio/Open_Box_2", "audio/Open_Box_3"};
constexpr std::string_view VIDEO_WATCHED = DailyBonusClientController::VIDEO_WATCHED_KEY;
constexpr std::string_view TRY_VIDEO_AGAIN = DailyBonusClientController::TRY_VIDEO_AGAIN_KEY;

DailyBonusClientController& Client() { return TimedBonusManager::GetInstance()->DailyBonusController(); }
constexpr KQLog::Category Trace{KQLog::LogFilter::DAILYBONUS};
// Takes the callback out before calling it, so an offer is answered once and a new callback set
// during the call isn't wiped.
void AnswerOffer(bool watch) { std::exchange(Client().UpgradeOfferCallBack, {})(watch); }
/// Until the next video is offered.
bool IsTryingAgain() { return The<KeyValueStore>().GetInteger(TRY_VIDEO_AGAIN) == 1; }

}  // namespace

void Self::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Self::BOX_OPEN_DELAY, &Self::BOX_OPEN_REVEAL_GIFT, &Self::initChipPotentialText,
               &Self::initStreakText, &Self::initStreakLevelText, &Self::questNumberOfHandsText,
               &Self::questMinBetText, &Self::questNumberOfHandsCompletedText, &Self::questProgress,
               &Self::pickPrizeButtons, &Self::adsUpgradeBasePrizeText, &Self::adsUpgradeUpgradedPrizeText,
               &Self::summary, &Self::sumaryCollectButton>();
  table.Operations<&Self::CheckOutPrize, &Self::HeedWarning, &Self::IgnoreWarning, &Self::WatchAds,
                   &Self::IgnoreAds, &Self::PrizeNext, &Self::SummaryCollect, &Self::Close, &Self::OnOutro>();
}

void Self::Awake() {
  Component::Awake();
  state = Client().dailyBonusStateData;
  if (!state) return;
  showing = CountedLock(TimedBonusManager::GetInstance()->dailyBonusOverlay);
  cover = PageCover();
  TimedBonusManager::DailyBonusViewHide.Subscribe(*this, [this](bool) { Outro(); });
}

void Self::Start() {
  Component::Start();
  if (!state) return;
  FillFirstPages();
  PlayMainSound(SoundList::SFX_dailybonus_widow_appear);
}

void Self::FillFirstPages() {
  const std::vector<Decimal>& values = state->nextDailyBonusReward.potentialPrizeValues;
  const DailyBonusPrize& potential = state->potentialNextDailyBonusReward;
  // std::ranges::minmax needs at least one element, so an empty list gets default values instead.
  const auto [least, most] =
      values.empty() ? std::ranges::minmax_result<Decimal>() : std::ranges::minmax(values);
  // With values from 100 to 1000, a multiplier of 2 and a rank reward of 50 this is 2 * (1000 +
  // 50) = 2100, while the lower end stays a plain 100.
  const Decimal best = values.empty() ? 0 : potential.chipMultiplier * (most + potential.baseRankChipReward);
  initChipPotentialText->text =
      Format(CommonConfig::CHIP_POTENTIAL_FORMAT, ShortAmount(least), ShortAmount(best));
  initStreakText->text = std::to_string(state->day);
  initStreakLevelText->text = Format(CommonConfig::STREAK_LEVEL_FORMAT, state->day);

  const DailyBonusGoal& goal = state->currentDailyBonusGoal;
  questMinBetText->text = Localized("DAILY_BONUS_MIN_BET", goal.minimumBet);
  questNumberOfHandsText->text = std::to_string(goal.swings);
  questNumberOfHandsCompletedText->text =
      Format(CommonConfig::COMPLETED_SWIG_FORMAT, goal.goalProgress, goal.swings);
  // The floor of 1 avoids a division by zero for a goal without swings; 3 of 10 gives 0.3.
  questProgress->SetProgressMeter(float(goal.goalProgress) / float(std::max(goal.swings, 1)));
}

// Ignores a step that isn't in the table. So a second call for Sumary changes nothing, and no page
// follows Gone.
void Self::TransitionToNextDialog(Stage next) {
  for (const auto& [from, to, trigger] : TRANSITIONS) {
    if (from != stage || to != next) continue;
    Object()->Get<Animator>()->SetTrigger(trigger);
    // The loop goes on with the new stage, but no entry has the same stage on both sides, so a
    // second match can't follow.
    stage = next;
  }
}

void Self::Close() { TimedBonusManager::GetInstance()->HideDailyBonusOverlay(); }

void Self::Outro() {
  if (stage == Stage::Gone) return;
  Trace("HideOverlay Called!");
  Object()->Get<Animator>()->SetTrigger(stage == Stage::Quest ? "Quest_Outro" : "Summary_Outro");
  // Set before the offer is answered and the claims are settled, so a callback that comes from now
  // on finds the dialog gone.
  stage = Stage::Gone;
  // Comes before AnswerOffer, so that the refusal doesn't carry coAdsUpgradeOffer on to Finish.
  StopAllTasks();
  // Also those of a page that is still on its way.
  for (const Ref<BaseButton>& button : Object()->AllBelow<BaseButton>(Inactive::Include))
    button->SetAcceptingInput(false);
  showing.Release();
  cover.Release();
  AnswerOffer(false);
  // Claims that SummaryCollect has handed to flights are no longer held here; what is left won't
  // fly any more.
  chipClaim.Settle();
  lpClaim.Settle();
}

void Self::CheckOutPrize() {
  // After a pick no hand counts any more.
  if (state->progressComplete || state->IsDailyBonusPrizeSelected()) return OfferBoxes();
  TransitionToNextDialog(Stage::Quest);
}

void Self::HeedWarning() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::DailyBonusNoBonusWarningHeeded,
                                      {{"st3", std::to_string(state->day)}});
  Close();
}

// Goes to the boxes whether or not the quest is done; Finish and the summary look at
// progressComplete later.
void Self::IgnoreWarning() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::DailyBonusNoBonusWarningIgnored,
                                      {{"st3", std::to_string(state->day)}});
  OfferBoxes();
}

/// The server says what is in the picked box before it is picked; until then none can be.
void Self::OfferBoxes() {
  TransitionToNextDialog(Stage::Pick);
  for (const Ref<BaseButton>& box : pickPrizeButtons) box->SetButtonEnabled(false);
  const auto release = [this](const DailyBonusPrize& prize) {
    // Kept even when the dialog is on its way out, so that the day's state knows its prize.
    state->PrizeSelected(prize);
    if (stage == Stage::Gone) return;
    for (const Ref<BaseButton>& box : pickPrizeButtons) {
      box->SetButtonEnabled(true);
      // The prize is already fixed, so the box that is tapped decides just where it is shown.
      box->ButtonPressedEvent.Subscribe(*this, [this, box] { PickPrize(box); });
    }
  };
  Client().SelectDailyBonusPrize({*this, release},
                                 [] { Trace("Selecting prize failed returning to information page"); });
}

void Self::PickPrize(Ref<BaseButton> picked) {
  // Keeps a second tap from starting another coPickPrize while the boxes open.
  for (const Ref<BaseButton>& box : pickPrizeButtons) box->SetButtonEnabled(false);
  Object()->Get<Animator>()->SetTrigger("Pick_Picking");
  StartTask(coPickPrize(picked));
}

FrameTask Self::coPickPrize(Ref<BaseButton> picked) {
  const DailyBonusPrize prize = state->GetSelectedDailyBonusPrize();
  // A list of its own, since each prize that is drawn is taken out of it.
  std::vector<OtherDailyBonusPrize> others = state->GetOtherPrizes();
  picked->Object()->Find("Picked")->SetActive(true);
  co_await coOpenBox(picked->Object(), {prize.baseChipReward, prize.prizeLevel});

  // Walks a copy: the loop is suspended while a box opens, and a change to the member in between
  // would invalidate its iterators.
  for (const Ref<BaseButton>& box : std::vector(pickPrizeButtons)) {
    if (box == picked) continue;
    // With fewer prizes than boxes the remaining ones stay shut, and the flow goes on with the
    // picked prize.
    if (others.empty()) {
      KQLog::LogError("There are mismatch in client and server number of rewards boxes");
      break;
    }
    // The largest is kept for the last box.
    const auto drawn = others.begin() + The<Random>().Whole(int(others.size()) - 1);
    // Copied first, because erase invalidates the iterator.
    const OtherDailyBonusPrize other = *drawn;
    others.erase(drawn);
    co_await coOpenBox(box->Object(), other);
  }
  co_await GameSeconds(BOX_OPEN_DELAY);

  // Levels count from 0, so with three potential values level 2 is the top one (2 + 1 == 3). There
  // is nothing better to offer, and the prize page follows without a video.
  if (prize.prizeLevel + 1 == std::ssize(state->potentialNextDailyBonusReward.potentialPrizeValues))
    co_return TransitionToNextDialog(Stage::Prize);
  adsUpgradeBasePrizeText->text = ShortChips(prize.baseChipReward);
  adsUpgradeUpgradedPrizeText->text = ShortChips(prize.upgradeBaseChipAmount);
  co_await coAdsUpgradeOffer();
}

// With the default delays a box takes 0.75 + 0.75 = 1.5 seconds, as the fade isn't awaited and
// overlaps the second wait. Three boxes and the last pause in coPickPrize come to 5.25 seconds.
FrameTask Self::coOpenBox(Ref<SceneObject> box, OtherDailyBonusPrize prize) {
  box->Find<Animator>("Box/Transform/GiftBox")->SetTrigger("Open");
  co_await GameSeconds(BOX_OPEN_REVEAL_GIFT);
  // Checks both ends: a level below 0 or beyond the table opens without a sound.
  if (prize.prizeLevel >= 0 && prize.prizeLevel < std::ssize(OPEN_BOX_SOUNDS))
    PlayMainSound(OPEN_BOX_SOUNDS[prize.prizeLevel]);
  box->Find<RichText>("Reward/PrizeText")->text = ShortChips(prize.prizeAmount);
  if (const Ref<Sprite> pile = box->Find<Sprite>("Reward/" + std::to_string(prize.prizeLevel))) {
    pile->Object()->SetActive(true);
    pile->color.a = 0;
    FadeTo(pile, 1, BOX_OPEN_REVEAL_GIFT);
  }
  co_await GameSeconds(BOX_OPEN_DELAY);
}

/// Its page shows only when there is a video to offer. One that the player has watched for this box counts,
/// whatever has kept the box from being paid.
FrameTask Self::coAdsUpgradeOffer() {
  KeyValueStore& notes = The<KeyValueStore>();
  // Skipped when a video is already noted as watched; Finish then asks for the upgrade at once if
  // the prize still allows it.
  while (notes.GetInteger(VIDEO_WATCHED) == 0 && Client().SelectedPrize().IsPrizeUpgradable()) {
    notes.SetInteger(TRY_VIDEO_AGAIN, 0);
    const TaskHandle offer =
        PromoManager::GetInstance()->TriggerLocationForEvents(EventTriggerLocation::DAILY_BONUS_UPGRADE);
    // Wakes when the offer's task has ended with nothing to answer, or when its callback is set
    // and the player can be asked.
    co_await Until([offer] { return !offer.IsRunning() || Client().UpgradeOfferCallBack; });
    if (offer.IsRunning()) TransitionToNextDialog(Stage::AdsUpgrade);
    // Uses up a press that came before this offer was there, so the player needn't press again.
    if (std::exchange(watchesNext, false)) AnswerOffer(true);
    co_await offer;
    // This class only clears the flag, so a 1 here was set while the offer ran and calls for
    // another round.
    if (!IsTryingAgain()) break;
    Trace("Finalizing Daily Bonus by retrying video watch again");
  }
  Finish(notes.GetInteger(VIDEO_WATCHED) == 1 && Client().SelectedPrize().IsPrizeUpgradable());
}

void Self::WatchAds() {
  // During a retry the next offer may not be there yet, so the press is kept for coAdsUpgradeOffer
  // to use.
  watchesNext = IsTryingAgain();
  AnswerOffer(true);
}

void Self::IgnoreAds() {
  if (!Client().UpgradeOfferCallBack && !IsTryingAgain()) return;  // the video is on its way
  // Cleared before the answer, so that the loop in coAdsUpgradeOffer ends with this offer. That
  // coroutine then calls Finish, which is why it isn't called here.
  The<KeyValueStore>().SetInteger(TRY_VIDEO_AGAIN, 0);
  SummarizePrize();
  AnswerOffer(false);
}

// No offer is running on the prize page, as coPickPrize has ended there, so Finish is called
// directly.
void Self::PrizeNext() {
  SummarizePrize();
  Finish(false);
}

// Runs before the payment and again once it is confirmed, to show the final numbers. The collect
// button stays off until Finish's success callback switches it on.
void Self::SummarizePrize() {
  summary->Show(*state);
  TransitionToNextDialog(Stage::Sumary);
  sumaryCollectButton->SetButtonEnabled(false);
}

void Self::Finish(bool withUpgrade) {
  // Also when the dialog has gone meanwhile: then the claims are settled at once.
  const auto paid = [dialog = Ref<Self>(this), state = state](const DailyBonusPrize& prize) {
    Trace("Finalizing Daily Bonus succeeded in confirming prize");
    state->PrizeSelected(prize);
    MeterClaim chips = MeterClaim::Add(DooberHitTarget::Chip, prize.grandTotalChipReward.ToInt64()), points;
    // Points need a finished quest and a reward of at least 1; with 0.5 no claim is added.
    if (state->progressComplete && prize.loyaltyReward >= 1)
      points = MeterClaim::Add(DooberHitTarget::Loyalty, prize.loyaltyReward.ToInt64());
    if (!dialog || dialog->stage == Stage::Gone) return;
    dialog->chipClaim = std::move(chips);
    dialog->lpClaim = std::move(points);
    dialog->SummarizePrize();
    // Must follow SummarizePrize, which switches the button off.
    dialog->sumaryCollectButton->SetButtonEnabled(true);
  };
  // The network tries again by itself. But without a pick there is nothing to try: it all begins anew.
  const Callback<> failed(*this, [this] {
    Trace("Finalizing Daily Bonus failed to confirm");
    // With a pick in place the page just waits. Without one, the overlay is closed and asked for
    // afresh.
    if (Client().IsPrizeSelected()) return;
    Close();
    TimedBonusManager::GetInstance()->ShowDailyBonusOverlay();
  });
  if (!withUpgrade) return Client().ConfirmDailyBonusPrize(paid, failed);
  Trace("Finalizing Daily Bonus with an upgrade");
  Client().UpgradeDailyBonusPrizeAndConfirm(paid, failed);
}

void Self::SummaryCollect() {
  // The claims move into the flights before the overlay is hidden; otherwise Outro would settle
  // them with nothing flying.
  FlyFromIcon(summary->totalBonusRewardText, "chip", DooberHitTarget::Chip, std::move(chipClaim));
  if (state->progressComplete)
    FlyFromIcon(summary->loyaltyBonusRewardText, "lp", DooberHitTarget::Loyalty, std::move(lpClaim));
  TimedBonusManager::GetInstance()->HideDailyBonusOverlay(true);
}

}  // namespace Velmora
