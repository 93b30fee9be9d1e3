/*
 * Plays out visits on a clock that the test moves, and compares which of them show the view with a
 * pattern of x and dots. Read builds the settings from two JSON fragments, one for the view and
 * one for its location, and Visits runs them.
 */
#include <gmock/gmock.h>

#include "game/framework/time/ServerTime.h"
#include "game/remoteconfig/ViewSettings.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct ViewSettingsTest : TestWorld {
  ViewSettingsTest() { The<ServerTime>().SetServerTime(UtcNow()); }

  static ViewSettings Read(const std::string& view, const std::string& location) {
    // Relaxed parsing is needed because an empty fragment leaves a trailing comma.
    return ViewSettings(Json::Parse(
        R"({"SettingsId": "tip", "LocationConfigs": [{"ConfigId": "hand", "Locations": ["PostHand"], )" +
            location + "}], " + view + "}",
        {.relaxed = true}));
  }
  /// A sign for each visit, so many minutes apart: "x" where it shows.
  std::string Visits(ViewSettings& settings, int count, double minutesApart = 10) {
    std::string shown;
    for (int visit = 0; visit < count; ++visit) {
      // When the view as a whole refuses, the location is not asked at all.
      const bool shows = settings.CanTriggerView() && settings.TryToTriggerLocation("PostHand");
      if (shows) settings.TriggeredViewSuccessfully("PostHand");
      shown += shows ? 'x' : '.';
      // Time also passes after the last visit, so a second call carries on ten minutes later.
      world.clock.skippedTime += minutesApart * 60;
    }
    return shown;
  }
};

TEST_F(ViewSettingsTest, TheRulesSayWhichVisitsShowTheView) {
  // The last number of a change pattern repeats: [2, 4] shows visits 1, 3, 7 and 11. In the last
  // row the pattern replaces the 9 hours: 0.45 h is 27 minutes, so views return at minute 30, and
  // 57 minutes after that means minute 90.
  const struct {
    const char *view, *location, *shown;
  } cases[] = {
      {"", "", "xxxxxxxxxxxx"},
      {"", R"("VisitsNeeded": 3)", "..x..x..x..x"},
      {"", R"("VisitsNeededChangePattern": [2, 4])", "x.x...x...x."},
      {"", R"("MinsSinceLastTrigger": 25)", "...x..x..x.."},
      {"", R"("MaxSessionTriggerCount": 0)", "x..........."},
      {"", R"("VisitProbabilityChangePattern": [1, -3])", "xx.........."},
      {R"("ViewsPerSession": 2)", "", "xx.........."},
      {R"("TriggersNeeded": 2)", R"("VisitsNeeded": 2)", "..x..x..x..x"},
      {R"("MinutesSinceRelatedView": 35)", "", "x...x...x..."},
      {R"("ViewsPerSession": -1, "TriggersNeededChangePattern": [2, 3])", "", "x.x..x..x..x"},
      {R"("ViewsPerInterval": 2, "IntervalInHours": 9, "IntervalChangePattern": [0.45, 0.95])", "",
       "xx.xx....xx."},
  };
  for (const auto& [view, location, shown] : cases) {
    ViewSettings settings = Read(view, location);
    EXPECT_EQ(Visits(settings, 12), shown) << view << location;
  }
}

TEST_F(ViewSettingsTest, IntervalsAndCrossSessionTimersOutlastARestartUnlessTheirRecordIsDamaged) {
  const struct {
    const char *view, *location, *record;
  } cases[] = {
      {R"("ViewsPerInterval": 1, "IntervalInHours": 0.75)", "", "NextIntervalTime_tip"},
      {"", R"("CrossSessionTimer": true, "MinsSinceLastTriggerChangePattern": [45])", "NextTriggerTime_hand"},
  };
  for (const auto& [view, location, record] : cases) {
    ViewSettings first = Read(view, location);
    EXPECT_EQ(Visits(first, 2), "x.");
    ViewSettings second = Read(view, location);
    // The new object stands for a restart. Its visits fall at minutes 20 to 60, and the 45 minutes
    // since the first view are over at 50.
    EXPECT_EQ(Visits(second, 5), "...x.") << record;

    const std::string key = std::string("_") + record;
    ASSERT_TRUE(The<KeyValueStore>().Has(key));
    // The wait would last until minute 95, but an unreadable record counts as none, so the visit
    // at 70 shows.
    The<KeyValueStore>().SetText(key, "12 o'clock");
    ViewSettings third = Read(view, location);
    EXPECT_EQ(Visits(third, 1), "x") << record;
  }
}

TEST_F(ViewSettingsTest, CountersPassToSettingsThatWereReadAnew) {
  ViewSettings old = Read("", R"("VisitsNeeded": 3)"), fresh = old;
  for (const bool isNext : {false, true}) {
    EXPECT_EQ(Visits(old, 1), ".");
    // Asking does not count as a visit; after two visits the third is due.
    EXPECT_EQ(old.GetLocationConfigFromLocation("PostHand")->CouldTriggerLocationRightNow(true), isNext);
  }
  // The copy has counters of its own, so the visits to old have not moved them.
  EXPECT_FALSE(fresh.GetLocationConfigFromLocation("PostHand")->CouldTriggerLocationRightNow(true));
  fresh.SetStateFromOtherSettings(old);
  EXPECT_EQ(Visits(fresh, 2), "x.");
  // Priming shows the view at the next visit, though only one of three has been made; then
  // counting starts over.
  fresh.PrimeViewToTrigger();
  EXPECT_EQ(Visits(fresh, 2), "x.");
}

}  // namespace
}  // namespace Velmora
