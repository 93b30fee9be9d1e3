/*
 * Runs the smaller conversations around loyalty rewards: giving one back, being short of points,
 * learning what points are for, and hearing why the server refused. Giving back goes from
 * CancelRewardDialog to a task on RewardsManager, which waits for the server, removes the dialog
 * and then either flies the refunded chips or hands the failure to coExplainRefusal. The
 * introduction depends on one stored key: coIntroduce reads it to decide whether to open the
 * dialog, and the dialog sets it in Start.
 */
#include "game/rewards/dialogs/RewardNotices.h"

#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/World.h"
#include "game/analytics/AnalyticsConfig.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundList.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/rewards/RewardsManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float ERROR_DELAY_SECONDS = 0.35f;

bool IsPage(std::string_view name) {
  const Ref<MainController> pages = ViewManager::GetInstance()->GetMainController();
  return pages && pages->IsSubViewCurrentlyLoaded(name);
}

FrameTask coGiveBack(Wallet::Reward reward, Ref<Dialog> dialog) {
  // Read before the first wait, because the dialog is taken away with its button once the server
  // has answered.
  const Vector3 from = dialog->okButton->Object()->WorldPosition();
  const ServerAnswer<Decimal> refund = co_await RewardsManager::GetInstance()->Cancel(reward);
  DialogManager::GetInstance()->RemoveDialogFromList(dialog);
  if (!refund) {
    co_await coExplainRefusal(refund.WhyNot());
    co_return;
  }
  // A free reward has nothing to fly back. Otherwise the claim is in whole points, so a cost of
  // 12.5 claims 12, and the lock is held until the chips have arrived.
  if (reward->cost > 0) {
    // The page still shows the reward as it was.
    const PageLock lock;
    const int claim =
        ViewManager::GetInstance()->GetMainView()->AddLoyaltyClaim(reward->cost.Truncate().ToInt64());
    Answer<> arrived;
    EffectsManager::GetInstance()->CreateLoyaltyChipsWithClaim(from, claim, arrived.Callback());
    co_await arrived;
  }
  // The player may have left the wallet while the server was answering; then the page he is on
  // stays.
  if (IsPage(CommonConfig::VIEW_WALLET)) EventManager::OnTransitionToPrevious();
}

}  // namespace

FrameTask coExplainRefusal(ServerFailure failure) {
  if (failure.reason != ServerFailure::Reason::Refused) co_return;
  const Json explanation = Json::ParseOrNone(failure.json);
  // An answer that can't be parsed gives a default response with an empty message, and the general
  // localized text is shown instead.
  const std::string message = AsOrDefault<RewardPurchaseErrorResponse>(explanation).displayMessage;
  // The dialogs have to go first: an alert raised before this would be dismissed along with them.
  DialogManager::GetInstance()->DismissAllDialogs();
  co_await RealSeconds(ERROR_DELAY_SECONDS);
  AlertManager::GetInstance()->ShowAlert(
      {.title = Localized("REWARDS_ERROR_TITLE"),
       .message = message.empty() ? Localized("REWARDS_ERROR_MESSAGE") : EscapeMarkup(message),
       .type = DialogType::Information},
      false, CommonConfig::LAYER_INDEX_DIALOG_MASK);
}

void CancelRewardDialog::Open(Wallet::Reward reward) {
  const auto dialog =
      DialogManager::GetInstance()->ShowDialog<CancelRewardDialog>({.useKeys = true,
                                                                    .title = "REWARD_CANCEL_TITLE",
                                                                    .message = "REWARD_CANCEL_MESSAGE",
                                                                    .okText = "REWARD_CANCEL",
                                                                    .cancelText = "REWARD_KEEP",
                                                                    .useUILayer = true});
  // The reward arrives only after the dialog has been shown, so code that runs while it opens
  // can't count on it; OnOk can.
  if (dialog) dialog->reward = std::move(reward);
}

void CancelRewardDialog::OnOk() {
  // The buttons that could answer the question again go off before the request starts, so that one
  // reward is not cancelled twice.
  for (const Ref<ScalingButton>& button : {okButton, cancelButton, closeButton})
    button->SetButtonEnabled(false);
  closeButtonAvailable = false;
  RewardsManager::GetInstance()->StartTask(coGiveBack(reward, this));
}

void CancelRewardDialog::OnCancel() {
  KQLog::LogWithFilter(KQLog::LogFilter::REWARDS, "User decided not to cancel the reward.");
  Dialog::OnBack();
}

void InsufficientLoyaltyDialog::Open() {
  UniversalAnalyticsManager::LogEvent(TrackingCommon::InsufficientLoyaltyView);
  The<AnalyticsConfig>().LastStoreViewSource = "Low_Loyalty_Dialog";
  DialogManager::GetInstance()->ShowDialog<InsufficientLoyaltyDialog>({.useKeys = true,
                                                                       .title = "LOW_LOYALTY_TITLE",
                                                                       .message = "LOW_LOYALTY_MESSAGE",
                                                                       .useUILayer = true,
                                                                       .type = DialogType::Information});
}

void InsufficientLoyaltyDialog::OnOk() {
  PlayMainSound(SoundList::SFX_ui_button_click);
  Dialog::OnCancel();
}

void RewardEducationDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&RewardEducationDialog::rewardsButton, &RewardEducationDialog::loyaltyText>();
}

FrameTask RewardEducationDialog::coIntroduce() {
  // The key isn't written here but in Start. If the dialog can't be opened the key stays 0, and
  // the next call tries again.
  if (The<KeyValueStore>().GetInteger(SEEN_KEY) != 0) co_return;
  const Ref<RewardEducationDialog> dialog = co_await DialogManager::coOpen<RewardEducationDialog>(
      "main", "prefabs/Rewards/RewardTimeEducationDialog");
  if (dialog) co_await UntilClosed(dialog);
}

void RewardEducationDialog::Start() {
  // Read before the key is set, or a first-time player would count as one who knows the dialog and
  // could get the message about used-up points below.
  const bool isNew = The<KeyValueStore>().GetInteger(SEEN_KEY) == 0;
  The<KeyValueStore>().SetInteger(SEEN_KEY, 1);
  rewardsButton->ButtonPressedEvent.Subscribe(*this, [this] {
    if (IsPage(CommonConfig::VIEW_REWARDS)) return OnOk();
    // Off at once, so that a second press can't ask for the same transition again.
    rewardsButton->SetButtonEnabled(false);
    EventManager::OnTransitionToMenu(std::string(CommonConfig::VIEW_REWARDS), false);
  });
  UniversalAnalyticsManager::LogEvent(TrackingCommon::RewardsInfoView,
                                      {{"st3", ViewManager::GetInstance()->GetTopViewName()}});
  PlayMainSound(SoundList::SFX_HUD_XP_meter_click_open, 0.5f);
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  if (loyaltyText && player->loyaltyTimerAmount)
    loyaltyText->text = Format(CommonConfig::LOYALTY_FORMAT, *player->loyaltyTimerAmount);
  if (!isNew && !player->loyaltyIsAvailable) SetMessage(true, "REWARDS_INFO_USED_UP");
  Dialog::Start();
}

FrameTask RewardEducationDialog::coAnimateOut() {
  PlayMainSound(SoundList::SFX_message_click_vanish_generic_V2_flourish, 0.5f);
  co_await Dialog::coAnimateOut();
}

}  // namespace Velmora
