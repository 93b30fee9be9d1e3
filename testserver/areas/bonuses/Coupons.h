#pragma once
#include "testserver/Call.h"

namespace Velmora::ServerSide {

/// What a code brings, or why it doesn't.
struct Coupon {
  Currency currency = Currency::Credits;
  int amount = 0;
  /// The flag with which it is refused to everybody.
  const char* refusal = nullptr;
  bool isRepeatable = false;
  /// What it does besides paying.
  std::function<void(Call&)> redeemed = {};
};

/// By their codes, in capitals; other areas may add theirs.
struct Coupons {
  std::map<std::string, Coupon> byCode = {
      {"CHIPS", {Currency::Credits, 1000}},
      {"POINTS", {Currency::Loyalty, 100}},
      {"OLD", {.refusal = "CouponExpired"}},
      {"FULL", {.refusal = "CouponLimitReached"}},
  };
};

}  // namespace Velmora::ServerSide
