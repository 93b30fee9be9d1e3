/*
 * Checks how configuration files and images are fetched over a scripted server, and how picture
 * bytes are decoded. Both fixtures put a handler into http.answer, start a task on a singleton and
 * let frames or seconds pass before they read the task's value, http.sent and the log. The
 * handlers read the fixture's members at each request, so changing answer or answers affects
 * requests still to come. The JPEG test needs no world: it encodes its own pictures in memory and
 * decodes them again.
 */
#include <SDL2/SDL_image.h>
#include <gmock/gmock.h>

#include "engine/assets/PictureFile.h"
#include "game/assets/RemoteLoadManager.h"
#include "game/assets/WWWImageGet.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct RemoteLoadManagerTest : TestWorld {
  using File = TaskResult<std::optional<std::string>>;
  Ref<RemoteLoadManager> files = RemoteLoadManager::GetInstance();
  std::string answer = "<one/>";

  RemoteLoadManagerTest() {
    http.answer = [this](const HttpRequest&) { return ScriptedHttp::Success(answer); };
  }
  void ReceiveManifest() {
    AssetManifest manifest;
    manifest.rootUrl = "https://cdn.example/";
    manifest.configs["EN"] = {.route = "texts/", .file = "en.xml"};
    manifest.configs["evil"] = {.route = "../", .file = "en.xml"};
    files->UpdateAssetManifestFromCdn(manifest);
  }
  // Asks for what is there or on its way, but starts no load itself. The task has to end within
  // four frames, so an answer that takes longer fails here.
  std::optional<std::string> Get(const std::string& key) {
    const File file = files->StartTask(files->getLoadedAsset(key));
    Frames(4);
    EXPECT_FALSE(file.IsRunning());
    return file.Value();
  }
};

TEST_F(RemoteLoadManagerTest, AFileIsFetchedOnceAtATimeAndAReloadReplacesIt) {
  EXPECT_FALSE(Get("EN"));
  files->LoadAsset("EN");
  files->LoadAsset("EN");
  // The loads are held back rather than dropped: after the manifest comes, the two calls for "EN"
  // lead to a single request.
  Seconds(5);
  EXPECT_THAT(http.sent, IsEmpty());
  ReceiveManifest();
  EXPECT_EQ(Get("EN"), "<one/>");
  ASSERT_EQ(http.sent.size(), 1);
  EXPECT_EQ(http.sent[0].url, "https://cdn.example/texts/en.xml");
  answer = "<two/>";
  // The text already loaded is kept, so the server's new answer shows only after another
  // LoadAsset.
  EXPECT_EQ(Get("EN"), "<one/>");
  files->LoadAsset("EN");
  EXPECT_EQ(Get("EN"), "<two/>");
}

TEST_F(RemoteLoadManagerTest, WhatCantBeHadIsLoggedAndNobodyWaitsForIt) {
  files->LoadAsset("EN");
  // After a minute without a manifest the load must no longer hold up whoever asks for the file.
  Seconds(61);
  EXPECT_FALSE(Get("EN"));
  ReceiveManifest();
  http.answer = [](const HttpRequest&) { return ScriptedHttp::Status(404); };
  for (const char* key : {"EN", "DE", "evil"}) {
    files->LoadAsset(key);
    EXPECT_FALSE(Get(key)) << key;
    EXPECT_THAT(log.back(), HasSubstr(std::string("Could not load file: ") + key));
  }
  // Three keys but one request: "EN" is answered with 404, while "DE", which the manifest lacks,
  // and "evil" fail before anything is sent.
  EXPECT_EQ(http.sent.size(), 1);
}

struct WWWImageGetTest : TestWorld {
  using Image = TaskResult<std::shared_ptr<Texture>>;
  Ref<WWWImageGet> images = WWWImageGet::GetInstance();
  bool answers = true;

  WWWImageGetTest() {
    // An empty optional leaves the request open, which keeps the queue busy for as long as answers
    // is false. The cases go by the end of the whole address, query included. The "html" case
    // claims to be a PNG, so only decoding can tell that it is none.
    http.answer = [this](const HttpRequest& request) -> std::optional<HttpAnswer> {
      if (!answers) return {};
      if (request.url.ends_with("html")) return ScriptedHttp::Success("<html/>", "image/png");
      if (request.url.ends_with("gone")) return ScriptedHttp::Status(404);
      return ScriptedHttp::Success(WritePng({1, 1, {10, 20, 30, 255}}), "image/png");
    };
  }
  // Lets no frame pass, so several requests can be queued before the first one is handled.
  Image Ask(const std::string& url, bool ofThisPage = false) {
    return images->StartTask(images->GetDataForImageURL(url, ofThisPage));
  }
};

