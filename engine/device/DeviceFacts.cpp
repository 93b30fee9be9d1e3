/*
 * Gathers what the game is told about its device and graphics. Hardware and system texts come from
 * the machine itself, while platform, kind, orientation and density come from a table row chosen
 * by an environment variable. The two can therefore disagree: a device presented as Android still
 * reports the real operating system's name.
 */
#include "engine/device/DeviceFacts.h"

#include <GLES2/gl2.h>
#include <cstdlib>
#include <fstream>
#include <random>
#include <sys/utsname.h>
#include <thread>
#include <unistd.h>

#include "engine/storage/DataFolder.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

struct Presented {
  std::string_view name;
  Platform platform;
  DeviceKind kind;
  Orientation orientation;
  float dotsPerInch;
  const char* model;  // none: the machine's own
};
// The first row is also the fallback for a name that no row bears, so its place matters.
constexpr Presented DEVICES[] = {
    {"phone", Platform::Android, DeviceKind::Handheld, Orientation::Portrait, 400, nullptr},
    {"tablet", Platform::Android, DeviceKind::Handheld, Orientation::Landscape, 160, nullptr},
    {"iphone", Platform::Ios, DeviceKind::Handheld, Orientation::Portrait, 400, "iPhone"},
    {"ipad", Platform::Ios, DeviceKind::Handheld, Orientation::Portrait, 160, "iPad"},
    {"windows", Platform::Windows, DeviceKind::Desktop, Orientation::Landscape, 96, nullptr},
    {"web", Platform::WebGL, DeviceKind::Desktop, Orientation::Landscape, 96, nullptr},
    {"editor", Platform::Editor, DeviceKind::Desktop, Orientation::Landscape, 96, nullptr},
};

const Presented& PresentedDevice() {
  const char* wanted = std::getenv("VELMORA_DEVICE");
  const auto found = std::ranges::find(DEVICES, std::string_view(wanted ? wanted : ""), &Presented::name);
  return found == std::end(DEVICES) ? DEVICES[0] : *found;
}

// The value behind "key" and a separator in one of the system's lists of facts.
std::string Fact(const char* file, std::string_view key, std::string_view otherwise) {
  // A file that can't be opened yields no lines, and so the fallback. PRETTY_NAME="My Linux" gives
  // My Linux: separators are skipped in front, quotes and spaces cut behind. A matching line
  // without a value is passed over.
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) {
    if (!line.starts_with(key)) continue;
    const std::size_t first = line.find_first_not_of("\t :=\"", key.size());
    if (first != std::string::npos) return line.substr(first, line.find_last_not_of("\" ") - first + 1);
  }
  return std::string(otherwise);
}

std::string UniqueId(const DataFolder& folder) {
  constexpr const char* FILE_NAME = "device_id";
  constexpr std::size_t LENGTH = 32;
  // A stored id of any other length is replaced by a fresh one of 32 hexadecimal digits, 128
  // random bits. If storing fails, the fresh id still serves this run.
  if (auto known = folder.Read(FILE_NAME, LENGTH); known && known->size() == LENGTH) return *known;
  std::random_device random;
  std::string fresh;
  while (fresh.size() < LENGTH) fresh += "0123456789abcdef"[random() & 15];
  if (!folder.Write(FILE_NAME, fresh))
    LogError("The device's id can't be stored: the next start takes it for another device");
  return fresh;
}

std::string ContextText(GLenum which) {
  // OpenGL answers null when it can't tell, which a std::string must not be built from.
  const auto* text = reinterpret_cast<const char*>(glGetString(which));
  return text ? text : "";
}

}  // namespace

DeviceFacts DeviceFacts::OfThisMachine(const DataFolder& folder) {
  const Presented& device = PresentedDevice();
  utsname system{};
  uname(&system);
  // Fields not set below, such as applicationVersion, safeArea and graphics, keep the defaults of
  // the struct.
  DeviceFacts facts;
  facts.name = system.nodename;
  facts.model = device.model ? device.model : Fact("/sys/class/dmi/id/product_name", "", "PC");
  facts.uniqueId = UniqueId(folder);
  facts.operatingSystem = Fact("/etc/os-release", "PRETTY_NAME", system.sysname);
  facts.processor = Fact("/proc/cpuinfo", "model name", system.machine);
  facts.processorCount = static_cast<int>(std::thread::hardware_concurrency());
  // Dividing in two steps keeps the product small: 2097152 pages of 4096 bytes give 2048 * 4096 /
  // 1024 = 8192.
  facts.memoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
  facts.platform = device.platform;
  facts.kind = device.kind;
  facts.naturalOrientation = device.orientation;
  facts.dotsPerInch = device.dotsPerInch;
#ifndef NDEBUG
  facts.isDebugBuild = true;
#endif
  return facts;
}

GraphicsFacts GraphicsFacts::OfThisContext() {
  // Needs a current context. The fields not set here keep their defaults, and a context that lists
  // no extensions counts as Restricted.
  GraphicsFacts facts;
  facts.name = ContextText(GL_RENDERER);
  facts.vendor = ContextText(GL_VENDOR);
  facts.memoryMegabytes = 0;
  if (ContextText(GL_EXTENSIONS).find("GL_OES_texture_npot") == std::string::npos)
    facts.nonPowerOfTwo = "Restricted";
  return facts;
}

}  // namespace Velmora
