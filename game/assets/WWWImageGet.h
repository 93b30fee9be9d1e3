#pragma once
#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/tasks/Answer.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Texture;

/// Pictures from all over the web: rewards, friends, the player. They are fetched one after the other, and
/// wait while there is no network.
class WWWImageGet : public Manager {
 public:
  /// How many are kept; one more, and half of them go.
  static constexpr std::size_t ENTRY_LIMIT = 128;

  static Ref<WWWImageGet> GetInstance() { return Manager::GetInstance<WWWImageGet>(); }

  /// None when it can't be had; the log says why. One that belongs to the current page goes with
  /// `ClearViewDependentImages`.
  Task<std::shared_ptr<Texture>> GetDataForImageURL(std::string url, bool addToViewDependentList = false);
  /// Whoever waits for the picture gets none, unless it is on its way.
  void CancelRequestForImageURL(const std::string& url);

  /// At once, beside the queue; it isn't kept. `failed` is told the reason, in place of the log.
  static Task<std::shared_ptr<Texture>> coDownload(std::string url,
                                                   std::function<void(const std::string&)> failed = {});

  void RemoveTexturesFromCache(const std::set<std::string>& urls);
  void ClearViewDependentImages();
  void ResetImageData() { imageData.clear(); }

 private:
  struct ImageRequest {
    std::string url;
    Answer<std::shared_ptr<Texture>>::Giver give;
  };

  FrameTask coAnswerRequests();
  void Keep(const std::string& url, std::shared_ptr<Texture> texture);

  std::deque<ImageRequest> requestQueue;
  TaskHandle answering;
  std::map<std::string, std::shared_ptr<Texture>> imageData;
  std::set<std::string> viewDependentList;
};

}  // namespace Velmora
