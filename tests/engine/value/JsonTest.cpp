/*
 * Checks a JSON tree from reading through lookup and change to writing. Parse throws JsonError
 * with the line of the fault, ParseOrNone gives an empty value instead, and ErrorOf turns either
 * outcome of Parse into a string for the tables. Looking up what isn't there gives None and
 * doesn't throw, whereas Slot creates what is missing. Trees are mostly compared by the text that
 * Write gives, which has no white space.
 */
#include <gtest/gtest.h>

#include "engine/value/json/Json.h"

namespace Velmora {
namespace {

// When the text is accepted, the result says so and shows what was read, so a failing comparison
// explains itself.
std::string ErrorOf(std::string_view text, const Json::Limits& limits = {}) {
  try {
    return "no error: " + Json::Parse(text, limits).Write();
  } catch (const JsonError& error) {
    return error.what();
  }
}

TEST(JsonTest, WritesBackWhatItReadWithoutWhiteSpace) {
  // Numbers come back with the spelling they had, such as 1.50 and -0.10e+5, which a double
  // couldn't remember.
  const char* const texts[] = {
      R"({"b":1.50,"a":-0.10e+5,"big":79228162514264337593543950335.10,"":{},"list":[[],null,true,false]})",
      R"("quotes \" and \\, lines\n\r\t, \u0001, ü, 🂡, a text longer than fits in the value itself")",
      "[]",
      "12345678901234567890123",
  };
  for (const std::string text : texts) EXPECT_EQ(Json::Parse(text).Write(), text);
  // The byte order mark is skipped, the two halves of a surrogate pair become one letter, and \/
  // becomes a plain slash.
  EXPECT_EQ(Json::Parse("\xEF\xBB\xBF [ 1 ,\n\t{ \"a b\" : \"\\u0041\\ud83c\\udca1\\/\" } ] ").Write(),
            R"([1,{"a b":"A🂡/"}])");
}

TEST(JsonTest, AbsentValuesReadAsNoneAllTheWayDown) {
  const Json answer = Json::Parse(R"({"Hands":[{"HandId":7}],"Name":null,"Text":"x"})");
  EXPECT_EQ(answer["Hands"][0]["HandId"].Text(), "7");
  // None can be asked for further keys and indexes and answers None again. The same holds for a
  // key asked of a string.
  EXPECT_TRUE(answer["Hands"][1]["HandId"]["Further"][9].Is(Json::Kind::None));
  EXPECT_TRUE(answer["Text"]["x"].Is(Json::Kind::None));
  EXPECT_TRUE(answer["hands"].Is(Json::Kind::None));
  EXPECT_TRUE(answer["Name"].Is(Json::Kind::Null));
  // A null is there, unlike None, but doesn't count as a value.
  EXPECT_FALSE(answer["Name"].HasValue());
}

TEST(JsonTest, TheExactKeyWinsOverOneInOtherLetterCase) {
  const Json json = Json::Parse(R"({"ID":1,"Id":2,"iD":3,"Id":4})");
  EXPECT_EQ(json["Id"].Text(), "4");  // the last of two
  EXPECT_EQ(json.AnyCase("ID").Text(), "1");
  // No key is spelled "id", so the last one that differs just in letter case wins. Where the exact
  // spelling exists, as for "ID", it goes first.
  EXPECT_EQ(json.AnyCase("id").Text(), "4");
  EXPECT_TRUE(json.AnyCase("i").Is(Json::Kind::None));
}

TEST(JsonTest, ErrorsNameTheirLine) {
  const std::pair<const char*, const char*> cases[] = {
      {"", "line 1: The document is empty."},
      {"{\"a\":1,\n\n\"b\" 2}", "line 3: Missing a colon after a name of object member."},
      {"[1,2,]", "line 1: Invalid value."},
      {"[1] [2]", "line 1: The document root must not be followed by other values."},
      {"[\n\"ab", "line 2: Missing a closing quotation mark in string."},
      {"\"a control character, however far behind \x1b\"", "line 1: Invalid escape character in string."},
  };
  for (const auto& [text, error] : cases) EXPECT_EQ(ErrorOf(text), error) << text;
  // The length is given so that the zero byte and what follows belong to the text. Reading must
  // not take that byte for the end.
  EXPECT_EQ(ErrorOf(std::string_view("[1]\0[2", 6)), "line 1: there is more after the end");
  EXPECT_TRUE(Json::ParseOrNone("[1").Is(Json::Kind::None));
}

TEST(JsonTest, HugeAndDeepTextsAreRefused) {
  EXPECT_EQ(ErrorOf(std::string(1'000'000, '[')), "line 1: lists and objects are nested too deep");
  // The depth given is still allowed; one level more is refused.
  EXPECT_EQ(ErrorOf("[[1]]", {.depth = 2}), "no error: [[1]]");
  EXPECT_EQ(ErrorOf("[[[1]]]", {.depth = 2}), "line 1: lists and objects are nested too deep");
  EXPECT_EQ(ErrorOf("[1,2,3]", {.bytes = 5}), "a JSON text of 7 bytes is too long");
}

TEST(JsonTest, HandWrittenTextsMayHaveCommentsAndEveryValueKnowsItsLine) {
  const Json json = Json::Parse(R"({
    // what it is
    "name": "OK\nButton",
    "position": [1,
                 2, /* height
                 */ 3,],
    "size": 5,
  })",
                                {.relaxed = true});
  EXPECT_EQ(json.Line(), 1u);
  EXPECT_EQ(json["name"].Line(), 3u);
  EXPECT_EQ(json["position"].Line(), 4u);
  EXPECT_EQ(json["position"][1].Line(), 5u);
  EXPECT_EQ(json["position"][2].Line(), 6u);
  EXPECT_EQ(json["size"].Line(), 7u);
}

