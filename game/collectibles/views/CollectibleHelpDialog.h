#pragma once
#include "game/dialogs/Dialog.h"

namespace Velmora {

/// How collectibles are won, in three pictures with the cards of the room that the player is in.
class CollectibleHelpDialog : public Dialog {
 public:
  /// In the bundle of all blackjack tables.
  static constexpr const char* TEMPLATE = "Prefabs/Collectibles/CollectibleEducationDialog";

  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  void Awake() override;
  void Start() override;

  /// With this room's collectibles, and a picture for the hand: no table has loaded a skin for it.
  void ShowWithoutATable(std::string game, std::string room);

 private:
  Ref<SceneObject> Part(std::string_view path) const {
    return Object()->Find("Body/InnerContentArea")->Find(path);
  }
  void TellPrize();
  FrameTask coPlaceSamples();
  FrameTask AnimateCollect();

  std::string gameName, roomName;
};

}  // namespace Velmora
