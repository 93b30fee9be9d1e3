/*
 * Checks how published JSON becomes rules, schedules, cards and decorators, and when the
 * controller downloads that JSON again. The fixture sets the hour, the player's level and an HTTP
 * stub that serves from the files map, so a test decides what can be downloaded by writing to that
 * map. Short JSON texts go through ReadMenu or Read and come out as objects whose fields are
 * compared. Some answers depend on the hour at which an object was built as well as the hour at
 * which it is asked, so the order of SetHour and construction matters.
 */
#include <fmt/format.h>

#include "engine/assets/Bundle.h"
#include "engine/storage/DataFolder.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/published/PublishedFile.h"
#include "game/framework/time/ServerTime.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/RoomInformation.h"
#include "game/remoteconfig/LiteConfigDataController.h"
#include "game/remoteconfig/MenuData.h"
#include "game/social/AuthManager.h"
#include "tests/support/Balances.h"
#include "tests/support/ScriptedFacebook.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

// Each test starts at 12:00 UTC on 10 January 2026 with a player at level 5; the dates and levels
// in the JSON are chosen around these.
class RemoteConfigTest : public TestWorld {
 protected:
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  /// By what follows "liteconfig/"; any other is not found.
  std::map<std::string, std::string> files;

  RemoteConfigTest() {
    SetHour(12);
    player->currentLevel = 5;
    http.answer = [this](const HttpRequest& request) {
      // The 11 is the length of "liteconfig/", so a URL ending in liteconfig/12/DebugConfig.json
      // is looked up as 12/DebugConfig.json. The map is read at each request, so a file added in
      // mid-test is there for the next one.
      const auto file = files.find(request.url.substr(request.url.find("liteconfig/") + 11));
      return file == files.end() ? ScriptedHttp::Status(404, "gone") : ScriptedHttp::Success(file->second);
    };
  }
  static void SetHour(int hour) {
    The<ServerTime>().SetServerTime(DateTime(2026, 1, 10, hour, 0, 0, DateTime::Zone::Utc));
  }
  static MenuData ReadMenu(const std::string& json) {
    return MenuData(ReadPublished("TestMenuConfig", json));
  }
  template <class Kind>
  static std::shared_ptr<Kind> Read(const std::string& json) {
    // The decorator is wrapped in a menu of one card. If either is dropped while reading, at(0)
    // throws; a decorator of another type gives a null pointer. The shared pointer keeps the
    // decorator alive after the menu is gone.
    const MenuData menu = ReadMenu(
        R"({"MenuOrder": ["a"], "CardDefinitions": [{"CardID": "a", "Decorators": [)" + json + "]}]}");
    return std::dynamic_pointer_cast<Kind>(menu.Cards().at(0)->cardDecoratorsList.at(0));
  }
};