TEST_F(WWWImageGetTest, ImagesComeOneByOneAndEachOnlyOnce) {
  answers = false;
  const Image first = Ask("https://a.example/1"), again = Ask("https://a.example/1"),
              second = Ask("https://a.example/2"), cancelled = Ask("https://a.example/3");
  Frames(3);
  EXPECT_EQ(http.sent.size(), 1);
  // Cancelled while still queued behind the first, so it is never sent: the final count of 2
  // covers addresses 1 and 2 only.
  images->CancelRequestForImageURL("https://a.example/3");
  answers = true;
  Frames(10);
  ASSERT_TRUE(first.Value() && second.Value());
  EXPECT_EQ(first.Value()->picture.pixels[0], 10);
  // Compares pointers: both callers share one texture. The next line reads the value without a
  // frame in between, so a loaded image is there at once.
  EXPECT_EQ(first.Value(), again.Value());
  EXPECT_EQ(Ask("https://a.example/1").Value(), first.Value());
  EXPECT_FALSE(cancelled.IsRunning() || cancelled.Value());
  EXPECT_EQ(http.sent.size(), 2);
}

TEST_F(WWWImageGetTest, FailuresAreToldWithoutSecretsAndTriedAgain) {
  for (const char* url : {"https://a.example/gone", "https://a.example/html"}) {
    // The second round shows that a failure is not remembered: two addresses asked twice make 4
    // requests.
    for (int i = 0; i < 2; i++) {
      const Image image = Ask(url);
      Frames(5);
      EXPECT_FALSE(image.IsRunning() || image.Value());
    }
  }
  EXPECT_EQ(http.sent.size(), 4);
  // The query ends in "gone", so this gets the 404 too, and the logged address must stop before
  // the query.
  Ask("https://a.example/me?token=secret&end=gone");
  Frames(5);
  EXPECT_THAT(log.back(), testing::AllOf(HasSubstr("a.example/me"), testing::Not(HasSubstr("secret"))));
}

TEST_F(WWWImageGetTest, WithoutNetworkRequestsWaitUntilThereIsOne) {
  http.reach = Reachability::None;
  const Image image = Ask("https://a.example/1");
  Seconds(100);
  EXPECT_THAT(http.sent, IsEmpty());
  // Exactly one line for the whole 100 seconds, however often the network is looked at meanwhile.
  EXPECT_THAT(log, ElementsAre(HasSubstr("Unable to reach the internet")));
  http.reach = Reachability::Carrier;
  Seconds(2);
  EXPECT_TRUE(image.Value());
}

TEST_F(WWWImageGetTest, HalfOfTheImagesGoWhenThereAreTooMany) {
  const auto url = [](std::size_t i) { return "https://a.example/" + std::to_string(i); };
  // Counts up to and including the limit, so one image more than fits is asked for. In the second
  // round images still held cost no request, and the count is of those fetched again.
  for (std::size_t i = 0; i <= WWWImageGet::ENTRY_LIMIT; i++) Ask(url(i));
  Seconds(10);
  http.sent.clear();
  for (std::size_t i = 0; i <= WWWImageGet::ENTRY_LIMIT; i++) Ask(url(i));
  Seconds(10);
  EXPECT_EQ(http.sent.size(), 64);
}

TEST_F(WWWImageGetTest, ThePagesOwnImagesGoWithIt) {
  Ask("https://a.example/reward", true);
  Ask("https://a.example/player");
  Frames(10);
  images->ClearViewDependentImages();
  // Both images had been loaded, so from here a request means that the image was dropped.
  http.sent.clear();
  Ask("https://a.example/reward");
  Ask("https://a.example/player");
  Frames(5);
  ASSERT_EQ(http.sent.size(), 1);
  EXPECT_EQ(http.sent[0].url, "https://a.example/reward");
}

TEST(PictureFileTest, JpegsAreReadUnlessTheyAreTooLarge) {
  const auto jpeg = [](int width, int height) {
    // SDL writes into this fixed megabyte and cannot enlarge it. The file position afterwards is
    // the length of the JPEG, to which the string is cut; the 0 passed to IMG_SaveJPG_RW keeps the
    // file open for that.
    std::string bytes(1 << 20, '\0');
    SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_FillRect(surface, nullptr, SDL_MapRGB(surface->format, 200, 100, 50));
    SDL_RWops* const file = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    EXPECT_EQ(IMG_SaveJPG_RW(surface, file, 0, 95), 0);
    bytes.resize(std::size_t(SDL_RWtell(file)));
    SDL_RWclose(file);
    SDL_FreeSurface(surface);
    return bytes;
  };
  const std::string bytes = jpeg(33, 17);
  const std::optional<Picture> picture = ReadPicture(bytes);
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->width, 33);
  EXPECT_EQ(picture->height, 17);
  // JPEG is lossy, hence the tolerance of 4. It has no alpha either, so that must be filled in as
  // 255.
  EXPECT_NEAR(picture->pixels[0], 200, 4);
  EXPECT_EQ(picture->pixels[3], 255);
  EXPECT_FALSE(ReadPicture(jpeg(MAX_PICTURE_SIDE + 1, 1)));
  // Beginnings of 0 to 199 bytes stand for broken downloads; they must give no picture rather than
  // a partial one.
  for (std::size_t length = 0; length < 200; length++) EXPECT_FALSE(ReadPicture(bytes.substr(0, length)));
}

}  // namespace
}  // namespace Velmora
