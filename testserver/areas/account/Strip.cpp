// The strip: twelve challenges of three stars each, behind the one that opens it.
#include "testserver/Casino.h"
#include "testserver/areas/account/Levels.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora::ServerSide {
namespace {

constexpr int OPENING = 0, STARS = 3, CHALLENGES_IN_ZONE = 4;
/// For bronze, the chips also for zone 1. Silver doubles targets and awards, gold triples them.
constexpr int CHIP_AWARD = 200, LOYALTY_AWARD = 25, EXPERIENCE_AWARD = 100;
// Goals that leave the game out get this value. It switches off the table check in CountStep and
// is sent as it stands in ActionId.
constexpr std::string_view ANY_TABLE = "None";

// The kind is compared as text in CountEarnings, CountStep and GainOf, and one that none of them
// knows brings 0 without an error. "Unlock" is such a kind: its count is set by CompleteOpening.
struct Goal {
  std::string_view kind;
  int target;
  /// The least that lies on the hand at its end; of "PercentageBet" its share of the balance, of "HitX" the
  /// hand's total.
  int parameter = 0;
  std::string_view game = ANY_TABLE;
};

/// A challenge's place here is its id.
const struct Challenge {
  const char* title;
  std::vector<Goal> goals;
  // If false, one finished goal is enough for the star. Write sends this as "AND" or "OR", and
  // IsMet decides by that text.
  bool needsAll = true;
} CHALLENGES[] = {
    {"Opening", {{"Unlock", 1}}},
    {"LanternRow", {{"Wins", 5, 10}}},
    {"LanternRow", {{"XP", 1200}}},
    {"LanternRow", {{"BetChipAmt", 8, 100}}},
    {"LanternRow", {{"Chips", 1500}, {"Blackjacks", 1}}, false},
    {"HarbourWalk", {{"HitX", 2, 12}}},
    {"HarbourWalk", {{"WinDoubles", 1, 10}, {"WinSplits", 1, 10}}, false},
    {"HarbourWalk", {{"Wins", 3, 50}, {"BetChipAmt", 2, 250}}},
    {"FreeBetArcade", {{"Wins", 2, 10, "FreeBet"}}},
    {"CometHeights", {{"Loyalty", 25}}},
    {"CometHeights", {{"PercentageBet", 2, 2}, {"Wins", 5, 10}}, false},
    {"CometHeights", {{"Chips", 2000}}},
    {"CometHeights", {{"Blackjacks", 1}, {"Wins", 5, 100}}},
};
// Thirteen with the opening. Nothing lets Strip::reached grow beyond this, so an index into it is
// also a valid index into CHALLENGES.
constexpr int TOTAL = std::size(CHALLENGES);

// Fixed entries for the friends list. `challenge` is used unchecked as an index into CHALLENGES,
// and the three numbers in `stars` are sent singly and as their sum, 4 + 1 + 1 = 6 for the second
// entry.
const struct {
  int id;
  const char* name;
  int level, challenge;
  std::array<int, STARS> stars;
} FRIENDS[] = {
    {201, "Ansa Veldt", 9, 2, {1, 0, 0}},
    {202, "Corin Maddow", 14, 2, {4, 1, 1}},
    {203, "Ilse Tarrow", 11, 4, {3, 1, 0}},
    {204, "Juno Brask", 25, 7, {6, 4, 2}},
};

// There is room for two counts, and Count and PartsOf index them by the goal's place, so a
// challenge with a third goal would need a longer default here.
struct Progress {
  int stars = 0;
  /// For each goal, towards the next star.
  std::vector<Decimal> counts = {0, 0};
  void Describe(ModelTable& table) { MODEL_FIELDS(table, stars, counts); }
};

struct Strip {
  static constexpr const char* NAME = "Strip";
  /// By id, up to the furthest that he has reached.
  std::vector<Progress> reached = {{}};
  int active = OPENING;
  bool isCounting = true;
  /// The balances when they were last looked at: these two count wherever they come from.
  Decimal experience, loyalty;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, reached, active, isCounting, experience, loyalty); }

  // Opens the next challenge once the last one reached has a star, then picks the lowest id among
  // those with the fewest: after stars 2, 1, 1 a fourth is added with 0 and becomes active. The
  // opening is left out of the search, so it must have its star before this is called, or the
  // range would be empty. Adding may move the elements, so a Progress reference taken earlier must
  // not be used afterwards.
  void ActivateFirstWithFewestStars() {
    if (std::ssize(reached) < TOTAL && reached.back().stars > 0) reached.emplace_back();
    active = int(std::ranges::min_element(reached.begin() + 1, reached.end(), {}, &Progress::stars) -
                 reached.begin());
  }
};

