/*
 * Plays the part of an ad service with sheets on the screen and reports each step to the listener.
 * Init comes first, since it stores that listener and the other methods call it.
 */
#include "game/standins/AdStandIn.h"

#include <fmt/format.h>

#include "game/standins/StandInSheet.h"

namespace Velmora {

void AdStandIn::Init(const Settings&, std::function<void(Report)> listener) {
  tell = std::move(listener);
  tell({AdType::RewardedVideo, News::Loaded});
}

void AdStandIn::LoadInterstitial() {
  hasInterstitial = true;
  tell({AdType::Interstitial, News::Loaded});
}

void AdStandIn::Show(AdType type, const std::string&) {
  tell({type, News::Opened});
  if (type == AdType::RewardedVideo) {
    // The task gets its own copy of the listener, and so do the sheet's buttons.
    playing->StartTask(coPlayVideo(tell));
    return;
  }
  hasInterstitial = false;
  StandInSheet::Show("Ads", "Here a phone shows an ad.",
                     {{"Close", [this, type] { tell({type, News::Closed}); }}});
}

FrameTask AdStandIn::coPlayVideo(std::function<void(Report)> tell) {
  constexpr int VIDEO_SECONDS = 5;
  constexpr AdType VIDEO = AdType::RewardedVideo;
  const Ref<StandInSheet> sheet = StandInSheet::Show(
      "Ads", "",
      {{"Close early", [tell] { tell({VIDEO, News::Closed}); }},
       {"Fail", [tell] { tell({VIDEO, News::ShowFailed, "The stand-in was told to fail"}); }}});
  tell({VIDEO, News::Started});
  for (int left = VIDEO_SECONDS; left > 0; --left) {
    sheet->SetText(fmt::format("Here a phone plays a video.\nIt ends in {} s.", left));
    co_await RealSeconds(1);
    // A button has closed the sheet and already reported how it ended; going on would report a
    // reward as well.
    if (!sheet) co_return;
  }
  sheet->Close();
  // The reward comes before Closed, and Loaded follows because the next video is ready at once.
  for (const News news : {News::Ended, News::Rewarded, News::Closed, News::Loaded}) tell({VIDEO, news});
}

}  // namespace Velmora
