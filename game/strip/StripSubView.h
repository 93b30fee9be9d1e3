#pragma once
#include <map>
#include <optional>

#include "engine/tasks/Callback.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/MultiMap.h"
#include "game/strip/map/StripTilePool.h"
#include "game/views/SubViewController.h"

namespace Velmora {

class Dialog;
class FriendPinController;
class MePinController;
class StripMovementController;
struct StripData;
struct TextAsset;
struct TMXLayerTile;
struct TMXObject;
struct TMXObjectGroupObject;
struct TMXProperties;
class Tween;

/// The page with the map of the strip: a dot for each challenge, the player's pin, his friends' pins. A dot
/// goes by its node key, "c12" for challenge 12, and a zone by its number as a text.
class StripSubView : public SubViewController {
 public:
  Ref<StripMovementController> stripMovementController;

  std::string GetSubviewName() const override { return "Strip"; }
  std::vector<std::string> GetBundleDependencies() const override;
  bool IsMainViewHUDItemVisible(HUDElementType type) const override { return type <= HUDElementType::XP; }
  bool OnAndroidBackButtonPressed() override { return IsUiDisabled(); }

  FrameTask PrepareView() override;
  FrameTask PlayOpeningAnimation() override;
  FrameTask PlayClosingAnimation() override;
  void DestroyView() override;
  void Update() override;

  /// What stands on the map can be tapped: nothing else is going on, and the fingers don't zoom.
  bool TakesTaps() const { return !IsUiDisabled() && !isZoomingMap && !isShowingChallenge; }
  /// None when the map has no such dot.
  Ref<SceneObject> GetChallengeDotWithId(std::string_view nodeKey) const;
  /// None for a challenge that the player has not reached.
  static std::optional<int> ZoneFromChallengeId(int challengeId);

  // What its buttons call.
  static void Describe(ClassTable& table);
  void ChallengeTapped(const std::string& nodeKey);
  void BackToMeTapped();
  /// Also while a dialog is open.
  virtual void HelpButtonTapped() {}
  virtual void LeftRoundelButtonTapped();
  void OnChallengeDialogSkipChallengeButtonPressed();

 protected:
  template <class T>
  using ByName = std::map<std::string, T, std::less<>>;

  static constexpr float PIN_DEPTH = -190;

  static Task<Ref<SceneObject>> GetStripTemplate(std::string path);
  static int CurrentChallengeId();
  /// Stored when the first dots of this map have come in before the player's eyes.
  static std::string SeenKey();
  Ref<SceneObject> DotOf(int challengeId) const {
    return GetChallengeDotWithId("c" + std::to_string(challengeId));
  }
  /// As the player's strip state has them; those of that zone stay hidden.
  void MakeActiveChallengesVisible(std::optional<int> dontIncludeZone = {});

  /// When the tune of the opening is over.
  virtual void StartMusic() {}

  // Building the map: StripSubViewMap.cpp
  virtual FrameTask coLoadLevel(std::string mapText);
  virtual float GetPathZOffset() const { return 0; }
  /// Lets the view go as far as the map reaches.
  virtual void SetMapBounds();
  virtual FrameTask BuildEffectWithNameOnPosition(std::string name, std::string zone, Vector3 position,
                                                  Ref<SceneObject> parent);
  FrameTask coBuildEffect(std::string bundle, std::string name, std::string zone, CopyOptions place);

  // What happens on it: StripSubViewFlows.cpp
  virtual void DialogOpened(Ref<Dialog> dialog) { uiDisabled = true; }
  virtual void DialogClosed(Ref<Dialog> dialog);
  /// In place of the dialog that is open. With a game, its button leads back to that.
  void ShowChallenge(int challengeId, std::string gameToReturnTo = {});
  /// `failed` is called when the dialog can't be had.
  virtual void ShowChallengeDialog(int challengeId, std::string gameToReturnTo, Callback<> failed);
  template <class Pager>
  static void OpenDialog(int challengeId, std::string gameToReturnTo, Callback<> failed) {
    const auto setUp = [gameToReturnTo](Ref<Dialog> dialog) {
      if (!gameToReturnTo.empty()) dialog.As<Pager>()->SetUpButtonsForFirstChallengeInNewZone(gameToReturnTo);
    };
    Pager::Open(challengeId, {.callback = setUp, .failed = std::move(failed)});
  }
  /// With the view locked, after the player has chosen the challenge.
  virtual FrameTask NewChallengeActivationHelper(int challengeId);
  FrameTask MovePins(int challengeId);
  bool IsPinOn(int challengeId) const;
  Tween PanTo(Ref<SceneObject> dot) const;
  /// A zone opens, or the player's pin travels, and the page may go right after.
  bool IsShowingChange() const { return poppingIn.IsRunning() || activating.IsRunning(); }
  virtual void PrepareForZoneUnlock(int zone);
  virtual void PositionCameraToFirstWaypointForZone(int zone);
  FrameTask CameraWayPointHelper(int zone, float totalSeconds);

