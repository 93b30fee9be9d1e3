#pragma once
#include "engine/motion/Tween.h"
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// Where the player looks at his collectibles: the stamp book with all rooms, or the cards of one room.
class CollectionDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }

  static void CreateWithCollectionContent(std::string gameName, std::string roomName);
  static void CreateWithCurrentRoom();
  /// `loaded` is called when the dialog exists, or can't be had.
  static void CreateWithStampBookContent(Callback<> loaded = {});

  /// "Loading Collectibles", for its contents. It goes with the dialog at the latest.
  FrameTask coShowLoadingAlert();
  FrameTask coHideLoadingAlert();

  /// The arrow that leads to the stamp book.
  void OnBack() override;
  void OnClose(bool force) override;
  /// Undoes the player's last step: a zoom, the way into a room, the opening.
  bool OnAndroidBackButtonPressed() override;
  void OnDeactivated(bool animateOut) override;
  void Awake() override;
  void LateUpdate() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  /// Dropped while another one is under way.
  void Change(FrameTask swap);
  FrameTask coSwapToCollectionContent(std::string gameName, std::string roomName, bool fromBook);
  FrameTask coSwapToStampBookContent();
  /// In the place of the one that is there.
  Task<Ref<SceneObject>> coPlaceContent(std::string name);
  FrameTask coCloseAfterAlert(bool force);
  /// As a notice that leaves the page to the player it lies behind the dialogs; but before this one, which it
  /// is about, as long as this one is seen.
  void PlaceLoadingAlert(float depth);

  Ref<SceneObject> activeContent, bottomBacker;
  TaskHandle changingContent;
  bool hasAlert = false, cameFromBook = false;
};

/// How cards and stamps come in from the side.
constexpr float CARD_SLIDE_INTERVAL = 0.125f;
Tween BounceTo(Ref<SceneObject> object, Vector3 position);

}  // namespace Velmora
