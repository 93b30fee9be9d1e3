/*
 * Works out what the server is told of the device and puts it into request headers.
 * BuildDeviceProfile gathers the id, the advertising id, the platform and the store once;
 * DeviceProfile::AddHeaders then adds them to a request, together with the device type and system
 * name read at that moment. The device id is kept in KeyValueStore, while the advertising id lives
 * in memory and has to be set in each run. The Device methods judge the hardware from DeviceFacts
 * and the screen size.
 */
#include "game/net/requests/DeviceProfile.h"

#include <fmt/format.h>
#include <stdexcept>

#include "engine/device/DeviceFacts.h"
#include "engine/draw/gpu/Gpu.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/net/requests/Transaction.h"

namespace Velmora {
namespace {

constexpr std::string_view DEVICE_ID_KEY = "user_deviceid";
constexpr float TABLET_WIDTH_INCHES = 7;

struct PlatformRow {
  Platform platform;
  PlatformType type;
  StoreType store;
};
constexpr PlatformRow PLATFORMS[] = {
    {Platform::Android, PlatformType::Android, StoreType::GooglePlay},
    {Platform::Ios, PlatformType::Ios, StoreType::Apple},
    {Platform::Windows, PlatformType::FacebookDesktop, StoreType::Facebook},
    {Platform::WebGL, PlatformType::WebGL, StoreType::Facebook},
    {Platform::Editor, PlatformType::Engine, StoreType::None},
};

constexpr std::string_view KINDLE_FIRES[] = {
    "Amazon KFTHWA", "Amazon Kindle Fire", "Amazon KFTHWI", "Amazon KFSOWI", "Amazon KFOT",
    "Amazon KFTT",   "Amazon KFAPWI",      "Amazon KFAPWA", "Amazon KFJWI",  "Amazon KFJWA"};

// Each platform that the game runs on needs a row in PLATFORMS, because the result of the search
// is dereferenced as it is.
const PlatformRow& ThisPlatform() {
  return *std::ranges::find(PLATFORMS, The<DeviceFacts>().platform, &PlatformRow::platform);
}

// A type of its own, so that The can hold this one string for the whole program.
struct KnownAdvertisingId {
  std::string id;
};

}  // namespace

std::string AuthenticationUtils::GetDeviceId() {
  KeyValueStore& store = The<KeyValueStore>();
  std::string id = store.GetText(DEVICE_ID_KEY);
  // A stored id wins over everything, so the id stays the same even if the system later reports
  // another one.
  if (id.empty()) {
    id = The<DeviceFacts>().uniqueId;
    // The advertising id is the last resort. On a device without a unique id, SetAdvertisingID
    // must therefore have run before the first call, or the method throws.
    if (id.empty()) id = AdvertisingID();
    // An empty id may be stored here too, but it reads as missing, so the next call searches
    // again.
    store.SetText(DEVICE_ID_KEY, id);
    store.Save();
  }
  if (id.empty()) throw std::runtime_error("Failure getting device ID.");
  return id;
}

std::string AuthenticationUtils::AdvertisingID() { return The<KnownAdvertisingId>().id; }
void AuthenticationUtils::SetAdvertisingID(std::string id) { The<KnownAdvertisingId>().id = std::move(id); }
PlatformType AuthenticationUtils::ClientPlatform() { return ThisPlatform().type; }
StoreType AuthenticationUtils::StoreType() { return ThisPlatform().store; }

DeviceProfile AuthenticationUtils::BuildDeviceProfile(std::string clientVersion) {
  if (clientVersion.empty()) throw std::invalid_argument("clientVersion");
  // The order must follow the fields of DeviceProfile: the first three are all strings, so a swap
  // would still compile. The advertising id may be empty, but a missing device id throws.
  return {std::move(clientVersion), GetDeviceId(), AdvertisingID(), ClientPlatform(), StoreType()};
}

std::string AuthenticationUtils::GetAuthorizationHeaderValue(std::string_view userName,
                                                             std::string_view password) {
  // The Basic scheme: user a with password b becomes a:b and then YTpi. The user name must hold no
  // colon, since the first one marks where the password starts.
  return "Basic " + ToBase64(fmt::format("{}:{}", userName, password));
}

void DeviceProfile::AddHeaders(HttpHeaders& headers) const {
  // The device type is settled in order: FacebookDesktop gives Desktop, then a tablet gives
  // Tablet, and the rest give Phone. WebGL is no mobile platform, so it ends as Phone.
  const HttpHeaders facts = {
      {"X-Client-Version", clientVersion},
      {"X-Device-ID", deviceId},
      {"X-Device-Type", platformType == PlatformType::FacebookDesktop ? "Desktop"
                        : Device::IsRunningOnTablet()                 ? "Tablet"
                                                                      : "Phone"},
      {"X-Platform-Type", NameOf(platformType)},
      {"X-Store-Type", NameOf(storeType)},
      {"X-Device-Ad-ID", deviceAdId},
      {"X-Operating-System-Name", The<DeviceFacts>().operatingSystem},
  };
  headers = SupplementedBy(std::move(headers), facts);
}

bool Device::IsRunningOnMobileDevice() {
  const Platform platform = The<DeviceFacts>().platform;
  return platform == Platform::Ios || platform == Platform::Android;
}

bool Device::IsRunningOnIPad() {
  const DeviceFacts& facts = The<DeviceFacts>();
  // Lower case on both sides lets a model such as iPad13,4 match.
  return facts.platform == Platform::Ios && ToLower(facts.model).find("ipad") != std::string::npos;
}

bool Device::IsRunningOnKindleFire() {
  const DeviceFacts& facts = The<DeviceFacts>();
  // Unlike the iPad test this compares the whole model name, including case and the leading
  // maker's name.
  return facts.platform == Platform::Android &&
         std::ranges::find(KINDLE_FIRES, facts.model) != std::end(KINDLE_FIRES);
}

// Any one sign is enough, but only on a mobile platform. By size, 1600 pixels at 200 dots per inch
// are 8 inches and make a tablet; 1400 pixels are exactly 7 and don't.
bool Device::IsRunningOnTablet() {
  if (!IsRunningOnMobileDevice()) return false;
  const DeviceFacts& facts = The<DeviceFacts>();
  return IsRunningOnIPad() || IsRunningOnKindleFire() || facts.naturalOrientation == Orientation::Landscape ||
         The<Gpu>().Size().x / facts.dotsPerInch > TABLET_WIDTH_INCHES;
}

bool Device::IsAndroidVersion4_1_orLower() {
  const DeviceFacts& facts = The<DeviceFacts>();
  if (facts.platform != Platform::Android) return false;
  int major = 0, minor = 0;  // later versions name no minor one
  // The pattern skips the text before the first digit, which must be at least one character.
  // "Android OS 4.4.2" gives 4 and 4, which is later than 4.1; "Android OS 10" fills only the
  // major number and compares as 10.0. Skipped text isn't counted, so a result above zero means
  // that a major number was read.
  if (std::sscanf(facts.operatingSystem.c_str(), "%*[^0-9]%4d.%4d", &major, &minor) > 0)
    return std::pair(major, minor) <= std::pair(4, 1);
  KQLog::LogError("Trying to Parse Android version number, received Exception no number in " +
                  facts.operatingSystem);
  return false;
}

void Device::PrintDeviceInfo() {
  // Leaves early so that the long text isn't put together when nobody would see it.
  if (!KQLog::IsFilterActive(KQLog::LogFilter::AUTHENTICATION)) return;
  const DeviceFacts& facts = The<DeviceFacts>();
  const GraphicsFacts& graphics = facts.graphics;
  const std::pair<const char*, std::string> lines[] = {
      {"deviceModel", facts.model},
      {"deviceType", NameOf(facts.kind)},
      {"deviceUniqueIdentifier", facts.uniqueId},
      {"graphicsDeviceID", std::to_string(graphics.id)},
      {"graphicsDeviceName", graphics.name},
      {"graphicsDeviceVendor", graphics.vendor},
      {"graphicsDeviceVendorID", std::to_string(graphics.vendorId)},
      {"graphicsMemorySize", std::to_string(graphics.memoryMegabytes)},
      {"graphicsShaderLevel", std::to_string(graphics.shaderLevel)},
      {"npotSupport", graphics.nonPowerOfTwo},
      {"operatingSystem", facts.operatingSystem},
      {"processorCount", std::to_string(facts.processorCount)},
      {"processorType", facts.processor},
      {"supportedRenderTargetCount", std::to_string(graphics.renderTargetCount)},
      {"supports3DTextures", FlagText(graphics.textures3D)},
      {"supportsAccelerometer", FlagText(facts.accelerometer)},
      {"supportsComputeShaders", FlagText(graphics.computeShaders)},
      {"supportsGyroscope", FlagText(facts.gyroscope)},
      {"supportsInstancing", FlagText(graphics.instancing)},
      {"supportsLocationService", FlagText(facts.location)},
      {"supportsShadows", FlagText(graphics.shadows)},
      {"supportsVibration", FlagText(facts.vibration)},
      {"systemMemorySize", std::to_string(facts.memoryMegabytes)},
  };
  std::string text = "DeviceInfo:\n-----------";
  // Each fact takes a line of its own, such as processorCount[8], within a single log entry.
  for (const auto& [name, value] : lines) text += fmt::format("\n   {}[{}]", name, value);
  KQLog::LogWithFilter(KQLog::LogFilter::AUTHENTICATION, text);
}

}  // namespace Velmora
