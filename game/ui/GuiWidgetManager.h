#pragma once
#include <vector>

#include "engine/tasks/CountedLock.h"
#include "game/framework/Manager.h"

namespace Velmora {

class GuiWidgetBase;

/// Offers each frame's touches to the widgets, the nearest first, until one takes the press; and holds the
/// switch that stops them all.
class GuiWidgetManager : public Manager {
 public:
  static void Describe(ClassTable& table);
  static Ref<GuiWidgetManager> GetInstance() { return Manager::GetInstance<GuiWidgetManager>(); }

  /// For what ends in another place than it began. What ends with a frame task or an object holds an
  /// `InputLock`.
  void EnableInput(bool enable);
  bool IsInputEnabled() const { return inputEnabled && !locks.IsLocked(); }

  /// From now until its end; widgets do so themselves.
  void AddGuiWidget(Ref<GuiWidgetBase> widget) { widgets.push_back(widget); }
  void RemoveGuiWidget(Ref<GuiWidgetBase> widget) { std::erase(widgets, widget); }

  void Update() override;

 private:
  friend class InputLock;
  void SortByDepth();

  std::vector<Ref<GuiWidgetBase>> widgets;
  bool inputEnabled = true;
  LockCount locks;
};

/// No widget is pressed as long as it lives.
class [[nodiscard]] InputLock : public CountedLock {
 public:
  InputLock() : CountedLock(GuiWidgetManager::GetInstance()->locks) {}
};

}  // namespace Velmora
