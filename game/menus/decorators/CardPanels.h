#pragma once
#include <string>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class RichText;
class Sprite;

enum class LobbyCardState { None, Active, Loading, Deactive, Locked };

/// The plate at the foot of a card: whether its place is locked, to be downloaded, on its way, or ready.
class MCPanelController : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> headerText, statusText, lockedLevelText;
  /// One for each state.
  Ref<SceneObject> active, deactive, loading, locked;
  /// What it takes to unlock it, or what that brings.
  Ref<SceneObject> lockedStatus;
  /// Shown as far as the download has come.
  Ref<Sprite> loadingProgress;

  /// Below level 1 it names none.
  void ConfigureLocked(const std::string& header, int unlockLevel);
  void ConfigureDownloadRequired(const std::string& header);
  void ConfigureDownloading(bool useIcon);
  void ConfigureProgressMeter(int percent);
  void ConfigureDownloadFailed();
  void ConfigureReady(const std::string& header, bool useIcon);

 protected:
  /// An empty text hides its line.
  void Show(LobbyCardState state, const std::string& header, const std::string& status = "");
};

/// That of a room: also its bet limits, or what unlocking it pays.
class RoomMCBottomPanelController : public MCPanelController {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> rewardChipText, rewardXPText, rewardPlusText, rewardLoyaltyText, minBetText;

  void ConfigureLocked(const std::string& gameId, int roomPosition);
  void ConfigureReady(const std::string& gameId);
};

/// At the head of a room's card: how far its collection is, and its jackpot.
class RoomMCTopPanelController : public Component {
 public:
  static void Describe(ClassTable& table);

  /// The first two while the first set is being collected, the others afterwards.
  Ref<SceneObject> collectiblePip, collectiblePipStar;
  Ref<RichText> collectibleCount, collectibleSetCount;
  Ref<SceneObject> progressiveCounterObject;
  Ref<RichText> progressiveCounter;

  void ConfigureTopPanelController(bool unlocked, const std::string& gameId, const std::string& roomName,
                                   int roomPosition);
  void Update() override;

 private:
  /// Empty for a room without one.
  std::string jackpotKey;
};

}  // namespace Velmora
