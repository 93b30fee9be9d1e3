/*
 * Coupon codes from deep links and from callers of RedeemCoupon go into one queue, and a single
 * task works through it. For each request the task waits for a settled page and an empty network
 * queue, checks the code, asks the server and shows a gift, a notice of payment or an error. A
 * request leaves the queue when it has been dealt with; one cut off by the end of a session stays
 * at the front and is tried again later. Errors are counted in the key-value store.
 */
#include "game/player/bonuses/coupons/CouponManager.h"

#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/net/NetworkManager.h"
#include "game/net/models/Account.h"
#include "game/platform/NativeBridgeManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/FetchBalances.h"
#include "game/player/bonuses/coupons/CouponRedeemedSuccessfullyDialog.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using ErrorCode = CouponManager::ErrorCode;

constexpr std::string_view ERRORS_KEY = "CACHED_COUPON_ERRORS";
constexpr int MAX_COUPON_ERRORS = 10;
// Used twice: a code may hold nothing else, and a link is cut at the first character that is
// neither one of these nor a hyphen or underscore.
constexpr std::string_view CODE_CHARACTERS = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr std::size_t LONGEST_CODE = 64;
/// A coupon on which every session ends isn't worth more of them.
constexpr int MOST_SESSIONS = 3;
const SequenceOptions IN_THE_QUEUE{.priority = PriorityConfig::GENERAL_DIALOG, .viewIndependent = true};

/// The first that fits counts; the last fits all.
constexpr struct ErrorRow {
  // A null flag fits any answer. The row that has it must stay last, both to catch what is left
  // and so that the search in ErrorOf finds a row in each case.
  bool CouponRedemptionErrorResponse::* flag;
  ErrorCode error;
  const char *title, *message;
} ERRORS[] = {
    {&CouponRedemptionErrorResponse::couponExpired, ErrorCode::EXPIRED, "DIALOG_COUPON_ERROR2_TITLE",
     "DIALOG_COUPON_EXPIRED"},
    {&CouponRedemptionErrorResponse::couponLimitReached, ErrorCode::MAX_REDEEMED,
     "DIALOG_COUPON_ERROR2_TITLE", "DIALOG_COUPON_MAXOUT"},
    {&CouponRedemptionErrorResponse::alreadyRedeemed, ErrorCode::USED, "DIALOG_COUPON_ERROR1_TITLE",
     "DIALOG_COUPON_REDEEMED"},
    {nullptr, ErrorCode::FAILURE, "DIALOG_COUPON_ERROR3_TITLE", "DIALOG_COUPON_INVALID"},
};

ErrorCode ErrorOf(const ServerFailure& failure) {
  // The order of the rows decides when several flags are set: an answer that is both expired and
  // already redeemed counts as EXPIRED.
  const auto told = AsOrDefault<CouponRedemptionErrorResponse>(Json::ParseOrNone(failure.json));
  return std::ranges::find_if(ERRORS, [&](const ErrorRow& row) { return !row.flag || told.*row.flag; })
      ->error;
}

bool IsWellFormed(std::string_view code) {
  return !code.empty() && code.size() <= LONGEST_CODE && code.find_first_not_of(CODE_CHARACTERS) == code.npos;
}

/// A hyphen goes with the code, and is refused with it: what stands before it may be another coupon.
std::string CodeAfter(std::string_view url, std::string_view marker) {
  // From "coupon/AB12?x=1" and the marker "coupon/" comes "AB12". Without a character to stop at,
  // the rest of the link is taken; without the marker, the result is empty.
  const std::size_t found = url.find(marker);
  if (found == url.npos) return {};
  url.remove_prefix(found + marker.size());
  return std::string(url.substr(0, url.find_first_not_of(std::string(CODE_CHARACTERS) + "-_")));
}

void SetErrors(int count) {
  The<KeyValueStore>().SetInteger(ERRORS_KEY, count);
  The<KeyValueStore>().Save();
}

/// There is a page for the answer, and nothing to wait for in the queue: what a session drops has been sent.
bool IsTimeToAsk() {
  const Ref<MainController> pages = ViewManager::GetInstance()->GetMainController();
  return pages && pages->GetSubview() && !pages->IsTransitioning() &&
         NetworkManager::GetInstance()->IsQueueEmpty();
}

FrameTask coClose(Ref<Dialog> dialog) {
  // The dialog is taken off the manager's list first, and the caller goes on once it has closed,
  // so that the next dialog doesn't open over it.
  DialogManager::GetInstance()->RemoveDialogFromList(dialog);
  co_await UntilClosed(dialog);
}

