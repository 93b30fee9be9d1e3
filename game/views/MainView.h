#pragma once
#include <cstdint>

#include "engine/tasks/Callback.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/TaskHandle.h"
#include "game/views/HUDElementType.h"
#include "game/views/ViewController.h"

namespace Velmora {

class BaseButton;
class Dialog;
class HUDElementController;
class RollUpRichTextField;
class SubViewController;

/// The one view of the game: `ViewManager::GetInstance()->GetMainView()`. Its controller shows one page after
/// the other in it, and around the page it keeps the heads-up display.
class MainView : public ViewController {
 public:
  static void Describe(ClassTable& table);

  /// None while one page takes the place of another.
  Ref<SubViewController> GetSubview() const;

  // The meters: MainViewClaims.cpp
  /// Handed over by the header bar; none before it is built.
  Ref<RollUpRichTextField> chipsRollUp, loyaltyRollUp, experienceRollUp;
  /// The meters' icons, at which everything aims that flies there.
  Ref<SceneObject> chipsBezierTarget, loyaltyBezierTarget, xpBezierTarget;

  /// A balance changes when the server answers, its meter when the reward is seen to arrive. Whoever lets one
  /// fly adds a claim at once, and raises `ClaimChips`, `ClaimLoyalty` or `ClaimXp` with its id on arrival. A
  /// meter that is set from the balance meanwhile forgets its claims.
  int AddChipClaim(std::int64_t amount);
  int AddLoyaltyClaim(std::int64_t amount);
  int AddXpClaim(std::int64_t amount);
  /// The meter shows so many fewer than there are, until a claim brings them.
  void HoldBackChips(std::int64_t amount);
  /// A claim that arrives at once.
  void AddChip(std::int64_t amount);
  /// It ends when the chips have been counted, three seconds later at most.
  TaskHandle PlayChipCountLoop();

  /// All meters go to the balances.
  void UpdateMainViewHUDItems() { MetersOutdated.Raise(); }
  /// The same after the balances were exchanged for others.
  void ResetMeters() { MetersReset.Raise(); }
  Event<> MetersOutdated, MetersReset;

  // The elements around the page
  /// After a second, those that the page wants come in.
  void ShowMainViewHUDItems();
  /// All go at once.
  void HideMainViewHUDItems();
  /// At once, for a page that has changed its mind.
  void ToggleMainViewHudItems();
  /// None when there is none, or not yet.
  Ref<HUDElementController> GetHUDElement(HUDElementType type) const;

  // What their buttons open
  /// `source` tells the analysts from where. Closing one that is `forced` sets off no promotion. The task
  /// ends when the store is there, or isn't going to come; until then further calls do nothing.
  TaskHandle DisplayStore(std::string source, Callback<Ref<Dialog>> loaded = {}, bool forced = false);
  /// After so many seconds of play.
  FrameTask coShowDialogWithDelay(std::string bundle, std::string path, float delay,
                                  Callback<Ref<Dialog>> loaded = {});
  void BuyButtonPressed();
  void OpenRewardsEducationDialog();
  void OpenVIPLevelEducationDialog();
  void ToggleSettingsPanel();

  // The way back
  /// What the back button does.
  void BackButtonTransition();
  /// It is called instead of going back a page, until it is cancelled or the page has gone.
  void SetBackButtonOverride(Callback<> action) { backButtonOverride = std::move(action); }
  void CancelBackButtonOverride() { backButtonOverride = {}; }
  bool TryActivateBackButtonOverride();
  /// Offers the device's back key to all that is on the screen, the topmost first. Answers whether an alert,
  /// a dialog or the page took it.
  bool ProcessAndroidBackButton();
  bool OnAndroidBackButtonPressed() override;

  std::vector<std::string> GetBundleDependencies() const override;
  FrameTask PrepareView() override;
  /// Leads to the first page.
  void OnViewDidAppear() override;

  void Awake() override;
  /// Last of all: what lies above all dialogs takes the back key in its Update.
  void LateUpdate() override;

 private:
  void ListenToClaims();
  FrameTask coAddHUDItem(std::string path, NinePointAnchor::Location location, Vector3 offset = {});
  FrameTask coShowHUDItems();
  FrameTask coDisplayStore(std::string source, Callback<Ref<Dialog>> loaded, bool forced);
  FrameTask coToggleSettingsPanel();

  std::vector<Ref<HUDElementController>> hudElements;
  Callback<> backButtonOverride;
  TaskHandle hudShowing, storeLaunch, settingsLoad, chipCounting;
};

}  // namespace Velmora
