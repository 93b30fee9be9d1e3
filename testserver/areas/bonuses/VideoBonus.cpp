// Chips and points for a video, every few minutes. That it was watched, the server takes on trust.
#include "testserver/Casino.h"
#include "testserver/areas/account/Levels.h"

namespace Velmora::ServerSide {
namespace {

constexpr int VIDEO_MINUTES = 2;

struct VideoBonus {
  static constexpr const char* NAME = "VideoBonus";
  DateTime dueAt;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, dueAt); }
};

Json Collect(Call& call) {
  VideoBonus& bonus = call.player.State<VideoBonus>();
  // A request may come early by up to CLOCK_GRACE.
  if (call.now + CLOCK_GRACE < bonus.dueAt) throw Refusal(BAD_REQUEST, "The video bonus isn't due");
  // The pause runs from this request, not from the old due time, so waiting longer doesn't save up
  // bonuses. A request repeated within the pause is refused, not answered again.
  bonus.dueAt = call.now + TimeSpan::FromMinutes(VIDEO_MINUTES);
  call.Pay(Currency::Credits, VideoChipsOf(call.player), "VideoBonus");
  call.Pay(Currency::Loyalty, VIDEO_LOYALTY, "VideoBonus");
  return Json::Object({{"Balances", call.Balances()}, {"NextCollectAt", bonus.dueAt.Iso()}});
}

}  // namespace

void AddVideoBonus(Casino& casino) {
  casino.Route("POST", "bonus/video", Collect);
  casino.welcome.Add([](Call& call, const Newcomer& newcomer) {
    // Newcomers with bonuses due can collect at once; the others wait one full pause first.
    call.player.State<VideoBonus>().dueAt =
        call.now + TimeSpan::FromMinutes(newcomer.hasBonusesDue ? 0 : VIDEO_MINUTES);
  });
  casino.startUp.Add([](Call& call, Json& startUp) {
    startUp.Set("NextVideoBonusCollectAt", call.player.State<VideoBonus>().dueAt.Iso());
    startUp.Set("CanHaveVideoAd", true);
  });
}

}  // namespace Velmora::ServerSide
