#include "game/popups/PopupExperience.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/net/JsonParsingExtensions.h"
#include "game/remoteconfig/ConfigReading.h"

namespace Velmora {
namespace {

constexpr std::string_view DOWNLOAD_FIRST = "DownloadBeforeTryingToShow";

void Trace(std::string_view text) { KQLog::LogWithFilter(KQLog::LogFilter::CONFIGURATION, text); }

const Json& BuildDefinitionOf(const Json& experience) {
  const Json& definition = experience["BuildDefinition"];
  if (!definition.HasValue())
    throw JsonError(experience.Line(), "'BuildDefinition' is missing from JSON keys.");
  if (!definition.Is(Json::Kind::Object)) Unexpected(definition, "an object");
  return definition;
}

}  // namespace

PopupBuildDefinition::PopupBuildDefinition(const Json& json)
    : PopupAssets(ReadDecorators(json["Decorators"])),
      TitleText(As<std::string>(json["TitleText"])),
      ST3ForView(As<std::string>(json["ST3ForView"])),
      FrameSize(GetVector2(json, "FrameSize", {1024, 1024})),
      UseDialogFrame(As<bool>(json["UseDialogFrame"])),
      UseDefaultCloseButton(As<bool>(json["UseDefaultCloseButton"])) {}

// ---- PopupExperience

PopupExperience::PopupExperience(const Json& json, const CustomDataAnswers& answers)
    : Id(As<std::string>(json["Id"])),
      rules(json["Conditions"]),
      PopupTags(As<std::vector<std::string>>(json["PopupTags"])),
      CustomData(As<std::vector<std::string>>(json["CustomData"])),
      BuildDefinition(BuildDefinitionOf(json)),
      answers(answers) {
  if (!json["ViewSettings"].HasValue()) return;
  ReadEach(json["ViewSettings"], "view settings of the popup " + Id,
           [this](const Json& entry) { AddViewSettings(ViewSettings(entry)); });
  if (viewSettings.empty()) throw JsonError(json.Line(), "No Popup view settings were parsed");
}

void PopupExperience::AddViewSettings(ViewSettings settings) {
  for (const std::string& location : settings.GetAssociatedLocations()) {
    if (!GetViewSettingsByLocation(location)) continue;
    throw JsonError(0,
                    fmt::format("Popup view settings is associated with {} has already been set by another "
                                "view settings in this experience {}.",
                                location, Id));
  }
  if (GetViewSettingsById(settings.SettingsId)) throw JsonError(0, "its SettingsId is that of earlier ones.");
  viewSettings.push_back(std::move(settings));
}

ViewSettings* PopupExperience::GetViewSettingsByLocation(std::string_view location) {
  for (ViewSettings& settings : viewSettings) {
    if (settings.GetLocationConfigFromLocation(location)) return &settings;
  }
  return nullptr;
}

ViewSettings* PopupExperience::GetViewSettingsById(std::string_view id) {
  const auto found = std::ranges::find(viewSettings, id, &ViewSettings::SettingsId);
  return id.empty() || found == viewSettings.end() ? nullptr : &*found;
}

std::string PopupExperience::DontShowAgainKey(std::string_view id) {
  return fmt::format("{}_{}", NameOf(DataDrivenClickType::DONT_SHOW_AGAIN), id);
}

bool PopupExperience::DoesPopupExperienceQualify() const {
  return The<KeyValueStore>().GetInteger(DontShowAgainKey(Id)) == 0 && rules.IsActive();
}

bool PopupExperience::CanTriggerPopup(const std::string& location) {
  const ViewSettings* const settings = GetViewSettingsByLocation(location);
  if (!settings || !DoesPopupExperienceQualify()) return false;
  if (std::ranges::count(CustomData, DOWNLOAD_FIRST) &&
      !std::ranges::all_of(BuildDefinition.PopupAssets, &Decorator::AreAssetsReady)) {
    return false;
  }
  const auto holds = [&](const std::string& query) {
    return answers.QueryCustomDataResponders(query, location);
  };
  return std::ranges::all_of(CustomData, holds) && settings->CanTriggerView();
}

bool PopupExperience::WillVisitingLocationTriggerPopupNextTime(const std::string& location) {
  if (!CanTriggerPopup(location)) return false;
  ViewSettings& settings = *GetViewSettingsByLocation(location);
  return settings.GetLocationConfigFromLocation(location)->CouldTriggerLocationRightNow(true) &&
         settings.CanTriggerSettingsRightNow();
}

bool PopupExperience::DoesVisitingLocationTriggerPopup(const std::string& location) {
  return CanTriggerPopup(location) && GetViewSettingsByLocation(location)->TryToTriggerLocation(location);
}

void PopupExperience::PopupSuccessfullyTriggered(const std::string& location) {
  Trace(fmt::format("Popup experience {} successfully triggered for location: {}!", Id, location));
  if (ViewSettings* const settings = GetViewSettingsByLocation(location))
    settings->TriggeredViewSuccessfully(location);
}

void PopupExperience::RelatedPopupTriggered(const PopupExperience& triggered) {
  if (&triggered != this && std::ranges::find_first_of(PopupTags, triggered.PopupTags) == PopupTags.end())
    return;
  Trace(fmt::format("Related Popup:{} seen by Popup experience: {}", triggered.Id, Id));
  for (ViewSettings& settings : viewSettings) settings.RelatedViewSeen();
}

void PopupExperience::PrepareDecorators() {
  for (const auto& decorator : BuildDefinition.PopupAssets) decorator->PrepareAssets();
}

void PopupExperience::SetPopupExperienceStateFromOtherExperience(const PopupExperience& other) {
  for (const ViewSettings& theirs : other.viewSettings) {
    if (ViewSettings* const own = GetViewSettingsById(theirs.SettingsId))
      own->SetStateFromOtherSettings(theirs);
  }
}

// ---- PopupSegmentedExperience

PopupSegmentedExperience::PopupSegmentedExperience(const Json& json, const CustomDataAnswers& answers)
    : segmentId(As<std::string>(json["SegmentId"])) {
  if (!json["Experiences"].Is(Json::Kind::List)) Unexpected(json["Experiences"], "a list of experiences");
  ReadEach(json["Experiences"], "a popup of the segment " + segmentId, [&](const Json& entry) {
    const auto experience = std::make_shared<PopupExperience>(entry, answers);
    if (experience->rules.CouldEverBeActive()) experiences.push_back(experience);
  });
  GetCurrentExperience();
}

std::shared_ptr<PopupExperience> PopupSegmentedExperience::GetCurrentExperience() {
  const auto found = std::ranges::find_if(experiences, &PopupExperience::DoesPopupExperienceQualify);
  const auto chosen = found == experiences.end() ? nullptr : *found;
  const auto before = std::exchange(currentExperience, chosen);
  if (chosen != before) {
    Trace(fmt::format("Current Popup Experience in Segmented Experience:{} has been changed from {} to {}",
                      segmentId, before ? before->Id : "", chosen ? chosen->Id : ""));
    if (chosen && before) chosen->SetPopupExperienceStateFromOtherExperience(*before);
  }
  if (chosen) chosen->PrepareDecorators();
  return chosen;
}

void PopupSegmentedExperience::RelatedPopupTriggered(const PopupExperience& triggered) {
  for (const auto& experience : experiences) experience->RelatedPopupTriggered(triggered);
}

}  // namespace Velmora
