#include "engine/device/Browser.h"
#include "engine/device/WebView.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "game/platform/NativeBridge.h"
#include "tests/support/GameTest.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {

namespace {

/// A device that has a view of its own.
struct PhoneWebView : WebView {
  struct Page : WebPage {
    explicit Page(std::string& shown) : shown(shown) {}
    // Closing is seen only through this destructor. The string belongs to the test and must
    // outlive the page.
    ~Page() override { shown.clear(); }
    std::string& shown;
  };
  std::string& shown;
  Listener tell;

  explicit PhoneWebView(std::string& shown) : shown(shown) {}
  std::unique_ptr<WebPage> Open(const std::string& address, int topMargin, Listener listener) override {
    // The listener is kept so that a test can speak in the page's name.
    shown = address, tell = listener;
    return std::make_unique<Page>(shown);
  }
};

struct InGameWebViewTest : GameTest {
  std::string shown;

  void SetUp() override { Start(); }
  void UsePhone() { World::Get().Provide<WebView>(std::make_unique<PhoneWebView>(shown)); }
  void Open(const std::string& url) {
    NativeBridge::OpenUrl(url, true);
    Frames(3);
  }
};

TEST_F(InGameWebViewTest, WithoutAViewTheBrowserShowsThePage) {
  Open("https://example.org/the rules");
  EXPECT_EQ(static_cast<NoBrowser&>(The<Browser>()).opened,
            std::vector<std::string>{"https://example.org/the%20rules"});
  EXPECT_FALSE(Has("CloseWebView"));
}

TEST_F(InGameWebViewTest, APageComesSecurelyUnlessItsServerHasAPortOfItsOwn) {
  UsePhone();
  Open("http://example.org/rules");
  EXPECT_EQ(shown, "https://example.org/rules");
  // The first page is still open here. It must be destroyed before the new one is opened, or its
  // destructor would wipe the address just written.
  Open("http://localhost:8080/rules");
  EXPECT_EQ(shown, "http://localhost:8080/rules");
}

TEST_F(InGameWebViewTest, APageIsClosedByTheButtonOrByItself) {
  UsePhone();
  Open("https://example.org/");
  EXPECT_EQ(shown, "https://example.org/");
  Seconds(3);
  Tap("CloseWebView");
  Frames();
  EXPECT_EQ(shown, "");

  Open("https://example.org/");
  // A message alone does not close the page: "SetUrl" leaves it open and "close" ends it.
  for (const std::string message : {"SetUrl", "close"}) {
    static_cast<PhoneWebView&>(The<WebView>()).tell(WebView::Notice::Message, message);
    Frames();
    EXPECT_EQ(shown.empty(), message == "close");
  }
  EXPECT_FALSE(Has("CloseWebView"));
}

TEST_F(InGameWebViewTest, OnlyAShippedPageOfAPlainNameIsCopiedAndOpened) {
  ExpectError("nor a shipped page");
  UsePhone();
  const TemporaryFolder folder;
  DataFolders& folders = The<DataFolders>();
  folders = {DataFolder(folder / "shipped"), DataFolder(folder / "own")};
  // These files exist, so "../secret.html", "in/help.html" and "a.b.html" are refused for their
  // names and not because nothing is found. Each file holds its own ending as content, which later
  // tells that help.js came along with help.html.
  for (const std::string name : {"secret", "shipped/help", "shipped/in/help", "shipped/a.b"}) {
    for (const char* ending : {".jpg", ".js", ".html"}) DataFolder(folder.path).Write(name + ending, ending);
  }
  for (const char* url : {"../secret.html", "in/help.html", "a.b.html", "missing.html", "httpx://example.org",
                          "file:///etc/hosts", "javascript:alert(1)"}) {
    Open(url);
    EXPECT_EQ(shown, "") << url;
    EXPECT_FALSE(Has("CloseWebView")) << url;
  }
  Open("help.html");
  EXPECT_EQ(shown, "file://" + Replace((folder / "own/help.html").string(), " ", "%20"));
  EXPECT_EQ(folders.own.Read("help.js"), ".js");
}

}  // namespace

}  // namespace Velmora
