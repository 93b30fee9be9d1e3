#include "game/platform/NativeBridge.h"

#include "engine/device/Browser.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void NativeBridge::OpenUrl(const std::string& url, bool forceWebView) {
  if (url.empty()) return KQLog::LogWarning("Fail to OpenUrl because url is empty.");
  if (forceWebView && The<WebView>().open) return The<WebView>().open(url);
  if (!The<Browser>().Open(url)) KQLog::LogWarning("Fail to OpenUrl " + url);
}

}  // namespace Velmora
