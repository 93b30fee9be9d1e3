#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/Color.h"
#include "engine/value/Decimal.h"

namespace Velmora {

struct Challenge;
class MetaSidebarController;
class RichText;
class Sprite;

/// One of the meter's three stars.
class StarController {
 public:
  explicit StarController(Ref<SceneObject> star);

  Decimal CurrentProgress;
  /// Adds to the fill, up to 1.
  void SetStarProgress(Decimal gain);
  void ResetStarProgress();
  void ShowActiveEffect(bool active) const { activeEffect->SetActive(active); }
  void FlashStar() const;
  void DeactivateEffect() const { progressEffect->SetActive(false); }
  void SetColor(Color color) const;

 private:
  Ref<Sprite> starBg, starFg;
  Ref<SceneObject> activeEffect, progressEffect;
};

/// The round button beside a game that shows the active challenge: the stars that are earned, and the next
/// one filling up. It is grey where the game doesn't count.
class ChallengeAccumulator : public Component {
 public:
  static void Describe(ClassTable& table);

  /// At the top of the game's side bar, from that bundle. None until the strip is unlocked.
  static Task<Ref<SceneObject>> coAddTo(Ref<MetaSidebarController> sidebar, std::string bundle,
                                        std::string itemName);
  /// The active challenge; where the game doesn't count, those that do.
  static void ShowChallenge();

  float WaitToShowProgress = 0.5f;
  Color InactiveColor{150 / 255.f, 150 / 255.f, 150 / 255.f, 1}, ActiveColor{1, 1, 1, 1};

  /// From now on it follows the hub. The challenge may be none.
  void Initialize(const std::shared_ptr<Challenge>& challenge, std::string currentGameName);
  /// Bronze, silver, gold.
  const std::vector<StarController>& Stars() const { return starControllers; }

  void Awake() override;

 private:
  void SetChallenge(const std::shared_ptr<Challenge>& challenge);
  void SetAccumulatorActive(bool active, bool showExclamation);
  bool IsThisGamesPartDone(const Challenge& challenge) const;
  void ResetChallengeProgress(const Challenge& next);
  void DisplayChallengeProgress(const std::shared_ptr<Challenge>& challenge);
  FrameTask coShowProgress(Decimal gain);

  std::string curGameName;
  std::vector<StarController> starControllers;
  int activeStar = 0;
  Ref<SceneObject> availabilityBadge;
  Ref<Sprite> ringSprite;
  /// As the server last told them: in this game, and of each goal.
  Decimal previousChallengeProgress;
  std::vector<Decimal> allPreviousChallengeProgress;
  /// What has been gained and isn't in the star yet.
  Decimal unshownGain;
};

/// Writes the stars of the journey that is shown as one weighted number. Templates know a component by
/// its capital.
class DisplayCurrentJourneyStarValues : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> textMesh;
  float bronzeStarValue = 1, SilverStarValue = 2, GoldStarValue = 3;
  void Start() override;
};
using displayCurrentJourneyStarValues = DisplayCurrentJourneyStarValues;

}  // namespace Velmora
