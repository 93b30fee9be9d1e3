#pragma once
#include <memory>

#include "engine/scene/Ref.h"
#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

class GDPRDialog;
struct StartUpInfo;
struct TermsOfService;

/// What the player has to agree to before he can play.
class UserAgreements : public Owner {
 public:
  /// Shows the terms and the privacy policy when the server has new ones, and ends only when the server has
  /// the player's yes.
  FrameTask ShowGDPR(std::shared_ptr<const StartUpInfo> startupInfo);
  /// Where a system asks whether the player may be tracked; none that the game runs on does.
  FrameTask ShowAppTracking();

 private:
  Task<bool> coAskForAcceptance(std::shared_ptr<const TermsOfService> terms);
  Answer<> accepted;
  Ref<GDPRDialog> dialog;
};

}  // namespace Velmora
