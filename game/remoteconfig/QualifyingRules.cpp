/*
 * Decides whether remotely configured content is for this player now. The models read their keys
 * once, when they are made, and `IsActive` compares them with the player's progress, log-ins,
 * promotions and the server's clock as they are at the call. `CouldEverBeActive` lets a caller
 * drop early what this session can't bring. The schedule also has a state of its own: it remembers
 * whether it was active, so when it is made and when it is asked both matter.
 */
#include "game/remoteconfig/QualifyingRules.h"

#include <algorithm>
#include <climits>

#include "engine/value/Text.h"
#include "engine/value/json/JsonType.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/framework/time/ServerTime.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/social/AuthManager.h"

namespace Velmora {
namespace {

constexpr std::string_view PLATFORM = "googleplay";
constexpr int HIGHEST_LEVEL = 5000;

Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }
DateTime Now() { return The<ServerTime>().GetServerTime(); }

std::vector<std::string> ReadTexts(const Json& list) { return As<std::vector<std::string>>(list); }

// Three answers: no value demands nothing, "OUT" demands that the player is logged out, and other
// text that he is logged in.
std::optional<bool> ReadLoginState(const Json& state) {
  return state.HasValue() ? std::optional(state.Text() != "OUT") : std::nullopt;
}

// Missing and unreadable are kept apart, because the first leaves a schedule open and the second
// has to close it.
DateTime ReadDate(const Json& date, DateTime absent, DateTime unreadable) {
  if (date.Text().empty()) return absent;
  const std::optional<DateTime> time = DateTime::Parse(date.Text());
  return time ? time->ToUtc() : unreadable;
}

std::vector<std::pair<std::string, std::string>> ReadPromos(const Json& object) {
  std::vector<std::pair<std::string, std::string>> promos;
  for (const auto [id, group] : object.Members()) {
    promos.emplace_back(id, group.TextOnly());
  }
  return promos;
}

/// "FreeBet" and "Slots_Rizazed" ask for a game that is open, "FreeBet_corvel" for a room that is not yet.
bool HoldsUnlock(const std::string& entry) {
  const std::vector<std::string_view> parts = Split(entry, "_");
  // An entry of three or more parts demands nothing.
  if (parts.size() > 2) return true;
  // `back()` serves both forms: "FreeBet" itself, and "Rizazed" without its "Slots".
  if (parts.size() == 1 || parts[0] == "Slots") return Player()->HasPlayerUnlockedGame(parts.back());
  return !CollectibleManager::GetInstance()->IsRoomUnlocked(parts[0], parts[1]);
}

}  // namespace

RequirementsModel::RequirementsModel(const Json& json)
    : facebookLoginState(ReadLoginState(json["RequiredFBLoginState"])),
      appleLoginState(ReadLoginState(json["RequiredAppleLoginState"])),
      loginState(ReadLoginState(json["RequiredLoginState"])),
      unlocksGameRoomRequired(ReadTexts(json["RequiredGameUnlocks"])),
      supportCodeShowList(ReadTexts(json["RequiredSupportCodeShowList"])),
      supportCodeNoShowList(ReadTexts(json["RequiredSupportCodeNoShowList"])),
      supportedPlatforms(ReadTexts(json["RequiredPlatforms"])) {
  // None when neither end is given; a single missing end takes the usual one. With just a
  // "RequiredMinLevel" of 20, the range is 20 to 5000.
  const auto range = [&json](const std::string& name, Range usual) -> std::optional<Range> {
    const Json &least = json["RequiredMin" + name], &most = json["RequiredMax" + name];
    if (!least.HasValue() && !most.HasValue()) return {};
    return Range{As(least, usual.least), As(most, usual.most)};
  };
  const Range levels{1, HIGHEST_LEVEL}, amounts{0, Decimal::Max()};
  level = range("Level", levels).value_or(levels);
  chipBalance = range("ChipBalance", amounts).value_or(amounts);
  loyaltyBalance = range("LPBalance", amounts).value_or(amounts);
  lifeTimeSpend = range("LifeTimeSpend", {0, INT_MAX});
  daysSinceLastPurchase = range("DaysSinceLastPurchase", {0, INT_MAX});
}

