/*
 * Keeps the configured popups and shows those that are due at a location. A configuration update
 * rebuilds the lists, splitting off what can never be active; a visit, passed on by the promo
 * manager, runs coVisit over single popups first and segments after. Each due one goes through
 * coShowIfDue, which locks its relatives, queues the dialog and waits for its answer. Experiences
 * ask back through QueryCustomDataResponders, where other features have their say.
 */
#include "game/popups/PopupManager.h"

#include "engine/tasks/Answer.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/choreography/PromoManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/popups/PopupDialog.h"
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

void PopupManager::resetConfiguration() {
  experiences = inactiveExperiences = {};
  segments = inactiveSegments = {};
}

void PopupManager::processConfigData(const Json& area) {
  // Clears first, so a repeated update replaces the popups instead of adding them twice.
  resetConfiguration();
  for (const Json& entry : area["Experiences"].Items()) AddExperience(entry);
  for (const Json& entry : area["SegmentedExperiences"].Items()) {
    const auto segment = std::make_shared<PopupSegmentedExperience>(entry, *this);
    (segment->IsSegmentedExperienceViable() ? segments : inactiveSegments).push_back(segment);
  }
}

void PopupManager::AddExperience(const Json& entry) {
  const auto experience = std::make_shared<PopupExperience>(entry, *this);
  if (!experience->rules.CouldEverBeActive()) return inactiveExperiences.push_back(experience);
  // Downloads start here even if the popup doesn't qualify yet, since it may by the time of a
  // visit.
  experience->PrepareDecorators();
  experiences.push_back(experience);
  KQLog::LogWithFilter(KQLog::LogFilter::CONFIGURATION,
                       "PopupExperience with id:" + experience->Id + " has been added.");
}

PopupExperiences PopupManager::GetActivePopupExperiences() const {
  PopupExperiences active;
  std::ranges::copy_if(experiences, std::back_inserter(active), &PopupExperience::DoesPopupExperienceQualify);
  return active;
}

PopupExperiences PopupManager::GetInactivePopupExperiences() const {
  // Starts with those that can never be active and adds those that merely don't qualify now;
  // segments are left out here.
  PopupExperiences inactive = inactiveExperiences;
  std::ranges::remove_copy_if(experiences, std::back_inserter(inactive),
                              &PopupExperience::DoesPopupExperienceQualify);
  return inactive;
}

// Responders are joined by "and": once one says no, those after it aren't called. A responder that
// doesn't know a query has to return true, or it blocks each popup that asks it.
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
  // Asking about a segment evaluates it anew, which can change its current popup and prepare
  // assets, so even a mere question has that effect.
  return std::ranges::any_of(experiences, does) ||
         std::ranges::any_of(segments, does,
                             [](const auto& segment) { return segment->GetCurrentExperience(true); });
}

PopupExperiences PopupManager::AllThatMayCome() const {
  PopupExperiences all = experiences;
  // Takes all candidates of a segment, not just its current one.
  for (const auto& segment : segments) std::ranges::copy(segment->GetExperiences(), std::back_inserter(all));
  return all;
}

bool PopupManager::IsConfiguredFor(const std::string& location) const {
  return std::ranges::any_of(AllThatMayCome(), [&](const auto& experience) {
    return experience->viewSettings.GetViewSettingsByLocation(location) != nullptr;
  });
}

bool PopupManager::IsPopupTriggerLocationAvailable(const std::string& location) {
  return DoesAny(&PopupExperience::CanTriggerPopup, location);
}

bool PopupManager::IsPopupTriggerLocationPrimedToTriggerNextVisit(const std::string& location) {
  return DoesAny(&PopupExperience::WillVisitingLocationTriggerPopupNextTime, location);
}

TaskHandle PopupManager::TriggerLocationForPopups(std::string location) {
  return StartTask(coVisit(std::move(location)));
}

/// Each is judged when the one before it has closed; the configuration may be read anew meanwhile.
FrameTask PopupManager::coVisit(std::string location) {
  if (!IsPopupTriggerLocationAvailable(location)) co_return;
  // Both loops walk copies: resetConfiguration may empty the members while a popup is open, and
  // iterators into them would dangle.
  for (const auto& experience : PopupExperiences(experiences)) co_await coShowIfDue(experience, location);
  for (const auto& segment : Segments(segments))
    co_await coShowIfDue(segment->GetCurrentExperience(true), location);
}

PopupExperiences PopupManager::RelativesOf(const PopupExperience& experience) const {
  PopupExperiences all = AllThatMayCome();
  std::erase_if(all, [&](const auto& each) { return !each->IsRelatedTo(experience); });
  return all;
}

FrameTask PopupManager::coShowIfDue(std::shared_ptr<PopupExperience> experience, std::string location) {
  if (!experience || !experience->DoesVisitingLocationTriggerPopup(location)) co_return;
  const PopupExperiences relatives = RelativesOf(*experience);
  // Declared after relatives, so the locks go first and the counts they hold are still alive, even
  // if the configuration was reset meanwhile. The popup counts as its own relative, so a second
  // visit can't queue it again before this one is answered.
  std::vector<CountedLock> waiting;
  for (const auto& each : relatives) waiting.emplace_back(each->waitingRelatives);

  Answer<> shown;
  const Ref<ChoreographyManager> choreography = ChoreographyManager::GetInstance();
  choreography->AddDialogSequence("main", "prefabs/Dialogs/DataDrivenPopupDialog",
                                  [experience, tellShown = shown.Callback()](Ref<Dialog> dialog) {
                                    dialog.As<PopupDialog>()->Initialize(experience, tellShown);
                                  },
                                  {.priority = PriorityConfig::MUST_SHOW_DIALOG});
  // One that a change of page takes away comes another time.
  if (co_await shown) {
    // Recorded only once the popup was seen or has failed to load; a dropped one leaves its
    // relatives' view state alone.
    experience->PopupSuccessfullyTriggered(location);
    for (const auto& each : relatives) each->RelatedPopupTriggered(*experience);
  }
  // Frees the relatives as soon as the outcome is known, not when the popup closes; the wait below
  // is for the next in this visit.
  waiting.clear();
  co_await choreography->WaitForPendingChoreography();
  co_await NextFrame();
}

}  // namespace Velmora
