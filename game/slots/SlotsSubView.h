#pragma once
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/tasks/Event.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/Color.h"
#include "game/audio/SoundManager.h"
#include "game/net/models/games/Slots.h"
#include "game/slots/spin/ISpinController.h"
#include "game/views/SubViewController.h"

namespace Velmora {

class GameSidebarController;
class LoyaltyBarAccumulator;
struct Material;
class MetaSidebarController;
class PayLine;
class Popsicle;
class ScalingButton;
class SlotReel;
class SpinButton;
class SpinCompleteHandler;
class Stake;

/// The page of a slot machine: backdrop, reels, spin button and bet panel. Its spin controllers play the
/// spins, and it shows what they bring. A machine derives from it and says what it looks and sounds like.
///
/// Backdrop and reels lie on the layer "ReelsBG", under all else. The reels have the sorting order 0 there:
/// what belongs behind them has a lower one, their frame a higher one.
class SlotsSubView : public SubViewController {
 public:
  static constexpr int NUMBER_OF_REELS = 5;
  static constexpr float REEL_SPACING = 328;
  /// The middle of the reels, from that of the screen.
  static constexpr float REELS_Y = -53;

  static void Describe(ClassTable& table) { SubViewController::Describe(table); }

  /// Leads to the challenge; none until the strip is unlocked.
  Ref<ScalingButton> stripButton;
  /// Tells how a machine is played.
  Ref<SceneObject> helpButton;

  // The machine
  virtual std::string GameName() const = 0;
  virtual float SymbolHeight() const = 0;
  int getVisibleSymbolsPerReel() const { return metaData->machine->paylineDisplayConfig.rows; }
  int NumberOfPaylines() const { return metaData->machine->paylineDisplayConfig.totalPaylines; }
  std::string Bundle() const;
  std::shared_ptr<GameModels::MetaData> metaData;
  /// The symbols' names; everywhere else a symbol is its position here.
  std::vector<std::string> symbolsAtIndexPosition;
  bool IsCardWild(int index) const;
  bool IsCardBonus(int index) const;
  /// It was opened with free spins left.
  bool recoveringFreeSpinMode = false;

  // Its parts
  Ref<SceneObject> mpf;  ///< the backdrop; none when its template is missing
  /// Nothing that hangs from it is seen outside the reels.
  Ref<SceneObject> reelWindow;
  std::vector<Ref<SlotReel>> slotReels;
  Ref<SceneObject> symbolTemplate;
  Ref<SpinButton> spinButton;
  Ref<Popsicle> popsicle;
  Ref<GameSidebarController> sidebarController;
  Ref<MetaSidebarController> metaSideBarController;
  Ref<LoyaltyBarAccumulator> loyaltyAccumulator;  ///< not every machine has one
  /// Puts a template of the machine's bundle in the place of `mpf`. It is first seen at 5/6 of its size, and
  /// fills the widest screen then if it is 4000 x 1850. False when it is missing.
  Task<bool> coPlaceBackdrop(std::string path, Vector3 offset = {});
  /// The reels drop in, one after the other.
  FrameTask coAnimateReelsIntoPlace();
  /// From the machine's bundle.
  void PlaySound(SoundList sound, SoundEffect how = {.volume = 0.5f}) const;
  void PlayOneOf(std::span<const SoundList> sounds, float volume = 0.5f) const;
  /// Once, for a player who wants to hear music.
  void PlayTune(SoundList tune, float volume) const;

  // Who plays
  Ref<ISpinController> CurrentSpinController;
  Ref<SpinCompleteHandler> spinCompleteHandler;
  /// The first of that kind, or none.
  template <class T>
  Ref<T> GetSpinController() const {
    return Object()->Get<T>();
  }

  // The player
  int GetSpinCost() const;
  /// Takes the chips of a spin, or offers more and answers false. Waiting on the panel it takes none, and the
  /// offer comes when the panel has closed.
  bool HasChipsToSpin(bool waitOnPopsicle, Stake& stake);
  void SetNormalSpinButton();
  /// The panel's messages change by themselves from now on; or this one stays.
  void LoopIdleMessages();
  void ShowMessage(std::string message);
  /// That of the last spin; the changing messages if it has won nothing.
  void ShowTotalWin();
  void ShowHelpButton(bool show);
  void ShowPaytable();
  void HelpButtonTapped();
  /// Leaves for its page; false when there is no such page.
  Task<bool> PlayBonusGame(std::shared_ptr<const SlotsBonusComponent> bonusGame);

