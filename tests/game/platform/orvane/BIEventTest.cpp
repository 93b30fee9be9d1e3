/*
 * Checks how event details gather, merge and write their fields, and which channels an event
 * opens. Records are built by chained calls and compared as exact JSON text, so the order of the
 * fields counts as well as their values.
 */
#include <gtest/gtest.h>

#include "engine/value/json/ModelTable.h"
#include "game/platform/orvane/BIEvent.h"

namespace Velmora {
namespace {

TEST(BIEventTest, WhatIsAbsentIsNeitherWrittenNorMerged) {
  BIEventDetails details;
  // The merge overwrites ChipsUp, 50 becoming 100, but its null GameName leaves "Slots" in place.
  details.Set("ChipsUp", 50)
      .Set("GameName", "Slots")
      .Merge(BIEventDetails().Set("ChipsUp", 100).Set("GameName", nullptr));
  details.AddBoosterPair("a", "1");
  // A refused name or a value of the wrong kind throws and leaves the details as they were, as the
  // JSON below shows.
  EXPECT_THROW(details.Set("Chips", 1), std::invalid_argument);
  EXPECT_THROW(details.Set("ChipsUp", "many"), std::invalid_argument);
  EXPECT_EQ(
      (BIEventBaseData{.EventGroup = BIEventBaseData::COUPON, .EventDetails = details.Fields()}).ToJson(),
      R"({"ServerTimeMS":0,"RealTime":0,"AppBuild":0,"BalancePremium":0,"VIPValue":0,"EventGroup":"c",)"
      R"("EventDetails":{"ChipsUp":100,"GameName":"Slots","BoosterAwarded":[{"BoosterId":"a","Amount":"1"}]}})");
}

TEST(BIEventTest, ANestedRecordKeepsItsExactAmountsAndACloneIsOnItsOwn) {
  BIEventDetails details;
  // 9007199254740993 is 2^53 + 1, which a double cannot hold; a detour through one would write
  // ...992.
  details.Set("SpeedBonus", ToJson(BIEventDetails::CurrencyAwardInfo{9'007'199'254'740'993, 0.1_dec}));
  details.Clone().Set("SpeedBonus", nullptr);
  EXPECT_EQ(details.Fields().Write(), R"({"SpeedBonus":{"ChipsUp":9007199254740993,"PremiumUp":0.1}})");
}

TEST(BIEventTest, EachBuilderOpensItsOwnChannel) {
  // Details alone open no channel. Builders add up when chained, and an empty Orvane name still
  // opens its channel.
  const std::pair<BIEvent, std::string> cases[] = {
      {BIEvent().AddStreamDetails({}).AddCustomDetails(Json::Object()), "----"},
      {BIEvent().AddStreamEvent(BIEventBaseData::GAME, "spin"), "S---"},
      {BIEvent().AddFBPurchase(1.99f, "USD", {}), "-F--"},
      {BIEvent().AddFBEvent("level", 3, {}).AddAppAnalyticsEvent("level", {}), "-FA-"},
      {BIEvent().AddOrvaneEvent("", {}), "---O"},
  };
  for (const auto& [event, channels] : cases) {
    EXPECT_EQ((std::string{event.UsesStream() ? 'S' : '-', event.UsesFB() ? 'F' : '-',
                           event.UsesAppAnalytics() ? 'A' : '-', event.UsesOrvane() ? 'O' : '-'}),
              channels);
  }
}

}  // namespace
}  // namespace Velmora