// Rounds up, so that ids 1 to 4 give zone 1 and 5 gives (5 + 3) / 4 = 2. The opening gets 3 / 4 =
// 0, a zone of its own.
int ZoneOf(int id) { return (id + CHALLENGES_IN_ZONE - 1) / CHALLENGES_IN_ZONE; }
int PlaceInZone(int id) { return id == OPENING ? 0 : (id - 1) % CHALLENGES_IN_ZONE + 1; }
// The star that he is playing for: 1 with no stars, 3 with two. It stays 3 after the last star, so
// the counts kept from then are still measured against the targets that earned it. For the opening
// it is 0, which makes its awards nothing.
int FactorOf(int id, const Progress& progress) {
  return id == OPENING ? 0 : std::min(progress.stars + 1, STARS);
}

// The opening's factor of 0 is lifted to 1 here, since PartsOf divides by the target. With factor
// 2, five wins become ten.
int TargetOf(const Goal& goal, int factor) { return goal.target * std::max(factor, 1); }

/// How far he is with each goal, from 0 to 1.
std::vector<Decimal> PartsOf(int id, const Progress& progress) {
  const auto& goals = CHALLENGES[id].goals;
  std::vector<Decimal> parts;
  for (std::size_t i = 0; i < goals.size(); ++i) {
    // A count can overshoot its target, as chips and experience come in lumps; the cap keeps the
    // share at 1, which Write tests for completeness.
    const Decimal part = progress.counts[i] / TargetOf(goals[i], FactorOf(id, progress));
    parts.push_back(std::min(part, Decimal(1)));
  }
  if (progress.stars < STARS) return parts;
  // They may have been raised since he finished it.
  if (CHALLENGES[id].needsAll) return std::vector<Decimal>(parts.size(), 1);
  *std::ranges::max_element(parts) = 1;
  // With "OR" only the goal that was furthest is shown as finished: shares of 0.2 and 0.9 become
  // 0.2 and 1.
  return parts;
}

// Besides being the answer to the client, this is what IsMet judges and what AwardStar pays from.
// Awards are for the star being played for: challenge 5 with one star is in zone 2 with factor 2,
// so it offers 200 * 2 * 2 = 800 chips, 50 loyalty and 200 experience.
Json Write(int id, const Progress& progress) {
  const Challenge& challenge = CHALLENGES[id];
  const int factor = FactorOf(id, progress);
  const std::vector<Decimal> parts = PartsOf(id, progress);
  Json goals = Json::List();
  for (std::size_t i = 0; i < challenge.goals.size(); ++i) {
    const Goal& goal = challenge.goals[i];
    goals.Add(Json::Object({{"ActionId", goal.game},
                            {"TargetImage", goal.kind},
                            {"TargetTextLocKey", "CHALLENGE_GOAL_" + std::string(goal.kind)},
                            {"TargetNum", TargetOf(goal, factor)},
                            {"TargetImageCount", goal.parameter},
                            {"Complete", parts[i] == 1},
                            {"PercentComplete", ToJson(parts[i])}}));
  }
  return Json::Object({{"ChallengeId", id},
                       {"Zone", std::to_string(ZoneOf(id))},
                       {"ZoneChallengeIndex", PlaceInZone(id)},
                       {"ChallengeTitleLocKey", challenge.title},
                       {"CompletedStars", progress.stars},
                       {"GoalRelationship", challenge.needsAll ? "AND" : "OR"},
                       {"CurrentGoals", std::move(goals)},
                       {"ChipAward", CHIP_AWARD * ZoneOf(id) * factor},
                       {"LoyaltyAward", LOYALTY_AWARD * factor},
                       {"XpAward", EXPERIENCE_AWARD * factor},
                       {"PlayerCanActivate", progress.stars < STARS},
                       {"Skippable", false}});
}

Json WriteActive(const Strip& strip) { return Write(strip.active, strip.reached[strip.active]); }

/// `gain` says what a goal of the active challenge gets.
void Count(Player& player, const std::function<Decimal(const Goal&)>& gain) {
  Strip& strip = player.State<Strip>();
  Progress& progress = strip.reached[strip.active];
  // When all challenges have three stars, the active one is a finished one, and its counts stay as
  // they were.
  if (!strip.isCounting || progress.stars == STARS) return;
  const auto& goals = CHALLENGES[strip.active].goals;
  for (std::size_t i = 0; i < goals.size(); ++i) progress.counts[i] += gain(goals[i]);
}

void NoteBalances(Player& player) {
  player.State<Strip>().experience = EarnedExperience(player);
  player.State<Strip>().loyalty = player.loyalty;
}

