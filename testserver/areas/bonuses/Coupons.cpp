/*
 * Redeems coupon codes: a code is refused if it is unknown, closed to everybody or already used by
 * this player, and is otherwise paid, followed by the coupon's own action if it has one.
 */
#include "testserver/areas/bonuses/Coupons.h"

#include "engine/value/Text.h"
#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

struct UsedCoupons {
  static constexpr const char* NAME = "UsedCoupons";
  std::vector<std::string> codes;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, codes); }
};

Json Redeem(Call& call) {
  // Used codes are kept in this form too, so "chips" and "CHIPS" are one coupon.
  const std::string code = ToUpper(call.parameters["code"]);
  const auto& known = call.casino.The<Coupons>().byCode;
  if (!known.contains(code)) throw Refusal(BAD_REQUEST, "There is no such coupon", "CouponUnknown");
  const Coupon& coupon = known.at(code);
  if (coupon.refusal) throw Refusal(BAD_REQUEST, "This coupon can't be had any more", coupon.refusal);
  std::vector<std::string>& used = call.player.State<UsedCoupons>().codes;
  if (std::ranges::count(used, code)) throw Refusal(BAD_REQUEST, "It has been used", "AlreadyRedeemed");

  // A repeatable code is never noted, which is why the check above lets it through again.
  if (!coupon.isRepeatable) used.push_back(code);
  call.Pay(coupon.currency, coupon.amount, "Coupon");
  if (coupon.redeemed) coupon.redeemed(call);
  return Json::Object({{"Balance", call.Balances()}});
}

}  // namespace

void AddCoupons(Casino& casino) { casino.Route("POST", "coupon/{code}/analytics", Redeem); }

}  // namespace Velmora::ServerSide
