#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/value/NamedEnum.h"

namespace Velmora {

NAMED_ENUM(AdType, RewardedVideo, Interstitial);

/// The service that loads and shows ads of many networks. In this form there never is one.
class AdMediation {
 public:
  struct Settings {
    std::string appKey, userId;
    bool hasConsent = false, doNotSell = true, tracksNetworkState = false;
  };
  /// A video's reward may be told a moment after it has closed.
  NAMED_MEMBER_ENUM(News, Loaded, NotLoaded, LoadFailed, Opened, Started, Clicked, Ended, Rewarded, Closed,
                    ShowFailed);
  struct Report {
    AdType type;
    News news;
    /// Of a failure.
    std::string description = "Unknown Error!";
    int code = -1;
  };

  /// A place in the game as the service knows it.
  struct Placement {
    std::string placementName, rewardName;
    int rewardAmount = 1;
  };

  virtual ~AdMediation() = default;

  /// Reports may come on any thread.
  virtual void Init(const Settings& settings, std::function<void(Report)> listener) {}
  virtual void SetConsent(bool hasConsent) {}
  virtual void SetPaused(bool isPaused) {}

  /// Videos load by themselves.
  virtual void LoadInterstitial() {}
  virtual bool IsLoaded(AdType type) const { return false; }
  /// The service's own limit for this place in the game is reached.
  virtual bool IsCapped(AdType type, const std::string& placement) const { return false; }
  /// None for one that the service does not know.
  virtual std::optional<Placement> GetPlacementInfo(const std::string& placement) const { return {}; }
  /// The placement may be empty.
  virtual void Show(AdType type, const std::string& placement) {}
};

}  // namespace Velmora
