#pragma once
#include <cstdint>
#include <optional>

#include "game/dialogs/Dialog.h"
#include "game/net/models/Collectibles.h"

namespace Velmora {

class BJBonusController;
class BlackjackSubView;

/// A price on a plate that is as wide as it needs; both are at or below the child "BetCounter".
class BetAmountAutoSize : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void SetAmount(std::int64_t amount);
  /// For the button of an offer: it grows from nothing, and its presses go to the table.
  void PopUp(std::int64_t amount, float scale, Ref<BlackjackSubView> table);
};

/// Asks whether the player wants to play for the collectible that he has lost.
class BonusGameLaunchDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  /// The collectible's picture comes into "Body/collectible".
  void Init(Ref<BJBonusController> controller, std::int64_t betAmount,
            std::optional<CollectionItem> collectible);

 protected:
  virtual void Launch(Ref<BJBonusController> controller) const;

 private:
  FrameTask coSetCollectible(CollectionItem collectible);
};

/// The same for the table's own game.
class BJBonusGameLaunchDialog : public BonusGameLaunchDialog {
 public:
  static void Describe(ClassTable& table) { BonusGameLaunchDialog::Describe(table); }

 protected:
  void Launch(Ref<BJBonusController> controller) const override;
};

}  // namespace Velmora
