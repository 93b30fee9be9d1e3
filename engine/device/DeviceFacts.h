#pragma once
#include <string>

#include "engine/value/NamedEnum.h"

namespace Velmora {

class DataFolder;

/// The system that the game takes itself to run on. It decides on texts, store and log-ins.
NAMED_ENUM(Platform, Android, Ios, Windows, WebGL, Editor);
NAMED_ENUM(DeviceKind, Unknown, Handheld, Console, Desktop);
enum class Orientation { Portrait, Landscape };

/// What the picture is drawn with.
struct GraphicsFacts {
  std::string name = "Test graphics";
  std::string vendor = "Velmora";
  int id = 0;
  int vendorId = 0;
  int memoryMegabytes = 1024;
  int shaderLevel = 30;
  int renderTargetCount = 1;
  std::string nonPowerOfTwo = "Full";  // Full, Restricted or None
  bool textures3D = false;
  bool computeShaders = false;
  bool instancing = false;
  bool shadows = false;

  /// Of the graphics context that is current.
  static GraphicsFacts OfThisContext();
};

/// Distances in pixels from the window's edges to what no camera or round corner hides.
struct SafeArea {
  int left = 0, bottom = 0, right = 0, top = 0;
};

/// What is known of the device and the application on it. A fresh one is the phone that tests run on.
struct DeviceFacts {
  std::string name = "Test phone";
  std::string model = "Velmora Phone";
  std::string uniqueId = "00000000000000000000000000000001";
  std::string operatingSystem = "Android OS 14 / API-34";
  std::string processor = "Test processor";
  int processorCount = 4;
  int memoryMegabytes = 4096;

  Platform platform = Platform::Android;
  DeviceKind kind = DeviceKind::Handheld;
  bool isDebugBuild = false;

  std::string applicationVersion = "1.0.0";
  int buildNumber = 1;

  Orientation naturalOrientation = Orientation::Portrait;
  float dotsPerInch = 400;
  SafeArea safeArea;
  bool accelerometer = false;
  bool gyroscope = false;
  bool location = false;
  bool vibration = false;

  GraphicsFacts graphics;

  bool RunsInEditor() const { return platform == Platform::Editor; }

  /// This machine, presented as an Android phone or as what the variable VELMORA_DEVICE names: "tablet",
  /// "iphone", "ipad", "windows", "web" or "editor". The unique id lies in a file of its own in `folder`,
  /// so that a wipe of the settings leaves it.
  static DeviceFacts OfThisMachine(const DataFolder& folder);
};

}  // namespace Velmora