TEST_F(RemoteConfigTest, RequirementsAreHeldAgainstThePlayer) {
  Tell({.credits = 1000, .loyalty = 50});
  player->accountSupportCode = "4711";
  player->lifeTimeSpend = 20;
  // Only whole days count: a minimum of 7 is not met yet, and a maximum of 6 still is.
  player->lastPurchaseDate = DateTime(2026, 1, 3, 13, 0, 0, DateTime::Zone::Utc);  // 6 days and 23 hours ago
  player->UpdateUnlockedGames({"SingleDeck", "Rizazed"});
  player->promos = {{.group = "A", .id = "sample"}};
  ScriptedFacebook::Provide();
  AuthManager::GetInstance()->StoreLoginInfo(SocialService::Facebook);

  // isActive is the answer for this moment, couldEverBe whether it may still become true. Level
  // and lifetime spend are treated as never falling, so a maximum already passed is final, while a
  // balance of 1000 chips may yet drop below 999.5. Limits include their own value, but an EndDate
  // equal to the present hour has already ended. Numbers may also come as text, such as "5". The
  // lower-case "out" is not taken for OUT, since its row holds for a player signed in with
  // Facebook.
  const struct {
    const char* json;
    bool isActive, couldEverBe;
  } CASES[] = {
      {R"({})", true, true},
      {R"({"RequiredMinLevel": "5", "RequiredMaxLevel": 5})", true, true},
      {R"({"RequiredMinLevel": 6})", false, true},
      {R"({"RequiredMaxLevel": 4})", false, false},
      {R"({"RequiredMinChipBalance": 1000, "RequiredMaxLPBalance": 50})", true, true},
      {R"({"RequiredMaxChipBalance": 999.5})", false, true},
      {R"({"RequiredMinLPBalance": 51})", false, true},
      {R"({"RequiredFBLoginState": "OUT"})", false, true},
      {R"({"RequiredFBLoginState": "out", "RequiredLoginState": "IN"})", true, true},
      {R"({"RequiredAppleLoginState": "IN"})", false, true},
      {R"({"RequiredGameUnlocks": ["SingleDeck", "Slots_rizazed", "a_b_c"]})", true, true},
      {R"({"RequiredGameUnlocks": ["SingleDeck", "Slots_Rurezozu"]})", false, true},
      {R"({"RequiredMinDaysSinceLastPurchase": 7})", false, true},
      {R"({"RequiredMaxDaysSinceLastPurchase": 6})", true, true},
      {R"({"RequiredMinLifeTimeSpend": 21})", false, true},
      {R"({"RequiredMaxLifeTimeSpend": 0})", false, false},
      {R"({"RequiredSupportCodeShowList": [4711], "RequiredPlatforms": ["GooglePlay"]})", true, true},
      {R"({"RequiredSupportCodeShowList": ["4712"]})", false, false},
      {R"({"RequiredSupportCodeNoShowList": ["4711"]})", false, false},
      {R"({"RequiredPlatforms": ["ios"]})", false, false},
      {R"({"PromosRequirement": {"SAMPLE": ""}, "IgnoreIfInPromo": {"sample": "B"}})", true, true},
      {R"({"PromosRequirement": {"sample": "B"}})", false, false},
      {R"({"IgnoreIfInPromo": {"sample": 1}})", false, false},
      {R"({"StartDate": "2026-01-10T13:00:00Z"})", false, true},
      {R"({"EndDate": "2026-01-10T12:00:00Z"})", false, false},
      {R"({"EndDate": "soon"})", false, false},
  };
  for (const auto& [json, isActive, couldEverBe] : CASES) {
    const QualifyingRules rules(Json::Parse(json));
    EXPECT_EQ(rules.IsActive(), isActive) << json;
    EXPECT_EQ(rules.CouldEverBeActive(), couldEverBe) << json;
  }
}

TEST_F(RemoteConfigTest, AScheduleCanOutlastItsEndOrWaitForTheNextSession) {
  // Each call builds a new model. "None" is a key without effect, which leaves a schedule that
  // goes by its dates alone.
  const auto schedule = [](const char* option) {
    return ScheduleModel(Json::Object(
        {{"StartDate", "2026-01-10T13:00:00Z"}, {"EndDate", "2026-01-10T15:00:00Z"}, {option, true}}));
  };
  // All three are built at 12:00, an hour before the start, so this must come before SetHour(14).
  const ScheduleModel plain = schedule("None"), lasting = schedule("RemainActiveForWholeSession"),
                      waiting = schedule("OnlyGoActiveFromScheduleAfterNewSession");
  SetHour(14);
  EXPECT_TRUE(plain.IsActive() && lasting.IsActive());
  // It was built before the start, so the start does not open it, nor can it open later. The one
  // built at 14:00 on the next line is open at once.
  EXPECT_FALSE(waiting.IsActive() || waiting.CouldEverBeActive());
  EXPECT_TRUE(schedule("OnlyGoActiveFromScheduleAfterNewSession").IsActive());
  SetHour(16);
  EXPECT_FALSE(plain.IsActive());
  // It was open at 14:00 and so outlasts the end at 15:00, while one built at 16:00 stays closed.
  EXPECT_TRUE(lasting.IsActive());
  EXPECT_FALSE(schedule("RemainActiveForWholeSession").IsActive());
}

