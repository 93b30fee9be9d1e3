#pragma once
#include <string_view>

#include "engine/device/DeviceFacts.h"
#include "engine/world/World.h"

namespace Velmora::Orvane {

/// The version of the library that the binding is written for.
struct OrvaneSdkVersion {
  static constexpr std::string_view Build = "1.1.532";
};

/// What the binding is built for, and whether an editor runs it.
struct EnvironmentUtilities {
  static bool IsPlatformEditor() { return The<DeviceFacts>().RunsInEditor(); }
  static bool IsPlatformAndroid() { return true; }
  static bool IsPlatformIOS() { return false; }
  static bool IsPlatformWebGL() { return false; }
};

/// Questions about the platform that are made of the simple ones.
struct Utilities : EnvironmentUtilities {
  static bool IsPlatformEditorOrAndroid() { return IsPlatformEditor() || IsPlatformAndroid(); }
  static bool IsPlatformEditorOrIOS() { return IsPlatformEditor() || IsPlatformIOS(); }
  static bool IsPlatformEditorOrWebGL() { return IsPlatformEditor() || IsPlatformWebGL(); }
  static bool IsPlatformEditorAndAndroid() { return IsPlatformEditor() && IsPlatformAndroid(); }
  static bool IsPlatformEditorAndIOS() { return IsPlatformEditor() && IsPlatformIOS(); }
  static bool IsPlatformEditorAndWebGL() { return IsPlatformEditor() && IsPlatformWebGL(); }
};

/// Checks texts before they go to the library.
struct StringUtilities {
  static bool IsValidEmail(std::string_view email);
};

}  // namespace Velmora::Orvane
