/*
 * Gives a room another bundle, other colours and table decorators while a configured take-over
 * applies. A configuration update rebuilds the models, and `Add` sorts them into active and
 * inactive or refuses them. What is asked about one room goes through `Find`, which prefers the
 * answer fixed by a `RoomVisit` that is still held, and otherwise takes the first active model
 * that holds now. The callback set in `Awake` leads the bundle names the same way, so bundle and
 * colours agree.
 */
#include "game/remoteconfig/RoomTakeOverController.h"

#include <algorithm>

#include "engine/value/json/JsonType.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/published/RoomBundles.h"
#include "game/framework/text/TextParsing.h"
#include "game/framework/time/ServerTime.h"
#include "game/player/RoomInformation.h"
#include "game/remoteconfig/LiteConfigDataController.h"

namespace Velmora {
namespace {

/// "255, 128, 0", with the opacity as a fourth if one likes.
Color ReadColor(const Json& json) {
  // `at` throws for fewer than three numbers, so a colour must have them. "255, 128, 0" gives 1,
  // about 0.5, 0 and full opacity.
  const std::vector<float> parts = NumbersIn(json.Text());
  return {parts.at(0) / 255, parts.at(1) / 255, parts.at(2) / 255, parts.size() > 3 ? parts[3] / 255 : 1};
}

Color ReadOpaqueColor(const Json& json) {
  Color color = ReadColor(json);
  color.a = 1;
  return color;
}

/// When the first countdown among them has run out.
DateTime DeadlineOf(const Decorators& decorators) {
  // The neutral start for `min`: without a countdown there is no deadline.
  DateTime deadline = DateTime::Latest();
  for (const std::shared_ptr<Decorator>& decorator : decorators) {
    if (const auto timer = std::dynamic_pointer_cast<TimerDecorator>(decorator))
      deadline = std::min(deadline, timer->deadline);
    // Countdowns inside a button count as well: a timer until 18:00 beside a button with one until
    // 17:30 gives 17:30.
    if (const auto button = std::dynamic_pointer_cast<ButtonDecorator>(decorator))
      deadline = std::min(deadline, DeadlineOf(button->buttonDecorators));
  }
  return deadline;
}

}  // namespace

// The rules are read from the entry itself, not from a "Requirements" object as for menu cards.
// `OnlyGoActiveFromScheduleAfterNewSession` is kept here too, because the schedule keeps just its
// effect and `Add` needs the flag.
RoomTakeOverModel::RoomTakeOverModel(const Json& json)
    : TakeOverId(As<std::string>(json["TakeOverId"])),
      RoomId(As<std::string>(json["RoomId"])),
      Bundle(As<std::string>(json["Bundle"])),
      FeltColor(ReadOpaqueColor(json["FeltColor"])),
      TableFontColor(ReadOpaqueColor(json["TableFontColor"])),
      MPFDecorators(ReadDecorators(json["Decorators"])),
      rules(json),
      OnlyGoActiveFromScheduleAfterNewSession(As<bool>(json["OnlyGoActiveFromScheduleAfterNewSession"])) {
  // Read only when present, since `ReadColor` would throw on an empty text.
  if (json["SideBetFontColor"].HasValue()) SideBetFontColor = ReadColor(json["SideBetFontColor"]);
}

bool RoomTakeOverModel::RoomTakeOverIsActive() const {
  return rules.IsActive() && The<ServerTime>().GetServerTime() < DeadlineOf(MPFDecorators);
}

void RoomTakeOverController::Awake() {
  Manager::Awake();
  EventManager::ConfigurationUpdate.Subscribe(*this, [this] {
    // Before the first log-in there is no configuration, and the update changes nothing.
    if (const auto configuration = LiteConfigDataController::Get())
      processConfigData(configuration->GetRoomTakeOverConfig());
  });
  The<RoomTakeOvers>().bundleOf = [](const std::string& room) {
    return GetInstance()->GetBundleNameOfRoomTakeOverIfExists(room);
  };
}

// Pointers that `Find` took from `active` end here; a visit has its own copy and goes on. The
// schedules are made anew, so their sessions begin again.
void RoomTakeOverController::processConfigData(const Json& area) {
  active.clear();
  inactive.clear();
  KQLog::LogWithFilter(KQLog::LogFilter::CONFIGURATION, "Parsing RoomTakeOver Config...");
  for (const Json& entry : area["RoomTakeOver"].Items()) Add(RoomTakeOverModel(entry));
}

void RoomTakeOverController::Add(RoomTakeOverModel model) {
  const std::vector<std::string> games = The<RoomInformation>().GetGamesWithRoom(model.RoomId);
  // One missing bundle is enough to refuse the model, which then stands in neither list.
  for (const std::string& bundle : RoomBundles{model.Bundle}.All(games)) {
    if (AssetBundleManager::GetInstance()->DoesBundleExist(bundle)) continue;
    return KQLog::LogErrorOnce("The room take-over " + model.TakeOverId + " has no bundle " + bundle);
  }
  // A take-over that has yet to start is kept among the active, and `Find` asks its rules again.
  // One that is in its time but fails, say by the player's level, becomes inactive and isn't
  // looked at again before the next update.
  const bool mayBegin =
      model.rules.schedule.IsBeforeEvent() && !model.OnlyGoActiveFromScheduleAfterNewSession;
  if (model.RoomTakeOverIsActive() || mayBegin) return active.push_back(std::move(model));
  KQLog::LogWarning("Roomtakeover Group " + model.TakeOverId +
                        " has been Ignored because it does not qualify or we only want to start showing "
                        "these after a new session start within the period!",
                    false);
  inactive.push_back(std::move(model));
}

std::shared_ptr<const RoomVisit> RoomTakeOverController::Visit(const std::string& room) {
  // Has to come before `Find`, which would otherwise answer from an earlier visit to the same room
  // that is still held.
  visit.reset();
  const RoomTakeOverModel* const model = Find(room);
  // Holds a copy of the model, so an update can't take it away. The controller keeps a weak
  // pointer: the visit ends when the caller lets go.
  const auto begun = std::make_shared<const RoomVisit>(room, model ? std::optional(*model) : std::nullopt);
  visit = begun;
  return begun;
}

const RoomTakeOverModel* RoomTakeOverController::Find(std::string_view room) const {
  // A visited room without a take-over stays without one, even if one has begun since. The pointer
  // belongs to the visit or to `active`, so it is for use at once, not for keeping.
  if (const auto visited = visit.lock(); visited && visited->room == room)
    return visited->takeOver ? &*visited->takeOver : nullptr;
  for (const RoomTakeOverModel& model : active) {
    if (model.RoomId == room && model.RoomTakeOverIsActive()) return &model;
  }
  return nullptr;
}

std::string RoomTakeOverController::GetBundleNameOfRoomTakeOverIfExists(const std::string& room) const {
  const RoomTakeOverModel* const model = Find(room);
  // Without a take-over, the room's own name stands in the bundle names.
  return model ? model->Bundle : room;
}

Color RoomTakeOverController::GetFeltColorForRoomTakeOverIfExists(std::string_view room, Color usual) const {
  const RoomTakeOverModel* const model = Find(room);
  return model ? model->FeltColor : usual;
}

Color RoomTakeOverController::GetTableFontColorForRoomTakeOverIfExists(std::string_view room,
                                                                       Color usual) const {
  const RoomTakeOverModel* const model = Find(room);
  return model ? model->TableFontColor : usual;
}

Color RoomTakeOverController::GetSideBetFeltColorForRoomTakeOverIfExists(std::string_view room,
                                                                         Color usual) const {
  const RoomTakeOverModel* const model = Find(room);
  // The usual colour also serves a take-over that names none for the side bets.
  return model ? model->SideBetFontColor.value_or(usual) : usual;
}

Decorators RoomTakeOverController::GetRoomTakeOverButtonInformation(std::string_view room) const {
  const RoomTakeOverModel* const model = Find(room);
  return model ? model->MPFDecorators : Decorators();
}

}  // namespace Velmora
