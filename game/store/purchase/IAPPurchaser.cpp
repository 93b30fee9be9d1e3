#include "game/store/purchase/IAPPurchaser.h"

#include "engine/text/Markup.h"
#include "engine/value/Format.h"
#include "engine/world/World.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/store/purchase/StoreAnalytics.h"
#include "game/store/purchase/SuccessfulChipPurchaseController.h"
#include "game/store/purchase/UniversalIAPManager.h"

namespace Velmora {
namespace {

using ErrorCodes = UniversalIAPManager::ErrorCodes;
using Outcome = UniversalIAPManager::Outcome;

struct RunningPurchase {
  TaskHandle task;
};

/// Of one receipt: after so many, "we will try again" is no comfort.
constexpr int MANY_REFUSALS = 2;

bool HasPaid(const Outcome& outcome) {
  return !outcome.error || outcome.error == ErrorCodes::RECEIPT_VALIDATION_FAILURE;
}

/// The keys of its texts.
struct Notice {
  const char* message;
  const char* title = "ALERT_IAP_TITLE_FAILURE";
};
/// Who has paid must not read that he hasn't.
Notice NoticeOf(const Outcome& outcome) {
  if (outcome.refusals >= MANY_REFUSALS) return {"ALERT_IAP_MESSAGE_REFUSED"};
  if (outcome.willBeRepeated) return {"ALERT_IAP_MESSAGE_UNCONFIRMED", "ALERT_CONNECTIONERROR_TITLE"};
  if (HasPaid(outcome)) return {"ALERT_IAP_MESSAGE_LATER"};
  if (outcome.error == ErrorCodes::INVALID_PRODUCT_ID_FOR_PURCHASE) return {"ALERT_IAP_MESSAGE_WITHDRAWN"};
  return {"ALERT_IAP_MESSAGE_FAILURE"};
}

Ref<Alert> TellOfFailure(const Outcome& outcome) {
  const ErrorCodes code = *outcome.error;
  const std::string line =
      Format("Failure purchasing productId[{0}] errorCode[{1}] errorString[{2}] serverError[{3}]",
             outcome.productId, NameOf(code), UniversalIAPManager::GetErrorString(code), outcome.serverError);
  if (code == ErrorCodes::USER_CANCEL) {
    LogPurchasing(line);
    return {};
  }
  KQLog::LogError(line);
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ErrorView, {{"st3", NameOf(code)}});
  const Notice notice = NoticeOf(outcome);
  return AlertManager::GetInstance()->ShowAlert(
      {.useKeys = true,
       .title = notice.title,
       .message = notice.message,
       .messageParameters = {{"{0}", EscapeMarkup(PlayerProgressManager::GetInstance()->accountSupportCode)}},
       .type = DialogType::Information});
}

FrameTask coBuy(std::string productId, Callback<> handling, Callback<> success) {
  const bool isBlocked = co_await coShowWaitingAlert(Localized("STORE_BUYING"));
  if (!isBlocked) co_return;
  handling();
  const std::optional<Outcome> outcome =
      co_await UniversalIAPManager::GetInstance()->PurchaseProduct(productId);
  co_await coHideWaitingAlert();

  if (!outcome) co_return;
  // Who has paid is done here, and an order that is yet to be confirmed needs the screen for itself.
  if (HasPaid(*outcome)) DialogManager::GetInstance()->DismissAllDialogs();
  if (outcome->error) {
    TellOfFailure(*outcome);
    co_return;
  }
  if (outcome->result) SuccessfulChipPurchaseController::Celebrate(productId, *outcome->result);
  success();
}

FrameTask coRecover(std::string transactionId) {
  const std::optional<Outcome> outcome =
      co_await UniversalIAPManager::GetInstance()->ConsumeOutstandingProduct(transactionId);
  if (!outcome) co_return;
  LogPurchasing("UniversalIAPManager: PendingPurchaseRecovery: " +
                Format(outcome->error ? "Failed to consume and redeem a product ({0})"
                                      : "Recovery of product({0}) complete",
                       outcome->productId));
  // Once also unasked: he may be waiting for his chips.
  if (outcome->refusals == MANY_REFUSALS) {
    const Ref<Alert> alert = TellOfFailure(*outcome);
    co_await Until([alert] { return !alert; });
  }
  if (!outcome->result) co_return;
  const auto celebration = SuccessfulChipPurchaseController::Celebrate(outcome->productId, *outcome->result);
  co_await Until([celebration] { return !celebration; });
}

}  // namespace

TaskHandle IAPPurchaser::BuyCredits(std::string productId, Callback<> handling, Callback<> success) {
  TaskHandle& running = The<RunningPurchase>().task;
  if (running.IsRunning()) return {};
  return running = UniversalIAPManager::GetInstance()->StartTask(
             coBuy(std::move(productId), std::move(handling), std::move(success)));
}

void IAPPurchaser::PendingPurchaseRecovery(const std::string& transactionId) {
  ChoreographyManager::GetInstance()->AddSequence(
      coRecover(transactionId), {.priority = PriorityConfig::MUST_SHOW_DIALOG, .viewIndependent = true});
}

}  // namespace Velmora
