#pragma once
#include "game/dialogs/Dialog.h"
#include "game/menus/MenuCardFactory.h"

namespace Velmora {

/// Shows a card of the lobby while it fetches the place to which it leads.
class MenuCardDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);
  Ref<SceneObject> cardPlace;

 protected:
  /// None, and logged, when no menu has a card for that game.
  Task<Ref<MenuCard>> coBuildCard(std::vector<std::string> menus, std::string gameId, std::string asker);
  /// Until the card is ready. After a download that failed the player taps it for another.
  static FrameTask coDownload(Ref<MenuCard> card);

 private:
  Owned<MenuCardFactory> cardFactory = MakeOwned<MenuCardFactory>();
};

/// Goes to the strip by itself as soon as that is on the device.
class DownloadStripDialog : public MenuCardDialog {
 public:
  static void Describe(ClassTable& table) { MenuCardDialog::Describe(table); }
  /// At once when it is there, else by way of this dialog.
  static void GoToStrip();
  void Awake() override;

 private:
  FrameTask coLoadCard();
};

/// The strip has been unlocked. OK waits for its download, the close button doesn't.
class PreStripTransitionDialog : public MenuCardDialog {
 public:
  static void Describe(ClassTable& table) { MenuCardDialog::Describe(table); }
  void Start() override;

 private:
  FrameTask DisplayStripUnlock();
};

/// Fetches the game of a challenge, and then presses its own OK.
class LoadGameDialog : public MenuCardDialog {
 public:
  static void Describe(ClassTable& table) { MenuCardDialog::Describe(table); }
  /// At once when it is there, else by way of this dialog.
  static void GoToGame(std::string gameName);
  void Init(std::string gameName);

 private:
  FrameTask coLoadCard(std::string gameName);
};

}  // namespace Velmora
