/*
 * Feeds faulty configuration texts to SoundPartOf() and checks both things that come of it: the
 * mistakes it reports through a callback, and the JSON that is left once the faulty parts are
 * gone. The cases are rows of one table, run by a single loop, so a new rule needs only a new row.
 * They show how far a mistake reaches: sometimes one member is dropped, sometimes the whole entry
 * around it, and sometimes nothing.
 */
#include <gmock/gmock.h>

#include "game/framework/published/PublishedFile.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

// One row of the table: what goes in, and the two results expected for it.
struct Mistake {
  // The file's name picks the rules and begins the messages. Line breaks in the text count,
  // because the messages give line numbers.
  const char *file, *text;
  std::vector<std::string> told;
  // Compact JSON in its corrected form, so it can differ from the input even where nothing was
  // wrong: "menuorder" becomes "MenuOrder", "2" becomes the number 2, and ViewSettings is written
  // before BuildDefinition.
  const char* kept;
};

// A text that can't be parsed gives one message and leaves null. A file name without rules gives
// no message and leaves its content as it was.
TEST(PublishedFileTest, EachMistakeIsToldWithItsPlaceAndAllElseIsKept) {
  // The extent of a loss depends on the place. A Sprite without its AssetLoad goes alone and card
  // "c" stays, but a wrong GameId or an OnClick with an unknown Action takes the whole card. An
  // emptied ViewSettings takes its popup along, while a popup that never had one, like "d", is
  // kept. Duplicates between Experiences and SegmentedExperiences are reported but not removed,
  // and "b" and "c", which share "sale" within one list, aren't even reported.
  const Mistake cases[] = {
      {"HelpTipsConfig",
       R"({"general": ["Hit!", 7], "freebet": "Split!"})",
       {"HelpTipsConfig, line 1: general[1]: expected a name, found 7",
        "HelpTipsConfig, line 1: freebet: expected a list, found \"Split!\""},
       R"({"general":["Hit!"]})"},
      {"AMenuConfig",
       R"({"menuorder": ["a", "b", "c"], "CardDefinitions": [
             {"CardID": "a", "Data": {"GameId": "freebet", "RoomPosition": "2"}},
             {"CardID": "b", "Data": {"GameId": "Roulette"}},
             {"CardID": "c", "Size": 3, "Decorators": [
               {"Type": "StripCard", "Scale": "big"}, {"Type": "Sprite"}]}]})",
       {"AMenuConfig, line 3: CardDefinitions[b].Data.GameId: expected one of SingleDeck, Progressive, "
        "FreeBet, "
        "DrelmJack, VideoPoker, Rizazed, Rurezozu, Strip, found \"Roulette\"",
        "AMenuConfig, line 5: CardDefinitions[c].Decorators[StripCard].Scale: expected three numbers: "
        "\"1,2,3\", "
        "found \"big\"",
        "AMenuConfig, line 5: CardDefinitions[c].Decorators[Sprite].AssetLoad: is missing",
        "AMenuConfig, line 4: CardDefinitions[c].Size: is unknown"},
       R"({"MenuOrder":["a","b","c"],"CardDefinitions":[{"CardID":"a","Data":{"GameId":"FreeBet","RoomPosition":2}},)"
       R"({"CardID":"c","Decorators":[{"Type":"StripCard"}]}]})"},
      // A card would look ready without its click.
      {"AMenuConfig",
       R"({"MenuOrder": [], "CardDefinitions": [{"CardID": "a"}, {"CardID": "b", "Decorators": [
             {"Type": "StripCard"}, {"Type": "OnClick", "Action": "DANCE"}]}]})",
       {"AMenuConfig, line 2: CardDefinitions[b].Decorators[OnClick].Action: expected one of STORE, "
        "COLLECTIBLES, "
        "SETTINGS, STRIP, MENU, GAME, ROOM_MENU, OPEN_URL, BUNDLE_PURCHASE, FACEBOOK_LOGIN, VIDEO_AD, "
        "DATADRIVEN_POPUP, CLOSE_DIALOG, TRACKING_CLICK, KQ_BI_TRACKING_CLICK, DONT_SHOW_AGAIN, NO_OP, found "
        "\"DANCE\""},
       R"({"MenuOrder":[],"CardDefinitions":[{"CardID":"a"}]})"},
      // A popup is shown whole, or not at all.
      {"EventBlockersConfig",
       R"({"Experiences": [
             {"Id": "a", "BuildDefinition": {}, "ViewSettings": [
               {"LocationConfigs": [{"Locations": ["X"]}]}, {"LocationConfigs": [{"Locations": ["Y", "X"]}]}]},
             {"Id": "b", "BuildDefinition": {"Decorators": [{"Type": "WalletCardClick"}, {"Type": "Hologram"}]}}]})",
       {"EventBlockersConfig, line 3: Experiences[a].ViewSettings[1]: an earlier one has \"X\", too",
        "EventBlockersConfig, line 4: Experiences[b].BuildDefinition.Decorators[Hologram]: expected one "
        "of "
        "Sprite, GameObject, Timer, Video, Button, OnClick, ViewAttribution, AdjustViewAttribution, "
        "WalletCardClick, found \"Hologram\""},
       R"({"Experiences":[{"Id":"a","ViewSettings":[{"LocationConfigs":[{"Locations":["X"]}]}],"BuildDefinition":{}}]})"},
      // Who empties them wants it gone.
      {"EventBlockersConfig",
       R"({"Experiences": [{"Id": "a", "BuildDefinition": {}, "ViewSettings": []},
             {"Id": "b", "BuildDefinition": {}, "ViewSettings": [{"LocationConfigs": []}]},
             {"Id": "c", "BuildDefinition": {}, "ViewSettings": [{"LocationConfigs": [{"Locations": []}]}]},
             {"Id": "d", "BuildDefinition": {}}]})",
       {"EventBlockersConfig, line 1: Experiences[a].ViewSettings: expected at least one, found []",
        "EventBlockersConfig, line 2: Experiences[b].ViewSettings[0].LocationConfigs: expected at least one, "
        "found []",
        "EventBlockersConfig, line 3: Experiences[c].ViewSettings[0].LocationConfigs[0].Locations: "
        "expected at least one, found []"},
       R"({"Experiences":[{"Id":"d","BuildDefinition":{}}]})"},
      // What doesn't fit together is only told.
      {"AMenuConfig",
       R"({"MenuOrder": ["Strop", "Reward_End"], "CardDefinitions": [{"CardID": "Strip"}]})",
       {"AMenuConfig, line 1: MenuOrder: there is no card \"Strop\"; did you mean \"Strip\"?"},
       R"({"MenuOrder":["Strop","Reward_End"],"CardDefinitions":[{"CardID":"Strip"}]})"},
      {"EventBlockersConfig",
       R"({"Experiences": [{"Id": "a", "BuildDefinition": {}, "ViewSettings": [{"SettingsId": "day"}]}],
           "SegmentedExperiences": [{"Experiences": [
             {"Id": "b", "BuildDefinition": {}, "ViewSettings": [{"SettingsId": "sale"}]},
             {"Id": "c", "BuildDefinition": {}, "ViewSettings": [{"SettingsId": "sale"}]},
             {"Id": "a", "BuildDefinition": {}, "ViewSettings": [{"SettingsId": "day"}]}]}]})",
       {"EventBlockersConfig, line 5: the popup on line 1 has the Id \"a\", too",
        "EventBlockersConfig, line 5: the popup on line 1 has the SettingsId \"day\", too"},
       R"({"Experiences":[{"Id":"a","ViewSettings":[{"SettingsId":"day"}],"BuildDefinition":{}}],)"
       R"("SegmentedExperiences":[{"Experiences":[{"Id":"b","ViewSettings":[{"SettingsId":"sale"}],"BuildDefinition":{}},)"
       R"({"Id":"c","ViewSettings":[{"SettingsId":"sale"}],"BuildDefinition":{}},)"
       R"({"Id":"a","ViewSettings":[{"SettingsId":"day"}],"BuildDefinition":{}}]}]})"},
      {"VideoAdConfig",
       R"({"Experiences": {"RewardedVideo": [{"Id": "a", "ViewSettings": [
             {"SettingsId": "b", "Data": {"Faucett": "DailyBonusUpgrade"}}, {"Data": {"faucet": "dailybonusupgrade"}}]}]}})",
       {"VideoAdConfig, line 2: Experiences.RewardedVideo[a].ViewSettings[b].Data.Faucet: is missing",
        "VideoAdConfig, line 2: Experiences.RewardedVideo[a].ViewSettings[b].Data.Faucett: is unknown"},
       R"({"Experiences":{"RewardedVideo":[{"Id":"a","ViewSettings":[{"Data":{"Faucet":"DailyBonusUpgrade"}}]}]}})"},
      {"DebugConfig",
       "{\n\"DebugClients\" []}",
       {"DebugConfig, line 2: Missing a colon after a name of object member."},
       "null"},
      {"Of nobody's concern", R"({"a": 1})", {}, R"({"a":1})"},
  };
  // The checks inside don't end the test, so one failing row doesn't hide the results of those
  // after it.
  for (const auto& [file, text, expected, kept] : cases) {
    // Made anew for each row, so messages of one file can't be counted for the next.
    std::vector<std::string> told;
    // The callback may run several times before the call returns; it only collects, and the
    // comparison waits until all are in.
    const Json sound = SoundPartOf(file, text, [&](const std::string& mistake) { told.push_back(mistake); });
    // Number, order and exact wording must agree. An empty list therefore demands that nothing was
    // reported.
    EXPECT_THAT(told, ElementsAreArray(expected));
    // Compared as text, so the order of the members and the spelling of names count as well as the
    // values.
    EXPECT_EQ(sound.Write(), kept);
  }
}

}  // namespace
}  // namespace Velmora
