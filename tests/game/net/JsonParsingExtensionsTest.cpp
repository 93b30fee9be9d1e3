/*
 * Pins down which texts GetVector3 and GetVector2 read as vectors, and when they return the
 * caller's fallback instead.
 */
#include <gtest/gtest.h>

#include "engine/value/Json.h"
#include "game/net/JsonParsingExtensions.h"

namespace Velmora {
namespace {

TEST(JsonParsingExtensionsTest, ReadsVectorsFromTexts) {
  // None of the texts spells this value, so getting it back means that the fallback was used.
  const Vector3 absent(9, 9, 9);
  const std::pair<Json, Vector3> cases[] = {
      {"1.5,2,-3", {1.5f, 2, -3}},
      {"( 1.5, 2 ,-3)", {1.5f, 2, -3}},
      {"1,2", absent},
      {"1,2,x", absent},
      {"1;2;3", absent},
      {"", absent},
      {nullptr, absent},
  };
  for (const auto& [text, expected] : cases) {
    EXPECT_EQ(GetVector3(Json::Object({{"At", text}}), "At", absent), expected) << text.Write();
  }
  EXPECT_EQ(GetVector2(Json::Object({{"At", "(1.5,2)"}}), "At", {}), Vector2(1.5f, 2));
  EXPECT_EQ(GetVector2(Json::Object(), "At", {7, 7}), Vector2(7, 7));
}

}  // namespace
}  // namespace Velmora
