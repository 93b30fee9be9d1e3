#pragma once
#include <deque>
#include <string>

#include "engine/tasks/FrameTask.h"
#include "engine/value/NamedEnum.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Dialog;
struct CouponRedemption;

NAMED_ENUM(CouponSourceTyp, InApp, Notification, AdLink, EmailLink, Other);

/// Redeems the coupons that come with links, one after the other, and tells what came of each. One that is
/// cut short by the end of a session is asked for again in the next.
class CouponManager : public Manager {
 public:
  NAMED_MEMBER_ENUM(ErrorCode, SUCCESS, EXPIRED, USED, MAX_REDEEMED, FAILURE);
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<CouponManager> GetInstance() { return Manager::GetInstance<CouponManager>(); }

  /// The letters and digits after "coupon/"; empty when the link has no code.
  static std::string extractDeeplinkValue(std::string_view url);
  void handleLaunchedByDeeplink(const std::string& url);
  /// `parDialog`, in which the code was typed, is closed when the answer is there.
  void RedeemCoupon(std::string couponCode, Ref<Dialog> parDialog = {},
                    CouponSourceTyp couponSource = CouponSourceTyp::InApp);

  /// Refusals since the game was opened.
  static int CurrentCouponErrors();
  static bool TooMuchErrorTries();
  static void ResetErrors();

  void Awake() override;

 private:
  struct Request {
    std::string code;
    Ref<Dialog> parDialog;
    CouponSourceTyp source;
    int sessions = 0;
    /// One of them may have been paid it unheard.
    bool mayBePaid = false;
  };

  void GoOn();
  FrameTask coRedeemAll();
  /// Answers whether the server has decided.
  Task<bool> coRedeem(Request request);
  FrameTask coShowSuccess(Request request, std::shared_ptr<CouponRedemption> redeemed);
  FrameTask coShowPaid(Request request);
  FrameTask coShowError(Request request, ErrorCode error);

  std::deque<Request> requests;
  TaskHandle redeeming;
};

}  // namespace Velmora
