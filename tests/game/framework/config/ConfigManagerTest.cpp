/*
 * Puts different texts into env.json and checks which environment the game takes from them. A file
 * that is missing, broken or names a refused server gives the production values and one log line;
 * a readable one replaces just what it states. The model is read at the first question and then
 * kept, so a test has to write its file before it asks anything.
 */
#include <gmock/gmock.h>

#include "engine/storage/DataFolder.h"
#include "game/framework/config/ConfigManager.h"
#include "tests/game/framework/config/ShippedFolderTest.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct ConfigManagerTest : ShippedFolderTest {
  void WriteEnvironment(std::string_view text) { Write("env.json", text); }
  // Called first in a test, this is also what makes ConfigManager read the file.
  static void ExpectProduction() {
    const PlayerConfigModel& model = ConfigManager::getConfigModel();
    EXPECT_EQ(model.enviroment, "PROD");
    EXPECT_EQ(model.appName, "SOLVANTA");
    EXPECT_TRUE(model.isProd);
    EXPECT_FALSE(ConfigManager::CheatsAllowed());
    EXPECT_THAT(ConfigManager::GetBaseUrl(), testing::MatchesRegex("https://[^/]+/blackjack/api/"));
  }
};

TEST_F(ConfigManagerTest, WithoutAFileTheGamePlaysInProduction) {
  ExpectProduction();
  EXPECT_THAT(log, ElementsAre(HasSubstr("Missing env.json")));
}

TEST_F(ConfigManagerTest, AFileThatIsNoJsonIsLoggedAndTheGamePlaysInProduction) {
  // The text breaks off after a comma. The values before the break, QA and false, must not be
  // taken over either.
  WriteEnvironment(R"({"enviroment": "QA", "isProd": false, )");
  ExpectProduction();
  EXPECT_THAT(log, ElementsAre(HasSubstr("env.json: ")));
}

TEST_F(ConfigManagerTest, AFileWithOnlyAServerRootLeavesTheRestAsInProduction) {
  WriteEnvironment(R"({"endpoint": "http://127.0.0.1:4711/", "enviroment": "", "isProd": null})");
  const PlayerConfigModel& model = ConfigManager::getConfigModel();
  EXPECT_EQ(ConfigManager::GetBaseUrl(), "http://127.0.0.1:4711/blackjack/api/");
  EXPECT_EQ(model.enviroment, "PROD");
  EXPECT_TRUE(model.isProd);
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(ConfigManagerTest, TheFileIsReadOnce) {
  WriteEnvironment(
      R"({"enviroment": "Qa", "isProd": false, "hasCheats": true, "services": {"attributionTokens": {"FirstDeal": "ab12cd"}}})");
  EXPECT_TRUE(ConfigManager::CheatsAllowed());
  EXPECT_EQ(ConfigManager::getConfigModel().services.attributionTokens.at("FirstDeal"), "ab12cd");
  // Comes after the first read, so the model keeps "Qa".
  WriteEnvironment(R"({"enviroment": "Stage"})");
  EXPECT_EQ(ConfigManager::getConfigModel().enviroment, "Qa");
}

TEST_F(ConfigManagerTest, AServerThatAnybodyCouldListenToIsRefused) {
  // The refused address is named in the log, and the https root of production is used in its
  // place.
  WriteEnvironment(R"({"endpoint": "http://game.example"})");
  ExpectProduction();
  EXPECT_THAT(log, ElementsAre(HasSubstr("http://game.example")));
}

}  // namespace
}  // namespace Velmora
