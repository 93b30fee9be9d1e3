#pragma once
#include <string>

namespace Velmora {

/// Opens web pages outside the game or, when that is wanted, in a page of the game.
struct NativeBridge {
  static void OpenUrl(const std::string& url, bool forceWebView = false);
};

}  // namespace Velmora
