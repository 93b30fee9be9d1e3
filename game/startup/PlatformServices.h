#pragma once
#include <string>

namespace Velmora {

// Services of other makers that the root context hands out. In these forms they do nothing: a game has them
// from the start, and each gets another form in RootContextView.cpp when there is one.

/// The platform service: notifications, coupons, and the players' accounts across games.
struct IOrvaneManager {
  virtual ~IOrvaneManager() = default;
  virtual void Init() {}
};

struct IOrvaneAuthController {
  virtual ~IOrvaneAuthController() = default;
  virtual void LoginWithJwt(const std::string& token) {}
};

/// Pays out the coupons that players redeem with the platform service.
struct IOrvaneCouponManager {
  virtual ~IOrvaneCouponManager() = default;
};

/// Passes analytics events on to the platform service.
struct IQuorLogger {
  virtual ~IQuorLogger() = default;
};

}  // namespace Velmora
