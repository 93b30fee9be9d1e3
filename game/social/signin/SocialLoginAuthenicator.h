#pragma once
#include "engine/scene/Ref.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class Dialog;

NAMED_ENUM(SocialService, Facebook, Apple);

/// Settles whose account the player plays when he logs in with Facebook or Apple, or out. A new identity is
/// given the account of this device; with one that has an account already, he chooses.
///
/// The server takes the account from the device as it gives it to the identity. So the identity is stored
/// before the server is asked, and the device's password is dropped only when a session has begun without it:
/// wherever the game is ended in between, one of the two still opens the account.
class SocialLoginAuthenicator : public Owner {
 public:
  /// Before the first connection, which must wait until a log-in of an earlier run is known.
  FrameTask Init();

 private:
  void Listen(SocialService service);

  FrameTask coAssociate(SocialService service);
  FrameTask coWelcome(SocialService service);
  FrameTask coChooseAccount(SocialService service);
  FrameTask coManageData(SocialService service);
  FrameTask coOverwriteData(SocialService service, Ref<Dialog> dialog);
  FrameTask coSwitchAccount(SocialService service);
  FrameTask coResumeLinking();
  FrameTask coLogOut(SocialService service);

  /// Until a new session has begun, however many attempts that takes. Nothing is played meanwhile.
  FrameTask coSyncAccount(std::string message);

  /// A log-in or a log-out; each ends the one before.
  TaskHandle road;
  int sessionsBegun = 0;
};

}  // namespace Velmora
