/*
 * Passes the address to the browser and returns null either way; a refusal is only logged, and
 * `listener` goes uncalled.
 */
#include "engine/device/WebView.h"

#include "engine/device/Browser.h"
#include "engine/world/Log.h"
#include "engine/world/World.h"

namespace Velmora {

std::unique_ptr<WebPage> WebView::Open(const std::string& address, int topMargin, Listener listener) {
  if (!The<Browser>().Open(address)) LogWarning("The browser can't show " + address);
  return {};
}

}  // namespace Velmora
