#pragma once
#include "game/remoteconfig/ViewSettings.h"

namespace Velmora {

/// The view settings of one popup or one ad experience. Each trigger location belongs to one of them.
class ViewSettingsList {
 public:
  explicit ViewSettingsList(const Json& list);

  // None when there are none such.
  ViewSettings* GetViewSettingsByLocation(std::string_view location);
  ViewSettings* GetViewSettingsById(std::string_view id);
  std::vector<std::string> GetListOfAssociatedLocations() const;

  /// For certain; it counts no visit.
  bool WillVisitingLocationTriggerNextTime(std::string_view location);
  /// Takes over the counts and cool-downs of the view settings that have the same ids.
  void SetStateFrom(ViewSettingsList& other);

  auto begin() { return all.begin(); }
  auto end() { return all.end(); }

 private:
  std::vector<ViewSettings> all;
};

}  // namespace Velmora