TEST(JsonTest, TreesCanBeBuiltAndChanged) {
  Json json;
  json.Set("count", 5);
  json.Set("share", 5.0);
  json.Set("name", "a text too long for the value itself");
  // Slot makes the missing objects on the way, and Add turns the new empty value into a list.
  json.Slot("inner").Slot("list").Add(true);
  json.Slot("inner").Slot("list").Add(nullptr);
  // The copy must not see the later changes, not even those to members it already holds.
  const Json before = json;
  // A key that exists keeps its place in the order when its value changes. The float is written as
  // 0.1, without the digits that widening would add.
  json.Set("count", 0.1f);
  json.Set("large", 1e20);
  EXPECT_TRUE(json.Remove("name"));
  EXPECT_FALSE(json.Remove("name"));
  json.Set("exact", Json::Number("12.50"));
  EXPECT_EQ(json.Write(),
            R"({"count":0.1,"share":5.0,"inner":{"list":[true,null]},"large":1.0E+20,"exact":12.50})");
  EXPECT_EQ(
      before.Write(),
      R"({"count":5,"share":5.0,"name":"a text too long for the value itself","inner":{"list":[true,null]}})");
  EXPECT_THROW(json.Slot("exact").Slot("x"), std::logic_error);

  Json twice = Json::Parse(R"({"a":1,"b":2,"a":3,"c":4})");
  // Remove takes out each member of that name; leaving one would bring the older value back to
  // light.
  twice.Remove("a");
  EXPECT_EQ(twice.Write(), R"({"b":2,"c":4})");
}

TEST(JsonTest, AValueCanBeReplacedByAPartOfItself) {
  Json json = Json::Parse(R"({"a":{"b":[1,2,"a text too long for the value itself"]}})");
  // The new value lies inside the tree that the assignment replaces, so it has to be secured
  // before the old tree is let go.
  json = json["a"]["b"];
  EXPECT_EQ(json.Write(), R"([1,2,"a text too long for the value itself"])");
  // What is added is the list as it was, with three entries, and it becomes the fourth.
  json.Add(json);
  EXPECT_EQ(json[3].Size(), 3u);
}

TEST(JsonTest, HalfALetterBecomesTheSignForAnUnknownOne) {
  // Each half without its partner becomes a sign of its own. In the last case the backslash itself
  // is escaped, so the ud83d behind it is plain text.
  const std::pair<const char*, const char*> cases[] = {
      {R"("Al\ud83d")", "Al\uFFFD"},
      {R"("\uDE00\ud83dx")", "\uFFFD\uFFFDx"},
      {R"("\ud83d\ude00")", "\U0001F600"},
      {R"("\\ud83d")", R"(\ud83d)"},
  };
  for (const auto& [text, read] : cases) EXPECT_EQ(Json::ParseOrNone(text).Text(), read) << text;
}

}  // namespace
}  // namespace Velmora
