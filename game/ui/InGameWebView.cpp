/*
 * Shows a web page over the game for as long as its object lives. Start turns Url into an address,
 * either on the web or of a shipped page copied to the application's own folder, and opens it. The
 * page's notices come back through Hear. The button, a page's "close" message and a failed opening
 * all end in destroying the object, which lets go of the page.
 */
#include "game/ui/InGameWebView.h"

#include "engine/scene/ClassTable.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "engine/value/Url.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/ui/buttons/BaseButton.h"

namespace Velmora {

namespace {

/// Room for the button, in pixels.
constexpr int TOP_MARGIN = 100;
/// By `WebView::Notice`.
constexpr const char* NOTICES[] = {"CallFromJS",    "CallOnError",  "CallOnHttpError",
                                   "CallOnStarted", "CallOnLoaded", "CallOnHooked"};

// Wants exactly one dot with a word on each side: "help.html" passes, while "a.b.html" and
// "../help.html" fail. As slashes are refused, the name can't lead to another folder when it is
// read and written.
bool IsPlainPageName(std::string_view name) {
  const auto isWord = [](std::string_view word) {
    return !word.empty() &&
           std::ranges::all_of(word, [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
  };
  const std::size_t dot = name.find('.');
  return dot != name.npos && isWord(name.substr(0, dot)) && isWord(name.substr(dot + 1));
}

/// Copies it to where a web view can read it, and answers the copy's address.
std::optional<std::string> CopyShippedPage(const std::string& name) {
  if (!IsPlainPageName(name)) return {};
  const DataFolders& folders = The<DataFolders>();
  // For "help.html" these are help.jpg, help.js and help.html. All three must be read and written,
  // or there is no address.
  for (const char* ending : {".jpg", ".js", ".html"}) {
    const std::string file = Replace(name, ".html", ending);
    const std::optional<std::string> bytes = folders.shipped.Read(file);
    if (!bytes || !folders.own.Write(file, *bytes)) return {};
  }
  return "file://" + Replace(folders.own.PathOf(name)->string(), " ", "%20");
}

std::optional<std::string> AddressOf(const std::string& url) {
  const std::string escaped = Replace(url, " ", "%20");
  const std::optional<UrlParts> parts = UrlParts::Parse(escaped);
  if (!parts || (parts->scheme != "https" && parts->scheme != "http")) return CopyShippedPage(url);
  // A server with a port of its own speaks only what its address says.
  const bool canBeSecure =
      parts->scheme == "http" && escaped.find(fmt::format(":{}", parts->port)) == escaped.npos;
  // Keeps all from the first colon on, so only the scheme changes. An http address that names port
  // 8080 stays as it is.
  return canBeSecure ? "https" + escaped.substr(escaped.find(':')) : escaped;
}

}  // namespace

void InGameWebView::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&InGameWebView::Url, &InGameWebView::CloseButton>();
  table.Operations<&InGameWebView::SetUrl>();
}

void InGameWebView::Awake() {
  Component::Awake();
  if (CloseButton) CloseButton->OnPressed.Subscribe(*this, [this] { Destroy(Object()); });
}

void InGameWebView::Start() {
  Component::Start();
  // Url is read only here, so SetUrl has no effect later. When it is empty the object stays,
  // without a page.
  if (Url.empty()) return;
  if (const std::optional<std::string> address = AddressOf(Url)) {
    page = The<WebView>().Open(*address, TOP_MARGIN, [this](WebView::Notice notice, const std::string& text) {
      Hear(notice, text);
    });
  } else {
    KQLog::LogWarning("Neither a web address nor a shipped page: " + Url);
  }
  if (!page) Destroy(Object());
}

void InGameWebView::Hear(WebView::Notice notice, const std::string& text) {
  using enum WebView::Notice;
  // The notice's number is the index, so NOTICES must keep the order of the enum. Long messages
  // are cut to 200 characters for the log.
  const std::string line = fmt::format("{}[{}]", NOTICES[int(notice)], text.substr(0, 200));
  // An error is only logged; the page stays open until it is closed.
  if (notice == Error || notice == HttpError) return KQLog::LogError(line);
  KQLog::Log(line);
  if (notice == Message && text == "close") Destroy(Object());
}

}  // namespace Velmora
