/*
 * Lists the roads that lead to the blackjack tables, together with the hands that play them. Bets
 * puts chips down; Plays adds the bonus games and becomes the act of each road here that brings
 * none of its own; BetsByItself and PlaysForTheQuest fall back on Plays until their moment comes.
 * These acts take a step per call and look at the table afresh each time, so they keep no state
 * between calls. Collects differs: it makes a function for prepare, which sets up the server.
 */
#include "engine/input/Touches.h"
#include "engine/storage/KeyValueStore.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/bonus/CoverGames.h"
#include "game/table/chips/BJChipsController.h"
#include "game/table/chips/BetChipStack.h"
#include "game/table/chips/ChipController.h"
#include "game/table/controllers/BJThemeController.h"
#include "game/table/hands/BJHandController.h"
#include "game/table/variants/drelmjack/BallGame.h"
#include "tests/game/restless/Walker.h"
#include "testserver/Casino.h"
#include "testserver/areas/bonuses/DailyBonus.h"
#include "testserver/areas/tables/Collectibles.h"
#include "testserver/areas/tables/TableBonuses.h"

namespace Velmora {
namespace {

using ServerSide::DailyBoxes, ServerSide::RiggedTableBonuses;

// WINNER in the order dealt: TS to him, 9H to the dealer, KD to him, 8C to the dealer. His 20
// beats 17, so a bet of 100 turns 5000 into 5100.
constexpr const char *CORVEL = "SingleDeck corvel", *WINNER = "TS 9H KD 8C";
const Road::Newcomer COLLECTOR{.level = 30, .chips = 5000, .collects = true};

bool Bets(Walker& walker, int amount, bool onTheSide = false) {
  const Ref<SubViewController> page = walker.Page();
  const Ref<BlackjackSubView> table = page ? page->Object()->Get<BlackjackSubView>() : nullptr;
  // No bet while the table is in another mode, takes no input or is covered by a question. The
  // next line keeps him from betting twice: with chips down he answers false, and the deal can
  // follow.
  if (!table || !table->isBetMode || !table->inputEnabled || walker.IsAskedSomething()) return false;
  if (table->ChipsAtStake() > 0) return false;
  // The page may close within this second, so table is asked again before it is used.
  walker.Seconds(1);
  if (!table) return false;  // he was on his way out
  const Ref<BlackjackPlayer> seat = table->handController->players[1];
  // The chip is picked first, then the seat is tapped, and a side bet takes the same chip. True
  // means that he has tapped; whether the bet lies there shows in the next call, through
  // ChipsAtStake.
  for (const Ref<ChipController> chip : table->chipsController->chipsUI) {
    if (chip->amount == amount) walker.TapAt(walker.PointOf(chip->Object()));
  }
  walker.TapAt(walker.PointOf(seat->Object()));
  if (onTheSide) walker.TapAt(walker.PointOf(table->themeController->SideBetCircle(seat->anchor)));
  return true;
}

/// Bets 100, and plays the bonus games.
bool Plays(Walker& walker) {
  if (walker.Has("CupGame") || walker.Has("TentGame")) {
    const Ref<CoverGame> game = walker.Find<CoverGame>();
    // The first cover will do, since the roads with these games fix the outcomes through Collects.
    if (game->IsWaitingForPick()) walker.TapAt(walker.PointOf(game->covers[0]));
    // Asked anew after the tap, so a pick that has been taken by now gives false.
    return game->IsWaitingForPick();
  }
  if (!walker.Has("MiddleBall/Idle")) return Bets(walker, 100);
  for (const Ref<Ball> ball : walker.Find<BallGame>()->Balls) walker.TapAt(walker.PointOf(ball->Object()));
  return true;
}

/// He has so many cards, and the bonus games end like this.
auto Collects(int swings, int cards, int outcome = 0) {
  // Copies the numbers, because the function runs after Collects has returned. How many cards he
  // has decides the end: with 7 Collectible ends at 5100, and with 9 CardSet, the same hand and
  // player, at 7100.
  return [=](Walker& walker) {
    walker.server.WithPlayer([&](ServerSide::Player& player) {
      player.State<ServerSide::CollectedCards>().swings = swings;
      player.State<ServerSide::Collection>().counts["SingleDeck/1"] = cards;
    });
    walker.OnServer<RiggedTableBonuses>().outcomes = {outcome, outcome};
  };
}

/// Holds the button of the next bet, from which on it bets by itself.
bool BetsByItself(Walker& walker) {
  if (!walker.CanTap("UIEnd/Bet")) return Plays(walker);
  // Pressed and released by hand, as the touch has to last. Release must follow, or the finger
  // would stay down for whatever comes next.
  The<Touches>().Press(walker.PointOf(walker.Find("UIEnd/Bet")));
  walker.Seconds(6);
  The<Touches>().Release();
  return true;
}

/// For the quest of the daily bonus, which waits at home.
bool PlaysForTheQuest(Walker& walker) {
  int swings = 0;
  // The server's count decides, not what he has seen. The road sets it to one below QUEST_SWINGS,
  // so one more swing is enough.
  walker.server.WithPlayer([&](ServerSide::Player& player) { swings = player.State<DailyBoxes>().swings; });
  if (swings < DailyBoxes::QUEST_SWINGS) return Plays(walker);
  // He leaves only once the hand is over and the next bet is offered. Until the button of the
  // bonus is in reach, Press answers false and the next call tries again.
  if (walker.Has("UIEnd/Bet") && !walker.IsAskedSomething()) walker.Back();
  return walker.Press("DailyBonus");
}

}  // namespace

// Some ends worked out. Swing: insurance loses 50, one eight loses 100 with 6S KS, the other wins
// 100 with 3S TS against the dealer's 17, so he is 50 down. Double: 11 and 9S make 20 against 17
// for 200, so he is 200 up. FreeChipsForADouble: of 600 he bets 500, gets 1000 free chips, doubles
// with 500 and has 600 left; his 21 brings back 2000, which makes 2600.
std::vector<Road> TableRoads() {
  std::vector<Road> roads = {
      {.name = "FirstHand",
       .buttons = "COLLECT|Stand|UIBet/Deal|UIEnd/Bet|corvel|BlackjackMenu",
       .chips = 5300,
       .points = 10,
       .player = {.levelsUp = true},
       .deals = WINNER},
      {.name = "ByItsCards",
       .buttons = "Stand|UIBet/Deal|corvel|BlackjackMenu",
       .chips = 5100,
       .player = {.level = 3},
       .deals = WINNER},
      {.name = "ByAMachinesChallenge",
       .place = "Rurezozu",
       .buttons = "Stand|UIBet/Deal|Logo_SingleDeck|stripButton",
       .chips = 5100,
       .deals = WINNER},
      {.name = "Swing",
       .place = CORVEL,
       .buttons = "InsureButton|Split|Hit|UIBet/Deal",
       .chips = 4950,
       .deals = "8S AH 8D 2C 6S KS 3S TS 4H"},
      {.name = "Double",
       .place = CORVEL,
       .buttons = "Double|UIBet/Deal",
       .chips = 5200,
       .deals = "5S 9H 6D 8C 9S"},
      {.name = "Rebet",
       .place = CORVEL,
       .buttons = "Stand|UIBet/Deal|UIEnd/Bet",
       .chips = 5200,
       .deals = "TS 9H KD 8C|TS 9H KD 8C"},
      {.name = "ThreeSeats",
       .place = CORVEL,
       .buttons = "InsureButton|Stand|UIBet/Deal|UIBet/BetMax",
       .chips = 4750,
       .deals = "TS TD 9H AH KS QD 9C 8C",
       .act = [](Walker&) { return false; }},  // a bet on one seat would be dealt alone
      {.name = "AutoBet",
       .place = CORVEL,
       .buttons = "UIBet/Deal",
       .act = BetsByItself,
       .isDone = [](Walker& walker) { return walker.Sent("Deal").size() > 3; }},
      {.name = "LeftAndResumed",
       .place = CORVEL,
       .buttons = "UIBet/Deal",
       .chips = 5100,
       .deals = WINNER,
       .act =
           [](Walker& walker) {
             if (!walker.CanTap("Stand")) return Plays(walker);
             // Two Recovery requests show that he has entered the table again. Until then he walks
             // out on the open hand; standing at once would finish it before it could be resumed.
             if (walker.Sent("Recovery").size() > 1) return walker.Press("Stand");
             walker.Back();
             return true;
           }},
      {.name = "LadyLuck",
       .place = CORVEL,
       .buttons = "Stand|UIBet/Deal|UIEnd/Bet",
       .chips = 1000,
       .player = {.level = 30, .chips = 900, .meetsLadyLuck = true},
       .deals = "TS KH 8D KC|TS KH 8D KC|TS KH 8D KC|TS 9H KD 8C"},
      {.name = "BoldPlay",
       .place = CORVEL,
       .buttons = "Double|UIBet/Deal|UIEnd/Bet",
       .chips = 6300,
       .deals = "5S 9H 6D 8C 9S|5S 9H 6D 8C 9S|5S 9H 6D 8C 9S|5S 9H 6D 8C 9S"},
      {.name = "FreeBet",
       .place = "FreeBet corvel",
       .buttons = "Split|Double|UIBet/Deal",
       .chips = 5400,
       .deals = "8S 9H 8D 8C 3S TS 2S KS"},
      {.name = "Progressive",
       .place = "Progressive corvel",
       .buttons = "Hit|RateDialog/BackButton|UIBet/Deal",
       .chips = 10150,
       .player = {.level = 30, .chips = 5000, .rooms = 2},
       .deals = "5S 9H 6D 8C 2S 8S",
       .act = [](Walker& walker) { return Bets(walker, 100, true); }},

      {.name = "Balls",
       .place = "DrelmJack alderwick",
       .buttons = "Bonusbtn|Stand|UIBet/Deal",
       .chips = 5050,
       .player = COLLECTOR,
       .deals = "TS TH 7D 7C",
       .prepare = Collects(7, 7, 2)},
      {.name = "Cups",
       .place = CORVEL,
       .buttons = "Bonusbtn|Stand|UIBet/Deal",
       .chips = 5200,
       .player = COLLECTOR,
       .deals = "TS TH KD QC",
       .prepare = Collects(7, 7, RiggedTableBonuses::Chips)},
      {.name = "CupsTwice",
       .place = CORVEL,
       .buttons = "Bonusbtn|Stand|UIBet/Deal",
       .chips = 5800,
       .player = COLLECTOR,
       .deals = "TS TH KD QC",
       .prepare = Collects(7, 7, RiggedTableBonuses::Chips)},
      {.name = "TentsWithChips",
       .place = CORVEL,
       .buttons = "Let's Play|TentGameBonusbtn|Stand|UIBet/Deal",
       .chips = 4800,
       .player = COLLECTOR,
       .deals = "TS TH 8D QC",
       .prepare = Collects(0, 7, RiggedTableBonuses::Chips)},
      {.name = "Tents",
       .place = CORVEL,
       .buttons = "Let's Play|TentGameBonusbtn|Stand|UIBet/Deal",
       .chips = 6700,
       .player = COLLECTOR,
       .deals = "TS TH 8D QC",
       .prepare = Collects(0, 9, RiggedTableBonuses::Card)},
      {.name = "Collectible",
       .place = CORVEL,
       .buttons = "Stand|UIBet/Deal",
       .chips = 5100,
       .player = COLLECTOR,
       .deals = WINNER,
       .prepare = Collects(0, 7)},
      {.name = "CardSet",
       .place = CORVEL,
       .buttons = "Stand|UIBet/Deal",
       .chips = 7100,
       .player = COLLECTOR,
       .deals = WINNER,
       .prepare = Collects(0, 9)},

      {.name = "Challenge",
       .place = CORVEL,
       .buttons = "Collect|UIBet/Deal",
       .chips = 5350,
       .points = 25,
       .player = {.level = 30, .chips = 5000, .stars = {1, 1, 1}, .playsChallenges = true},
       .deals = "AS 9H KD 8C"},
      {.name = "LevelUp",
       .place = CORVEL,
       .buttons = "COLLECT|Stand|UIBet/Deal|UIEnd/Bet",
       .chips = 5800,
       .points = 35,
       .player = {.level = 6, .levelsUp = true},
       .deals = WINNER,
       .prepare = [](Walker& walker) { walker.ComeNearLevel(7); }},
      {.name = "LevelUpToTheStrip",
       .place = CORVEL,
       .buttons = "stripQuestButton|LevelUpDialog/Strip|PreStripTransitionDialog/OKButton|Stand|UIBet/Deal|"
                  "UIEnd/Bet|challengeAccumulator",
       .chips = 5900,
       .points = 40,
       .player = {.level = 7, .levelsUp = true},
       .deals = WINNER,
       .prepare = [](Walker& walker) { walker.ComeNearLevel(8); },
       .isDone = [](Walker&) { return The<KeyValueStore>().GetInteger("seen") == 1; }},
      {.name = "DailyWithItsQuest",
       .place = CORVEL,
       .buttons = "CollectButton|NEXT|DeclineButton|Box2|CHECK IT OUT|Stand|UIBet/Deal",
       .chips = 9500,
       .points = 100,
       .player = {.level = 30, .chips = 5000, .hasBonusesDue = true},
       .deals = WINNER,
       .prepare =
           [](Walker& walker) {
             walker.server.WithPlayer([](auto& player) {
               // The parameter is auto, so the compiler has to be told that State is a template;
               // where ServerSide::Player is named, the word isn't needed.
               player.template State<DailyBoxes>().swings = DailyBoxes::QUEST_SWINGS - 1;
             });
             walker.OnServer<ServerSide::RiggedBox>().level = 2;
           },
       .act = PlaysForTheQuest},
      {.name = "LowFunds",
       .place = CORVEL,
       .buttons = "LowFundsDialogV2/CloseButton|COLLECT",
       .chips = 1005,
       .player = {.level = 30, .chips = 5}},
      {.name = "FreeChipsForADouble",
       .place = CORVEL,
       .buttons = "LowFundsDialogV2/CloseButton|COLLECT|Double|UIBet/Deal",
       .chips = 2600,
       .player = {.level = 30, .chips = 600},
       .deals = "6S 9H 5D 8C TD",
       .act = [](Walker& walker) { return Bets(walker, 500); }},
      {.name = "BoughtForADouble",
       .place = CORVEL,
       .buttons = "Double|UIBet/Deal",
       .chips = 151500,
       .points = 5000,
       .player = {.level = 30, .chips = 500},
       .deals = "6S 9H 5D 8C TD",
       .act =
           [](Walker& walker) {
             // After the bet of 500 the server has 0 chips for him, so he buys 150000. From then
             // on Bets is asked, and answers false while the hand runs. The double takes 500 more
             // and his 21 beats 17: 150000 - 500 + 2000 = 151500.
             return (walker.server.Chips() < 500 && walker.Press("StandInSheet/Buy|$19.99")) ||
                    Bets(walker, 500);
           }},
  };
  for (Road& road : roads) {
    // An act that does nothing, as in ThreeSeats, isn't empty and stays; leaving it out there
    // would bring in Plays.
    if (!road.act) road.act = Plays;
  }
  return roads;
}

}  // namespace Velmora
