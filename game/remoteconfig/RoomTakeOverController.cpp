#include "game/remoteconfig/RoomTakeOverController.h"

#include "engine/value/Format.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/remoteconfig/ConfigReading.h"
#include "game/remoteconfig/LiteConfigDataController.h"

namespace Velmora {
namespace {

/// "255, 128, 0", with the opacity as a fourth if one likes; none of fewer numbers.
std::optional<Color> ReadColor(const Json& json) {
  if (json.Text().empty()) return std::nullopt;
  std::vector<float> parts;
  for (const std::string_view number : Split(json.Text(), ",")) {
    parts.push_back(As<float>(Json(Trim(number))) / 255);
  }
  if (parts.size() < 3) return std::nullopt;
  return Color{parts[0], parts[1], parts[2], parts.size() > 3 ? parts[3] : 1};
}

Color ReadOpaqueColor(const Json& json) {
  const std::optional<Color> color = ReadColor(json);
  if (!color) Unexpected(json, "three numbers with commas between them");
  return {color->r, color->g, color->b, 1};
}

}  // namespace

RoomTakeOverModel::RoomTakeOverModel(const Json& json)
    : TakeOverId(As<std::string>(json["TakeOverId"])),
      RoomId(As<std::string>(json["RoomId"])),
      Bundle(As<std::string>(json["Bundle"])),
      FeltColor(ReadOpaqueColor(json["FeltColor"])),
      TableFontColor(ReadOpaqueColor(json["TableFontColor"])),
      SideBetFontColor(ReadColor(json["SideBetFontColor"])),
      MPFDecorators(ReadDecorators(json["Decorators"])),
      rules(json),
      OnlyGoActiveFromScheduleAfterNewSession(As<bool>(json["OnlyGoActiveFromScheduleAfterNewSession"])) {}

void RoomTakeOverController::Awake() {
  Manager::Awake();
  EventManager::ConfigurationUpdate.Subscribe(*this, [this] {
    if (const auto configuration = LiteConfigDataController::Get())
      processConfigData(configuration->GetRoomTakeOverConfig());
  });
  The<RoomTakeOvers>().bundleOf = [](const std::string& room) {
    return GetInstance()->GetBundleNameOfRoomTakeOverIfExists(room);
  };
}

void RoomTakeOverController::processConfigData(const Json& area) {
  active.clear();
  inactive.clear();
  KQLog::LogWithFilter(KQLog::LogFilter::CONFIGURATION, "Parsing RoomTakeOver Config...");
  ReadEach(area["RoomTakeOver"], {.before = "Dropped a room take-over: ", .isError = false},
           [this](const Json& entry) { Add(RoomTakeOverModel(entry)); });
}

void RoomTakeOverController::Add(RoomTakeOverModel model) {
  const auto ignore = [&model](std::string_view why) {
    KQLog::LogWarning(Format("RoomTakeOver Group {0} has been Ignored because {1}!", model.TakeOverId, why));
  };
  if (model.Bundle.empty()) return ignore("bundle is empty");
  if (model.RoomId.empty()) return ignore("RoomId is empty");
  const std::vector needed = {"_rooms/" + model.Bundle, "_menus/_rooms/" + model.Bundle};
  if (!AssetBundleManager::GetInstance()->DoBundlesExist(needed)) return ignore("its bundles don't exist");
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
  visit.reset();
  const RoomTakeOverModel* const model = Find(room);
  const auto begun = std::make_shared<const RoomVisit>(room, model ? std::optional(*model) : std::nullopt);
  visit = begun;
  return begun;
}

const RoomTakeOverModel* RoomTakeOverController::Find(std::string_view room) const {
  if (const auto visited = visit.lock(); visited && visited->room == room)
    return visited->takeOver ? &*visited->takeOver : nullptr;
  for (const RoomTakeOverModel& model : active) {
    if (model.RoomId == room && model.RoomTakeOverIsActive()) return &model;
  }
  return nullptr;
}

std::string RoomTakeOverController::GetBundleNameOfRoomTakeOverIfExists(const std::string& room) const {
  const RoomTakeOverModel* const model = Find(room);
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
  return model ? model->SideBetFontColor.value_or(usual) : usual;
}

Decorators RoomTakeOverController::GetRoomTakeOverButtonInformation(std::string_view room) const {
  const RoomTakeOverModel* const model = Find(room);
  return model ? model->MPFDecorators : Decorators();
}

}  // namespace Velmora
