#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class ModelTable;
class Texture;

/// " #5"
std::string GetChallengeStreetNumber(const std::string& zoneChallengeIndex);
/// "MAIN STREET"
std::string GetChallengeStreetName(const std::string& challengeTitleLocKey);
/// "MAIN STREET #5"
std::string GetFullChallengeName(const std::string& challengeTitleLocKey,
                                 const std::string& zoneChallengeIndex);

/// One of the things that a challenge asks for, and how far the player is with it.
struct Goal {
  bool complete = false;
  /// The game in which it is reached, or "None" for any.
  std::string actionId;
  std::string targetTextLocKey, targetImage;
  int targetNum = 0, targetImageCount = 0;
  /// 1 is all of it.
  Decimal percentComplete;
  /// Not shown to the player yet.
  bool justCompleted = false;
  /// A game in any letters becomes the one that it names.
  void SetActionId(const std::string& game);
  void Describe(ModelTable& table);
};

/// A stop on the map of the strip: something to reach, and what it earns.
struct Challenge {
  int challengeId = 0;
  /// Its number within its zone.
  int zoneChallengeIndex = 0;
  /// The zone, and the key of the zone's text.
  std::string challengeGroup, challengeGroupLocKey;
  int completedStars = 0;
  std::string challengeTitleLocKey;
  /// "AND": all goals are needed, else one of them.
  std::string goalRelationship;
  int chipAward = 0, loyaltyAward = 0, xpAward = 0;
  /// The product that buys the player past it.
  std::string skipIap;
  bool skippable = false, canActivate = false;
  std::vector<Goal> goals;

  std::string GetFullChallengeName() const;
  void Describe(ModelTable& table);
};

NAMED_ENUM(GameType, Blackjack, Slots, VideoPoker, Unknown);
/// Whether the strip is open to the player.
struct StripUnlockStatus {
  bool stripIsUnlocked = false;
  GameType gameType = GameType::Blackjack;
  void Describe(ModelTable& table);
};

/// A friend's place on the strip.
struct StripFriend {
  int challengeId = 0;
  std::string challengeTitleLocKey, zoneChallengeIndex;
  std::int64_t facebookId = 0;
  std::string friendName;
  Decimal goalsPercentComplete;
  int level = 0;
  int starsCompleted = 0;
  /// Of bronze, silver and gold; those at the end may be missing.
  std::vector<int> starsCompletedTotals;
  /// For who has fetched it; the server sends none.
  std::shared_ptr<Texture> friendProfileImage;

  void ClearTextureData() { friendProfileImage.reset(); }
  int BronzeStarsCompleted() const { return StarsOf(0); }
  int SilverStarsCompleted() const { return StarsOf(1); }
  int GoldStarsCompleted() const { return StarsOf(2); }
  std::string GetFullChallengeName() const;
  void Describe(ModelTable& table);

 private:
  int StarsOf(std::size_t kind) const {
    return kind < starsCompletedTotals.size() ? starsCompletedTotals[kind] : 0;
  }
};

namespace Challenges {

/// The whole strip as the player has it.
struct State {
  int activeChallengeId = 0;
  std::vector<std::shared_ptr<Challenge>> challenges;
  /// Without the one that unlocks the strip.
  int challengeTotal = 0;

  void UpdateProgress(int index, std::shared_ptr<Challenge> newProgress);
  void AddNewChallenge(std::shared_ptr<Challenge> newChallenge);
  /// Takes the server's number, which counts all.
  void SetChallengeTotal(int total) { challengeTotal = total - 1; }
  void Describe(ModelTable& table);
};

/// Asks that another challenge be the active one.
struct ActivateRequest {
  int newChallengeId = 0;
  void Describe(ModelTable& table);
};

}  // namespace Challenges

}  // namespace Velmora
