// When the video bonus is due.
#include "testserver/Casino.h"

namespace Velmora::ServerSide {
namespace {

constexpr int VIDEO_MINUTES = 2;

struct VideoBonus {
  static constexpr const char* NAME = "VideoBonus";
  DateTime dueAt;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, dueAt); }
};

}  // namespace

void AddVideoBonus(Casino& casino) {
  // The due time is stored with the player, counted from the call that welcomes him. With
  // `hasBonusesDue` it is that very moment.
  casino.welcome.Add([](Call& call, const Newcomer& newcomer) {
    call.player.State<VideoBonus>().dueAt =
        call.now + TimeSpan::FromMinutes(newcomer.hasBonusesDue ? 0 : VIDEO_MINUTES);
  });
  // Tells the stored time as it is, so starting again doesn't put the bonus off.
  casino.startUp.Add([](Call& call, Json& startUp) {
    startUp.Set("NextVideoBonusCollectAt", call.player.State<VideoBonus>().dueAt.Iso());
    startUp.Set("CanHaveVideoAd", true);
  });
}

}  // namespace Velmora::ServerSide
