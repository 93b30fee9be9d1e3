#pragma once
#include "engine/scene/Ref.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "game/social/SocialLogin.h"

namespace Velmora {

class Dialog;
enum class Association;

/// Asks whose account the player plays when he logs in with Facebook or Apple, or out, and tells
/// `AuthManager`. A new identity is given the account of this device; with one that has an account already,
/// he chooses.
///
/// The server takes the account from the device as it gives it to the identity. So the identity is stored
/// before the server is asked, and the device's password is kept until the server has confirmed it: wherever
/// the game is ended in between, one of the two still opens the account.
class SocialLoginAuthenicator : public Owner {
 public:
  /// Before the first connection, which must wait until Facebook can prove who is signed in.
  FrameTask Init();

 private:
  void Listen(SocialService service);
  /// Who had logged in to Facebook when the last run ended, but plays as a guest now.
  FrameTask coEndUnfinishedLogin();

  FrameTask coAssociate(SocialService service);
  /// Answers whether the identity has the account of this device. A session under it has begun then.
  Task<bool> coSettleLink(SocialService service, Association outcome);
  FrameTask coWelcome(SocialService service);
  FrameTask coChooseAccount(SocialService service);
  FrameTask coManageData(SocialService service);
  FrameTask coOverwriteData(SocialService service, Ref<Dialog> dialog);
  FrameTask coSwitchAccount(SocialService service);
  FrameTask coLogOut(SocialService service);

  /// No session can begin under the identity.
  FrameTask coAskToSignInAgain();
  void RefuseAnother(SocialService service);
  FrameTask coSignInAgain(SocialService service);

  /// Until a new session has begun, however many attempts that takes. Nothing is played meanwhile.
  FrameTask coSyncAccount(std::string message);

  /// A log-in or a log-out; each ends the one before.
  TaskHandle road;
  TaskHandle asking;
  int sessionsBegun = 0;
};

}  // namespace Velmora
