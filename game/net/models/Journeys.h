#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Velmora {

class ModelTable;
struct Challenge;

/// When, and from which level, a journey can be played.
struct JourneyInfoAvailibilty {
  std::string name, lockDate, unlockDate;
  int unlockLevel = 0;
  bool unlocked = false;
  void Describe(ModelTable& table);
};

/// So many of so many.
struct JourneyInfoNode {
  int current = 0, max = 0;
  void Describe(ModelTable& table);
};

/// How far the player has come on one journey.
struct JourneyInfoProgress {
  std::string journey;
  std::optional<JourneyInfoNode> bronzeStars, silverStars, goldStars, nodesUnlocked;
  void Describe(ModelTable& table);
};

/// The journeys of the strip: which there are, and how far the player is.
struct JourneyInfoModel {
  std::optional<bool> journeysEnabled;
  std::string activeJourney;
  std::vector<JourneyInfoAvailibilty> availableJourneys;
  std::vector<JourneyInfoProgress> journeyProgress;
  void Describe(ModelTable& table);
};

/// The journeys, with the challenge that is being played. The game doesn't use it yet.
struct JourneySummary : JourneyInfoModel {
  std::shared_ptr<Challenge> activeChallenge;
  void Describe(ModelTable& table);
};

}  // namespace Velmora
