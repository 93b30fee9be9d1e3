#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/value/Color.h"
#include "game/net/models/games/Slots.h"

namespace Velmora {

class RichText;

/// A small picture of the reels with one line lit. It has "Rows/Row0" with the sprites "Square0" to
/// "Square4"; the other rows are put on top of that one.
class PaytablePaylineDisplay : public Component {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> PaylineNumber;
  Color activeColor, inactiveColor;

  void SetPayline(int number, const GameModels::Payline& line, int rowCount);
};

/// A page of those, numbered down its columns.
class PaytablePaylines : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Takes the place of the last three columns on a page that leaves them empty.
  Ref<SceneObject> legend;

  void Build(const GameModels::Machine& machine, int startingPayline, Ref<SceneObject> gridTemplate);
};

}  // namespace Velmora