TEST_F(RemoteConfigTest, AnOverrideStandsInWhileItsScheduleHoldsAndABadCardIsDroppedAlone) {
  // The key Override marks an override, whatever its value: the third "a" has it as false and
  // still replaces the first, while the second "a" lacks it and is dropped as a twin. The card
  // "bad" fails because "high" is not a number.
  const MenuData menu = ReadMenu(R"({"MenuOrder": ["a", "bad", "b"], "CardDefinitions": [
    {"CardID": "a", "Data": {"category": "base"}, "Requirements": {"RequiredMinLevel": 99}},
    {"CardID": "a", "Data": {"category": "twin"}},
    {"CardID": "bad", "Requirements": {"RequiredMinLevel": "high"}},
    {"CardID": "a", "Data": {"category": "override", "Override": false}, "Requirements": {"EndDate": "2026-01-10T13:00:00Z"}},
    {"CardID": "b", "Data": {"category": "over"}, "Requirements": {"EndDate": "2026-01-01T00:00:00Z"}},
    {"CardID": "b", "CardPrefabType": "banner", "Data": {"category": "heir", "Override": true}}]})");
  const auto shown = [&](const char* id) { return menu.GetMenuCardDataForName(id)->data["category"].Text(); };
  EXPECT_EQ(shown("a"), "override");
  // The requirements of "over" ended on 1 January, so the other override takes its place.
  EXPECT_EQ(shown("b"), "heir");
  // Index 1 is "b", since the dropped card leaves no gap in the list.
  EXPECT_EQ(menu.Cards().at(1)->cardTemplateType, MenuCardTemplateType::Banner);
  EXPECT_EQ(log.size(), 2u) << "of the bad one, and of the twin, which never comes";
  SetHour(14);
  // The lookup chooses afresh at each call. The override ended at 13:00, and the base comes back
  // even though the player is far below its level 99.
  EXPECT_EQ(shown("a"), "base");
}

TEST_F(RemoteConfigTest, ADecoratorIsShownWithoutWhatIsWrongInIt) {
  const auto sprite = Read<SpriteDecorator>(R"json({"Type": "Sprite", "Anchor": "bottomframe",
    "AnchorOffset": "(10,20,5)", "Scale": "1,2", "AssetLoad": {"Bundle": 3, "Path": "a", "Path_Android": "b", "Path_iOS": "c"}})json");
  EXPECT_EQ(sprite->decoTransform.anchor, DecoratorAnchor::BottomFrame);
  // A z of 5 is brought down to 4.99, and the scale, with two numbers instead of three, becomes
  // One as a whole.
  EXPECT_FLOAT_EQ(sprite->decoTransform.anchorOffset.z, 4.99f);
  EXPECT_EQ(sprite->decoTransform.scale, Vector3::One());
  // The sum tests both at once: the bundle, a number where text belongs, adds nothing, and
  // Path_Android is preferred to Path.
  EXPECT_EQ(sprite->assetLoad.bundle + sprite->assetLoad.path, "b");
  EXPECT_EQ(Read<OnClickDecorator>(R"({"Type": "OnClick", "Action": "open_url"})")->action,
            DataDrivenClickType::OPEN_URL);
  // The second format lacks {2}, the third has one placeholder too many, and the fourth has a
  // stray brace; each gives way to the default.
  for (const auto& [format, isTaken] : {std::pair{"{0}h {1}m {2}s", true},
                                        {"{0}:{1}", false},
                                        {"{0}{1}{2}{3}", false},
                                        {"{0}{1}{2}}", false}}) {
    // Doubled braces come out of fmt::format as single ones. The timer's format goes in as an
    // argument, so its own braces reach the JSON unchanged.
    const auto timer = Read<TimerDecorator>(fmt::format(
        R"({{"Type": "Timer", "AssetLoad": {{"Path": "a"}}, "TimerFormatString": "{}"}})", format));
    EXPECT_EQ(timer->timerFormatString, isTaken ? format : "{0}:{1}:{2}");
  }
}

TEST_F(RemoteConfigTest, OnlyAVideoThatCameIsKeptAndOnlyInItsFolder) {
  const TemporaryFolder folder;
  world.Provide(std::make_unique<DataFolders>(DataFolder(folder.path), DataFolder(folder.path)));
  The<KeyValueStore>().SetText(AssetLoadInfo::CONTENT_ROOT_KEY, "https://cdn.test/liteconfig/content/");
  files["content/tour.mp4"] = "film";
  const auto fetch = [this](const char* path) {
    const auto video = Read<VideoDecorator>(fmt::format(
        R"({{"Type": "Video", "AssetLoad": {{"Type": 2, "Path": "a"}}, "AndroidVideoFile": {{"Type": 1, "Path": "{}"}}}})",
        path));
    video->PrepareAssets();
    Frames(2);
    // Ready means that preparing has ended, not that the film is there; errorRetrievingVideo tells
    // the two apart.
    EXPECT_TRUE(video->AreAssetsReady()) << path;
    return video;
  };
  EXPECT_TRUE(fetch("../tour.mp4")->errorRetrievingVideo);
  // The path would lead out of its folder, so it is refused before a request is made.
  EXPECT_TRUE(http.sent.empty());

  const auto late = fetch("late.mp4");
  for (int i = 0; i < 5; ++i) late->PrepareAssets(), Frames(2);
  EXPECT_EQ(http.sent.size(), 1u) << "Nobody wants it yet";
  EXPECT_TRUE(late->errorRetrievingVideo);
  files["content/late.mp4"] = "film";
  // FetchFile asks again in spite of the earlier failure, which PrepareAssets did not do.
  late->FetchFile();
  Frames(2);
  EXPECT_FALSE(late->errorRetrievingVideo);

  // This one file now fills the whole allowance, so the next download has to displace it.
  std::filesystem::resize_file(late->GetLocalSavePath(), VideoDecorator::MOST_BYTES);
  const auto video = fetch("tour.mp4");
  EXPECT_EQ(ReadFile(video->GetLocalSavePath(), 100), "film");
  EXPECT_FALSE(std::filesystem::exists(late->GetLocalSavePath())) << "It has made room";
  // Without this the first download would be counted with the retries.
  http.sent.clear();
  for (int i = 0; i < 5; ++i) video->VideoErrorEncountered(), Frames(2);
  EXPECT_EQ(int(http.sent.size()), VideoDecorator::MOST_RETRIES);
  // The file is served all the while, so the flag comes from the playback errors and not from a
  // failed download.
  EXPECT_TRUE(video->errorRetrievingVideo);
}

