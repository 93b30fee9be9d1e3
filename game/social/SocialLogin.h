#pragma once
#include <string>

#include "engine/tasks/Event.h"
#include "engine/value/NamedEnum.h"
#include "game/framework/Manager.h"

namespace Velmora {

NAMED_ENUM(SocialService, Facebook, Apple);

/// What the log-ins with Facebook and with Apple have in common. One goes `OnLoginStart`, `OnLogin` (the
/// service knows the player), and `OnLoginFinished` (the game's server has settled whose account he plays).
class SocialLogin : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }

  Event<> OnLoginStart, OnLogin, OnLoginFinished, OnLoginCancelled, OnLogout;
  Event<std::string /*error*/> OnLoginFailed;

  virtual void Login() = 0;
  virtual void Logout() = 0;
  /// Gives up a log-in that isn't finished.
  void CancelLogin() {
    DropUser();
    OnLoginCancelled.Raise();
  }
  void FinishLogin() { OnLoginFinished.Raise(); }
  /// Nobody is told.
  virtual void DropUser() = 0;
};

}  // namespace Velmora
