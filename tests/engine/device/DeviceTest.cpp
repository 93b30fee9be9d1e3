/*
 * Device facts are read from the machine, the environment and a data folder, and addresses are
 * handed to a browser after a check of their form. NoBrowser applies that check and notes what it
 * would open, while SystemBrowser starts a program found through PATH. Tests that change the
 * environment put it back, since it is shared by the whole process.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include "engine/device/Browser.h"
#include "engine/device/DeviceFacts.h"
#include "engine/storage/DataFolder.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {
namespace {

TEST(DeviceFactsTest, AnInstallationKeepsItsIdAndTwoDiffer) {
  const TemporaryFolder first, second;
  const std::string id = DeviceFacts::OfThisMachine(DataFolder(first.path)).uniqueId;
  EXPECT_EQ(id.size(), 32);
  // A new DataFolder on the same path stands for another start, so the id must come from the
  // folder.
  EXPECT_EQ(DeviceFacts::OfThisMachine(DataFolder(first.path)).uniqueId, id);
  EXPECT_NE(DeviceFacts::OfThisMachine(DataFolder(second.path)).uniqueId, id);
}

TEST(DeviceFactsTest, TheMachineIsAnAndroidPhoneUnlessToldOtherwise) {
  const TemporaryFolder folder;
  const DeviceFacts phone = DeviceFacts::OfThisMachine(DataFolder(folder.path));
  EXPECT_EQ(phone.platform, Platform::Android);
  EXPECT_GT(phone.memoryMegabytes, 100);
  EXPECT_FALSE(phone.processor.empty());

  setenv("VELMORA_DEVICE", "ipad", 1);
  const DeviceFacts tablet = DeviceFacts::OfThisMachine(DataFolder(folder.path));
  unsetenv("VELMORA_DEVICE");
  EXPECT_EQ(tablet.platform, Platform::Ios);
  EXPECT_EQ(tablet.model, "iPad");
}

TEST(BrowserTest, OnlyPagesOfTheWebAndTheStoreAreOpened) {
  const std::pair<const char*, bool> cases[] = {
      {"https://velmora.example/terms?a=b&c=d#e", true},
      {"market://details?id=com.velmora.solvanta.blackjack", true},
      {"HTTP://velmora.example", true},
      {"file:///etc/passwd", false},
      {"javascript:alert(1)", false},
      {"--help", false},
      {"https://", false},
      {"https://velmora.example/a b", false},
      {"https://velmora.example/\nsecond", false},
      {"", false},
  };
  for (const auto& [address, may] : cases) {
    NoBrowser browser;
    EXPECT_EQ(browser.Open(address), may) << address;
    // A refused address must not be noted as opened either.
    EXPECT_EQ(browser.opened.size(), may ? 1 : 0) << address;
  }
}

TEST(BrowserTest, TheSystemGetsTheAddressAsOneArgumentThatNoShellReads) {
  const TemporaryFolder folder;
  const auto program = folder / "xdg-open";
  std::ofstream(program) << "#!/bin/sh\nprintf '%s|' \"$@\" >\"${0%/*}/arguments\"\n";
  std::filesystem::permissions(program, std::filesystem::perms(0755));
  // Copied into a string, as the pointer from getenv may not outlast the setenv that follows.
  const std::string path = std::getenv("PATH");
  setenv("PATH", (folder.path.string() + ":" + path).c_str(), 1);

  constexpr const char* ADDRESS = "https://velmora.example/?a=$(id);touch${IFS}x&b='\"`id`*";
  EXPECT_TRUE(SystemBrowser().Open(ADDRESS));
  // Open doesn't wait for the program, so the test does; otherwise the file might be read before
  // it is written.
  waitpid(-1, nullptr, 0);
  setenv("PATH", path.c_str(), 1);
  EXPECT_EQ(ReadFile(folder / "arguments", 1000), std::string(ADDRESS) + "|");
}

}  // namespace
}  // namespace Velmora
