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

struct ISocialLoginAuthenicator {
  virtual ~ISocialLoginAuthenicator() = default;
  /// Registers the player's social identities with AuthenticationProviderFactory.
  virtual void Init() {}
};

}  // namespace Velmora