bool RequirementsModel::IsActive() const {
  const Ref<PlayerProgressManager> player = Player();
  if (!AreLoginsRight() || !IsForThisAccount()) return false;
  if (!std::ranges::all_of(unlocksGameRoomRequired, HoldsUnlock)) return false;
  // Whoever has no purchase date passes. With at least 30 days demanded, a purchase 12 days ago
  // fails.
  if (daysSinceLastPurchase && player->lastPurchaseDate &&
      !daysSinceLastPurchase->Holds((Now() - *player->lastPurchaseDate).Days())) {
    return false;
  }
  if (lifeTimeSpend && !lifeTimeSpend->Holds(player->lifeTimeSpend)) return false;
  return level.Holds(player->currentLevel) && chipBalance.Holds(player->CreditsBalance()) &&
         loyaltyBalance.Holds(player->LoyaltyBalance());
}

// Looks at upper ends of level and spending alone, which play doesn't bring back down: with a
// highest level of 10, a player at 12 is out for good, while one at 3 may still reach a least
// level of 5. Balances and log-ins can change either way, so they aren't asked.
bool RequirementsModel::CouldEverBeActive() const {
  if (lifeTimeSpend && Player()->lifeTimeSpend > lifeTimeSpend->most) return false;
  return IsForThisAccount() && Player()->currentLevel <= level.most;
}

bool RequirementsModel::AreLoginsRight() const {
  const bool facebook = AuthManager::GetInstance()->IsFacebookLoggedIn();
  const bool apple = AuthManager::GetInstance()->IsAppleLoggedIn();
  const bool any = facebook || apple;
  // A state that isn't demanded is compared with itself, and so holds.
  return facebookLoginState.value_or(facebook) == facebook && appleLoginState.value_or(apple) == apple &&
         loginState.value_or(any) == any;
}

bool RequirementsModel::IsForThisAccount() const {
  const std::string code = Player()->accountSupportCode;
  // The no-show list goes first: a code on both lists is refused. An empty show list admits the
  // others.
  if (std::ranges::count(supportCodeNoShowList, code)) return false;
  if (!supportCodeShowList.empty() && !std::ranges::count(supportCodeShowList, code)) return false;
  // The configured names are put in small letters for the comparison, so "GooglePlay" matches too.
  return supportedPlatforms.empty() || std::ranges::count(supportedPlatforms, PLATFORM, ToLower);
}

// An unreadable start becomes the latest time and an unreadable end the earliest, so a mistyped
// date keeps the schedule from ever being active.
ScheduleModel::ScheduleModel(const Json& json)
    : startDate(ReadDate(json["StartDate"], DateTime(), DateTime::Latest())),
      endDate(ReadDate(json["EndDate"], DateTime::Latest(), DateTime())),
      shouldRemainActive(As<bool>(json["RemainActiveForWholeSession"])) {
  const bool waitsForNewSession = As<bool>(json["OnlyGoActiveFromScheduleAfterNewSession"]);
  if (!shouldRemainActive && !waitsForNewSession) return;
  // Must run while `cannotBeActiveThisSession` is still false. It also sets the lasting state if
  // the model is made within its time. For a schedule from 10:00 to 12:00 that waits for a new
  // session, a model made at 9:50 stays off for its whole life, and one made at 10:05 is on.
  const bool isActiveNow = IsActive();
  cannotBeActiveThisSession = waitsForNewSession && !isActiveNow;
}

bool ScheduleModel::IsActive() const {
  const DateTime now = Now();
  const bool isBetween = startDate < now && now < endDate;
  // Noted only when somebody asks within the time: made at 9:00 and first asked at 13:00, a
  // schedule from 10:00 to 12:00 is not active; made at 11:00, it is.
  if (isBetween && shouldRemainActive) remainsActiveForWholeSession = true;
  return (isBetween || remainsActiveForWholeSession) && !cannotBeActiveThisSession;
}

// Includes the start itself, which `IsActive` leaves out, so no moment falls between the two.
bool ScheduleModel::IsBeforeEvent() const { return Now() <= startDate; }

PromoEventModel::PromoEventModel(const Json& json)
    : promosRequirement(ReadPromos(json["PromosRequirement"])),
      ignoreIfInPromo(ReadPromos(json["IgnoreIfInPromo"])) {}

bool PromoEventModel::IsActive() const {
  const auto isIn = [](const auto& promo) { return Player()->IsInPromoGroup(promo.first, promo.second); };
  // Empty lists demand nothing: `all_of` and `none_of` are both true for them.
  return std::ranges::all_of(promosRequirement, isIn) && std::ranges::none_of(ignoreIfInPromo, isIn);
}

}  // namespace Velmora
