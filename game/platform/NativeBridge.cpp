/*
 * Shows a web page in a copy of the InGameWebView template, which gets its address by a SetUrl
 * message, or else in the browser. An empty address is only logged.
 */
#include "game/platform/NativeBridge.h"

#include "engine/device/Browser.h"
#include "engine/scene/Message.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void NativeBridge::OpenUrl(const std::string& url, bool forceWebView) {
  if (url.empty()) return KQLog::LogWarning("Fail to OpenUrl because url is empty.");
  // If no view comes of it, the browser is tried instead.
  if (const Ref<SceneObject> view =
          forceWebView ? Copy(The<TemplateLibrary>().Template("InGameWebView")) : nullptr) {
    return void(Send(view, "SetUrl", url));
  }
  if (!The<Browser>().Open(url)) KQLog::LogWarning("Fail to OpenUrl " + url);
}

}  // namespace Velmora
