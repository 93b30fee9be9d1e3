/*
 * Decides whether a configured popup may show, and keeps the configuration it is built from. The
 * questions build on each other: qualifying covers the stored refusal and the rules,
 * CanTriggerPopup adds location, relatives, store, downloads and custom data, and only
 * DoesVisitingLocationTriggerPopup goes on to count the visit. A segmented experience holds
 * several of these in order and picks the first that qualifies. Picking also prepares its assets,
 * so they can load before a trigger.
 */
#include "game/popups/PopupExperience.h"

#include <fmt/format.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/json/JsonType.h"
#include "engine/world/World.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/TextParsing.h"
#include "game/store/purchase/UniversalIAPManager.h"

namespace Velmora {
namespace {

// An entry of CustomData that this code handles itself. It is still asked of the responders like
// the other entries, so they have to let it pass.
constexpr std::string_view DOWNLOAD_FIRST = "DownloadBeforeTryingToShow";

constexpr KQLog::Category Trace{KQLog::LogFilter::CONFIGURATION};

}  // namespace

// The last initializer searches PopupAssets, so that member has to stay declared before
// UseDefaultCloseButton: members are set up in the order of declaration.
PopupBuildDefinition::PopupBuildDefinition(const Json& json)
    : PopupAssets(ReadDecorators(json["Decorators"])),
      TitleText(As<std::string>(json["TitleText"])),
      ST3ForView(As<std::string>(json["ST3ForView"])),
      ST3ForClose(As<std::string>(json["ST3ForClose"])),
      FrameSize(EngineJsonParsingExtensions::GetVector2(json, "FrameSize", {1024, 1024})),
      UseDialogFrame(As<bool>(json["UseDialogFrame"])),
      UseDefaultCloseButton(As<bool>(json["UseDefaultCloseButton"]) ||
                            std::ranges::none_of(ClicksIn(PopupAssets), [](const auto& click) {
                              return click->action == DataDrivenClickType::CLOSE_DIALOG;
                            })) {}

// Keeps a reference to the answers, which must therefore outlive the experience.
PopupExperience::PopupExperience(const Json& json, const CustomDataAnswers& answers)
    : Id(As<std::string>(json["Id"])),
      rules(json["Conditions"]),
      PopupTags(As<std::vector<std::string>>(json["PopupTags"])),
      CustomData(As<std::vector<std::string>>(json["CustomData"])),
      BuildDefinition(json["BuildDefinition"]),
      viewSettings(json["ViewSettings"]),
      answers(answers) {}

std::string PopupExperience::DontShowAgainKey(std::string_view id) {
  return fmt::format("{}_{}", NameOf(DataDrivenClickType::DONT_SHOW_AGAIN), id);
}

// Reads the storage at each call, so a refusal stored under the key counts from the next question
// on; any number but 0 refuses.
bool PopupExperience::DoesPopupExperienceQualify() const {
  return The<KeyValueStore>().GetInteger(DontShowAgainKey(Id)) == 0 && rules.IsActive();
}

bool PopupExperience::IsAllForSale() const {
  const Ref<UniversalIAPManager> store = UniversalIAPManager::GetInstance();
  for (const auto& click : ClicksIn(BuildDefinition.PopupAssets)) {
    if (click->action != DataDrivenClickType::BUNDLE_PURCHASE) continue;
    // One missing product is enough to hold the popup back, while one without purchases passes.
    if (store->GetIAPProductWithIdentifier(click->path)) continue;
    KQLog::LogErrorOnce(fmt::format("Popup experience {} sells what the store has not: {}", Id, click->path));
    return false;
  }
  return true;
}

bool PopupExperience::CanTriggerPopup(const std::string& location) {
  const ViewSettings* const settings = viewSettings.GetViewSettingsByLocation(location);
  if (!settings || waitingRelatives.IsLocked() || !DoesPopupExperienceQualify() || !IsAllForSale())
    return false;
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
  // The visit is counted only past the first test, which also proves that settings for the
  // location exist, so the pointer needs no check.
  return CanTriggerPopup(location) &&
         viewSettings.GetViewSettingsByLocation(location)->TryToTriggerLocation(location);
}

void PopupExperience::PopupSuccessfullyTriggered(const std::string& location) {
  KQLog::Log(fmt::format("Popup experience {} successfully triggered for location: {}!", Id, location));
  if (ViewSettings* const settings = viewSettings.GetViewSettingsByLocation(location))
    settings->TriggeredViewSuccessfully(location);
}

bool PopupExperience::IsRelatedTo(const PopupExperience& other) const {
  // Identity comes first, so a popup without tags is still related to itself. Tags "sale" and
  // "vip" match a popup tagged "vip" alone.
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
  for (const Json& entry : json["Experiences"].Items()) {
    const auto experience = std::make_shared<PopupExperience>(entry, answers);
    (experience->rules.CouldEverBeActive() ? experiences : inactiveExperiences).push_back(experience);
  }
  // Chooses at once, so the first that qualifies has its assets prepared before anyone asks.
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
    // The successor takes over the view state of the popup it replaces. After a spell in which
    // none qualified there is no predecessor, and the next one keeps its own.
    if (chosen && before) chosen->viewSettings.SetStateFrom(before->viewSettings);
  }
  if (chosen) chosen->PrepareDecorators();
  return chosen;
}

}  // namespace Velmora
