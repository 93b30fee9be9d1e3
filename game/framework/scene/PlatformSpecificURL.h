#pragma once
#include <string>

#include "engine/scene/Component.h"

namespace Velmora {

/// A link with an address for each store, for buttons to open. No template uses it yet.
class PlatformSpecificURL : public Component {
 public:
  static void Describe(ClassTable& table);

  std::string IOSURL, googleURL, amazonURL, editorURL, webGLURL;

  /// This is the game of the Google store.
  const std::string& getURL() const { return googleURL; }
  void LaunchURL();
};

}  // namespace Velmora
