#pragma once
#include <functional>
#include <string>

namespace Velmora {

/// Opens web pages outside the game or, when that is wanted, in a page of the game.
struct NativeBridge {
  static void OpenUrl(const std::string& url, bool forceWebView = false);
};

/// Whoever has the page for it puts its function here; until then the system's browser does.
struct WebView {
  std::function<void(const std::string& url)> open;
};

}  // namespace Velmora
