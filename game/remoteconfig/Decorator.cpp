#include "game/remoteconfig/Decorator.h"

#include <fmt/format.h>

#include "engine/draw/Renderer.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/TextParsing.h"
#include "game/framework/text/Util.h"
#include "game/remoteconfig/ConfigReading.h"

namespace Velmora {
namespace {

template <class Kind>
std::shared_ptr<Decorator> Read(const Json& json) {
  return std::make_shared<Kind>(json);
}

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

/// The oldest videos go, so that one of so many bytes has room.
void MakeRoom(std::size_t bytes) {
  std::error_code ignored;
  const std::filesystem::path folder = The<DataFolders>().own.Root() / "videos";
  for (const auto& old : OldestBeyond(folder, VideoDecorator::MOST_BYTES - bytes))
    std::filesystem::remove(old, ignored);
}

/// A decorator lies so far before what it is placed on.
constexpr float LIFT = 0.01f;

std::string ReadPath(const Json& json) {
  return std::string(json[json["Path_Android"].HasValue() ? "Path_Android" : "Path"].Text());
}

AssetLoadInfo ReadAssetLoad(const Json& owner, std::string_view key) {
  const Json& json = owner[key];
  if (!json.Is(Json::Kind::Object)) throw JsonError(owner.Line(), "expected an object", std::string(key));
  const bool isWeb = ToLower(json["Type"].Text()).ends_with("webrequest");
  return {isWeb ? AssetLoaderType::WebRequest : ReadChoice(json["Type"], AssetLoaderType::AssetBundle),
          std::string(json["Bundle"].TextOnly()), ReadPath(json)};
}

DateTime ReadDeadline(const Json& json) {
  if (json.Is(Json::Kind::None)) return UtcNow();
  if (json.Text().empty()) return {};
  const std::optional<DateTime> time = DateTime::Parse(json.Text());
  return time ? time->ToUtc() : DateTime::Latest();
}

/// It has the three places, and no other braces.
bool IsTimerFormat(std::string format) {
  for (const std::string_view place : {"{0}", "{1}", "{2}"}) {
    if (!Contains(format, place)) return false;
    format = Replace(format, place, "");
  }
  return format.find_first_of("{}") == format.npos;
}

}  // namespace

DecoratorTransform::DecoratorTransform(const Json& json)
    : anchor(ReadChoice(json["Anchor"], DecoratorAnchor::Main)),
      anchorOffset(EngineJsonParsingExtensions::GetVector3(json, "AnchorOffset", {})),
      scale(EngineJsonParsingExtensions::GetVector3(json, "Scale", Vector3::One())),
      rotation(EngineJsonParsingExtensions::GetVector3(json, "Rotation", {})),
      orderInLayer(As<int>(json["OrderInLayer"])) {
  if (json["AnchorOffset"].HasValue()) anchorOffset.z -= LIFT;
  if (!json["SortingLayerName"].Text().empty()) sortingLayerName = json["SortingLayerName"].Text();
}

void DecoratorTransform::SetTransform(Ref<SceneObject> object) const {
  object->SetLocalPosition(anchorOffset);
  object->SetLocalScale(scale);
  object->SetLocalAngles(rotation);
  if (sortingLayerName == "Default" && orderInLayer == 0) return;
  const Ref<SortingGroup> group = object->GetOrAdd<SortingGroup>();
  group->sortingLayer = ReadChoice(Json(sortingLayerName), SortingLayer::Default, SortingLayer::Default);
  group->sortingOrder = orderInLayer;
}

std::string AssetLoadInfo::Url() const {
  if (type == AssetLoaderType::WebRequest) return path;
  std::vector<std::string> parts;
  for (const std::string_view part : Split(path, "/")) parts.push_back(EscapeUrl(part));
  return The<KeyValueStore>().GetText(CONTENT_ROOT_KEY) + Join(parts, "/");
}

Decorator::Decorator(const Json& json)
    : type(json["Type"].Text()), label(json["Label"].Text()), decoTransform(json) {
  for (const Json& trait : json["Traits"].Items()) traits.emplace_back(trait.Text());
}

Decorator::Decorator(std::string type, std::string label, std::vector<std::string> traits)
    : type(std::move(type)), label(std::move(label)), traits(std::move(traits)) {}

bool Decorator::HasTrait(std::string_view trait) const { return std::ranges::count(traits, trait) > 0; }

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

std::shared_ptr<Decorator> CreateDecoratorFromString(std::string_view decoratorName, const Json& json) {
  for (const auto& kind : KINDS) {
    if (kind.name == decoratorName) return kind.read(json);
  }
  return Read<Decorator>(json);
}

Decorators ReadDecorators(const Json& list) {
  if (list.HasValue() && !list.Is(Json::Kind::List)) Unexpected(list, "a list of decorators");
  Decorators decorators;
  for (const Json& entry : list.Items()) {
    if (!entry["Type"].HasValue()) Unexpected(entry, "a decorator with a Type");
    decorators.push_back(CreateDecoratorFromString(entry["Type"].Text(), entry));
  }
  return decorators;
}

AssetDecorator::AssetDecorator(const Json& json)
    : Decorator(json), assetLoad(ReadAssetLoad(json, "AssetLoad")) {}

AssetDecorator::AssetDecorator(std::string type, std::string label, std::vector<std::string> traits,
                               AssetLoadInfo source)
    : Decorator(std::move(type), std::move(label), std::move(traits)), assetLoad(std::move(source)) {}

std::vector<std::string> AssetDecorator::GetAssetBundlePaths() const {
  if (assetLoad.type != AssetLoaderType::AssetBundle) return {};
  return {assetLoad.bundle};
}

TimerDecorator::TimerDecorator(const Json& json)
    : AssetDecorator(json), deadline(ReadDeadline(json["Deadline"])) {
  const std::string format(json["TimerFormatString"].Text());
  if (IsTimerFormat(format)) timerFormatString = format;
}

VideoDecorator::VideoDecorator(const Json& json)
    : AssetDecorator(json), androidVideoFile(ReadAssetLoad(json, "AndroidVideoFile")) {
  if (json["iOSVideoFile"].HasValue()) iOSVideoFile = ReadAssetLoad(json, "iOSVideoFile");
}

std::vector<std::string> VideoDecorator::GetAssetBundlePaths() const {
  std::vector<std::string> needed = AssetDecorator::GetAssetBundlePaths();
  if (androidVideoFile.type == AssetLoaderType::AssetBundle) needed.push_back(androidVideoFile.bundle);
  return needed;
}

bool VideoDecorator::AreAssetsReady() const { return Decorator::AreAssetsReady() && IsFileSettled(); }

bool VideoDecorator::IsFileSettled() const {
  if (androidVideoFile.type != AssetLoaderType::LiteConfig) return true;
  return !isDownloadingFromCDN && (errorRetrievingVideo || The<DataFolders>().own.Exists(FileName()));
}

std::string VideoDecorator::GetLocalSavePath() const {
  return The<DataFolders>().own.PathOf(FileName()).value_or("").string();
}

void VideoDecorator::PrepareAssets() {
  Decorator::PrepareAssets();
  if (!errorRetrievingVideo) FetchFile();
}

void VideoDecorator::FetchFile() {
  if (androidVideoFile.type != AssetLoaderType::LiteConfig || isDownloadingFromCDN) return;
  if (The<DataFolders>().own.Exists(FileName())) return;
  if (failedFiles > MOST_RETRIES) return void(errorRetrievingVideo = true);
  if (GetLocalSavePath().empty()) {
    errorRetrievingVideo = true;
    return KQLog::LogError(fmt::format("A video can't be kept as \"{}\"", androidVideoFile.path));
  }
  isDownloadingFromCDN = true;
  const std::string url = androidVideoFile.Url();
  The<HttpClient>().Send({.url = url}, [video = shared_from_this(), url](const HttpAnswer& answer) {
    video->isDownloadingFromCDN = false;
    if (answer) {
      KQLog::LogWithFilter(
          KQLog::LogFilter::CONFIGURATION,
          fmt::format("Downloading Video file from {} is NOW complete!!!!!  Saving file to {}", url,
                      video->GetLocalSavePath()));
    }
    MakeRoom(answer.body.size());
    video->errorRetrievingVideo = !answer || !The<DataFolders>().own.Write(video->FileName(), answer.body);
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
      textJustify(ReadChoice(json["TextJustify"], TextAnchor::Center)),
      font(ReadChoice(json["Font"], UIFont::Body)),
      text(json["Text"].Text()) {}

OnClickDecorator::OnClickDecorator(const Json& json)
    : Decorator(json),
      action(ReadChoice(json["Action"], DataDrivenClickType::NO_OP, DataDrivenClickType::NO_OP)),
      path(ReadPath(json)),
      data(json["Data"].Text()) {}

ButtonDecorator::ButtonDecorator(const Json& json)
    : Decorator(json),
      buttonText(json["ButtonText"].Text()),
      buttonSize(EngineJsonParsingExtensions::GetVector2(json, "ButtonSize", {500, 100})),
      colliderSize(EngineJsonParsingExtensions::GetVector2(json, "ColliderSize", {})),
      buttonDecorators(ReadDecorators(json["Decorators"])) {
  const Json& click = json["OnClickAction"];
  if (!click.HasValue()) return;
  if (!click.Is(Json::Kind::Object)) Unexpected(click, "an object");
  onClickAction = std::make_shared<OnClickDecorator>(click);
  onClickAction->type = "OnClick";
}

std::vector<std::string> ButtonDecorator::GetAssetBundlePaths() const {
  std::vector<std::string> needed;
  for (const auto& child : buttonDecorators) {
    for (const std::string& bundle : child->GetAssetBundlePaths()) needed.push_back(bundle);
  }
  return needed;
}

SnipeDecorator::SnipeDecorator(const Json& json)
    : Decorator(json),
      snipeType(ReadChoice(json["SnipeType"], SnipeDecoratorType::TextSnipe)),
      text(json["Text"].Text()) {}

ViewAttributionDecorator::ViewAttributionDecorator(const Json& json)
    : Decorator(json), path(ReadPath(json)) {}

}  // namespace Velmora
