#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/NamedEnum.h"
#include "game/events/ViewTransitionType.h"

namespace Velmora {

class SubViewController;

/// A page as the history knows it: enough to load it again.
struct SubViewStackData {
  NAMED_MEMBER_ENUM(Type, MENU, STRIP, GAME);
  Type type = Type::MENU;
  std::string bundleName, templatePath;
  /// Empty unless it is a game's.
  std::string gameName;

  /// Behind which it is left for a menu or for the page before it, or is gone back to.
  ViewTransitionType GetBackViewTransitionType() const {
    return type == Type::MENU ? ViewTransitionType::MENU : ViewTransitionType::GAME;
  }
  std::string ToString() const;
  bool Matches(const SubViewStackData& other) const {
    return bundleName == other.bundleName && templatePath == other.templatePath;
  }
};

/// The history of the pages, and the life of the one page that exists. A subclass decides when they change.
class TieredController : public Component {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }

  /// None while one takes the place of another.
  Ref<SubViewController> GetSubview() const { return subView; }
  /// The current page last.
  const std::vector<SubViewStackData>& GetSubViewStack() const { return subViewStack; }
  bool IsAnySubViewCurrentlyLoaded() const { return !subViewStack.empty(); }
  bool SubViewCurrentlyLoaded(const SubViewStackData& page) const;

 protected:
  // The history only
  /// One that is on top already is there once.
  void PushSubView(const SubViewStackData& page, bool clearSubViewStack);
  std::optional<SubViewStackData> PopSubView();
  /// Pops only an entry of this type, and answers whether it did.
  bool PopSubView(SubViewStackData::Type type);
  /// Until it is on top; all of them when it isn't among them.
  void PopToView(const SubViewStackData& page);
  void ClearSubViewStack() { subViewStack.clear(); }

  // The page, in the order of its life
  /// Makes it and lets it build itself; false when that can't be done.
  Task<bool> coLoadSubView(SubViewStackData page);
  /// Also without a page, the player has the input again.
  void ShowSubView();
  FrameTask coPlaySubViewClosingAnimation();
  void DestroySubView();

 private:
  FrameTask coPlaySubViewOpeningAnimation();
  void PrintSubViewStack() const;

  std::vector<SubViewStackData> subViewStack;
  Ref<SubViewController> subView;
  /// It has appeared, and is owed the notice that it has gone.
  bool wasShown = false;
};

}  // namespace Velmora
