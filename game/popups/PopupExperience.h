#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/tasks/CountedLock.h"
#include "game/remoteconfig/Decorator.h"
#include "game/remoteconfig/QualifyingRules.h"
#include "game/remoteconfig/ViewSettingsList.h"

namespace Velmora {

/// What a popup shows.
struct PopupBuildDefinition {
  explicit PopupBuildDefinition(const Json& json);

  Decorators PopupAssets;
  std::string TitleText;
  /// Told to the analysts when it is shown, and when it is sent away; without one they are told nothing.
  std::string ST3ForView, ST3ForClose;
  Vector2 FrameSize;
  bool UseDialogFrame;
  /// Always where nothing else closes it.
  bool UseDefaultCloseButton;
};

/// Answers what a popup's configuration asks of other features, such as "DailyBonus_Intro".
class CustomDataAnswers {
 public:
  virtual ~CustomDataAnswers() = default;
  virtual bool QueryCustomDataResponders(const std::string& query, const std::string& location) const = 0;
};

/// One configured popup: for whom, where and how often, and what it shows.
class PopupExperience {
 public:
  PopupExperience(const Json& json, const CustomDataAnswers& answers);

  std::string Id;
  QualifyingRules rules;
  /// Popups that share one are related.
  std::vector<std::string> PopupTags;
  std::vector<std::string> CustomData;
  PopupBuildDefinition BuildDefinition;
  ViewSettingsList viewSettings;

  /// Of the local storage; all that have no id share one.
  static std::string DontShowAgainKey(std::string_view id);
  bool DoesPopupExperienceQualify() const;

  // These two count no visit.
  bool CanTriggerPopup(const std::string& location);
  bool WillVisitingLocationTriggerPopupNextTime(const std::string& location);
  /// One visit, if it can trigger there at all.
  bool DoesVisitingLocationTriggerPopup(const std::string& location);
  void PopupSuccessfullyTriggered(const std::string& location);
  /// It is this one, or they share a tag.
  bool IsRelatedTo(const PopupExperience& other) const;
  void RelatedPopupTriggered(const PopupExperience& triggered);
  /// While a relative waits to be seen, this one can't trigger.
  LockCount waitingRelatives;

  /// Starts the downloads that it needs.
  void PrepareDecorators();

 private:
  bool IsAllForSale() const;

  const CustomDataAnswers& answers;
};

using PopupExperiences = std::vector<std::shared_ptr<PopupExperience>>;

/// Popups of which only the first that is for this player is shown.
class PopupSegmentedExperience {
 public:
  PopupSegmentedExperience(const Json& json, const CustomDataAnswers& answers);

  const std::string& GetSegmentID() const { return segmentId; }
  bool IsSegmentedExperienceViable() const { return !experiences.empty(); }
  const PopupExperiences& GetExperiences() const { return experiences; }
  /// Chooses it anew if asked to, and then starts its downloads; none when none qualifies.
  std::shared_ptr<PopupExperience> GetCurrentExperience(bool reevaluate);

 private:
  std::string segmentId;
  /// Those that may come to qualify in this session, and the others.
  PopupExperiences experiences, inactiveExperiences;
  std::shared_ptr<PopupExperience> currentExperience;
};

}  // namespace Velmora
