#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/json/Json.h"

namespace Velmora {

// Whether something that is configured remotely is for this player now. All three models read their keys from
// one object. A new key needs its row in `PublishedForms.cpp`, or published tables lose it.

/// For whom: level, balances, log-ins, unlocks, spending, support code and platform.
class RequirementsModel {
 public:
  explicit RequirementsModel(const Json& json = {});

  bool IsActive() const;
  /// False when something stands against it that no play can change.
  bool CouldEverBeActive() const;

 private:
  /// Both ends belong to it.
  struct Range {
    Decimal least, most;
    bool Holds(const Decimal& value) const { return least <= value && value <= most; }
  };

  bool AreLoginsRight() const;
  bool IsForThisAccount() const;

  Range level, chipBalance, loyaltyBalance;
  std::optional<Range> lifeTimeSpend, daysSinceLastPurchase;
  std::optional<bool> facebookLoginState, appleLoginState, loginState;
  std::vector<std::string> unlocksGameRoomRequired;
  std::vector<std::string> supportCodeShowList, supportCodeNoShowList, supportedPlatforms;
};

/// When, by the server's clock. Its "session" is the life of the model.
class ScheduleModel {
 public:
  explicit ScheduleModel(const Json& json = {});

  bool IsActive() const;
  bool IsBeforeEvent() const;
  bool CouldEverBeActive() const { return !cannotBeActiveThisSession && (IsActive() || IsBeforeEvent()); }

 private:
  DateTime startDate, endDate;
  bool shouldRemainActive = false;
  mutable bool remainsActiveForWholeSession = false;
  bool cannotBeActiveThisSession = false;
};

/// In which of the server's promotions the player must be, and in which not.
class PromoEventModel {
 public:
  explicit PromoEventModel(const Json& json = {});

  bool IsActive() const;
  bool CouldEverBeActive() const { return IsActive(); }

 private:
  /// Promotions with their groups; an empty one stands for any.
  std::vector<std::pair<std::string, std::string>> promosRequirement, ignoreIfInPromo;
};

/// The three together.
struct QualifyingRules {
  RequirementsModel requirements;
  PromoEventModel promoEvent;
  ScheduleModel schedule;

  explicit QualifyingRules(const Json& json = {}) : requirements(json), promoEvent(json), schedule(json) {}
  bool IsActive() const { return requirements.IsActive() && promoEvent.IsActive() && schedule.IsActive(); }
  bool CouldEverBeActive() const {
    return requirements.CouldEverBeActive() && promoEvent.CouldEverBeActive() && schedule.CouldEverBeActive();
  }
};

}  // namespace Velmora
