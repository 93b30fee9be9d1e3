#include <gtest/gtest.h>

#include "engine/web/Address.h"

namespace Velmora {
namespace {

TEST(AddressTest, OnlyThisMachineIsAskedWithoutEncryption) {
  const std::pair<const char*, bool> cases[] = {
      {"https://game.example/index", true},
      {"HTTPS://game.example", true},
      {"http://127.0.0.1:8080/index", true},
      {"http://localhost/index", true},
      {"http://[::1]:80/", true},
      {"http://game.example/", false},
      {"http://127.0.0.1.example.com/", false},
      {"http://127.0.0.1@example.com/", false},
      {"http://example.com#@127.0.0.1/", false},
      {"http://localhost.example.com/", false},
      {"file:///etc/passwd", false},
      {"ftp://127.0.0.1/", false},
      {"game.example", false},
      {"", false},
  };
  for (const auto& [address, may] : cases) EXPECT_EQ(MayRequest(address), may) << address;
}

TEST(AddressTest, RelativeAddressesAreSeenFromTheServersRoot) {
  constexpr const char* ROOT = "https://game.example/blackjack/api/";
  const std::pair<const char*, const char*> cases[] = {
      {"index", "https://game.example/blackjack/api/index"},
      {"users/device?a=b%20c", "https://game.example/blackjack/api/users/device?a=b%20c"},
      {"/index", "https://game.example/index"},
      {"../index", "https://game.example/blackjack/index"},
      {"https://cdn.example/a", "https://cdn.example/a"},
      {"", ROOT},
  };
  for (const auto& [relative, whole] : cases) EXPECT_EQ(ResolveAddress(ROOT, relative), whole) << relative;
  EXPECT_EQ(ResolveAddress("no address", "index"), "");
}

TEST(AddressTest, TheSameServerIsKnownHoweverItIsWritten) {
  EXPECT_EQ(OriginOf("https://Game.Example/a?b"), OriginOf("HTTPS://game.example:443"));
  for (const char* other : {"https://game.example:444", "http://game.example", "https://cdn.game.example"}) {
    EXPECT_NE(OriginOf("https://game.example"), OriginOf(other)) << other;
  }
}

TEST(AddressTest, PiecesOfAPathAreEscaped) {
  EXPECT_EQ(EscapeAddressPart("room 1/2?ü&~"), "room%201%2F2%3F%C3%BC%26~");
}

}  // namespace
}  // namespace Velmora