void LogSuccess(const std::string& code, const CouponRedemption& redeemed, bool isChips, Decimal amount) {
  KQLog::Log(Format("Coupon Redemption got back:{0} delta={1} for {2}", redeemed.balance.credits, amount,
                    isChips ? "Credits" : "Loyalty"));
  UniversalAnalyticsManager::LogEvent(isChips ? TrackingCommon::CouponRedemptionValidationSuccessChips
                                              : TrackingCommon::CouponRedemptionValidationSuccessLP,
                                      {{"v", amount.Text()},
                                       {"coupon_st1", redeemed.kontagentST1},
                                       {"coupon_st2", redeemed.kontagentST2},
                                       {"coupon_st3", redeemed.kontagentST3},
                                       {"coupon_type", redeemed.kontagentType},
                                       {"coupon", code}});
}

/// Chips wait for their turn among the dialogs; points don't.
void OpenGift(bool isChips, Callback<Ref<Dialog>> fill) {
  const std::string path = CouponRedeemedSuccessfullyDialog::PATH;
  if (isChips) {
    ChoreographyManager::GetInstance()->AddDialogSequence("main", path, std::move(fill), IN_THE_QUEUE);
  } else {
    DialogManager::GetInstance()->ShowDialogInAssetBundle("main", path, std::move(fill),
                                                          {.tag = DialogTagEnum::UserConfirm});
  }
}

}  // namespace

void CouponManager::Awake() {
  Manager::Awake();
  // The count is kept in the store but starts again from zero here, so it covers the time since
  // this manager awoke.
  ResetErrors();
  NativeBridgeManager::AppLaunchedViaDeeplinkURL.Subscribe(*this, &CouponManager::handleLaunchedByDeeplink);
  // Takes up requests that an ended session has left in the queue. With an empty queue the task
  // ends at once.
  EventManager::AppInitComplete.AddListener(*this, &CouponManager::GoOn);
}

int CouponManager::CurrentCouponErrors() { return The<KeyValueStore>().GetInteger(ERRORS_KEY); }
bool CouponManager::TooMuchErrorTries() { return CurrentCouponErrors() >= MAX_COUPON_ERRORS; }
void CouponManager::ResetErrors() {
  // Skips a needless save when the count is zero already.
  if (CurrentCouponErrors() != 0) SetErrors(0);
}

std::string CouponManager::extractDeeplinkValue(std::string_view url) {
  // "coupon/" isn't contained in "coupons/", so the two forms can't be mixed up; if a link has
  // both, the singular one is used.
  std::string code = CodeAfter(url, Contains(url, "coupon/") ? "coupon/" : "coupons/");
  // The old form is tried just when the usual one gave no code, and it needs both of its marks.
  if (!code.empty() || !Contains(url, "redeem") || !Contains(url, "a=")) return code;
  KQLog::LogWarning(
      "CouponManager():extractDeeplinkValue: normal /coupon/ key not found, but we found the old link format "
      "from the redeem website!");
  return CodeAfter(url, "a=");
}

void CouponManager::handleLaunchedByDeeplink(const std::string& url) {
  std::string code = extractDeeplinkValue(url);
  // The log gets the length and not the code itself.
  KQLog::Log(
      Format("CouponManager:handleLaunchedByDeeplink(): coupon found has {0} characters", code.size()));
  if (!code.empty()) RedeemCoupon(std::move(code), {}, CouponSourceTyp::EmailLink);
}

void CouponManager::RedeemCoupon(std::string couponCode, Ref<Dialog> parDialog,
                                 CouponSourceTyp couponSource) {
  // The request is queued even while another is being redeemed; the running task finds it when it
  // looks at the queue again.
  requests.push_back({std::move(couponCode), parDialog, couponSource});
  GoOn();
}

void CouponManager::GoOn() {
  // One task at a time, because coRedeem writes to the front of the queue and relies on its own
  // request being there.
  if (!redeeming.IsRunning()) redeeming = StartTask(coRedeemAll());
}

FrameTask CouponManager::coRedeemAll() {
  while (!requests.empty()) {
    // Asked before each request, since the last one may have opened dialogs or moved the page.
    co_await Until(IsTimeToAsk);
    // False means that the session ended before there was an answer. The request stays at the
    // front, and the next GoOn, from a new start or another coupon, begins with it.
    if (!co_await coRedeem(requests.front())) co_return;
    requests.pop_front();
  }
}

