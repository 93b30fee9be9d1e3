/*
 * Checks the analytics records by reading them back from records.jsonl in the game's own data
 * folder. The tests raise unlock events, restart the game and only then look for the records,
 * because an event isn't in the file yet while the run that raised it goes on.
 */
#include <gmock/gmock.h>
#include <sstream>

#include "engine/storage/DataFolder.h"
#include "game/events/BlackjackEventManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

struct AnalyticsSetUpTest : GameTest {
  /// Those of that name that have reached the stand-in's file.
  static std::vector<Json> Records(std::string_view name) {
    // When there is nothing to read, the empty text yields no lines and the result is an empty
    // list, so callers can check for absence without a special case.
    std::istringstream file(The<DataFolders>().own.Read("records.jsonl").value_or(""));
    std::vector<Json> records;
    for (std::string line; std::getline(file, line);) {
      if (const Json record = Json::Parse(line); record["name"].Text() == name) records.push_back(record);
    }
    return records;
  }
};

TEST_F(AnalyticsSetUpTest, RecordsTellWhoPlaysAndOutliveTheRunThatMadeThem) {
  Start({.level = 3, .chips = 1234});
  ASSERT_EQ(Records("loading").size(), 1u);
  BlackjackEventManager::OnGameUnlocked("FreeBet");
  BlackjackEventManager::OnGameUnlocked("VideoPoker");
  Seconds(2);
  // Two seconds on, the record is still not in the file. Finding it after the restart therefore
  // shows that it was kept from one run to the next.
  EXPECT_THAT(Records("freebet_unlock"), testing::IsEmpty());

  Restart();
  ASSERT_EQ(Records("freebet_unlock").size(), 1u);
  const Json unlock = Records("freebet_unlock").front();
  EXPECT_EQ(unlock["st2"].Text(), "singledeck_corvel");
  EXPECT_EQ(unlock["l"].Text(), "3");
  EXPECT_EQ(unlock["CP"].Text(), "1234");
  EXPECT_EQ(unlock["GE"].Text(), "LOCAL");
  EXPECT_EQ(unlock["XP"].Text(), PlayerProgressManager::GetInstance()->ExperienceBalance().Text());
  // Only the leading digits are compared, as the later ones depend on how long the test has been
  // running.
  EXPECT_THAT(unlock["timestamp"].Text(), testing::StartsWith("17672688"));
  // One comes from each start. The first is still there, so a new run adds to the file and doesn't
  // replace it.
  EXPECT_EQ(Records("loading").size(), 2u);
}

TEST_F(AnalyticsSetUpTest, EachUnlockHasARecordOfItsOwn) {
  Start();
  using Hub = BlackjackEventManager;
  const std::pair<const WorldEvent<>&, const char*> unlocks[] = {
      {Hub::BetMaxUnlocked, "betmax_unlock"},
      {Hub::BoldPlayUnlocked, "boldplay_unlock"},
      {Hub::CollectiblesUnlocked, "collectible_unlock"},
      {Hub::SeatLeftUnlocked, "HL_unlock"},
      {Hub::SeatRightUnlocked, "HR_unlock"}};
  // All five are raised before the one restart, so a record that was lost, doubled or filed under
  // another's name would show in the counts.
  for (const auto& [event, name] : unlocks) event.Raise();
  Restart();
  for (const auto& [event, name] : unlocks) EXPECT_EQ(Records(name).size(), 1u) << name;
}

}  // namespace
}  // namespace Velmora
