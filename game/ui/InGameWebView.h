#pragma once
#include "engine/device/WebView.h"
#include "engine/scene/SceneObject.h"

namespace Velmora {

class BaseButton;

/// A web page over the game, with a button that closes it. Where the device has no view for pages it hands
/// the page to the browser and goes.
class InGameWebView : public Component {
 public:
  static void Describe(ClassTable& table);

  /// Before it starts: a web address, which is opened by https unless it names a port, or the plain name of a
  /// page that is shipped with the application beside a picture and a script of that name.
  std::string Url;
  Ref<BaseButton> CloseButton;

  void SetUrl(std::string url) { Url = std::move(url); }

  void Awake() override;
  void Start() override;
  void OnDestroy() override { page = {}; }

 private:
  void Hear(WebView::Notice notice, const std::string& text);

  std::unique_ptr<WebPage> page;
};

}  // namespace Velmora
