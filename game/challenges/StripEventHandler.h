#pragma once
#include <memory>
#include <optional>

#include "game/framework/Manager.h"

namespace Velmora {

struct Challenge;

/// What follows when the server says that a challenge has earned a star: the dialogs, and the word to the
/// analysts. It hears of it after the player's state has, so it stands behind that on "Managers".
class StripEventHandler : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  void Awake() override;

  /// The zone that a completion has opened, if any.
  static std::optional<int> ClientSideZoneUnlockCheck(const Challenge& completed, const Challenge& next);
  /// Has the strip's page hide the zone's dots; those of the first come in when the player has been greeted.
  static void ShowZoneUnlock(int zoneUnlocked);
};

}  // namespace Velmora
