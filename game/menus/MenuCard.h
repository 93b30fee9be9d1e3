#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "game/menus/decorators/DecoratorBuilder.h"
#include "game/remoteconfig/MenuData.h"

namespace Velmora {

class Parallaxer;
class ScalingButton;
class Sprite;
class SpriteDecoratorController;

/// As far as all of a card's builders have come. It never goes back.
enum class MenuCardStatus { UNINITIALIZED, INITIALIZED, READY };

/// One tile of a menu page or a dialog: a frame, dressed by the builders of its decorators. They also decide
/// what a tap does. MenuCardFactory builds it; its owner places and activates it.
class MenuCard : public Component {
 public:
  static constexpr std::string_view TEMPLATE_FOLDER = "prefabs/Menus/System2.0/";
  static void Describe(ClassTable& table);

  Ref<SceneObject> topAnchorObject, bottomAnchorObject;
  /// None: it takes no taps.
  Ref<ScalingButton> associatedButton;
  /// Shown in place of its pictures until they have all come.
  Ref<Sprite> downloadBGSprite;
  Ref<SceneObject> reflectionSprite;
  /// Dimmed while it is locked, like its pictures with the trait "LOCKABLE".
  std::vector<Ref<Sprite>> lockableSpriteList;

  Event<Ref<MenuCard>> OnClick, CardStatusInitialized, CardStatusReady, CardAssetsDownloaded;

  // While it is built
  void SetMenuData(MenuData::Card definition);
  void AddIMCDecorator(Ref<IDecoratorBuilder> builder) { decoratorBuilders.push_back(builder); }
  bool LeadsNowhere() const;
  Ref<SceneObject> GetTransformForAnchor(DecoratorAnchor anchor) const;
  void InitMenuCard(Ref<Parallaxer> cardParallaxer);

  // What it is
  const MenuCardData& Definition() const { return *associatedMCData; }
  const std::string& CardId() const { return associatedMCData->cardID; }
  const Json& GetData(std::string_view key) const { return data[key]; }
  std::string GetDataString(std::string_view key) const { return std::string(data[key].Text()); }
  std::optional<int> GetDataInt(std::string_view key) const;
  /// False when it has that key already.
  bool AddData(std::string_view key, Json value);

  MenuCardStatus CurrentCardStatus() const { return status; }
  bool IsCardLocked() const { return HasBuilderIn(DecoratorState::Locked); }
  std::vector<Ref<IDecoratorBuilder>> GetDecoratorsWithTrait(std::string_view trait) const;
  std::vector<Ref<SpriteDecoratorController>> GetMenuCardLockableSprites() const;
  Ref<Parallaxer> CardParallaxer() const { return parallaxer; }

  // How it shows
  void ActivateCard();
  void DeactivateCard();
  void EnableReflection(bool enable);
  void ShowAsLocked(bool locked);
  void ShowAssets();
  /// Turns it edgewise, shows its pictures, and turns it back.
  TaskHandle FlipCardToShowAssets() { return StartTask(coFlipToShowAssets()); }

  // A load that has failed is over, too.
  using Builders = std::vector<Ref<IDecoratorBuilder>>;
  bool IsThereRemainingSpriteDownloads(const Builders& leftOut = {}) const;
  /// From 0 to 1, of all that its builders load; and of its pictures.
  float GetRemainingDownloadAverage(const Builders& leftOut = {}) const;
  float GetRemainingSpriteDownloadAverage(const Builders& leftOut = {}) const;
  /// These tell that in every frame, until all loads are over. The second then shows the pictures, also those
  /// that come later.
  TaskHandle MonitorDownloads(std::function<void(float)> progress);
  TaskHandle MonitorSpriteDownloads(std::function<void(float)> progress);

  void Start() override;

 private:
  bool HasBuilderIn(DecoratorState state) const;
  bool AreAssetsLoaded() const;
  void CheckStatus();
  void HandlePress();
  FrameTask coMonitorDownloads(std::function<void(float)> progress);
  FrameTask coShowWhenDownloaded(std::function<void(float)> progress);
  FrameTask coFlipToShowAssets();

  MenuData::Card associatedMCData;
  Json data;
  std::vector<Ref<IDecoratorBuilder>> decoratorBuilders;
  Ref<Parallaxer> parallaxer;
  MenuCardStatus status = MenuCardStatus::UNINITIALIZED;
};

}  // namespace Velmora
