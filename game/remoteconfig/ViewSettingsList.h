#pragma once
#include "game/remoteconfig/ViewSettings.h"

namespace Velmora {

/// The view settings of one popup or one ad experience. Each trigger location belongs to one of them.
class ViewSettingsList {
 public:
  /// Hands each of the experience's "ViewSettings" to `add`; one that throws a JsonError is logged after the
  /// complaint and left out. Throws `whenNone` if there is a list, but nothing of it was added.
  void Read(const Json& experience, const std::string& complaint, const char* whenNone,
            const std::function<void(ViewSettings)>& add);
  /// The caller has seen to it that `FindTakenLocation` finds none.
  void Add(ViewSettings settings) { all.push_back(std::move(settings)); }
  /// One of the newcomer's locations that belongs to others already.
  std::optional<std::string> FindTakenLocation(const ViewSettings& newcomer);

  // None when there are none such; of several with one id, the first.
  ViewSettings* GetViewSettingsByLocation(std::string_view location);
  ViewSettings* GetViewSettingsById(std::string_view id);
  std::vector<std::string> GetListOfAssociatedLocations() const;

  /// For certain; it counts no visit.
  bool WillVisitingLocationTriggerNextTime(std::string_view location);
  /// Takes over the counts and cool-downs of the view settings that have the same ids.
  void SetStateFrom(ViewSettingsList& other);

  bool empty() const { return all.empty(); }
  auto begin() { return all.begin(); }
  auto end() { return all.end(); }

 private:
  std::vector<ViewSettings> all;
};

}  // namespace Velmora