// The request is a copy, so it stays whole while new ones are queued during a wait. What has to
// outlast this call must be written back to the queue.
Task<bool> CouponManager::coRedeem(Request request) {
  if (!IsWellFormed(request.code)) {
    KQLog::LogError(Format("Invalid coupon code pattern: {0} characters", request.code.size()));
    // The malformed text is dropped here, so neither the analytics nor the server receives it. The
    // empty code then leads to the error below, which counts like one from the server.
    request.code.clear();
  }
  UniversalAnalyticsManager::LogEvent(TrackingCommon::CouponRedemptionValidationAttempt,
                                      {{"st3", NameOf(request.source)}, {"coupon", request.code}});
  if (request.code.empty()) {
    co_await coShowError(request, ErrorCode::FAILURE);
    co_return true;
  }

  const auto redeemed = co_await GameServer::GetInstance()->Coupon_Redeem(request.code);
  if (redeemed) {
    co_await coShowSuccess(request, redeemed);
    co_return true;
  }
  const ServerFailure why = redeemed.WhyNot();
  // Once set, this stays set through later sessions. If the first try may have reached the server
  // and the second is told that the coupon is used, the player has probably been paid by the
  // first.
  request.mayBePaid |= why.mayHaveActed;
  // Just abandoned tries are counted. With a limit of 3, the first and second end the task and
  // keep the request; the third goes on to the error, so the coupon can't block the queue for
  // good.
  if (why.reason == ServerFailure::Reason::Abandoned && ++request.sessions < MOST_SESSIONS) {
    requests.front() = request;
    co_return false;
  }
  const ErrorCode error = ErrorOf(why);
  // The balance is fetched whatever the error is, as the lost answer may have changed it. The
  // notice doesn't wait for it.
  if (request.mayBePaid) StartTask(coFetchBalances());
  // Being told that the coupon is used is good news if an earlier try may have paid, and an error
  // if not.
  co_await (error == ErrorCode::USED && request.mayBePaid ? coShowPaid(request)
                                                          : coShowError(request, error));
  co_return true;
}

FrameTask CouponManager::coShowSuccess(Request request, std::shared_ptr<CouponRedemption> redeemed) {
  // A reference is enough: the shared pointer is a parameter of this coroutine and keeps the
  // answer alive through the waits.
  const Balances& balances = redeemed->balance;
  const Decimal chips = balances.GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::Coupon);
  // Chips go first. The loyalty points are looked at just when the chips come to 0, so a coupon is
  // shown as one of the two.
  const bool isChips = chips != 0;
  const Decimal amount =
      isChips ? chips : balances.GetDeltaTotal(DeltaCurrencyType::Loyalty, DeltaReason::Coupon);
  LogSuccess(request.code, *redeemed, isChips, amount);

  co_await coClose(request.parDialog);
  // With neither chips nor points there is no gift to show, though the success has been logged and
  // the dialog closed.
  if (amount == 0) co_return;

  Answer<> accepted;
  Ref<Dialog> shown;
  // The callback writes to shown by reference. That holds because shown lives in this coroutine,
  // which waits below until the dialog is accepted.
  auto fill = [&shown, isChips, amount, accept = accepted.Callback()](Ref<Dialog> dialog) {
    shown = dialog;
    const auto gift = dialog.As<CouponRedeemedSuccessfullyDialog>();
    isChips ? gift->SetNumberChips(amount) : gift->SetNumberLoyalty(amount);
    dialog->okCallback = [accept](Ref<Dialog>) { accept(); };
    // Dismissing counts as accepting; otherwise the wait below, and with it the whole queue, would
    // hang.
    dialog->dismissedCallback = accept;
  };
  OpenGift(isChips, {*this, std::move(fill)});
  co_await accepted;
  co_await UntilClosed(shown);
  // The display is updated after the dialog has closed, and just the one for the currency that was
  // given.
  isChips ? EventManager::OnUpdateChipDisplay(true, false) : EventManager::OnUpdateLoyaltyDisplay();
}

/// Its amount went with the answer that was lost.
FrameTask CouponManager::coShowPaid(Request request) {
  // Unlike coShowError, this adds nothing to the count of errors.
  co_await coClose(request.parDialog);
  ChoreographyManager::GetInstance()->AddDialogSequence(
      PromptDialog{.title = Localized("DIALOG_COUPON_TITLE"),
                   .message = Localized("DIALOG_COUPON_PAID"),
                   .type = DialogType::Information},
      IN_THE_QUEUE);
}

FrameTask CouponManager::coShowError(Request request, ErrorCode error) {
  // Each error counts, whether the code was malformed, expired or used up, and TooMuchErrorTries
  // answers true from the tenth on.
  SetErrors(CurrentCouponErrors() + 1);
  UniversalAnalyticsManager::LogEvent(
      TrackingCommon::CouponRedemptionError,
      {{"st3", ToLower(NameOf(error))}, {"coupon", request.code}, {"couponType", NameOf(request.source)}});
  if (!request.parDialog)
    KQLog::LogWarning("Redeem flow error, Parent Dialog is null., showing error dialog");
  co_await coClose(request.parDialog);
  // The search finds a row because the errors passed in come from this same table, or are FAILURE,
  // which has a row too. A new error code needs a row before it can be shown.
  const ErrorRow& row = *std::ranges::find(ERRORS, error, &ErrorRow::error);
  PromptDialog notice{.title = ToUpper(Localized(row.title)),
                      .message = Localized(row.message),
                      .type = DialogType::Information};
  // A coupon that wasn't entered in the app gets its notice without the OK button.
  if (request.source != CouponSourceTyp::InApp)
    notice.loaded = [](Ref<Dialog> dialog) { dialog->okButton->Object()->SetActive(false); };
  // The notice is queued and not awaited, so the next request can begin before the player has seen
  // it.
  ChoreographyManager::GetInstance()->AddDialogSequence(std::move(notice), IN_THE_QUEUE);
}

}  // namespace Velmora
