#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Decimal.h"

namespace Velmora {

struct Challenge;
class ProgressBarController;
class RichText;

/// A page's banner: the stars that are earned, and the next one as far as it has come.
class ChallengeStarController : public Component {
 public:
  static void Describe(ClassTable& table);
  /// Bronze, silver and gold. Each has the clipped sprite "Fill" and the effects "Pinwheels", "Glitter" and
  /// "Collection".
  std::vector<Ref<SceneObject>> stars;

  /// A star that was just earned is celebrated, and the next one isn't shown yet.
  void SetStarNumber(const Challenge& challenge, bool justCollected);
};

/// How far a goal has come: a bar with a percentage, which may give way to a check mark.
class ChallengeProgressController : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> percentageMesh;
  Ref<ProgressBarController> progressBar;
  Ref<SceneObject> completeCheck, completeCheckFX;
  bool showCheckMarkAt100 = true;

  /// 1 is all of it.
  void SetProgressPercentage(Decimal percentage);
  FrameTask AnimateCheckMark();
};

/// Lets the awards fly from these icons to their meters; without an icon one doesn't. Experience is not the
/// player's until now.
struct AwardIcons {
  Ref<SceneObject> chips, loyalty, experience;
};
void CollectAwards(const Challenge& challenge, const AwardIcons& from);

}  // namespace Velmora
