#pragma once
#include <functional>
#include <string>

#include "engine/device/AdMediation.h"

namespace Velmora {

/// One ad of a single network, beside the mediation: it notes and passes on what its network tells of it. No
/// such network is linked, so there is never anything to show or to give back.
class DirectNetworkAdObject {
 public:
  /// Any may be left out.
  struct Callbacks {
    std::function<void(bool)> onAdLoaded;
    std::function<void()> onAdClosed, onAdRewarded, onAdClicked, onFailedToLoad;
  };

  static DirectNetworkAdObject CreateInterstitialAd(std::string adUnitId, Callbacks callbacks);
  static DirectNetworkAdObject CreateVideoAd(std::string adUnitId, Callbacks callbacks);

  // What its network calls.
  void HandleAdLoaded();
  void HandleAdClosed();
  void HandleAdClicked();
  void HandleAdRewarded();

  std::string adUnitId;
  AdType adType = AdType::Interstitial;
  /// Whoever requests it anew puts his own here.
  Callbacks callbacks;
  bool isLoaded = false, isClosed = false, isClicked = false, isRewarded = false;
};

}  // namespace Velmora
