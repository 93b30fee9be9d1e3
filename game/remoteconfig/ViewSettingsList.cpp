#include "game/remoteconfig/ViewSettingsList.h"

#include <algorithm>

#include "game/remoteconfig/ConfigReading.h"

namespace Velmora {

void ViewSettingsList::Read(const Json& experience, const std::string& complaint, const char* whenNone,
                            const std::function<void(ViewSettings)>& add) {
  const Json& list = experience["ViewSettings"];
  if (!list.HasValue()) return;
  ReadEach(list,
           {complaint +
            " - Error parsing a ViewSetting Configuration. Skipping ViewSetting configuration because "},
           [&](const Json& entry) { add(ViewSettings(entry)); });
  if (all.empty()) throw JsonError(experience.Line(), whenNone);
}

std::optional<std::string> ViewSettingsList::FindTakenLocation(const ViewSettings& newcomer) {
  for (const std::string& location : newcomer.GetAssociatedLocations()) {
    if (GetViewSettingsByLocation(location)) return location;
  }
  return std::nullopt;
}

ViewSettings* ViewSettingsList::GetViewSettingsByLocation(std::string_view location) {
  for (ViewSettings& settings : all) {
    if (settings.GetLocationConfigFromLocation(location)) return &settings;
  }
  return nullptr;
}

ViewSettings* ViewSettingsList::GetViewSettingsById(std::string_view id) {
  const auto found = std::ranges::find(all, id, &ViewSettings::SettingsId);
  return id.empty() || found == all.end() ? nullptr : &*found;
}

std::vector<std::string> ViewSettingsList::GetListOfAssociatedLocations() const {
  std::vector<std::string> locations;
  for (const ViewSettings& settings : all)
    std::ranges::copy(settings.GetAssociatedLocations(), std::back_inserter(locations));
  return locations;
}

bool ViewSettingsList::WillVisitingLocationTriggerNextTime(std::string_view location) {
  ViewSettings* const settings = GetViewSettingsByLocation(location);
  return settings && settings->GetLocationConfigFromLocation(location)->CouldTriggerLocationRightNow(true) &&
         settings->CanTriggerSettingsRightNow();
}

void ViewSettingsList::SetStateFrom(ViewSettingsList& other) {
  for (ViewSettings& own : all) {
    const ViewSettings* const theirs = other.GetViewSettingsById(own.SettingsId);
    if (theirs && &own == GetViewSettingsById(own.SettingsId)) own.SetStateFromOtherSettings(*theirs);
  }
}

}  // namespace Velmora
