#pragma once
#include <string>
#include <vector>

#include "engine/tasks/Callback.h"
#include "game/ui/layout/NinePointAnchor.h"
#include "game/views/HUDItem.h"

namespace Velmora {

class SubViewController;

/// A column of things beside a table or the reels, which slide in from the screen's edge. It stands on the
/// page's object, and the page shows and hides its items with its own. `Initialize` comes first.
class Sidebar : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// The first slot is so far from the upper edge, negative; the next ones follow downward.
  void Initialize(Ref<SubViewController> page, float startingY, float spacing = 300);

  /// These answer the item's object; none for none. `pressed` hears its button. What is no template hangs on
  /// the page's corner already, and is only moved.
  Ref<SceneObject> AddSideItem(Ref<SceneObject> source, std::string itemName = {}, Callback<> pressed = {},
                               bool isTemplate = true);
  Ref<SceneObject> AddSideItemToIndex(Ref<SceneObject> source, int index, std::string itemName = {},
                                      Callback<> pressed = {}, bool isTemplate = true);
  /// Its object stays.
  void RemoveSideItem(Ref<SceneObject> object);

  void ShowSideBar(bool show);
  /// Of the side items only.
  void EnableHUDButtons(bool enable);

  // The first one; none when there is none.
  Ref<SceneObject> GetSideItemByName(std::string_view itemName) const;
  template <class T>
  Ref<T> GetSideItem() const {
    for (const Ref<HUDItem>& item : sideItems) {
      if (const Ref<T> found = item ? item->Object()->Get<T>() : nullptr) return found;
    }
    return {};
  }

 protected:
  struct Side {
    NinePointAnchor::Location corner;
    /// From that corner; the slot gives the height.
    Vector3 hiding, visible;
  };
  explicit Sidebar(Side side) : side(side) {}

  /// Where `AddSideItem` puts the next one.
  virtual int NextSlot() const = 0;
  Ref<HUDItem> Place(Ref<SceneObject> object, Vector3 hiding, Vector3 visible, std::string itemName,
                     const Callback<>& pressed);

  Ref<SubViewController> subView;
  std::vector<Ref<HUDItem>> sideItems, topItems;
  /// The slot after the one that `AddSideItem` filled last; the very slot after `AddSideItemToIndex`.
  int currentSlot = 0;

 private:
  const Side side;
  float startY = -355, ySpacing = 300;
};

/// On the left: the meters of the game itself.
class GameSidebarController : public Sidebar {
 public:
  GameSidebarController();
  static void Describe(ClassTable& table) { Sidebar::Describe(table); }

  /// Adds an item, and gives its `AccumulatorIcon` the two templates of that bundle.
  Task<Ref<SceneObject>> BuildAccumulatorWithBaseAndDecor(Ref<SceneObject> accumulatorTemplate,
                                                          std::string bundle, std::string iconPath,
                                                          std::string meterEffectPath);

 private:
  int NextSlot() const override { return currentSlot; }
};

/// On the right: collections and challenges. It also keeps what drops in from the middle of the upper edge.
class MetaSidebarController : public Sidebar {
 public:
  MetaSidebarController();
  static void Describe(ClassTable& table) { Sidebar::Describe(table); }

  /// Without a place it hangs just below the header bar.
  Ref<SceneObject> AddTopItem(Ref<SceneObject> source, std::string itemName = {}, Callback<> pressed = {},
                              bool isTemplate = true, Vector3 visiblePos = {});

 private:
  int NextSlot() const override { return int(sideItems.size()); }
};

}  // namespace Velmora
