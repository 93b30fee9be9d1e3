/*
 * Describes the challenges of the strip for JSON, puts together the names shown for them and keeps
 * the player's list of them up to date. Challenge and StripFriend build their full names through
 * the same free functions, so both read alike. Goal and State take some values through setters,
 * which adjust what the server sends before it is kept.
 */
#include "game/net/models/Challenges.h"

#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "game/framework/KQLog.h"
#include "game/framework/published/PublishedWords.h"
#include "game/localization/Language.h"

namespace Velmora {

std::string GetChallengeStreetNumber(const std::string& zoneChallengeIndex) {
  return " #" + zoneChallengeIndex;
}

std::string GetChallengeStreetName(const std::string& challengeTitleLocKey) {
  // Upper case is applied after the text is looked up, so it affects the translated name and not
  // the key. "MAIN" is looked up as "STRIP_ZONE_MAIN".
  return ToUpper(Localized("STRIP_ZONE_" + challengeTitleLocKey));
}

std::string GetFullChallengeName(const std::string& challengeTitleLocKey,
                                 const std::string& zoneChallengeIndex) {
  return GetChallengeStreetName(challengeTitleLocKey) + GetChallengeStreetNumber(zoneChallengeIndex);
}

void Goal::Describe(ModelTable& table) {
  MODEL_FIELDS(table, complete, targetTextLocKey, targetNum, targetImage, targetImageCount, percentComplete,
               justCompleted);
  table.Set("ActionId", this, &Goal::SetActionId);
  MODEL_LOCAL(table, actionId);
}

// A name that GameNamed doesn't know is kept as it was sent.
void Goal::SetActionId(const std::string& game) { actionId = GameNamed(game).value_or(game); }

void Challenge::Describe(ModelTable& table) {
  MODEL_FIELDS(table, challengeId, zoneChallengeIndex, completedStars, challengeTitleLocKey, goalRelationship,
               chipAward, loyaltyAward, xpAward, skipIap, skippable);
  // These four keys are written out because the server's names for them differ from the members'.
  table.Field("Zone", challengeGroup);
  table.Field("ZoneLocKey", challengeGroupLocKey);
  table.Field("PlayerCanActivate", canActivate);
  table.Field("CurrentGoals", goals);
}

std::string Challenge::GetFullChallengeName() const {
  // The namespace is needed: inside the struct the plain name finds this method, which takes no
  // arguments, and hides the free function.
  return Velmora::GetFullChallengeName(challengeTitleLocKey, std::to_string(zoneChallengeIndex));
}

void StripUnlockStatus::Describe(ModelTable& table) { MODEL_FIELDS(table, stripIsUnlocked, gameType); }

void StripFriend::Describe(ModelTable& table) {
  MODEL_FIELDS(table, challengeId, challengeTitleLocKey, facebookId, goalsPercentComplete, level,
               starsCompleted, starsCompletedTotals, zoneChallengeIndex, friendName);
  MODEL_LOCAL(table, friendProfileImage);
}

std::string StripFriend::GetFullChallengeName() const {
  // A friend's index is already text, so unlike in Challenge there is nothing to convert.
  return Velmora::GetFullChallengeName(challengeTitleLocKey, zoneChallengeIndex);
}

namespace Challenges {

void State::Describe(ModelTable& table) {
  MODEL_FIELDS(table, activeChallengeId, challenges);
  // The setter takes one off the number sent, so 31 is kept as 30.
  table.Set("ChallengeTotal", this, &State::SetChallengeTotal);
  MODEL_LOCAL(table, challengeTotal);
}

// The index is a position in the list and not a challengeId: with three challenges 0 to 2 are
// accepted, and anything else is logged and changes nothing. The pointer is exchanged, so whoever
// still holds the old challenge keeps seeing the old progress.
void State::UpdateProgress(int index, std::shared_ptr<Challenge> newProgress) {
  if (index < 0 || std::size_t(index) >= challenges.size()) {
    KQLog::LogError("Trying to update non existing challenge");
    return;
  }
  challenges[std::size_t(index)] = std::move(newProgress);
}

void State::AddNewChallenge(std::shared_ptr<Challenge> newChallenge) {
  // Goes to the end, with no look for a challenge of the same id; challengeTotal stays as it is.
  challenges.push_back(std::move(newChallenge));
}

void ActivateRequest::Describe(ModelTable& table) { MODEL_FIELDS(table, newChallengeId); }

}  // namespace Challenges

}  // namespace Velmora
