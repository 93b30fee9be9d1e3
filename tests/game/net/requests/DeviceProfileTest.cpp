/*
 * Checks what the client tells the server about its device, by changing the world's DeviceFacts
 * and reading back headers, the version test and the device id. The facts are read at each call,
 * so a test can change them between two calls. The device id is the exception: once chosen it
 * stays in the KeyValueStore until that is wiped.
 */
#include "engine/device/DeviceFacts.h"
#include "engine/storage/KeyValueStore.h"
#include "game/net/requests/DeviceProfile.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using DeviceProfileTest = TestWorld;

// On Android a screen is a tablet's when it is wider than 7 inches, lies naturally on its side or
// belongs to a known model. 2048 dots at 2048 / 7 per inch make exactly 7 inches, still a phone;
// at 290 they make 7.06, a tablet. The other platforms ignore the size: 96 per inch would be over
// 21 inches, yet WebGL counts as a phone.
TEST_F(DeviceProfileTest, TheServerLearnsWhatKindOfDeviceItIs) {
  using enum Platform;
  constexpr Orientation UPRIGHT = Orientation::Portrait, WIDE = Orientation::Landscape;
  struct Case {
    Platform platform;
    const char* model;
    Orientation natural;
    float dotsPerInch;  // the screen has 2048 dots in a row
    const char* expected;
  };
  const Case cases[] = {
      {Android, "X", UPRIGHT, 2048 / 7.f, "Phone Android GooglePlay"},
      {Android, "X", UPRIGHT, 290, "Tablet Android GooglePlay"},
      {Android, "X", WIDE, 400, "Tablet Android GooglePlay"},
      {Android, "Amazon KFTT", UPRIGHT, 400, "Tablet Android GooglePlay"},
      {Ios, "iPad4,1", UPRIGHT, 400, "Tablet Ios Apple"},
      {Ios, "Amazon KFTT", UPRIGHT, 400, "Phone Ios Apple"},
      {Windows, "iPad", WIDE, 96, "Desktop FacebookDesktop Facebook"},
      {WebGL, "X", WIDE, 96, "Phone WebGL Facebook"},
      {Editor, "X", WIDE, 96, "Phone Engine None"},
  };
  DeviceFacts& facts = world.The<DeviceFacts>();
  for (const Case& c : cases) {
    facts.platform = c.platform;
    facts.model = c.model;
    facts.naturalOrientation = c.natural;
    facts.dotsPerInch = c.dotsPerInch;
    HttpHeaders headers;
    AuthenticationUtils::BuildDeviceProfile("1").AddHeaders(headers);
    EXPECT_EQ(*headers.Find("X-Device-Type") + " " + *headers.Find("X-Platform-Type") + " " +
                  *headers.Find("X-Store-Type"),
              c.expected);
  }
  // A header that is already there wins over the profile, and its name is matched without regard
  // to capitals.
  HttpHeaders given{{"x-device-type", "Kiosk"}};
  AuthenticationUtils::BuildDeviceProfile("1").AddHeaders(given);
  EXPECT_EQ(*given.Find("X-Device-Type"), "Kiosk");
}

// Versions are compared as numbers: as text, 14 would come before 4.1. Without a number the system
// does not count as old.
TEST_F(DeviceProfileTest, TellsAnOldAndroid) {
  const std::pair<const char*, bool> cases[] = {{"Android OS 4.1.2 / API-16", true},
                                                {"Android OS 2.3.7 / API-10", true},
                                                {"Android OS 4.2 / API-17", false},
                                                {"Android OS 14 / API-34", false},
                                                {"Android OS", false}};
  for (const auto& [system, isOld] : cases) {
    world.The<DeviceFacts>().operatingSystem = system;
    EXPECT_EQ(Device::IsAndroidVersion4_1_orLower(), isOld) << system;
  }
}

TEST_F(DeviceProfileTest, ADeviceKeepsItsIdAndGetsTheSameAfterAWipe) {
  DeviceFacts& facts = world.The<DeviceFacts>();
  facts.uniqueId = "";
  EXPECT_THROW(AuthenticationUtils::GetDeviceId(), std::runtime_error);
  AuthenticationUtils::SetAdvertisingID("ad");
  EXPECT_EQ(AuthenticationUtils::GetDeviceId(), "ad");
  // The id chosen first is in the store by now, so a unique id that turns up later changes nothing
  // until DeleteAll.
  facts.uniqueId = "unique";
  EXPECT_EQ(AuthenticationUtils::GetDeviceId(), "ad");
  world.The<KeyValueStore>().DeleteAll();
  EXPECT_EQ(AuthenticationUtils::GetDeviceId(), "unique");
}

}  // namespace
}  // namespace Velmora
