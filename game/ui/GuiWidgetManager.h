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
  /// `InputLock` or a `PageLock`.
  void EnableInput(bool enable);
  bool IsInputEnabled() const { return !IsAllLocked() && (!pageLocks.IsLocked() || pageCovers.IsLocked()); }
  /// Nothing lies over the page or keeps it from being played.
  bool IsPageFree() const { return !IsAllLocked() && !pageLocks.IsLocked() && !pageCovers.IsLocked(); }
  /// Not even a dialog can be answered.
  bool IsAllLocked() const { return !inputEnabled || locks.IsLocked(); }

  /// From now until its end; widgets do so themselves.
  void AddGuiWidget(Ref<GuiWidgetBase> widget) { widgets.push_back(widget); }
  void RemoveGuiWidget(Ref<GuiWidgetBase> widget) { std::erase(widgets, widget); }

  /// The second half of a double tap is meant for what the first has pressed, not for what has taken its
  /// place.
  bool IsMeantFor(Ref<Component> taker, Vector2 tap) const;
  /// Widgets do so when the finger leaves them. Without a widget: what was pressed there has gone.
  void RememberPress(Ref<GuiWidgetBase> widget, Vector2 point);

  void Update() override;
  void OnApplicationPause(bool paused) override;

 private:
  friend class InputLock;
  friend class PageLock;
  friend class PageCover;
  void SortByDepth();

  std::vector<Ref<GuiWidgetBase>> widgets;
  struct {
    Ref<GuiWidgetBase> widget;
    Vector2 point;
    double endTime = -1;
  } lastPress;
  bool inputEnabled = true;
  LockCount locks, pageLocks, pageCovers;
};

/// No widget is pressed as long as it lives.
class [[nodiscard]] InputLock : public CountedLock {
 public:
  InputLock() : CountedLock(GuiWidgetManager::GetInstance()->locks) {}
};

/// No page is played as long as it lives. A dialog that is up, or opens meanwhile, can be answered all the
/// same: it may have stopped the game's time, and with it whoever holds this.
class [[nodiscard]] PageLock : public CountedLock {
 public:
  PageLock() : CountedLock(GuiWidgetManager::GetInstance()->pageLocks) {}
};

/// Held by what hides the page and waits for an answer, as a dialog does while it is up.
class [[nodiscard]] PageCover : public CountedLock {
 public:
  PageCover() : CountedLock(GuiWidgetManager::GetInstance()->pageCovers) {}
};

}  // namespace Velmora
