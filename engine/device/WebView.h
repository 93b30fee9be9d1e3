#pragma once
#include <functional>
#include <memory>
#include <string>

namespace Velmora {

/// A page that lies over the game, until it is let go.
class WebPage {
 public:
  virtual ~WebPage() = default;
};

/// The device's own view for web pages. It checks certificates and lets no page reach this device's files.
/// This one has no view, and leaves pages to the system's browser.
class WebView {
 public:
  enum class Notice { Message, Error, HttpError, Started, Loaded, Hooked };
  /// Called on the main thread, in a later frame, for as long as the page is held.
  using Listener = std::function<void(Notice, const std::string& text)>;

  virtual ~WebView() = default;
  /// It fills the screen but for so many pixels at the top. None when nothing lies over the game.
  virtual std::unique_ptr<WebPage> Open(const std::string& address, int topMargin, Listener listener);
};

}  // namespace Velmora