// Adds what experience and loyalty have grown by since the last look, then notes the new balances
// so that nothing counts twice. They are noted even if the active challenge has no such goal;
// otherwise earlier earnings would fall to whichever challenge comes next.
void CountEarnings(Player& player) {
  const Strip& strip = player.State<Strip>();
  Count(player, [&](const Goal& goal) {
    const Decimal change = goal.kind == "XP"        ? EarnedExperience(player) - strip.experience
                           : goal.kind == "Loyalty" ? player.loyalty - strip.loyalty
                                                    : 0;
    // Spent loyalty takes nothing away. Going from 80 to 50 counts 0, and a later rise to 60
    // counts 10, because 50 was noted in between.
    return std::max(change, Decimal(0));
  });
  NoteBalances(player);
}

/// What a hand of a finished swing brings a goal. `firstBet` and `balance` are those of the deal.
Decimal GainOf(const Goal& goal, const Hand& hand, Decimal firstBet, bool isSplit, Decimal balance) {
  const bool isBlackjack = hand.result == HandResult::Blackjack;
  const bool isWon = isBlackjack || hand.result == HandResult::Win, isEnough = hand.wager >= goal.parameter;
  if (goal.kind == "Wins") return int(isWon && isEnough);
  // A wager above the first bet is the sign of a double; `parameter` is held against the raised
  // wager.
  if (goal.kind == "WinDoubles") return int(isWon && isEnough && hand.wager > firstBet);
  if (goal.kind == "WinSplits") return int(isWon && isEnough && isSplit);
  // Goes by the cards and not by the result, so it counts even if the hand isn't won. A two-card
  // 21 after a split doesn't count.
  if (goal.kind == "Blackjacks") return int(!isSplit && hand.HasTwoCardsOf21());
  if (goal.kind == "BetChipAmt") return int(isEnough);
  // Multiplied out to avoid a division: with a balance of 5000 and a parameter of 2, the wager has
  // to be at least 100.
  if (goal.kind == "PercentageBet") return int(hand.wager * 100 >= balance * goal.parameter);
  // Only winnings count, and losses aren't subtracted. A wager of 100 brings 100, or 150 with a
  // blackjack.
  if (goal.kind == "Chips" && isWon) return isBlackjack ? hand.wager * 3 / 2 : hand.wager;
  return 0;
}

void CountStep(Call& call, const TableStep& step) {
  Count(call.player, [&](const Goal& goal) -> Decimal {
    if (goal.game != ANY_TABLE && goal.game != step.table.game.name) return 0;
    // Judged with each move, while the other kinds wait for the end of the swing. The move is
    // tested first, so the hand is only looked at for a hit.
    if (goal.kind == "HitX") return int(step.move == Hit && step.hand->HighValue() == goal.parameter);
    Decimal gain;
    // IsOver stands in the loop's condition, so a step in an unfinished swing adds nothing and its
    // hands aren't counted early.
    for (int seat = 0; seat < SEATS && step.swing.IsOver(); ++seat) {
      const auto hands = step.swing.HandsAt(seat);
      for (const Hand& hand : hands) {
        gain += GainOf(goal, hand, step.swing.ToKeep().wagers[seat], hands.size() > 1,
                       call.player.credits - step.swing.Won());
      }
    }
    return gain;
  });
}

bool IsMet(const Json& challenge) {
  const auto isComplete = [](const Json& goal) { return As<bool>(goal["Complete"]); };
  const auto& goals = challenge["CurrentGoals"].Items();
  return challenge["GoalRelationship"].Text() == "AND" ? std::ranges::all_of(goals, isComplete)
                                                       : std::ranges::any_of(goals, isComplete);
}

/// The game is told the new stars, but the goals and awards of the star just earned.
void AwardStar(Call& call, Json challenge) {
  Strip& strip = call.player.State<Strip>();
  Progress& progress = strip.reached[strip.active];
  // The next star starts from zero, without any surplus: seven wins where five were asked leave 0
  // of 10. After the third star, and for the opening, the counts stay, so that they still show as
  // finished.
  if (++progress.stars < STARS && strip.active != OPENING) progress.counts = Progress().counts;
  if (strip.active != OPENING) {
    call.Pay(Currency::Credits, As<Decimal>(challenge["ChipAward"]), "Challenge");
    call.Pay(Currency::Loyalty, As<Decimal>(challenge["LoyaltyAward"]), "Challenge");
    call.Pay(Currency::Experience, As<Decimal>(challenge["XpAward"]), "Challenge");
    // Without this the loyalty and experience just awarded would count towards the next challenge
    // at the following CountEarnings.
    NoteBalances(call.player);
  }
  challenge.Set("CompletedStars", progress.stars);
  challenge.Set("PlayerCanActivate", progress.stars < STARS);
  call.news.events.Set("ChallengeCompletedEvent",
                       Json::Object({{"ChallengeProgress", std::move(challenge)}}));
  // Has to stay last, as it may move the element that `progress` refers to.
  strip.ActivateFirstWithFewestStars();
}