  Ref<SceneObject> mapOffsetAnchor, helpButtonObject;
  bool isPreparingForZoneUnlock = false;

 private:
  /// Of the map in cells, and of a cell in units.
  struct MapSize {
    float width = 0, height = 0, tileWidth = 0, tileHeight = 0;
    float WidthPixels() const { return width * tileWidth; }
    float HeightPixels() const { return height * tileHeight; }
  };

  Task<bool> coPrepareParts();
  Task<std::shared_ptr<TextAsset>> coGetMapText();
  /// A button of the page's own that stays usable before dialogs.
  Ref<SceneObject> AddButtonOverDialogs(Ref<SceneObject> source, NinePointAnchor::Location corner,
                                        Vector2 offset, const std::string& message);
  void WireButton(Ref<SceneObject> object, const std::string& message, const std::string& text = {});
  void CheckForNewJourney();
  FrameTask coPlayOpeningTune();
  void CheckJumpToMePinVisibility();

  FrameTask BuildTMXOntoTransform(TMXObject map);
  void AddTile(const TMXLayerTile& tile, Ref<SceneObject> layer, float depth);
  FrameTask coAddObject(TMXObjectGroupObject object, Ref<SceneObject> layer, float depth);
  Vector2 PlaceOf(const TMXProperties& object) const;
  void AddDot(const TMXProperties& object, Ref<SceneObject> layer, float depth);
  FrameTask coAddConnector(TMXObjectGroupObject object, Ref<SceneObject> layer, float depth);
  void AddWaypoint(const TMXProperties& object, Ref<SceneObject> layer);
  void MakeActiveEfxVisible();
  void SetMapAnchor();

  void Listen();
  void LoginChanged();
  bool IsUiDisabled() const { return uiDisabled || IsShowingChange(); }
  FrameTask coShowPressedEffect(Ref<SceneObject> dot);
  void ActivateChallenge(int challengeId);
  FrameTask coSendActivation(int challengeId);
  FrameTask coShowActivation(int challengeId);
  void ShowDotEffects(Ref<SceneObject> dot);
  FrameTask NodePopInHelper(int zone);
  void AfterFirstPopIn();
  FrameTask WelcomeHelper(std::string gameToReturnTo);
  void HandleChallengeSkip();
  FrameTask SkipChallengeFlow();

  // StripSubViewFriends.cpp
  FrameTask coShowFriends();
  FrameTask coFetchFriendNames(std::vector<Ref<FriendPinController>> pins);
  void PlaceFriendPins(int challengeId);
  /// Of the friends at that challenge, the first with the most stars.
  void PopUpBestFriend(int challengeId) const;

  std::shared_ptr<StripData> sData;
  MapSize mapSize;
  StripTilePool tilePool{.poolSize = 300};
  Ref<SceneObject> dotTemplate;
  ByName<Ref<SceneObject>> dots;
  ByName<std::vector<Ref<SceneObject>>> dotsByZone, waypointsByZone, effectsByZone;

  Ref<MePinController> mePin;
  int mePinChallengeNodeLocation = 0;
  MultiMap<int, Ref<FriendPinController>> friendPins;
  std::vector<Ref<SceneObject>> selectedChallengeEffectsTemplates;
  Ref<SceneObject> currentlySelectedDotEffects, jumpToMeButton;

  bool LevelLoaded = false, areTilesMissing = true, openingAnimationIsDone = false;
  bool uiDisabled = false;
  /// From a tap until its dialog has gone.
  bool isShowingChallenge = false;
  TaskHandle poppingIn, activating, showingFriends;
  /// From the second finger until the next touch.
  bool isZoomingMap = false;
};

}  // namespace Velmora
