#include "game/popups/PopupManager.h"

#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/popups/PopupDialog.h"
#include "game/remoteconfig/ConfigReading.h"
#include "game/remoteconfig/LiteConfigDataController.h"

namespace Velmora {

void PopupManager::Awake() {
  Manager::Awake();
  PromoManager::GetInstance()->popups.AddListener(
      *this, [this](const std::string& location) { return TriggerLocationForPopups(location); });
  EventManager::ConfigurationReset.Subscribe(*this, &PopupManager::resetConfiguration);
  EventManager::ConfigurationUpdate.Subscribe(*this, [this] {
    if (const auto configuration = LiteConfigDataController::Get())
      processConfigData(configuration->GetEventBlockersConfig());
  });
}

// ---- The configuration

void PopupManager::resetConfiguration() {
  experiences.clear();
  segments.clear();
}

void PopupManager::processConfigData(const Json& area) {
  resetConfiguration();
  ReadEach(area["Experiences"], "a popup", [this](const Json& entry) {
    const auto experience = std::make_shared<PopupExperience>(entry, *this);
    if (!experience->rules.CouldEverBeActive()) return;
    experience->PrepareDecorators();
    experiences.push_back(experience);
  });
  ReadEach(area["SegmentedExperiences"], "a segment of popups", [this](const Json& entry) {
    const auto segment = std::make_shared<PopupSegmentedExperience>(entry, *this);
    if (segment->IsSegmentedExperienceViable()) segments.push_back(segment);
  });
}

// ---- Questions

Subscription PopupManager::AddCustomDataQueryResponder(const TaskHost& owner, Responder responder) {
  return customDataQueryResponders.Subscribe(
      owner, [responder](bool* holds, const std::string& query, const std::string& location) {
        *holds = *holds && responder(query, location);
      });
}

bool PopupManager::QueryCustomDataResponders(const std::string& query, const std::string& location) const {
  bool holds = true;
  customDataQueryResponders.Raise(&holds, query, location);
  return holds;
}

bool PopupManager::DoesAny(bool (PopupExperience::*question)(const std::string&),
                           const std::string& location) {
  const auto does = [&](const auto& experience) {
    return experience && std::invoke(question, experience, location);
  };
  return std::ranges::any_of(experiences, does) ||
         std::ranges::any_of(segments, does, &PopupSegmentedExperience::GetCurrentExperience);
}

bool PopupManager::IsPopupTriggerLocationAvailable(const std::string& location) {
  return DoesAny(&PopupExperience::CanTriggerPopup, location);
}

bool PopupManager::IsPopupTriggerLocationPrimedToTriggerNextVisit(const std::string& location) {
  return DoesAny(&PopupExperience::WillVisitingLocationTriggerPopupNextTime, location);
}

// ---- A visit

TaskHandle PopupManager::TriggerLocationForPopups(std::string location) {
  return StartTask(coVisit(std::move(location)));
}

/// Each is judged when the one before it has closed; the configuration may be read anew meanwhile.
FrameTask PopupManager::coVisit(std::string location) {
  if (!IsPopupTriggerLocationAvailable(location)) co_return;
  for (const auto& experience : PopupExperiences(experiences)) co_await coShowIfDue(experience, location);
  for (const auto& segment : std::vector(segments))
    co_await coShowIfDue(segment->GetCurrentExperience(), location);
}

FrameTask PopupManager::coShowIfDue(std::shared_ptr<PopupExperience> experience, std::string location) {
  if (!experience || !experience->DoesVisitingLocationTriggerPopup(location)) co_return;
  experience->PopupSuccessfullyTriggered(location);
  for (const auto& each : experiences) each->RelatedPopupTriggered(*experience);
  for (const auto& each : segments) each->RelatedPopupTriggered(*experience);

  const Ref<ChoreographyManager> choreography = ChoreographyManager::GetInstance();
  choreography->AddDialogSequence(
      "main", "prefabs/Dialogs/DataDrivenPopupDialog",
      [experience](Ref<Dialog> dialog) { dialog.As<PopupDialog>()->Initialize(experience); },
      {.priority = PriorityConfig::MUST_SHOW_DIALOG});
  co_await choreography->WaitForPendingChoreography();
  co_await NextFrame();
}

}  // namespace Velmora
