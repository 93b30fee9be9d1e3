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
#include "game/ui/GuiWidgetManager.h"

namespace Velmora {
namespace {

using ErrorCodes = UniversalIAPManager::ErrorCodes;
using Outcome = UniversalIAPManager::Outcome;

struct RunningPurchase {
  TaskHandle task;
  std::string productId;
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

void LogFailure(const Outcome& outcome) {
  const ErrorCodes code = *outcome.error;
  const std::string line =
      Format("Failure purchasing productId[{0}] errorCode[{1}] errorString[{2}] serverError[{3}]",
             outcome.productId, NameOf(code), UniversalIAPManager::GetErrorString(code), outcome.serverError);
  code == ErrorCodes::USER_CANCEL ? LogPurchasing(line) : KQLog::LogError(line);
}

Ref<Alert> ShowFailure(const Outcome& outcome) {
  if (outcome.error == ErrorCodes::USER_CANCEL) return {};
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ErrorView, {{"st3", NameOf(*outcome.error)}});
  const Notice notice = NoticeOf(outcome);
  return AlertManager::GetInstance()->ShowAlert(
      {.useKeys = true,
       .title = notice.title,
       .message = notice.message,
       .messageParameters = {{"{0}", EscapeMarkup(PlayerProgressManager::GetInstance()->accountSupportCode)}},
       .type = DialogType::Information});
}

/// Over another account it would promise chips that are with the buyer's.
FrameTask coCelebrate(Outcome outcome, std::string buyer) {
  const auto isGone = [buyer] { return PlayerProgressManager::GetInstance()->accountId != buyer; };
  if (isGone()) co_return;
  const auto celebration = SuccessfulChipPurchaseController::Celebrate(outcome.productId, *outcome.result);
  co_await Until([=] { return !celebration || isGone(); });
  if (celebration) Destroy(celebration->Object());
}

/// The notice goes when what it tells of is over, and doesn't come when that is so already.
FrameTask coShowOpenOrder(Outcome outcome) {
  const auto isOver = [id = outcome.transactionId] {
    return !UniversalIAPManager::GetInstance()->IsOutstanding(id);
  };
  if (isOver()) co_return;
  const Ref<Alert> notice = ShowFailure(outcome);
  co_await Until([=] { return !notice || isOver(); });
  AlertManager::GetInstance()->RemoveDialogFromList(notice);
  co_await UntilClosed(notice);
}

/// The purchase under way first takes its own alert and dialogs away.
FrameTask coAfterPurchase(FrameTask show) {
  co_await TaskHandle(The<RunningPurchase>().task);
  co_await std::move(show);
}

/// They make way for what comes next.
void CloseAtOnce(const std::vector<Ref<Dialog>>& dialogs) {
  for (const Ref<Dialog>& dialog : dialogs) {
    if (dialog) dialog->shouldAnimateOut = false;
    DialogManager::GetInstance()->RemoveDialogFromList(dialog);
  }
}

FrameTask coBuy(std::string productId, Callback<> handling, Callback<> success) {
  // What opens while he pays is none of the purchase's business, and waits for his answer.
  const std::vector<Ref<Dialog>> sellers = DialogManager::GetInstance()->AllDialogs();
  const bool isBlocked = co_await coShowWaitingAlert(Localized("STORE_BUYING"));
  if (!isBlocked) co_return;
  // An earlier order of it has been credited meanwhile, and is shown as soon as these have gone.
  if (!ChoreographyManager::GetInstance()->GetSequencesByTag(productId).empty()) {
    co_await coHideWaitingAlert();
    co_return CloseAtOnce(sellers);
  }
  handling();
  const std::optional<Outcome> outcome =
      co_await UniversalIAPManager::GetInstance()->PurchaseProduct(productId);
  co_await coHideWaitingAlert();

  if (!outcome) co_return;
  if (HasPaid(*outcome)) CloseAtOnce(sellers);
  if (!outcome->error) {
    // The celebration hides the page a moment later.
    UniversalIAPManager::GetInstance()->StartTask(After(RealSeconds(0.1f), [lock = InputLock()] {}));
    co_return success();
  }
  if (!outcome->transactionId.empty()) co_return;  // `ShowOrder` tells him
  LogFailure(*outcome);
  ShowFailure(*outcome);
}

}  // namespace

TaskHandle IAPPurchaser::BuyCredits(std::string productId, Callback<> handling, Callback<> success) {
  RunningPurchase& running = The<RunningPurchase>();
  if (running.task.IsRunning()) return {};
  running.productId = productId;
  return running.task = UniversalIAPManager::GetInstance()->StartTask(
             coBuy(std::move(productId), std::move(handling), std::move(success)));
}

void IAPPurchaser::ShowOrder(const Outcome& outcome) {
  const RunningPurchase& running = The<RunningPurchase>();
  const bool isWaitedFor = running.task.IsRunning() && running.productId == outcome.productId;
  const auto queue = [](FrameTask show, std::string tag = {}) {
    ChoreographyManager::GetInstance()->AddSequence(
        coAfterPurchase(std::move(show)),
        {.priority = PriorityConfig::MUST_SHOW_DIALOG, .tag = std::move(tag), .viewIndependent = true});
  };
  if (outcome.result) {
    queue(coCelebrate(outcome, PlayerProgressManager::GetInstance()->accountId), outcome.productId);
  } else if (outcome.error && (isWaitedFor || outcome.refusals == MANY_REFUSALS)) {
    LogFailure(outcome);
    queue(coShowOpenOrder(outcome));
  } else if (outcome.isPaidUnseen) {
    // His chips have come, but the store may hide it: who asks for the pack again is shown them.
    queue({}, outcome.productId);
  }
}

}  // namespace Velmora
