#pragma once
#include <functional>

#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"
#include "game/popups/PopupExperience.h"

namespace Velmora {

/// Shows the popups of the remote configuration at their trigger locations.
class PopupManager : public Manager, public CustomDataAnswers {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<PopupManager> GetInstance() { return Manager::GetInstance<PopupManager>(); }
  void Awake() override;

  /// The area "EventBlockers", in place of all that it had.
  void processConfigData(const Json& area);

  /// Those that are for this player just now; and all others, the hopeless ones first.
  PopupExperiences GetActivePopupExperiences() const;
  PopupExperiences GetInactivePopupExperiences() const;
  /// Those with a popup that may come to qualify in this session; and those without.
  using Segments = std::vector<std::shared_ptr<PopupSegmentedExperience>>;
  const Segments& GetActiveSegmentedPopupExperiences() const { return segments; }
  const Segments& GetInactiveSegmentedPopupExperiences() const { return inactiveSegments; }

  /// One visit: shows all that trigger, one after the other. It goes on by itself, whether one waits or not.
  TaskHandle TriggerLocationForPopups(std::string location);
  /// Whether any popup may come there in this session.
  bool IsConfiguredFor(const std::string& location) const;
  // These two count no visit.
  bool IsPopupTriggerLocationAvailable(const std::string& location);
  bool IsPopupTriggerLocationPrimedToTriggerNextVisit(const std::string& location);

  /// A responder answers true to all that isn't its matter. It is asked as long as its owner lives.
  using Responder = std::function<bool(const std::string& query, const std::string& location)>;
  Subscription AddCustomDataQueryResponder(const TaskHost& owner, Responder responder);
  bool QueryCustomDataResponders(const std::string& query, const std::string& location) const override;

 private:
  void resetConfiguration();
  void AddExperience(const Json& entry);
  bool DoesAny(bool (PopupExperience::*question)(const std::string&), const std::string& location);
  PopupExperiences AllThatMayCome() const;
  PopupExperiences RelativesOf(const PopupExperience& experience) const;
  FrameTask coVisit(std::string location);
  FrameTask coShowIfDue(std::shared_ptr<PopupExperience> experience, std::string location);

  /// Those that may come to qualify in this session, and the others.
  PopupExperiences experiences, inactiveExperiences;
  Segments segments, inactiveSegments;
  Event<bool*, std::string, std::string> customDataQueryResponders;
};

}  // namespace Velmora
