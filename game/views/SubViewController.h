#pragma once
#include "engine/tasks/Event.h"
#include "game/choreography/EventTriggerLocation.h"
#include "game/views/HUDElementType.h"
#include "game/views/ViewController.h"

namespace Velmora {

class HUDItem;

/// Base of the pages that the main view shows one at a time: menus, the strip, tables, machines. It owns what
/// it puts on the screen.
class SubViewController : public ViewController {
 public:
  static void Describe(ClassTable& table);

  /// The game whose page this is, "Rurezozu" also for its bonus games; empty for menus.
  std::string GameID;
  /// What it has made, to be destroyed with it.
  std::vector<Ref<SceneObject>> viewObjects;

  void AddSubViewHUDItem(Ref<HUDItem> item) { subViewHUDItems.push_back(item); }
  /// Answers whether it had the item.
  bool RemoveSubViewHUDItem(Ref<HUDItem> item);
  virtual FrameTask ShowSubViewHUDItems();
  FrameTask HideSubViewHUDItems();

  /// For the player; empty when it has none.
  virtual std::string GetDisplayName() const { return {}; }
  /// For logs and analytics.
  virtual std::string GetSubviewName() const { return "Not_Set"; }
  /// Whether the main view shows this element beside it.
  virtual bool IsMainViewHUDItemVisible(HUDElementType type) const { return true; }
  /// Opened anew, it would show something else: the player has chosen that meanwhile.
  virtual bool IsOutdated() const { return false; }
  /// What the player has put down here, and so has not in his balance.
  virtual std::int64_t ChipsAtStake() const { return 0; }

  virtual FrameTask PlayOpeningAnimation();
  virtual FrameTask PlayClosingAnimation();
  /// Lets all play that the choreography has held back, and ends when it has.
  static FrameTask DrainSuppressionQueue();
  /// A moment of play with its popups and ads. It lets the choreography's queue go first: a popup would wait
  /// there for the page, and the page for the popup.
  static FrameTask coVisit(std::string location);
  static FrameTask coVisit(EventTriggerLocation location);
  /// A dialog, an alert, the daily bonus, the settings panel or a page change lies over the page, or all
  /// input is off, as during "Thank You!".
  static bool IsCovered();
  /// Until nothing covers the page and the session stands. What plays by itself waits for this before each
  /// bet, in a task of its page: so it rests while the player can't stop it, and ends with the page.
  static FrameTask coUntilFree();

  void OnViewDidAppear() override;
  void OnViewWillDisappear() override;
  void DestroyView() override;
  /// The page itself goes with them.
  void DestroyViewObjects();

 protected:
  /// Until the page disappears, a log-in that fails gives the screen back to the player.
  void HearFailedLogins();

 private:
  std::vector<Ref<HUDItem>> subViewHUDItems;
  Subscription facebookFailure, appleFailure;
};

}  // namespace Velmora