  // A spin, in this order: SlotsSubViewSpin.cpp
  virtual void OnSpinStart() {}
  FrameTask coStartReels(float windUpSeconds);
  /// From the left, with a pause before a reel that may bring a bonus.
  FrameTask StopSpin(SpinOutcome result);
  virtual void OnSpinComplete() {}
  /// All its lines at once, and the celebration of their sum.
  virtual FrameTask ShowAllPaylineWin(SpinOutcome result);
  /// Lights the symbols that have brought a bonus.
  virtual void HandleBonusHighlights(SpinOutcome result);
  virtual void handleFreeSpinInstantSound() {}
  virtual void handleFreeSpinAccumulatedSound() {}
  /// Its lines one after the other, again and again.
  void StartPaylineCycle(SpinOutcome result);
  void KillPaylineCycle();
  void ClearPayLines();
  /// Lets the chip meter catch up with what no celebration has brought it.
  static void SettleChipMeter();

  /// The objects that show this face, reel by reel.
  std::vector<Ref<SceneObject>> SymbolsShowing(std::string_view name) const;
  /// Those that count towards free spins.
  std::vector<Ref<SceneObject>> getAccumulatorSymbolObj() const { return SymbolsShowing("FreeSpinBonus"); }
  /// Stars around a wild one, sparks around any other.
  virtual void createHighlightEffectForPayline(Ref<SceneObject> symbol, bool isWildCard, Vector2 size);
  std::shared_ptr<Material> paylineMaterial;
  Color paylineColor;

  /// "SMALL", "MEDIUM", "HUGE" or "EPIC"; empty when the server has named no sizes.
  static std::string WinLevel(const SlotsModels::WinCelebrationThresholds& thresholds, std::int64_t win,
                              int wagerPerLine, int paylines);

  // As a page
  std::vector<std::string> GetBundleDependencies() const override;
  std::string GetSubviewName() const override { return GameName(); }
  bool IsMainViewHUDItemVisible(HUDElementType type) const override;
  FrameTask PrepareView() override;
  void OnViewWillAppear() override;
  void OnViewDidAppear() override;
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;
  void OnViewWillDisappear() override;
  void DestroyView() override;

 protected:
  /// Adds the controller of paid spins and that of free spins to the page's object, and answers the handler
  /// that changes between them, added there too.
  virtual Ref<SpinCompleteHandler> InitializeSpinControllers();
  virtual FrameTask BuildMPF() = 0;
  /// Reels, bet panel and side bars.
  virtual FrameTask BuildGameView();
  void SlideInWithThePage(Ref<SceneObject> button, Vector3 hiding, Vector3 visible);
  /// The faces that fly by.
  virtual std::vector<std::string> AvailableSymbols(int reel) const = 0;
  virtual std::vector<std::string> GetAdditionalGenericMessages() const = 0;
  /// In the machine's bundle. One that names none gets a paytable that has only its lines.
  virtual std::string PaytablePath() const { return {}; }
  virtual void preloadSoundFiles() {}
  void Preload(std::span<const SoundList> sounds) const;
  /// Lets backdrop and reels come as near as the side bars allow; for the beginning of the opening.
  void AnimateMPFToProperScale();

  /// Whether this reel is waited for, and then whether it brings the bonus.
  virtual std::optional<bool> Anticipation(int reel, const SlotsModels::SpinResult& result) const;
  virtual void OnIndexedReelStopped(int index, const std::vector<std::string>& symbols) = 0;
  virtual void PlayWinSound(std::string_view level) = 0;
  /// On the reels from `first` up to, but without, `end`.
  int CountBonusSymbols(const SlotsModels::SpinResult& result, int first, int end) const;
  void HighlightBonusSymbol(Ref<SceneObject> symbol);

  std::string spinButtonBundle{"_games/slotsgeneric"}, spinButtonPath{"Prefabs/Widgets/SpinButton"};
  /// Otherwise the result is shown while the last reel still settles.
  bool waitsForReelsToRest = true;

 private:
  FrameTask BuildSlotReels();
  FrameTask CreateSpinButton();
  FrameTask coLoopIdleMessages();
  FrameTask ShowWinFlyoff(std::int64_t totalWinnings);
  FrameTask AllPaylineLevelCelebration(std::string level, std::int64_t totalWinnings);
  FrameTask CyclePaylines(SpinOutcome result);
  Ref<PayLine> PaylineOf(int payline);

  /// Holds backdrop and reels.
  Ref<SceneObject> cabinet;
  std::vector<Ref<PayLine>> payLines;
  std::vector<std::string> genericLoopingMessages;
  /// Those that end when the page is left.
  std::vector<Subscription> subscriptions;
  TaskHandle idleMessages, paylineCycle;
  bool transitioningToBonusGame = false, loadingPaytable = false;
};

}  // namespace Velmora
