/*
 * Turns JSON entries into typed decorators and gets hold of the assets they need. ReadDecorators
 * has each entry's "Type" looked up in a table of constructors, and a button reads its own
 * decorators the same way, so lists can nest. The base methods AreAssetsReady and PrepareAssets
 * both work from GetAssetBundlePaths, which some kinds override. A video may also need a file of
 * its own, fetched once the bundle line is free; its flags and failure count carry the state
 * between request, answer and playback error.
 */
#include "game/remoteconfig/Decorator.h"

#include <fmt/format.h>

#include "engine/draw/Renderer.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/TextParsing.h"
#include "game/framework/text/Util.h"

namespace Velmora {
namespace {

// A video calls shared_from_this, which works only on an object that a shared_ptr already owns, so
// decorators read from JSON are made with make_shared.
template <class Kind>
std::shared_ptr<Decorator> Read(const Json& json) {
  return std::make_shared<Kind>(json);
}

// A kind that is not listed here is read as a plain Decorator, and the keys of its own are lost.
constexpr struct {
  std::string_view name;
  std::shared_ptr<Decorator> (*read)(const Json&);
} KINDS[] = {
    {"Button", Read<ButtonDecorator>},
    {"Text", Read<TextDecorator>},
    {"Video", Read<VideoDecorator>},
    {"AdjustViewAttribution", Read<ViewAttributionDecorator>},
    {"ViewAttribution", Read<ViewAttributionDecorator>},
    {"OnClick", Read<OnClickDecorator>},
    {"Snipe", Read<SnipeDecorator>},
    {"GameObject", Read<SceneObjectDecorator>},
    {"Timer", Read<TimerDecorator>},
    {"Sprite", Read<SpriteDecorator>},
};

/// A decorator lies so far before what it is placed on.
constexpr float LIFT = 0.01f;

// Path_Android wins over Path whenever it has a value.
std::string ReadPath(const Json& json) {
  return std::string(json[json["Path_Android"].HasValue() ? "Path_Android" : "Path"].Text());
}

AssetLoadInfo ReadAssetLoad(const Json& json) {
  return {As(json["Type"], AssetLoaderType::AssetBundle), std::string(json["Bundle"].Text()), ReadPath(json)};
}

// A missing value gives the moment of reading, empty text a default DateTime, and text that is no
// time the latest DateTime there is. Only a readable time is converted to UTC.
DateTime ReadDeadline(const Json& json) {
  if (json.Is(Json::Kind::None)) return UtcNow();
  if (json.Text().empty()) return {};
  const std::optional<DateTime> time = DateTime::Parse(json.Text());
  return time ? time->ToUtc() : DateTime::Latest();
}

// The pointer is taken by value, so the coroutine keeps the video alive while it waits.
FrameTask coFetchLater(std::shared_ptr<VideoDecorator> video) {
  co_await Until([] { return AssetBundleManager::GetInstance()->IsLineFree(); });
  video->FetchFile();
}

}  // namespace

DecoratorTransform::DecoratorTransform(const Json& json)
    : anchor(As(json["Anchor"], DecoratorAnchor::Main)),
      anchorOffset(EngineJsonParsingExtensions::GetVector3(json, "AnchorOffset", {})),
      scale(EngineJsonParsingExtensions::GetVector3(json, "Scale", Vector3::One())),
      rotation(EngineJsonParsingExtensions::GetVector3(json, "Rotation", {})),
      orderInLayer(As<int>(json["OrderInLayer"])) {
  // Only a configured offset is lifted: a z of 0.5 becomes 0.49, while the default offset stays as
  // it is.
  if (json["AnchorOffset"].HasValue()) anchorOffset.z -= LIFT;
  if (!json["SortingLayerName"].Text().empty()) sortingLayerName = json["SortingLayerName"].Text();
}

void DecoratorTransform::SetTransform(Ref<SceneObject> object) const {
  object->SetLocalPosition(anchorOffset);
  object->SetLocalScale(scale);
  object->SetLocalAngles(rotation);
  // The default layer and order need no group, so none is added; an object that already has one
  // keeps its settings.
  if (sortingLayerName == "Default" && orderInLayer == 0) return;
  const Ref<SortingGroup> group = object->GetOrAdd<SortingGroup>();
  // An unknown layer name falls back to Default, but the order below still applies.
  group->sortingLayer = FromName<SortingLayer>(sortingLayerName).value_or(SortingLayer::Default);
  group->sortingOrder = orderInLayer;
}

// A WebRequest path is already the whole address. Others are put behind the content root, which
// the constructor of LiteConfigDataController stores, so that must have run before. The parts are
// escaped one by one to keep the slashes between them as separators.
std::string AssetLoadInfo::Url() const {
  if (type == AssetLoaderType::WebRequest) return path;
  std::vector<std::string> parts;
  for (const std::string_view part : Split(path, "/")) parts.push_back(EscapeUrl(part));
  return The<KeyValueStore>().GetText(CONTENT_ROOT_KEY) + Join(parts, "/");
}

// The transform reads its keys from the same JSON object as the decorator, not from a nested one.
Decorator::Decorator(const Json& json)
    : type(json["Type"].Text()), label(json["Label"].Text()), decoTransform(json) {
  for (const Json& trait : json["Traits"].Items()) traits.emplace_back(trait.Text());
}

Decorator::Decorator(std::string type, std::string label, std::vector<std::string> traits)
    : type(std::move(type)), label(std::move(label)), traits(std::move(traits)) {}

bool Decorator::HasTrait(std::string_view trait) const { return std::ranges::count(traits, trait) > 0; }

// Without bundles all_of is true, so a decorator that needs none is ready at once. A cached bundle
// that is being downloaded again does not count as ready.
bool Decorator::AreAssetsReady() const {
  return std::ranges::all_of(GetAssetBundlePaths(), [](const std::string& bundle) {
    const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
    return bundles->IsBundleCached(bundle) && !bundles->IsBundleDownloading(bundle);
  });
}

void Decorator::PrepareAssets() {
  const std::vector<std::string> needed = GetAssetBundlePaths();
  if (needed.empty()) return;
  AssetBundleManager::GetInstance()->StartBundleDownloadsIfRequired(needed, {.loadAfterDownload = false});
}

// Names are compared in their exact letter case, so "button" gives a plain Decorator, not a
// ButtonDecorator.
std::shared_ptr<Decorator> CreateDecoratorFromString(std::string_view decoratorName, const Json& json) {
  for (const auto& kind : KINDS) {
    if (kind.name == decoratorName) return kind.read(json);
  }
  return Read<Decorator>(json);
}

Decorators ReadDecorators(const Json& list) {
  Decorators decorators;
  for (const Json& entry : list.Items()) {
    decorators.push_back(CreateDecoratorFromString(entry["Type"].Text(), entry));
  }
  return decorators;
}

AssetDecorator::AssetDecorator(const Json& json)
    : Decorator(json), assetLoad(ReadAssetLoad(json["AssetLoad"])) {}

AssetDecorator::AssetDecorator(std::string type, std::string label, std::vector<std::string> traits,
                               AssetLoadInfo source)
    : Decorator(std::move(type), std::move(label), std::move(traits)), assetLoad(std::move(source)) {}

// A bundle name configured beside another loader type is ignored, so nothing waits for it.
std::vector<std::string> AssetDecorator::GetAssetBundlePaths() const {
  if (assetLoad.type != AssetLoaderType::AssetBundle) return {};
  return {assetLoad.bundle};
}

TimerDecorator::TimerDecorator(const Json& json)
    : AssetDecorator(json),
      deadline(ReadDeadline(json["Deadline"])),
      timerFormatString(As<std::string>(json["TimerFormatString"], "{0}:{1}:{2}")) {}

VideoDecorator::VideoDecorator(const Json& json)
    : AssetDecorator(json), androidVideoFile(ReadAssetLoad(json["AndroidVideoFile"])) {
  if (json["iOSVideoFile"].HasValue()) iOSVideoFile = ReadAssetLoad(json["iOSVideoFile"]);
}

// Both the player's template and the video file may lie in bundles; adding the second here lets
// the base methods check and download it too.
std::vector<std::string> VideoDecorator::GetAssetBundlePaths() const {
  std::vector<std::string> needed = AssetDecorator::GetAssetBundlePaths();
  if (androidVideoFile.type == AssetLoaderType::AssetBundle) needed.push_back(androidVideoFile.bundle);
  return needed;
}

bool VideoDecorator::AreAssetsReady() const { return Decorator::AreAssetsReady() && IsFileSettled(); }

// Only LiteConfig files are downloaded on their own. A failed one counts as settled as well, so
// that AreAssetsReady does not hold back its owner for good.
bool VideoDecorator::IsFileSettled() const {
  if (androidVideoFile.type != AssetLoaderType::LiteConfig) return true;
  return !isDownloadingFromCDN && (errorRetrievingVideo || The<DataFolders>().own.Exists(FileName()));
}

std::string VideoDecorator::GetLocalSavePath() const {
  return The<DataFolders>().own.PathOf(FileName()).value_or("").string();
}

void VideoDecorator::PrepareAssets() {
  Decorator::PrepareAssets();
  // After an error this path does not try again, though a direct FetchFile still may. The handle
  // keeps repeated calls from starting several waits.
  if (!errorRetrievingVideo && !fetchingLater.IsRunning())
    fetchingLater = AssetBundleManager::GetInstance()->StartTask(coFetchLater(shared_from_this()));
}

void VideoDecorator::FetchFile() {
  if (androidVideoFile.type != AssetLoaderType::LiteConfig || isDownloadingFromCDN) return;
  if (The<DataFolders>().own.Exists(FileName())) return;
  // Counts files that came but could not be kept or played. With 2 retries the third failure makes
  // 3 > 2, so there is no fourth download.
  if (failedFiles > MOST_RETRIES) return void(errorRetrievingVideo = true);
  // Checked before the request, so nothing is downloaded that has no place to be written to.
  if (GetLocalSavePath().empty()) {
    errorRetrievingVideo = true;
    return KQLog::LogError(fmt::format("A video can't be kept as \"{}\"", androidVideoFile.path));
  }
  // Set before Send, since the callback clears it; a second FetchFile returns early while it is
  // set.
  isDownloadingFromCDN = true;
  const std::string url = androidVideoFile.Url();
  // The captured pointer keeps the video alive until the answer comes, even if its owner has
  // dropped it.
  The<HttpClient>().Send({.url = url}, [video = shared_from_this(), url](const HttpAnswer& answer) {
    video->isDownloadingFromCDN = false;
    if (answer) {
      KQLog::LogWithFilter(
          KQLog::LogFilter::CONFIGURATION,
          fmt::format("Downloading Video file from {} is NOW complete!!!!!  Saving file to {}", url,
                      video->GetLocalSavePath()));
    }
    const DataFolder& own = The<DataFolders>().own;
    // Room is made before writing: a new file of 56 MiB leaves 200 of the 256 MiB to the older
    // ones.
    own.DeleteOldest("videos", MOST_BYTES - answer.body.size());
    // Without an answer nothing is written. A file that is written clears an earlier error; a
    // failed request sets the error but does not raise failedFiles.
    video->errorRetrievingVideo = !answer || !own.Write(video->FileName(), answer.body);
    if (!answer) {
      KQLog::LogError(fmt::format("Downloading Video file from {} resulted in an error!", url));
    } else if (video->errorRetrievingVideo) {
      ++video->failedFiles;
      KQLog::LogWarning("Failed To Save Data to: " + video->GetLocalSavePath());
    }
  });
}

void VideoDecorator::VideoErrorEncountered() {
  KQLog::LogWarning("Video file error seen by decorator");
  // The file has to go before FetchFile is called, which returns at once while it exists. The
  // count is raised first as well, because FetchFile compares it with the limit.
  if (The<DataFolders>().own.Exists(FileName())) {
    KQLog::LogWarning("Deleting Video File!");
    if (The<DataFolders>().own.Delete(FileName())) KQLog::LogWarning("Deleting Video File success!!");
  }
  ++failedFiles;
  FetchFile();
}

TextDecorator::TextDecorator(const Json& json)
    : Decorator(json),
      fontColor(json["FontColor"].HasValue() ? Util::HexToColor(json["FontColor"].Text()) : Color::White()),
      textJustify(As(json["TextJustify"], TextAnchor::Center)),
      font(As(json["Font"], UIFont::Body)),
      text(json["Text"].Text()) {}

// A click without an "Action" becomes NO_OP. Its path follows the same rule as that of an asset,
// so Path_Android wins here too.
OnClickDecorator::OnClickDecorator(const Json& json)
    : Decorator(json),
      action(As(json["Action"], DataDrivenClickType::NO_OP)),
      path(ReadPath(json)),
      data(json["Data"].Text()) {}

// Goes depth first, a button's own action before those nested in it: a click A, then a button with
// action B that holds a click C, gives A, B, C.
std::vector<std::shared_ptr<const OnClickDecorator>> ClicksIn(const Decorators& decorators) {
  std::vector<std::shared_ptr<const OnClickDecorator>> clicks;
  for (const auto& decorator : decorators) {
    if (const auto click = std::dynamic_pointer_cast<const OnClickDecorator>(decorator))
      clicks.push_back(click);
    const auto button = std::dynamic_pointer_cast<const ButtonDecorator>(decorator);
    if (!button) continue;
    if (button->onClickAction) clicks.push_back(button->onClickAction);
    std::ranges::copy(ClicksIn(button->buttonDecorators), std::back_inserter(clicks));
  }
  return clicks;
}

ButtonDecorator::ButtonDecorator(const Json& json)
    : Decorator(json),
      buttonText(json["ButtonText"].Text()),
      buttonSize(EngineJsonParsingExtensions::GetVector2(json, "ButtonSize", {500, 100})),
      colliderSize(EngineJsonParsingExtensions::GetVector2(json, "ColliderSize", {})),
      buttonDecorators(ReadDecorators(json["Decorators"])) {
  const Json& click = json["OnClickAction"];
  // The action stays null without a value, so readers must check it, as ClicksIn does.
  if (!click.HasValue()) return;
  onClickAction = std::make_shared<OnClickDecorator>(click);
  // Set whatever the JSON says, since an action under this key need not name its type.
  onClickAction->type = "OnClick";
}

// Nested buttons answer through the same virtual call, so bundles are gathered at any depth. One
// that two children share is listed twice.
std::vector<std::string> ButtonDecorator::GetAssetBundlePaths() const {
  std::vector<std::string> needed;
  for (const auto& child : buttonDecorators) {
    for (const std::string& bundle : child->GetAssetBundlePaths()) needed.push_back(bundle);
  }
  return needed;
}

SnipeDecorator::SnipeDecorator(const Json& json)
    : Decorator(json),
      snipeType(As(json["SnipeType"], SnipeDecoratorType::TextSnipe)),
      text(json["Text"].Text()) {}

ViewAttributionDecorator::ViewAttributionDecorator(const Json& json)
    : Decorator(json), path(ReadPath(json)) {}

}  // namespace Velmora
