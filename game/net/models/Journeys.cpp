/*
 * Binds the journey models' members to the table that converts them from and to JSON. The table
 * reaches the nested models through their own Describe.
 */
#include "game/net/models/Journeys.h"

#include "engine/value/json/ModelTable.h"
#include "game/net/models/Challenges.h"

namespace Velmora {

void JourneyInfoAvailibilty::Describe(ModelTable& table) {
  MODEL_FIELDS(table, name, lockDate, unlockDate, unlockLevel, unlocked);
}

void JourneyInfoNode::Describe(ModelTable& table) { MODEL_FIELDS(table, current, max); }

void JourneyInfoProgress::Describe(ModelTable& table) {
  MODEL_FIELDS(table, journey, bronzeStars, silverStars, goldStars, nodesUnlocked);
}

void JourneyInfoModel::Describe(ModelTable& table) {
  MODEL_FIELDS(table, journeysEnabled, activeJourney, availableJourneys, journeyProgress);
}

void JourneySummary::Describe(ModelTable& table) {
  // Describe isn't virtual and this one hides the base's, so without this call the four inherited
  // members would have no rows.
  JourneyInfoModel::Describe(table);
  MODEL_FIELDS(table, activeChallenge);
}

}  // namespace Velmora
