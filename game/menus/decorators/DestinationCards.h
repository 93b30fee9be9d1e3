#pragma once
#include <vector>

#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

class MCPanelController;
class RoomMCTopPanelController;
class Tooltip;

/// Makes a card the door to a place of the game. A tap leads there when the place is unlocked and its bundles
/// are on this device, and fetches them when they aren't; the card's panel says which it is.
class DestinationCardBuilder : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }
  bool LeadsNowhere() const override;

 protected:
  /// Sets `bottomPanel`, unless its template is missing.
  virtual FrameTask coPlacePanels() = 0;
  virtual bool IsUnlocked() const = 0;
  /// The place's own one comes first: without it there is no such place.
  virtual std::vector<std::string> Bundles() const = 0;
  /// Fetched beside them; the place can do without.
  virtual std::vector<std::string> Accessories() const { return {}; }
  virtual void Open() = 0;

  virtual void ShowLocked() = 0;
  virtual void ShowReady();
  virtual bool UsesIcons() const { return true; }
  /// The key of the text that offers the download.
  virtual std::string AvailableText() const { return "CARD_DOWNLOAD_AVAILABLE"; }
  /// After every change of the bottom panel, for what else hangs on it.
  virtual void ShowRest(bool isUnlocked, bool isReady) {}
  /// What a tap is told while it is locked; empty: nothing.
  virtual std::string LockedTip() const { return {}; }

  FrameTask coPlaceBottomPanel(std::string templateName, std::string name);
  std::string GameId() const;
  int UnlockLevel() const;

  Ref<MCPanelController> bottomPanel;

 private:
  void Build() override;
  FrameTask coBuild();
  void Evaluate();
  void HandleTap();
  FrameTask coDownload();
  void ShowTip();

  Ref<Tooltip> tooltip;
  bool isDownloading = false, hasDownloadFailed = false;
};

/// A slot machine, or the rooms of a table game; locked up to the card's "UnlockLevel".
class GameCardDecoratorController : public DestinationCardBuilder {
 public:
  static void Describe(ClassTable& table) { DestinationCardBuilder::Describe(table); }

 private:
  FrameTask coPlacePanels() override { return coPlaceBottomPanel("BottomPanel", "GameCardBottomPanel"); }
  bool IsUnlocked() const override;
  std::vector<std::string> Bundles() const override;
  void Open() override;
  void ShowLocked() override;
};

/// One room of a table game; locked until the collection of the room before it is complete.
class RoomCardDecoratorController : public DestinationCardBuilder {
 public:
  static void Describe(ClassTable& table) { DestinationCardBuilder::Describe(table); }
  bool LeadsNowhere() const override;

 private:
  FrameTask coPlacePanels() override;
  bool IsUnlocked() const override;
  std::vector<std::string> Bundles() const override;
  std::vector<std::string> Accessories() const override;
  void Open() override;
  void ShowLocked() override;
  void ShowReady() override;
  std::string AvailableText() const override { return "CARD_ROOM_AVAILABLE"; }
  void ShowRest(bool isUnlocked, bool isReady) override;
  std::string LockedTip() const override;
  /// The first room needs none.
  bool HasPreviousRoomOpenedIt() const;
  std::string RoomId() const;
  int RoomPosition() const;

  Ref<RoomMCTopPanelController> topPanel;
};

/// The strip. The card's own texts give way to the panel while there is something to download.
class StripMCDecoratorController : public DestinationCardBuilder {
 public:
  static void Describe(ClassTable& table) { DestinationCardBuilder::Describe(table); }

 private:
  FrameTask coPlacePanels() override { return coPlaceBottomPanel("BottomPanel", "StripBottomPanel"); }
  bool IsUnlocked() const override;
  std::vector<std::string> Bundles() const override;
  void Open() override;
  void ShowLocked() override;
  void ShowReady() override;
  bool UsesIcons() const override { return false; }
  void ShowRest(bool isUnlocked, bool isReady) override;
  std::string LockedTip() const override;
};

}  // namespace Velmora