TEST_F(RemoteConfigTest, OnlyANewerVersionFetchesAreasAndMenusAgain) {
  const auto configuration = MakeOwned<LiteConfigDataController>("https://cdn.test/");
  // Returns how many requests one update made, the version file included, so 1 means that nothing
  // else was asked for.
  const auto fetch = [&](const char* version) {
    files["version.txt"] = version;
    http.sent.clear();
    const TaskHandle task = configuration->StartTask(configuration->FetchData());
    Frames(20);
    EXPECT_TRUE(task.HasFinished());
    return http.sent.size();
  };
  files["12/DebugConfig.json"] = R"({"TolvaEnable": true})";
  files["12/VideoAdConfig.json"] = "[]";
  files["12/EventBlockersConfig.json"] = "{}";
  files["12/BlackjackMenuConfig.json"] =
      R"({"MenuOrder": ["a"], "CardDefinitions": [{"CardID": "a", "Data": {"GameId": "freebet"}}]})";
  files["12/FreeBetRoomMenuConfig.json"] = R"({"MenuOrder": ["a", "b"], "CardDefinitions": [
    {"CardID": "a", "Data": {"GameId": "FreeBet", "RoomId": "attic", "RoomPosition": "1"}},
    {"CardID": "b", "Data": {"GameId": "FREEBET", "RoomId": "Cellar", "RoomPosition": 2}}]})";

  // Seven are the version, the five files above and RoomTakeOverConfig, which is not there yet.
  // The line break after the number does no harm.
  EXPECT_EQ(fetch("12\n"), 7u);
  EXPECT_FALSE(configuration->GetVideoAdConfig().HasValue());
  EXPECT_EQ(The<RoomInformation>().GetRoomId("FreeBet", "attic"), 1);
  EXPECT_EQ(The<RoomInformation>().GetRoomId("FreeBet", "cellar"), 2);
  files["12/RoomTakeOverConfig.json"] = R"({"RoomTakeOver": []})";
  EXPECT_EQ(fetch("12"), 2u) << "What didn't come is fetched again";
  EXPECT_TRUE(configuration->GetRoomTakeOverConfig()["RoomTakeOver"].HasValue());
  // The same version, an older one, an error page and a number that is not whole all leave the
  // data of 12 in place.
  for (const char* version : {"12", "11", "<html>", "13.5"}) EXPECT_EQ(fetch(version), 1u) << version;
  EXPECT_TRUE(configuration->GetDebugConfig()["TolvaEnable"].HasValue());

  const auto first = configuration->StartTask(configuration->GetMenuDataForMenu("FreeBetRoomMenu"));
  // This menu is already held, so its task has a value without a single frame.
  EXPECT_EQ(first.Value()->GetNextRoom("ATTIC")->cardID, "b");
  const auto unknown = configuration->StartTask(configuration->GetMenuDataForMenu("NoMenu"));
  Frames(3);
  // An unknown menu ends as an empty one, not as a null pointer.
  EXPECT_TRUE(unknown.Value()->menuOrder.empty());

  // Nothing exists under 13/, yet the values of 12 are given up as soon as the newer version is
  // seen.
  EXPECT_GE(fetch("13"), 6u);
  EXPECT_FALSE(configuration->GetDebugConfig()["TolvaEnable"].HasValue());
}

}  // namespace
}  // namespace Velmora
