#pragma once
#include "game/audio/PlayerSwitch.h"
#include "game/dialogs/Dialog.h"
#include "game/framework/storage/PersistentLocalPrefsManager.h"

namespace Velmora {

class CheckboxBase;
class BlackjackGameManager;
struct LevelUpTeaser;

inline const PlayerSwitch LEVEL_UP_DIALOGS{
    PersistentLocalPrefsManager::Keep("PlayerPrefs_LevelUpDialogOn", 1)};

/// A dialog about one level. Its parts lie in "Body/InnerContentArea".
class LevelDialog : public Dialog {
 public:
  static void Describe(ClassTable& table) { Dialog::Describe(table); }
  void Awake() override;

 protected:
  Ref<SceneObject> Part(std::string_view path) const;
  void SetChipText(std::int64_t chips);
  /// How the two dialogs differ in showing an unlock.
  struct Display {
    bool canTapCard;
    /// For what has no card; the first that applies shows.
    std::vector<std::pair<bool (BlackjackGameManager::*)(int) const, const char*>> pictures;
    std::string noGameCard, noStripCard;
  };
  /// The card or the picture of what the level unlocks; it ends when that is there, or can't be had.
  FrameTask coDisplayUnlockedItem(Display display);

  int level = -1;
  /// "Never": each change turns the player's switch over. May be none.
  Ref<CheckboxBase> lvUpCheckBox;

 private:
  FrameTask coDisplayCard(std::string game, std::vector<std::string> menus, Ref<SceneObject> award,
                          bool canTap, std::string complaint);
};

/// Celebrates a level that was just reached, and lets its chips fly to the meter.
class BlackjackLevelUpDialog : public LevelDialog {
 public:
  static void Describe(ClassTable& table) { LevelDialog::Describe(table); }

  void SetLevel(int newLevel);
  void SetChipAwardAmountText(std::int64_t chips);
  /// They show beside the chips, and fly with them.
  void SetLoyaltyAwardAmountText(std::int64_t loyalty);
  void SetNextTeaserAward(const LevelUpTeaser& teaser);
  /// When the chips have reached the meter; dropped if none fly.
  Callback<> chipsFlown;

  bool OnAndroidBackButtonPressed() override { return true; }
  void Awake() override;
  void Start() override;

 protected:
  void OnAnimateInComplete() override;
  void OnAnimateOutComplete() override;

 private:
  bool RevealsUnlock() const;
  FrameTask coRevealUnlock();
  void OkButtonPressed();
  void FlyLoyalty();

  std::int64_t chipAwardTotal = 0, loyaltyAwardTotal = 0;
  bool hasOpened = false, hasLoyaltyFlown = false;
};

/// Tells what the player's next level brings, and how far away it is.
class BlackjackLevelUpEducationDialog : public LevelDialog {
 public:
  static void Describe(ClassTable& table);

  void OnOk() override;
  void OnViewRewardsButtonPressed();
  void Awake() override;
  void Start() override;

 private:
  void SetNextLevelNumber(int nextLevel);
  void SetNextTeaserAward(const LevelUpTeaser& teaser);
};

}  // namespace Velmora
