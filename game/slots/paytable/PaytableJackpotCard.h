#pragma once
#include "engine/scene/SceneObject.h"

namespace Velmora {

/// One symbol with its prizes. It has a `PaytableSymbol` below it, and its child "Values" has a child each
/// for five, four, three and two in a row, with the text "Value".
class PaytableJackpotEntry : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
};

/// The page of prizes. The entries below it are filled from the best symbol down.
class PaytableJackpotCard : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// A machine that it doesn't know leaves it as it is.
  void SetGame(std::string_view gameName);
};

}  // namespace Velmora
