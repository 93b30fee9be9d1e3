#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"

namespace Velmora {

class ProfilePicController;

/// Somebody who has won a jackpot. Any of its children may be missing: "ProfilePicture", "Name" and
/// "PrizeAmount".
class ProgressiveWinner : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// Without an id he is a guest.
  void SetupWinner(std::optional<std::int64_t> facebookId, std::int64_t amount);
  /// His name and his picture are there, or there are none to wait for.
  bool IsKnown() const;
  /// In at most so many letters; "Guest" until it is there. It is anybody's text: show it without markup.
  std::string Name(int letters) const;
  Ref<ProfilePicController> Portrait() const;

 private:
  FrameTask coAskForName(std::int64_t facebookId);
  void SetName(std::string text);

  std::string fullName;
  TaskHandle asking;
  bool expectsPicture = false;
};

}  // namespace Velmora
