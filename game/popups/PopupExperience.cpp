#include "game/popups/PopupExperience.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/TextParsing.h"
#include "game/remoteconfig/ConfigReading.h"

namespace Velmora {
namespace {

constexpr std::string_view DOWNLOAD_FIRST = "DownloadBeforeTryingToShow";

constexpr KQLog::Category Trace{KQLog::LogFilter::CONFIGURATION};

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
      ST3ForClose(As<std::string>(json["ST3ForClose"])),
      FrameSize(EngineJsonParsingExtensions::GetVector2(json, "FrameSize", {1024, 1024})),
      UseDialogFrame(As<bool>(json["UseDialogFrame"])),
      UseDefaultCloseButton(As<bool>(json["UseDefaultCloseButton"])) {}

PopupExperience::PopupExperience(const Json& json, const CustomDataAnswers& answers) try
    : Id(As<std::string>(json["Id"])),
      rules(json["Conditions"]),
      PopupTags(As<std::vector<std::string>>(json["PopupTags"])),
      CustomData(As<std::vector<std::string>>(json["CustomData"])),
      BuildDefinition(BuildDefinitionOf(json)),
      answers(answers) {
  viewSettings.Read(json, "Popup Experience " + Id + ":", "No Popup view settings were parsed",
                    [this](ViewSettings settings) { AddViewSettings(std::move(settings)); });
} catch (const JsonError& error) {
  KQLog::LogError(fmt::format("Popup experience failed to parse because {}, ignoring experience {}",
                              error.what(), json["Id"].Text()));
  throw;
}

void PopupExperience::AddViewSettings(ViewSettings settings) {
  if (const auto taken = viewSettings.FindTakenLocation(settings)) {
    throw JsonError(0,
                    fmt::format("Popup view settings is associated with {} has already been set by another "
                                "view settings in this experience {}.",
                                *taken, Id));
  }
  if (viewSettings.GetViewSettingsById(settings.SettingsId))
    throw JsonError(0, "its SettingsId is that of earlier ones.");
  viewSettings.Add(std::move(settings));
}

std::string PopupExperience::DontShowAgainKey(std::string_view id) {
  return fmt::format("{}_{}", NameOf(DataDrivenClickType::DONT_SHOW_AGAIN), id);
}

bool PopupExperience::DoesPopupExperienceQualify() const {
  return The<KeyValueStore>().GetInteger(DontShowAgainKey(Id)) == 0 && rules.IsActive();
}

bool PopupExperience::CanTriggerPopup(const std::string& location) {
  const ViewSettings* const settings = viewSettings.GetViewSettingsByLocation(location);
  if (!settings || waitingRelatives.IsLocked() || !DoesPopupExperienceQualify()) return false;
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
  return CanTriggerPopup(location) && viewSettings.WillVisitingLocationTriggerNextTime(location);
}

bool PopupExperience::DoesVisitingLocationTriggerPopup(const std::string& location) {
  return CanTriggerPopup(location) &&
         viewSettings.GetViewSettingsByLocation(location)->TryToTriggerLocation(location);
}

void PopupExperience::PopupSuccessfullyTriggered(const std::string& location) {
  KQLog::Log(fmt::format("Popup experience {} successfully triggered for location: {}!", Id, location));
  if (ViewSettings* const settings = viewSettings.GetViewSettingsByLocation(location))
    settings->TriggeredViewSuccessfully(location);
}

bool PopupExperience::IsRelatedTo(const PopupExperience& other) const {
  return &other == this || std::ranges::find_first_of(PopupTags, other.PopupTags) != PopupTags.end();
}

void PopupExperience::RelatedPopupTriggered(const PopupExperience& triggered) {
  Trace(fmt::format("Related Popup:{} seen by Popup experience: {}", triggered.Id, Id));
  for (ViewSettings& settings : viewSettings) settings.RelatedViewSeen();
}

void PopupExperience::PrepareDecorators() {
  for (const auto& decorator : BuildDefinition.PopupAssets) decorator->PrepareAssets();
}

PopupSegmentedExperience::PopupSegmentedExperience(const Json& json, const CustomDataAnswers& answers)
    : segmentId(As<std::string>(json["SegmentId"])) {
  Trace("Parsing Popup Segmented Experience Config...");
  const Json& list = json["Experiences"];
  if (!list.HasValue()) {
    throw JsonError(json.Line(), "Popup Segmented Experience " + segmentId +
                                     " missing 'Experiences' from JSON object under 'SegmentedExperiences'.");
  }
  if (!list.Is(Json::Kind::List)) {
    KQLog::LogError("PopupSegmentedExperience: PopupSegmented Experience Config not setup properly.");
    return;
  }
  ReadEach(
      list, {"PopupSegmentedExperience: Error parsing config. Skipping experience because "},
      [&](const Json& entry) {
        const auto experience = std::make_shared<PopupExperience>(entry, answers);
        (experience->rules.CouldEverBeActive() ? experiences : inactiveExperiences).push_back(experience);
      });
  if (experiences.empty() && inactiveExperiences.empty()) {
    throw JsonError(json.Line(),
                    "Popup Segmented Experience had an error parsing config, no experiences were parsed.");
  }
  GetCurrentExperience(true);
}

std::shared_ptr<PopupExperience> PopupSegmentedExperience::GetCurrentExperience(bool reevaluate) {
  if (!reevaluate) return currentExperience;
  const auto found = std::ranges::find_if(experiences, &PopupExperience::DoesPopupExperienceQualify);
  const auto chosen = found == experiences.end() ? nullptr : *found;
  const auto before = std::exchange(currentExperience, chosen);
  if (chosen != before) {
    Trace(fmt::format("Current Popup Experience in Segmented Experience:{} has been changed from {} to {}",
                      segmentId, before ? before->Id : "", chosen ? chosen->Id : ""));
    if (chosen && before) chosen->viewSettings.SetStateFrom(before->viewSettings);
  }
  if (chosen) chosen->PrepareDecorators();
  return chosen;
}

}  // namespace Velmora
