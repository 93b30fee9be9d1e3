#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/tasks/TaskHandle.h"
#include "engine/value/Color.h"
#include "engine/value/DateTime.h"
#include "engine/value/geometry/Vector.h"
#include "engine/value/json/Json.h"
#include "game/framework/published/PublishedWords.h"

namespace Velmora {

class SceneObject;

// Menu cards, popups and room take-overs are configured as lists of decorators: a picture, a text, a button,
// what a click does. These are only the data; DecoratorFactory makes the builders that show them.

/// Where a decorator's object stands.
struct DecoratorTransform {
  DecoratorAnchor anchor = DecoratorAnchor::Main;
  Vector3 anchorOffset, scale = Vector3::One(), rotation;
  std::string sortingLayerName = "Default";
  int orderInLayer = 0;

  explicit DecoratorTransform(const Json& json = {});
  void SetTransform(Ref<SceneObject> object) const;
};

/// Where an asset comes from: a bundle, the remote configuration's content folder, or any address.
struct AssetLoadInfo {
  /// The key of the local storage under which the content folder's address is kept.
  static constexpr std::string_view CONTENT_ROOT_KEY = "LiteConfigContentCDN";

  AssetLoaderType type = AssetLoaderType::AssetBundle;
  std::string bundle, path;

  /// Of what is not in a bundle.
  std::string Url() const;
};

/// Also the kinds that have no keys of their own, and are told by `type`: "GameCard", "RoomCard",
/// "StripCard", "RewardPreview", "WalletCardClick".
struct Decorator {
  /// The name of what is made of it.
  std::string type, label;
  /// Marks that others look for: "Parallax", "SCALE_TO_FIT" ...
  std::vector<std::string> traits;
  DecoratorTransform decoTransform;

  explicit Decorator(const Json& json = {});
  Decorator(std::string type, std::string label, std::vector<std::string> traits);
  virtual ~Decorator() = default;

  bool HasTrait(std::string_view trait) const;
  virtual std::vector<std::string> GetAssetBundlePaths() const { return {}; }
  /// It can be shown without the network.
  virtual bool AreAssetsReady() const;
  /// Has what this takes downloaded, when nobody waits for anything else.
  virtual void PrepareAssets();
};

using Decorators = std::vector<std::shared_ptr<Decorator>>;

/// Of the class that the name stands for; a plain one for any other.
std::shared_ptr<Decorator> CreateDecoratorFromString(std::string_view decoratorName, const Json& json);
/// Each names its "Type". None is an empty list.
Decorators ReadDecorators(const Json& list);

/// Base of the kinds that show an asset.
struct AssetDecorator : Decorator {
  AssetLoadInfo assetLoad;

  explicit AssetDecorator(const Json& json);
  AssetDecorator(std::string type, std::string label, std::vector<std::string> traits, AssetLoadInfo source);
  std::vector<std::string> GetAssetBundlePaths() const override;
};

/// A picture.
struct SpriteDecorator : AssetDecorator {
  using AssetDecorator::AssetDecorator;
};

/// A copy of a template.
struct SceneObjectDecorator : AssetDecorator {
  using AssetDecorator::AssetDecorator;
};

/// A countdown in a template.
struct TimerDecorator : AssetDecorator {
  DateTime deadline;  ///< in UTC
  /// Hours, minutes, seconds.
  std::string timerFormatString;

  explicit TimerDecorator(const Json& json);
};

/// A player's template, and a file for it that is kept on this device.
struct VideoDecorator : AssetDecorator, std::enable_shared_from_this<VideoDecorator> {
  /// A file that came, but can't be kept or doesn't play, is fetched anew so often.
  static constexpr int MOST_RETRIES = 2;
  /// What the files of all videos may take; the oldest go first.
  static constexpr std::uintmax_t MOST_BYTES = 256 << 20;

  AssetLoadInfo androidVideoFile, iOSVideoFile;
  /// The file can't be had just now; nobody need wait for it.
  bool errorRetrievingVideo = false;

  explicit VideoDecorator(const Json& json);
  std::vector<std::string> GetAssetBundlePaths() const override;
  bool AreAssetsReady() const override;
  void PrepareAssets() override;
  /// For who wants to show it: also one that was refused before.
  void FetchFile();
  /// It is here or can't be had, or is none that is downloaded.
  bool IsFileSettled() const;
  /// Empty when the configured path would lead out of the folder of videos.
  std::string GetLocalSavePath() const;
  /// The file did not play.
  void VideoErrorEncountered();

 private:
  std::string FileName() const { return "videos/" + androidVideoFile.path; }

  TaskHandle fetchingLater;
  bool isDownloadingFromCDN = false;
  int failedFiles = 0;
};

/// A line of text.
struct TextDecorator : Decorator {
  Color fontColor;
  TextAnchor textJustify;
  UIFont font;
  std::string text;

  explicit TextDecorator(const Json& json);
};

/// What a tap does.
struct OnClickDecorator : Decorator {
  DataDrivenClickType action;
  std::string path, data;

  explicit OnClickDecorator(const Json& json);
};
/// Those of the buttons among them, too.
std::vector<std::shared_ptr<const OnClickDecorator>> ClicksIn(const Decorators& decorators);

/// A button, with an action and decorators of its own.
struct ButtonDecorator : Decorator {
  std::string buttonText;
  /// Without a size of its own the collider is as large as the button.
  Vector2 buttonSize, colliderSize;
  std::shared_ptr<OnClickDecorator> onClickAction;
  Decorators buttonDecorators;

  explicit ButtonDecorator(const Json& json);
  std::vector<std::string> GetAssetBundlePaths() const override;
};

/// A ribbon on a card's corner.
struct SnipeDecorator : Decorator {
  SnipeDecoratorType snipeType;
  std::string text;

  explicit SnipeDecorator(const Json& json);
};

/// An address that is told when its owner has been seen.
struct ViewAttributionDecorator : Decorator {
  std::string path;

  explicit ViewAttributionDecorator(const Json& json);
};

}  // namespace Velmora
