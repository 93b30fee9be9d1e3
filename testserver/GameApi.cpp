/*
 * Answers the game's requests for accounts, start-up and the single-deck blackjack tables. Do
 * looks up the route, logs the caller in, calls the member function that the route names and saves
 * the account; a Refusal thrown on the way skips the saving. The table operations rebuild a Swing
 * from the player's kept record, change it and store it again through TakeStep, so a swing goes on
 * across requests and sessions.
 */
#include "testserver/GameApi.h"

#include <algorithm>
#include <ranges>

#include "engine/value/DateTime.h"
#include "engine/value/Encoding.h"
#include "engine/value/ModelTable.h"
#include "engine/value/Text.h"

namespace Velmora::ServerSide {
namespace {

// Thrown to end a request; Do turns it into the answer.
struct Refusal {
  int status;
  std::string message;
  const char* flag = nullptr;  // one of the game's reasons to stop
};

constexpr int BAD_REQUEST = 400, UNAUTHORIZED = 401, NOT_FOUND = 404, CONFLICT = 409;

/// The areas with their paths; those without operations here answer "not found".
constexpr const char* AREAS[] = {
    "Startup",        "Users",      "Heartbeat",    "DeviceInfo",
    "Credentials",    "Index",      "Balances",     "Bonus",
    "BonusGames",     "Challenges", "Collectibles", "Coupon",
    "DailyBonus",     "Friends",    "Purchase",     "HourlyBonusWheel",
    "LoyaltyTimer",   "Rewards",    "LowFundFlow",  "SlotsProgressives",
    "TermsOfService",
};
constexpr const char* GAMES[] = {"RizazedSlots",         "RurezozuSlots",      "FreeBetBlackjack",
                                 "ProgressiveBlackjack", "DrelmJackBlackjack", "SingleDeckBlackjack"};

// The single-deck table. Rooms are numbered from 1; 0 is where a player is who hasn't chosen one.
constexpr int ROOMS = 19;
// Limits for each seat's bet, which must also be a whole number of chips.
constexpr int LEAST_BET = 10, GREATEST_BET = 500;
constexpr int CHIPS[] = {10, 25, 50, 100, 500};
// The side bet exists in this one room and has this one size; CheckBets refuses others.
constexpr int SIDE_BET_ROOM = 2, SIDE_BET = 5;
constexpr int AFTER_THE_DEAL = 2;  // when the side bet is decided

Json Rooms() {
  Json rooms = Json::List();
  for (int room = 1; room <= ROOMS; ++room) {
    // The last room has no next one to unlock. The node is a reference into the list, so what is
    // set below lands there.
    Json& node = rooms.Add(
        Json::Object({{"Id", room}, {"IsNextRoomUnlocked", room < ROOMS}, {"CollectionsCount", 0}}));
    if (room != SIDE_BET_ROOM) continue;
    node.Set("SideBetActive", true);
    node.Set("SideBetAmount", SIDE_BET);
    node.Set("LatestMatchPoint", AFTER_THE_DEAL);
  }
  return rooms;
}

Json Tables() {
  Json chips = Json::List();
  for (const int chip : CHIPS) chips.Add(chip);
  return Json::List({Json::Object({{"Name", "SingleDeck"},
                                   {"MinBet", LEAST_BET},
                                   {"MaxBet", GREATEST_BET},
                                   {"Chips", std::move(chips)},
                                   {"Nodes", Rooms()}})});
}

/// Whether the path is the route's; the room is what stands for its "*".
bool Matches(std::string_view pattern, std::string_view path, std::string& room) {
  const std::size_t star = pattern.find('*');
  if (star == pattern.npos) return path == pattern;
  const std::string_view after = pattern.substr(star + 1);
  // The size check leaves at least one letter for the star, so the parts before and after it can't
  // overlap.
  if (path.size() < pattern.size() || !path.starts_with(pattern.substr(0, star)) || !path.ends_with(after))
    return false;
  room = path.substr(star, path.size() - after.size() - star);
  // Compares texts, not numbers: "0" to "19" are rooms, but "07" and "20" are not.
  return std::ranges::any_of(std::views::iota(0, ROOMS + 1),
                             [&](int known) { return room == std::to_string(known); });
}

void CheckBets(const Swing::Record& bets, const std::string& room, bool sideSeatsAreOpen) {
  if (bets.wagers.size() > SEATS || bets.sideBets.size() > SEATS)
    throw Refusal(BAD_REQUEST, "There are 3 seats");
  // An empty list is refused here as well, since 0 zeros equal its size of 0.
  if (std::ranges::count(bets.wagers, Decimal(0)) == std::ssize(bets.wagers))
    throw Refusal(BAD_REQUEST, "There is no bet");
  for (std::size_t i = 0; i < bets.wagers.size(); ++i) {
    const Decimal wager = bets.wagers[i];
    if (wager == 0) continue;
    // Negative bets fall below the least one, and 10.5 fails because it is no whole number.
    if (wager < LEAST_BET || wager > GREATEST_BET || wager != wager.Truncate())
      throw Refusal(BAD_REQUEST, "The bet is not within the table's limits");
    // The bet itself is valid here, only the player may not use the seat yet, hence another status
    // than above.
    if (i != MIDDLE_SEAT && !sideSeatsAreOpen) throw Refusal(CONFLICT, "This seat is still locked");
  }
  for (std::size_t i = 0; i < bets.sideBets.size(); ++i) {
    if (bets.sideBets[i] == 0) continue;
    const bool isOffered = room == std::to_string(SIDE_BET_ROOM) && bets.sideBets[i] == SIDE_BET;
    // A side bet needs a bet on the same seat. There may be more side bets than wagers, so the
    // index is checked before the wager is read.
    if (!isOffered || i >= bets.wagers.size() || bets.wagers[i] == 0)
      throw Refusal(BAD_REQUEST, "There is no such side bet");
  }
}

/// The player answers for each seat, or only for those with a bet.
std::vector<int> InsuredSeats(const std::vector<bool>& answers, const std::vector<Decimal>& wagers) {
  std::vector<int> insured;
  std::size_t betting = 0;
  for (int i = 0; i < SEATS; ++i) {
    if (wagers[i] == 0) continue;
    // With bets of 10, 0 and 25, three answers are read by seat, at places 0 and 2. Two answers
    // are read in the order of the bets, so the last seat takes place 1.
    const std::size_t place = answers.size() == SEATS ? i : betting;
    if (place < answers.size() && answers[place]) insured.push_back(i);
    ++betting;
  }
  // The number of bets is known only after the loop, which therefore checks each place itself.
  // Three answers are always accepted, even if fewer seats have a bet.
  if (answers.size() != SEATS && answers.size() != betting)
    throw Refusal(BAD_REQUEST, "Each seat with a bet needs an answer");
  return insured;
}

/// The swing that the room's table holds, or the empty table.
Swing SwingOf(const Player& player, const std::string& room) {
  // DealCards and Acknowledge ask this swing whether it is over, so the empty one must count as
  // over for a first deal to be possible.
  const auto table = player.tables.find(room);
  return table == player.tables.end() ? Swing() : Swing(table->second.swing);
}

Json TableAnswer(const Player& player, const Swing& swing) {
  Json common = player.Common();
  common.Set("IsEvenMoneyActive", true);
  return Json::Object({{"State", swing.State()},
                       {"Jackpot", swing.Jackpot()},
                       {"AllowedMoves", swing.AllowedMoves()},
                       {"Common", std::move(common)}});
}

/// After the deal or a move: the chips change hands, and the table is kept as it is now.
Json TakeStep(Player& player, const std::string& room, const Swing& swing) {
  Decimal stake;
  // Only negative payments are stakes. For -10, -5 and +20 the stake is 15, so a player with 12
  // chips is refused although the step would bring him 5.
  for (const Payment& payment : swing.Payments()) stake -= std::min(payment.amount, Decimal(0));
  if (stake > player.credits) throw Refusal(CONFLICT, "There are not enough chips");
  // Nothing is paid until the whole stake is known to be covered.
  for (const Payment& payment : swing.Payments()) player.Add(payment);
  if (swing.IsOver()) player.Reward(swing.Wagered());
  // Kept after the payments and the reward, so that TableState can show this step again with the
  // news it had.
  player.tables[room] = {swing.ToKeep(), player.news};
  return TableAnswer(player, swing);
}

}  // namespace

// What the steps of one request share. Matches fills the room, Do the move, and LogInCaller the
// account, which is empty before that.
struct GameApi::Call {
  const Request& request;
  Json body;
  std::string room;
  Move move = {};
  Account account;
};

/// Who may call: anybody, the device with its password, or the player with the session's token.
enum class Caller { Anybody, Device, Player };

// One operation of the server. The move matters only to PlayMove, which serves several routes and
// learns from it which one was called.
struct GameApi::Route {
  const char *method, *path;  // "*" is a room
  Caller caller;
  Json (GameApi::*answer)(Call&);
  Move move = {};
};
// The first entry whose method and path both fit is taken. State and Recovery give the same
// answer.
const GameApi::Route GameApi::ROUTES[] = {
    {"GET", "index", Caller::Anybody, &GameApi::Index},
    {"POST", "users/device", Caller::Anybody, &GameApi::RegisterDevice},
    {"GET", "startup", Caller::Device, &GameApi::StartUp},
    {"GET", "heartbeat", Caller::Player, &GameApi::Nothing},
    {"PUT", "deviceinfo", Caller::Player, &GameApi::Nothing},
    {"GET", "balances", Caller::Player, &GameApi::Balances},
    {"POST", "termsofservice/accept", Caller::Player, &GameApi::AcceptTerms},
    {"GET", "challenges/strip/Blackjack", Caller::Player, &GameApi::Strip},
    {"GET", "purchase/bundles", Caller::Player, &GameApi::Products},

    {"GET", "singledeckblackjack/*/State", Caller::Player, &GameApi::TableState},
    {"GET", "singledeckblackjack/*/Recovery", Caller::Player, &GameApi::TableState},
    {"POST", "singledeckblackjack/*/Deal", Caller::Player, &GameApi::DealCards},
    {"POST", "singledeckblackjack/*/Hit", Caller::Player, &GameApi::PlayMove, Move::Hit},
    {"POST", "singledeckblackjack/*/Stand", Caller::Player, &GameApi::PlayMove, Move::Stand},
    {"POST", "singledeckblackjack/*/DoubleDown", Caller::Player, &GameApi::PlayMove, Move::DoubleDown},
    {"POST", "singledeckblackjack/*/Split", Caller::Player, &GameApi::PlayMove, Move::Split},
    {"POST", "singledeckblackjack/*/Insurance", Caller::Player, &GameApi::PlayMove, Move::Insurance},
    {"POST", "singledeckblackjack/*/AcknowledgeSwingResolution", Caller::Player, &GameApi::Acknowledge},
};

GameApi::Answer GameApi::Do(const Request& request) {
  // Held for the whole request, because loading, changing and saving an account must not mix with
  // another request. The random numbers and the rigged cards are shared as well.
  const std::lock_guard lock(oneAtATime);
  try {
    Call call{request, Json::ParseOrNone(request.body)};
    const auto route = std::ranges::find_if(ROUTES, [&](const Route& route) {
      // The method is compared first. Matches also writes the room into the call.
      return request.method == route.method && Matches(route.path, request.path, call.room);
    });
    if (route == std::end(ROUTES)) throw Refusal(NOT_FOUND, "There is nothing here");
    call.move = route->move;
    LogInCaller(*route, call);
    Json answer = (this->*route->answer)(call);
    // Comes after the operation, so that a refusal leaves the stored player unchanged. StartUp's
    // new token is not touched, since Save writes only the player.
    if (route->caller != Caller::Anybody) accounts.Save(call.account);
    return {.body = std::move(answer)};
  } catch (const Refusal& refusal) {
    Json body = Json::Object({{"Message", refusal.message}});
    if (refusal.flag) body.Set(refusal.flag, true);
    return {refusal.status, std::move(body)};
  } catch (const JsonError& error) {
    return {BAD_REQUEST, Json::Object({{"Message", error.what()}})};
  }
}

void GameApi::DealNext(std::string_view cards) {
  const std::lock_guard lock(oneAtATime);
  // This deck is thrown away. It is made before the cards are queued, so that a bad text fails
  // here and not in a later deal.
  ShuffledDeck(random, cards);  // tells of what is no card
  nextCards.emplace_back(cards);
}

// Loads the account into the call or throws. Each kind of caller has one scheme: a device its
// password, a player the token from StartUp.
void GameApi::LogInCaller(const Route& route, Call& call) {
  if (route.caller == Caller::Anybody) return;
  constexpr std::string_view BASIC = "Basic ", TOKEN = "Token ", DEVICE = "device-";
  const std::string_view given = call.request.authorization;
  LogIn result = LogIn::WrongSecret;
  if (route.caller == Caller::Player && given.starts_with(TOKEN)) {
    result = accounts.ByToken(given.substr(TOKEN.size()), call.account);
  } else if (route.caller == Caller::Device && given.starts_with(BASIC)) {
    const std::string name = FromBase64(given.substr(BASIC.size())).value_or("");
    // The last colon is the one before the password, as the device's id may contain others. The
    // prefix has no colon, so the device's part can't be cut short by it.
    const std::size_t colon = name.rfind(':');
    if (colon != name.npos && name.starts_with(DEVICE)) {
      const std::string_view device = std::string_view(name).substr(0, colon).substr(DEVICE.size());
      result = accounts.ByPassword(device, std::string_view(name).substr(colon + 1), call.account);
    }
  }
  if (result == LogIn::Accepted) return;
  if (result == LogIn::PlayedElsewhere)
    throw Refusal(UNAUTHORIZED, "The session has ended", "SessionAcquiredElsewhere");
  // The flag tells the game to register the device. A player route doesn't set it, since there the
  // token was at fault.
  if (result == LogIn::UnknownAccount && route.caller == Caller::Device)
    throw Refusal(UNAUTHORIZED, "There is no such account", "ShouldCreateNewAccount");
  throw Refusal(UNAUTHORIZED, "Log in first");
}

Json GameApi::Index(Call&) {
  // Each name leads to itself in lower case, and the games form an object of their own under
  // "Games".
  Json paths = Json::Object(), games = Json::Object();
  for (const char* area : AREAS) paths.Set(area, ToLower(area));
  for (const char* game : GAMES) games.Set(game, ToLower(game));
  paths.Set("Games", std::move(games));
  return Json::Object({{"Paths", std::move(paths)}});
}

Json GameApi::RegisterDevice(Call& call) {
  const std::string_view device = call.body["DeviceId"].Text();
  if (device.empty()) throw Refusal(BAD_REQUEST, "The device has no id");
  // The level is turned into experience: level 1 gives 0, level 2 gives 500, and level 30 gives
  // 250 * 30 * 29 = 217500. If the device is already known, Register ignores this newcomer and
  // only renews the password.
  const auto [id, password] =
      accounts.Register(device, {.credits = settings.newcomer.chips,
                                 .experience = 250 * settings.newcomer.level * (settings.newcomer.level - 1),
                                 .loyalty = settings.newcomer.loyalty,
                                 .termsAccepted = !settings.newcomer.hasTermsToAccept});
  return Json::Object({{"Id", id}, {"Password", password}});
}

Json GameApi::StartUp(Call& call) {
  const auto& [id, player] = call.account;
  const std::string& address = call.request.address;
  const DateTime now = settings.now();
  // Serves as the next time for all the bonuses below, so that none is due now.
  const std::string tomorrow = (now + TimeSpan::FromDays(1)).Iso();  // bonuses have no operations yet

  Json common = player.Common();
  common.Set("CollectibleEvent", Json::Object({{"Stats", Tables()}, {"Items", Json::List()}}));
  // Building the answer begins the session. From then on a token given out before is refused as
  // played elsewhere, and the player routes need the new one.
  Json answer = Json::Object({
      {"AccessToken", accounts.BeginSession(id)},
      {"HeartbeatIntervalSeconds", settings.heartbeatSeconds},
      {"SendDeviceInfo", true},
      {"AccountId", id},
      {"AccountSupportCode", id},
      {"SessionId", std::to_string(now.UnixMilliseconds())},
      {"AssetManifestUrl", address + "/content/AssetManifest-Android.json"},
      {"AssetRootUrl", address + "/content/"},
      {"CanHaveVideoAd", false},
      {"Common", std::move(common)},
      {"Jackpots", Json::Object({{"IsDisabled", true}, {"GameJackpots", Json::List()}})},
      {"FinalLevel", Player::FinalLevel()},
      {"LevelInfo", player.LevelInfo()},
      {"Unlockables", Player::Unlockables()},
      {"StripsUnlocked", Json::List({Json::Object({{"GameType", 0}, {"StripIsUnlocked", false}})})},
      {"DailyBonus", Json::Object({{"Day", 1},
                                   {"CurrentDailyBonusGoal", Json::Object()},
                                   {"NextDailyBonusAvailable", tomorrow},
                                   {"NextDailyBonusReward", Json::Object()},
                                   {"PotentialNextDailyBonusReward", Json::Object()}})},
      {"WashingtonStateFlowEnabled", false},
      {"WashingtonStateFlowValue", 0},
      {"NextHourlyBonusWheelCollectAt", tomorrow},
      {"NextVideoBonusCollectAt", tomorrow},
      {"Promos", Json::List()},
      {"EconomyVersions", Json::Object({{"InventoryVersion", 1}})},
      {"UserLTS", 0},
      {"AuthenticationsActive", Json::Object({{"IsAnonymous", true}, {"FacebookAuthMode", "NotFBAuthed"}})},
      {"OrvaneToken", ""},
  });
  // The game is asked to show the terms at each start until AcceptTerms has set the player's flag,
  // which Do then saves.
  if (!player.termsAccepted) {
    answer.Set("PendingTermsOfService", Json::Object({{"TermsOfServiceUrl", address + "/terms"},
                                                      {"PrivacyPolicyUrl", address + "/privacy"}}));
  }
  return answer;
}

Json GameApi::Balances(Call& call) { return call.account.player.Balances(); }

Json GameApi::AcceptTerms(Call& call) {
  call.account.player.termsAccepted = true;
  return {};
}

/// Locked for everybody; but the game asks for it when a move has failed.
Json GameApi::Strip(Call&) {
  return Json::Object({{"ActiveChallengeId", 0}, {"Challenges", Json::List()}, {"ChallengeTotal", 1}});
}

Json GameApi::Products(Call&) { return Json::List(); }

// The answer has no body, but Do has checked the token by then. So a heartbeat tells a game that
// its session was taken over.
Json GameApi::Nothing(Call&) { return {}; }

Json GameApi::TableState(Call& call) {
  Player& player = call.account.player;
  const auto table = player.tables.find(call.room);
  // Brings back the news of the table's last step, so that a game that missed the answer gets it
  // again. Nothing is paid a second time.
  if (table != player.tables.end()) player.news = table->second.news;
  return TableAnswer(player, SwingOf(player, call.room));
}

Json GameApi::DealCards(Call& call) {
  Player& player = call.account.player;
  // A swing that is over needn't be acknowledged first; the new one takes its place in TakeStep.
  if (!SwingOf(player, call.room).IsOver()) throw Refusal(CONFLICT, "The swing is not over");
  Swing::Record bets{.wagers = As<std::vector<Decimal>>(call.body.AnyCase("Wagers")),
                     .sideBets = As<std::vector<Decimal>>(call.body.AnyCase("SideBets"))};
  // Checked before a deck is made, so that a refused bet doesn't use up the rigged cards.
  CheckBets(bets, call.room, player.SideSeatsAreOpen());
  bets.deck = ShuffledDeck(random, nextCards.empty() ? "" : nextCards.front());
  // Rigged cards count for one deal, in the order in which DealNext was given them.
  if (!nextCards.empty()) nextCards.erase(nextCards.begin());
  return TakeStep(player, call.room, Swing(std::move(bets)));
}

Json GameApi::PlayMove(Call& call) {
  Player& player = call.account.player;
  Swing swing = SwingOf(player, call.room);
  // The allowed moves are a set of bits. The check comes before Play, so a move out of turn
  // changes neither the swing nor the chips.
  if (!(swing.AllowedMoves() & call.move)) throw Refusal(CONFLICT, "This move is not allowed now");
  // Stays empty for the other moves; only insurance reads answers from the body.
  std::vector<int> insured;
  if (call.move == Move::Insurance) {
    insured =
        InsuredSeats(As<std::vector<bool>>(call.body.AnyCase("InsuranceAccepted")), swing.ToKeep().wagers);
  }
  swing.Play(call.move, std::move(insured));
  // A move can cost chips too, so it goes through the same check of the balance as the deal.
  return TakeStep(player, call.room, swing);
}

Json GameApi::Acknowledge(Call& call) {
  Player& player = call.account.player;
  // Without this check a player could clear the table in the middle of a swing.
  if (!SwingOf(player, call.room).IsOver()) throw Refusal(CONFLICT, "The swing is not over");
  // From now on SwingOf finds no table for the room and gives the empty one.
  player.tables.erase(call.room);
  return {};
}

}  // namespace Velmora::ServerSide
