#pragma once
#include "engine/scene/Component.h"

namespace Velmora {

/// Gives analytics what it needs of the floors above it: who plays on which device, for every record, and
/// where he was when something was unlocked. It wakes early, and so hears of an unlock before the table does.
class AnalyticsSetUp : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
  void Awake() override;
};

}  // namespace Velmora
