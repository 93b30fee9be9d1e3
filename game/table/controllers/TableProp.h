#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

class BlackjackSubView;

/// Something at the table's edge that is drawn out of sight while it isn't needed; the meters or the buttons
/// would lie over it.
class TableProp : public Component {
 public:
  static void Describe(ClassTable& table);
  void Start() override;
  void Update() override;

  /// The player's, who needs it for the bets. Else the dealer's, who needs it for the cards.
  bool isForBets = false;

 private:
  bool IsNeeded() const;

  Ref<BlackjackSubView> table;
  Vector3 place;
  bool isInPlace = true;
};

}  // namespace Velmora
