/*
 * Reads the app settings and checks where each value comes from: the built-in settings,
 * AppConfig.json on top of them, or another file named in the key-value store. A ConfigManager
 * reads once and keeps the result until Clear(), so a later change is seen by a new manager or
 * after clearing. A last test covers the performance levels of QualityModel.
 */
#include <gmock/gmock.h>

#include "engine/assets/Bundle.h"
#include "engine/storage/DataFolder.h"
#include "game/framework/config/AppConfig.h"
#include "game/framework/config/QualityModel.h"
#include "tests/game/framework/config/ShippedFolderTest.h"

namespace Velmora::Utils::Config {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct AppConfigTest : ShippedFolderTest {
  // Uses a new manager for each call, so each call reads afresh; the copy outlives that manager.
  static AppConfig Read() { return ConfigManager().Config(); }
};

TEST_F(AppConfigTest, TheBuiltInSettingsHoldWithoutAFile) {
  EXPECT_EQ(Read().GetStoreName(), "gp");
  EXPECT_FALSE(Read().orvaneEnabled);
  // The built-in settings come from this bundle. Without it there is nothing to fall back on, and
  // reading throws.
  The<Resources>().bundle = nullptr;
  EXPECT_THROW(Read(), std::runtime_error);
}

TEST_F(AppConfigTest, SettingsThatCannotBeReadAreLoggedAndTheOthersHold) {
  // The two values that can't be read cost a log line each. The null counts as not given, so
  // showDialogOnError stays true without a line. The region "EU" is what AppName has beyond
  // ProjectName.
  Write("AppConfig.json", R"({"ProjectName": "Solvanta", "StoreType": "Corner shop", "AppName": "SolvantaEU",
                              "IAPEnabled": "perhaps", "OrvaneSenderId": "77", "ShowDialogOnError": null})");
  const AppConfig config = Read();
  EXPECT_EQ(config.AppRegion(), "EU");
  EXPECT_EQ(config.orvaneSenderId, "77");
  EXPECT_TRUE(config.showDialogOnError);
  EXPECT_EQ(config.GetStoreName(), "android");
  EXPECT_THAT(log, ElementsAre(HasSubstr("StoreType"), HasSubstr("IAPEnabled")));
}

TEST_F(AppConfigTest, AnotherFileIsReadAsLongAsItIsThere) {
  Write("AppConfig.json", R"({"AppName": "usual"})");
  Write("AppConfig.test.json", R"({"AppName": "other"})");
  KeyValueStore& store = The<KeyValueStore>();
  store.SetText("APP_CONFIG_PATH_OVERRIDE", "AppConfig.test.json");
  ConfigManager manager;
  EXPECT_EQ(manager.Config().appName, "other");

  // Has no effect until Clear(), as the file has been read already. After that the path out of the
  // folder isn't followed, the usual file holds and the key is gone from the store.
  store.SetText("APP_CONFIG_PATH_OVERRIDE", "../AppConfig.test.json");
  EXPECT_EQ(manager.Config().appName, "other") << "Read once";
  manager.Clear();
  EXPECT_EQ(manager.Config().appName, "usual");
  EXPECT_FALSE(store.Has("APP_CONFIG_PATH_OVERRIDE"));
}

TEST(QualityModel, KnowsTwoLevelsAsLow) {
  // The type of the list is deduced from its first element, so that one has to be spelled out as a
  // pair.
  for (const auto& [quality, level] : {std::pair(100, "low"), {200, "low"}, {300, ""}}) {
    EXPECT_EQ((QualityModel{.currentQuality = quality}).GetCurrentPerformanceLevel(), level);
  }
}

}  // namespace
}  // namespace Velmora::Utils::Config
