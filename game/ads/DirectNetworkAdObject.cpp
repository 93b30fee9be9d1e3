/*
 * Notes and passes on what a network tells of one ad. The two factories differ only in the ad
 * type. Each handler goes through Note, which raises the handler's flag, logs, and then calls the
 * matching callback with its values.
 */
#include "game/ads/DirectNetworkAdObject.h"

#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

template <class... Values>
void Note(bool& flag, std::string_view text, const std::function<void(Values...)>& tell, Values... values) {
  // Set before the callback runs, so that the callback finds the flag raised. An empty callback is
  // skipped.
  flag = true;
  KQLog::LogWithFilter(KQLog::LogFilter::VIDEOADS, text);
  if (tell) tell(values...);
}

}  // namespace

DirectNetworkAdObject DirectNetworkAdObject::CreateInterstitialAd(std::string adUnitId, Callbacks callbacks) {
  return {std::move(adUnitId), AdType::Interstitial, std::move(callbacks)};
}

DirectNetworkAdObject DirectNetworkAdObject::CreateVideoAd(std::string adUnitId, Callbacks callbacks) {
  return {std::move(adUnitId), AdType::RewardedVideo, std::move(callbacks)};
}

void DirectNetworkAdObject::HandleAdLoaded() {
  Note(isLoaded, "Ad Object successfully loaded!", callbacks.onAdLoaded, true);
}

void DirectNetworkAdObject::HandleAdClosed() {
  Note(isClosed, "Ad has been Closed by user!", callbacks.onAdClosed);
}

void DirectNetworkAdObject::HandleAdClicked() {
  Note(isClicked, "Ad has been clicked by user!", callbacks.onAdClicked);
}

void DirectNetworkAdObject::HandleAdRewarded() {
  Note(isRewarded, "Ad Object successfully rewarded the user!", callbacks.onAdRewarded);
}

}  // namespace Velmora
