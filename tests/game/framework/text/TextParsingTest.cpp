/*
 * Pins down how loosely written text is read: vectors and colours from JSON fields, mail addresses
 * and Android names in XML, along with the layout of JSON for people and a map with several values
 * under a key. The JSON readers take a fallback, and the tests expect it whole when a field is
 * missing or malformed, not mixed with the parts that could be read.
 */
#include <gtest/gtest.h>

#include "engine/value/Xml.h"
#include "engine/value/json/Json.h"
#include "game/framework/MultiMap.h"
#include "game/framework/text/TextParsing.h"

namespace Velmora {
namespace {

TEST(TextParsingTest, VectorsAndColoursOfRemoteConfiguration) {
  const Json json = Json::Parse(R"~({
    "Plain": "1.5,-2", "Braces": "( 1.5 , -2 )", "Three": "(1,2,3)", "Word": "1,x", "List": [1, 2],
    "Tint_r": 1, "Tint_g": 0.5, "Tint_b": "0.25", "Tint_a": 1, "Half_r": 1, "Half_g": 1, "Half_b": 1})~");
  using Read = EngineJsonParsingExtensions;
  const Vector2 fallback{7, 7};
  // Brackets and blanks are optional; both spellings give the same vector.
  for (const char* field : {"Plain", "Braces"})
    EXPECT_EQ(Read::GetVector2(json, field, fallback), Vector2(1.5f, -2));
  // Too many numbers, a word among them, a JSON list in place of text and an absent field all give
  // the fallback; the good 1 in "1,x" is not kept.
  for (const char* field : {"Three", "Word", "List", "Missing"})
    EXPECT_EQ(Read::GetVector2(json, field, fallback), fallback);
  EXPECT_EQ(Read::GetVector3(json, "Three", {}), Vector3(1, 2, 3));
  EXPECT_EQ(Read::GetVector3(json, "Plain", Vector3::One()), Vector3::One());
  // A colour is spread over four fields with a common prefix, and a channel may be a number or
  // text, as the blue "0.25" is. Half has no _a field, so its three good channels are dropped as
  // well.
  EXPECT_EQ(Read::GetColor(json, "Tint", Color::Black()), Color(1, 0.5f, 0.25f, 1));
  EXPECT_EQ(Read::GetColor(json, "Half", Color::Black()), Color::Black());
}

TEST(TextParsingTest, ReadsVectorsFromTexts) {
  using Read = EngineJsonParsingExtensions;
  // No readable case contains a 9, so the fallback cannot be mistaken for a parsed vector.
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
    EXPECT_EQ(Read::GetVector3(Json::Object({{"At", text}}), "At", absent), expected) << text.Write();
  }
  EXPECT_EQ(Read::GetVector2(Json::Object({{"At", "(1.5,2)"}}), "At", {}), Vector2(1.5f, 2));
  EXPECT_EQ(Read::GetVector2(Json::Object(), "At", {7, 7}), Vector2(7, 7));
}

TEST(TextParsingTest, JsonForPeopleHasALineForEachValue) {
  // Blanks outside strings are replaced by the printer's own, an empty list stays on one line, and
  // brackets or commas inside a string cause no break, even behind an escaped quote. The last text
  // is not JSON at all: surplus closing brackets must not push the indentation below zero, and an
  // unclosed string must simply end with the text.
  const std::pair<const char*, const char*> cases[] = {
      {"", ""},
      {R"({"a":[1,2], "b":[ ]})", "{\n\t\"a\": [\n\t\t1,\n\t\t2\n\t],\n\t\"b\": []\n}"},
      {R"({"text":"a, {b} \" c"})", "{\n\t\"text\": \"a, {b} \\\" c\"\n}"},
      {"]}\"open", "\n]\n}\"open"},
  };
  for (const auto& [json, pretty] : cases) EXPECT_EQ(JSonPrettyPrinter::Pretty(json), pretty);
}

TEST(TextParsingTest, MailAddresses) {
  // The longest one has 242 letters and the 12 characters of "@example.com", 254 in all; the list
  // below has the same with one letter more, which is too long.
  for (const std::string& good : {std::string("a@b.io"), std::string("first.last+tag@mail.example.com"),
                                  std::string("\"any one\"@example.com"), std::string("player@[10.0.0.1]"),
                                  std::string("X_1@a-b.museum"), std::string(242, 'a') + "@example.com"})
    EXPECT_TRUE(RegexUtilities::IsValidEmail(good)) << good;
  // The part behind the last dot has limits too: one letter is too few and 18 are too many.
  for (const std::string& bad :
       {std::string(), std::string("player"), std::string("a..b@example.com"), std::string("a.@example.com"),
        std::string(".a@example.com"), std::string("a@example.c"),
        std::string("a@example.abcdefghijklmnopqr"), std::string("a@com"), std::string("a@-b.com"),
        std::string("a@b..com"), std::string("a b@example.com"), std::string("a@b@example.com"),
        std::string("a@[10.0.0]"), std::string("\"\"@example.com"), std::string(243, 'a') + "@example.com"})
    EXPECT_FALSE(RegexUtilities::IsValidEmail(bad)) << bad;
}

TEST(TextParsingTest, ElementsAreFoundByTheirAndroidName) {
  const XmlElement application = XmlElement::Parse(
      R"(<application xmlns:android="urn:a" xmlns:other="urn:b">
           <activity other:name="Main"/><service android:name="Main"/><activity android:name="Main"/>
         </application>)");
  // The first activity has its name in another namespace and is passed over. Of the two that
  // match, the earlier one wins, whatever its tag.
  EXPECT_EQ(XmlUtils::FindChildElementByAndroidName(application, "Main").Name(), "service");
  EXPECT_FALSE(XmlUtils::FindChildElementByAndroidName(application, "main"));
}

TEST(MultiMapTest, KeepsSeveralValuesUnderAKey) {
  MultiMap<int, std::string> pins;
  for (const char* friendName : {"Ann", "Bob", "Ann"}) pins.Add(3, friendName);
  pins.Add(1, "Cid");
  EXPECT_TRUE(pins.Remove(3, "Ann"));
  EXPECT_FALSE(pins.Remove(3, "Cid"));
  // Remove takes out one entry, the earliest: Ann, Bob, Ann becomes Bob, Ann.
  EXPECT_EQ(pins.GetValueList(3), (std::vector<std::string>{"Bob", "Ann"}));
  // Asking for an absent key must not create it; the key list below still holds just 1 and 3.
  EXPECT_TRUE(pins.GetValueList(2).empty());
  // Keys come in ascending order, though 3 was added before 1.
  EXPECT_EQ(pins.GetKeyList(), (std::vector<int>{1, 3}));
  EXPECT_TRUE(pins.RemoveKey(3));
  EXPECT_FALSE(pins.RemoveKey(3));
  EXPECT_EQ(pins.Count(), 1u);
}

}  // namespace
}  // namespace Velmora
