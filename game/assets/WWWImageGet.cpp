/*
 * Fetches pictures by address and keeps them in `imageData`. `GetDataForImageURL` answers from
 * there if it can; otherwise it queues a request and waits until `coAnswerRequests`, a single task
 * that runs while the queue has entries, gives the answer. `coDownload` does the fetching and
 * decoding and touches neither queue nor cache.
 */
#include "game/assets/WWWImageGet.h"

#include "engine/assets/LoadQueue.h"
#include "engine/assets/PictureFile.h"
#include "engine/web/HttpClient.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr float TIME_LIMIT_SECONDS = 60;
/// From one look for a network to the next.
constexpr float OFFLINE_WAIT_SECONDS = 1;

/// The query of an address may hold somebody's token.
void LogFailure(std::string_view url, std::string_view why) {
  // Cuts at the first question mark: `p.png?t=1` is logged as `p.png`. Without one, the whole
  // address is logged.
  KQLog::LogWarning(
      std::string("No image from ").append(url.substr(0, url.find('?'))).append(": ").append(why));
}

}  // namespace

Task<std::shared_ptr<Texture>> WWWImageGet::GetDataForImageURL(std::string url, bool addToViewDependentList) {
  // Noted before the lookup, so that a picture which is already kept also goes with the page.
  if (addToViewDependentList) viewDependentList.insert(url);
  if (const auto known = imageData.find(url); known != imageData.end()) co_return known->second;
  Answer<std::shared_ptr<Texture>> answer;
  requestQueue.push_back({url, answer.Callback()});
  // A second task would take requests beside the first, and downloads would overlap.
  if (!answering.IsRunning()) answering = StartTask(coAnswerRequests());
  std::shared_ptr<Texture> texture = co_await answer;
  co_return texture;
}

FrameTask WWWImageGet::coAnswerRequests() {
  while (!requestQueue.empty()) {
    if (The<HttpClient>().Reach() == Reachability::None) {
      KQLog::LogWarning("WWWImageGet: Unable to reach the internet. Queueing transaction.");
      while (The<HttpClient>().Reach() == Reachability::None) co_await RealSeconds(OFFLINE_WAIT_SECONDS);
      // Back to the loop's condition, because the queue may have been emptied by cancelling during
      // the wait.
      continue;
    }
    // Taken out before the download, so from here on `CancelRequestForImageURL` no longer finds
    // it.
    const ImageRequest request = std::move(requestQueue.front());
    requestQueue.pop_front();
    // Looked up again, since an earlier request in the queue may have fetched the same address. A
    // failure isn't kept, so the next request tries anew.
    const auto known = imageData.find(request.url);
    std::shared_ptr<Texture> texture = known == imageData.end() ? nullptr : known->second;
    if (!texture) {
      texture = co_await coDownload(request.url);
      if (texture) Keep(request.url, texture);
    }
    request.give(texture);
  }
}

Task<std::shared_ptr<Texture>> WWWImageGet::coDownload(std::string url,
                                                       std::function<void(const std::string&)> failed) {
  if (!failed) failed = [url](const std::string& reason) { LogFailure(url, reason); };
  const HttpAnswer file = co_await The<HttpClient>().Fetch(
      {.url = url, .timeLimitSeconds = TIME_LIMIT_SECONDS, .sizeLimit = MAX_FETCHED_PICTURE_BYTES});
  if (!file) {
    failed(file.error);
    co_return nullptr;
  }
  // Shared between the job on the LoadQueue and this coroutine; it stays empty if `ReadPicture`
  // can't make a picture of the bytes.
  const auto picture = std::make_shared<std::optional<Picture>>();
  Answer<> read;
  The<LoadQueue>().Start([picture, file] { *picture = ReadPicture(file.body); }, read.Callback());
  co_await read;
  if (!*picture) {
    failed("what came is neither PNG nor JPEG, or too large");
    co_return nullptr;
  }
  const auto texture = std::make_shared<Texture>();
  texture->name = url;
  texture->picture = std::move(**picture);
  co_return texture;
}

void WWWImageGet::Keep(const std::string& url, std::shared_ptr<Texture> texture) {
  imageData[url] = std::move(texture);
  if (imageData.size() <= ENTRY_LIMIT) return;
  // With 129 entries, 129 / 2 = 64 go and 65 stay. The map is sorted by address, so those first in
  // that order go, whatever their age.
  imageData.erase(imageData.begin(), std::next(imageData.begin(), imageData.size() / 2));
}

void WWWImageGet::CancelRequestForImageURL(const std::string& url) {
  const auto request = std::find_if(requestQueue.begin(), requestQueue.end(),
                                    [&](const ImageRequest& each) { return each.url == url; });
  if (request != requestQueue.end()) requestQueue.erase(request);
}

void WWWImageGet::RemoveTexturesFromCache(const std::set<std::string>& urls) {
  for (const std::string& url : urls) {
    CancelRequestForImageURL(url);
    imageData.erase(url);
  }
}

void WWWImageGet::ClearViewDependentImages() {
  // The list is emptied first, and the removal works on the set taken out of it.
  RemoveTexturesFromCache(std::exchange(viewDependentList, {}));
}

}  // namespace Velmora
