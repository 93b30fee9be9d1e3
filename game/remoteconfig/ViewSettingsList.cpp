/*
 * Holds several ViewSettings built from one JSON list and finds the one responsible for a location
 * or an id. The lookups return pointers into the list's own vector, so they are valid only as long
 * as the list is.
 */
#include "game/remoteconfig/ViewSettingsList.h"

#include <algorithm>

namespace Velmora {

ViewSettingsList::ViewSettingsList(const Json& list) {
  for (const Json& entry : list.Items()) all.emplace_back(entry);
}

ViewSettings* ViewSettingsList::GetViewSettingsByLocation(std::string_view location) {
  for (ViewSettings& settings : all) {
    if (settings.GetLocationConfigFromLocation(location)) return &settings;
  }
  return nullptr;
}

ViewSettings* ViewSettingsList::GetViewSettingsById(std::string_view id) {
  const auto found = std::ranges::find(all, id, &ViewSettings::SettingsId);
  // Settings may lack an id, and an empty one would match the first of those, so it finds nothing.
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
  // The config can be dereferenced unchecked: the settings were found by this same lookup, so it
  // succeeds again.
  return settings && settings->GetLocationConfigFromLocation(location)->CouldTriggerLocationRightNow(true) &&
         settings->CanTriggerSettingsRightNow();
}

void ViewSettingsList::SetStateFrom(ViewSettingsList& other) {
  for (ViewSettings& own : all) {
    // Settings without an id find no counterpart here and keep their own state.
    if (const ViewSettings* const theirs = other.GetViewSettingsById(own.SettingsId))
      own.SetStateFromOtherSettings(*theirs);
  }
}

}  // namespace Velmora