void Judge(Call& call) {
  CountEarnings(call.player);
  Strip& strip = call.player.State<Strip>();
  Progress& progress = strip.reached[strip.active];
  // The challenge is written before the star is added, so AwardStar gets the goals and awards that
  // he has met. A finished challenge is still shown as complete, so the test of the stars keeps it
  // from being paid again. While a bonus game is offered the star waits; the counts remain, and a
  // later call awards it.
  if (Json challenge = WriteActive(strip);
      progress.stars < STARS && IsMet(challenge) && !call.OffersBonusGame())
    AwardStar(call, std::move(challenge));
  // Reads the strip anew, because AwardStar may have switched to another challenge.
  call.news.events.Set("ChallengeProgress", WriteActive(strip));
}

/// In the answer that opens the strip.
void CompleteOpening(Call& call) {
  Strip& strip = call.player.State<Strip>();
  if (strip.active != OPENING || !IsUnlocked(call.player, "Strip")) return;
  // Set rather than added, so that a repeated call does no harm. If Judge has to put the star off,
  // the opening stays active with its count at 1, and the end of a later round awards it.
  strip.reached[OPENING].counts[0] = 1;
  Judge(call);
}

void Welcome(Call& call, const Newcomer& newcomer) {
  Strip& strip = call.player.State<Strip>();
  strip.isCounting = newcomer.playsChallenges;
  // The balances he starts with are not earnings.
  NoteBalances(call.player);
  if (!IsUnlocked(call.player, "Strip")) return;
  // Replaces whatever was there with a finished opening, then adds the newcomer's challenges by id
  // from 1 on; stars beyond the last challenge are dropped.
  strip.reached = {{.stars = 1, .counts = {1, 0}}};
  for (const int stars : newcomer.stars) {
    if (std::ssize(strip.reached) < TOTAL) strip.reached.push_back({.stars = stars});
  }
  strip.ActivateFirstWithFewestStars();
}

void TellStrip(Call& call, Json& startUp) {
  const Json strip =
      Json::Object({{"GameType", "Blackjack"}, {"StripIsUnlocked", IsUnlocked(call.player, "Strip")}});
  startUp.Set("StripsUnlocked", Json::List({strip}));
}

Json Challenges(Call& call) {
  CountEarnings(call.player);
  const Strip& strip = call.player.State<Strip>();
  Json challenges = Json::List();
  for (int id = 0; id < std::ssize(strip.reached); ++id) challenges.Add(Write(id, strip.reached[id]));
  return Json::Object({{"ActiveChallengeId", strip.active},
                       {"Challenges", std::move(challenges)},
                       {"ChallengeTotal", TOTAL}});
}

Json Activate(Call& call) {
  // Before the switch, so that what he has earned until now goes to the challenge he is leaving.
  // That one keeps its counts for when he comes back.
  CountEarnings(call.player);
  Strip& strip = call.player.State<Strip>();
  const int id = As<int>(call.body.AnyCase("NewChallengeId"));
  // Asking for the active challenge again is answered and not refused, even if it is the opening
  // or finished.
  if (id == strip.active) return WriteActive(strip);
  if (id <= OPENING || id >= std::ssize(strip.reached) || strip.reached[id].stars == STARS)
    throw Refusal(BAD_REQUEST, "This challenge can't be activated");
  strip.active = id;
  return WriteActive(strip);
}

Json Friends(Call&) {
  Json friends = Json::List();
  for (const auto& [id, name, level, challenge, stars] : FRIENDS) {
    friends.Add(Json::Object({{"FacebookId", id},
                              {"FriendName", name},
                              {"Level", level},
                              {"ChallengeId", challenge},
                              {"ChallengeTitleLocKey", CHALLENGES[challenge].title},
                              {"ZoneChallengeIndex", std::to_string(PlaceInZone(challenge))},
                              {"GoalsPercentComplete", 0.5},
                              {"StarsCompleted", stars[0] + stars[1] + stars[2]},
                              {"StarsCompletedTotals", Json::List({stars[0], stars[1], stars[2]})}}));
  }
  return friends;
}

}  // namespace

void AddStrip(Casino& casino) {
  casino.Route("GET", "challenges/strip/Blackjack", Challenges);
  casino.Route("POST", "challenges/activechallenge/Blackjack", Activate);
  casino.Route("GET", "friends/strip", Friends);
  casino.welcome.Add(Welcome);
  casino.startUp.Add(TellStrip);
  // Catches experience and loyalty that come from outside a round, while the challenge they belong
  // to is still active.
  casino.common.Add([](Call& call, Json&) { CountEarnings(call.player); });
  casino.The<TableHooks>().played.Add(CountStep);
  casino.roundEnded.Add([](Call& call, const Round&) { Judge(call); });
  casino.The<LevelHooks>().reached.Add(CompleteOpening);
}

}  // namespace Velmora::ServerSide
