/*
 * Converts JSON to records and back by way of the members that each record names in Describe. As
 * reads and ToJson writes through that same list, so the order of the lines in Describe is the
 * order in the output. A value that can't be converted raises JsonError with the path to it, while
 * a member missing from Describe raises std::logic_error. While a NewNames object lives, unknown
 * enum names are reported to it instead of being refused.
 */
#include <gtest/gtest.h>

#include "engine/value/Color.h"
#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/NamedEnum.h"
#include "engine/value/geometry/Vector.h"
#include "engine/value/json/ModelTable.h"

namespace Velmora {
namespace {

// The values count from zero, so "loyalty" is written back as 3.
NAMED_ENUM(Currency, Unknown, Credits, Experience, Loyalty);
NAMED_FLAGS(Moves, Hit = 1, Stand = 2);

struct Delta {
  Decimal amount;
  Currency currencyType = Currency::Unknown;
  std::optional<int> reason;
  // The keys come from the members' names with a capital first letter, as in CurrencyType.
  void Describe(ModelTable& table) { MODEL_FIELDS(table, amount, currencyType, reason); }
};

struct Answer {
  virtual ~Answer() = default;
  std::string roomId = "none";
  bool isActive = false;
  void Describe(ModelTable& table) { MODEL_FIELDS(table, roomId, isActive); }
};

struct INamed {
  virtual std::string Name() const = 0;
};

// The second base has a virtual method and so brings hidden data of its own into the object, which
// Describe can't list and which must not pass for a forgotten member.
struct Balances : Answer, INamed {
  Decimal credits;
  std::vector<Delta> deltas;
  std::map<std::string, Delta> byName;
  std::map<int, std::string> byNumber;
  std::shared_ptr<Delta> best;
  Json unread;
  DateTime until;
  TimeSpan lasting;
  int seat = 7;
  float share = 0.5f;
  int awarded = 0;
  std::int64_t cached = 0;
  std::function<void()> changed;  // nothing that JSON could hold

  std::string Name() const override { return roomId; }
  // The doubling shows that reading went through the setter: 21 in the text becomes 42.
  void SetAwarded(const int& number) { awarded = number * 2; }
  void Describe(ModelTable& table) {
    // The base's members are listed by the base itself, so RoomId and IsActive come first in the
    // output.
    Answer::Describe(table);
    MODEL_FIELDS(table, credits, deltas, byName, byNumber, best, unread, until, lasting);
    table.Field("SeatId", seat);
    table.Field("Share", share);
    // With just a setter the key can be read but has nothing to write, so it is absent from the
    // output.
    table.Set("LoyaltyAwarded", this, &Balances::SetAwarded);
    // These members aren't exchanged with JSON but are still named, because ToJson throws when it
    // meets a member that Describe leaves out.
    MODEL_LOCAL(table, awarded, cached, changed);
  }
};

TEST(ModelTableTest, ReadsAndWritesRecordsWithAllTheyHold) {
  // Much here is loosely written on purpose: keys in other letter case, numbers and a truth value
  // as strings, an unknown key, and 2.5 for a whole number, which becomes 2. Currency 9 has no
  // name but is kept as a number. The time at +01:00 is written back as 06:28 UTC.
  const auto read = As<Balances>(Json::Parse(R"({
    "RoomId":"Corvel","isactive":"TRUE","New":1,"Credits":"1234.50",
    "Deltas":[{"Amount":-5.00,"CurrencyType":"loyalty"},{"Amount":1,"CurrencyType":9,"Reason":null}],
    "ByName":{"a":{"Reason":3}},"ByNumber":{"12":"twelve"},"Best":{"Amount":8},
    "Unread":{"x":[1]},"Until":"2015-10-21T07:28:00+01:00","Lasting":"1:30","SeatId":2.5,"Share":"0.25","LoyaltyAwarded":21})"));
  EXPECT_EQ(read.awarded, 42);
  EXPECT_EQ(
      ToJson(read).Write(),
      R"({"RoomId":"Corvel","IsActive":true,"Credits":1234.50,)"
      R"("Deltas":[{"Amount":-5.00,"CurrencyType":3,"Reason":null},{"Amount":1,"CurrencyType":9,"Reason":null}],)"
      R"("ByName":{"a":{"Amount":0,"CurrencyType":0,"Reason":3}},"ByNumber":{"12":"twelve"},)"
      R"("Best":{"Amount":8,"CurrencyType":0,"Reason":null},"Unread":{"x":[1]},)"
      R"("Until":"2015-10-21T06:28:00Z","Lasting":"01:30:00","SeatId":2,"Share":0.25})");
}

TEST(ModelTableTest, AbsentAndNullKeepTheDefault) {
  const auto read = As<Balances>(Json::Parse(R"({"RoomId":null,"SeatId":null,"Best":null})"));
  EXPECT_EQ(read.roomId, "none");
  EXPECT_EQ(read.seat, 7);
  EXPECT_EQ(read.best, nullptr);
}

TEST(ModelTableTest, TheExactKeyWinsWhereverItStands) {
  // The order in the text doesn't matter: SeatId beats seatid from either side. Another letter
  // case counts when the exact key is absent.
  EXPECT_EQ(As<Balances>(Json::Parse(R"({"SeatId":1,"seatid":2})")).seat, 1);
  EXPECT_EQ(As<Balances>(Json::Parse(R"({"seatid":2,"SeatId":1})")).seat, 1);
  EXPECT_EQ(As<Balances>(Json::Parse(R"({"seatID":2,"x":1})")).seat, 2);
}

TEST(ModelTableTest, AValueThatCantBeConvertedFailsWithItsPlace) {
  // The path is built from keys and list indexes on the way down. At the root there is no path
  // yet, so the line stands in for it.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"SeatId":"ten"})", R"(SeatId: expected a number, found "ten")"},
      {R"({"SeatId":3000000000})",
       "SeatId: expected a number from -2147483648 to 2147483647, found 3000000000"},
      {R"({"Deltas":[{},{"Amount":[]}]})", "Deltas[1].Amount: expected a number, found []"},
      {R"({"Deltas":{}})", "Deltas: expected a list, found {}"},
      {R"({"ByName":{"x":{"CurrencyType":"Gold"}}})",
       R"(ByName.x.CurrencyType: expected a value of Currency, found "Gold")"},
      {R"({"IsActive":"yes"})", R"(IsActive: expected true or false, found "yes")"},
      {R"({"Best":{"Reason":true}})", "Best.Reason: expected a number, found true"},
      {"[]", "line 1: expected an object, found []"},
  };
  for (const auto& [text, message] : cases) {
    try {
      As<Balances>(Json::Parse(text));
      // Reached when nothing was thrown. It records the failure and lets the remaining cases run.
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}

TEST(ModelTableTest, WhatANewerServerNamesIsUnknownWhileSomebodyHearsOfIt) {
  const Json json = Json::Parse(R"([{"CurrencyType":"Gold"},{"CurrencyType":9},{"CurrencyType":"credits"}])");
  std::string heard;
  {
    // The listener works as long as this object lives. The inner block ends it before the last
    // check, which expects the same text to be refused again.
    const NewNames newNames(
        [&](auto type, auto name) { heard += std::string(type) + " " + std::string(name) + ";"; });
    const auto deltas = As<std::vector<Delta>>(json);
    EXPECT_EQ(deltas[0].currencyType, Currency::Unknown);
    // With a listener a number without a name becomes Unknown and is reported, whereas without one
    // it was kept as 9.
    EXPECT_EQ(deltas[1].currencyType, Currency::Unknown);
    EXPECT_EQ(deltas[2].currencyType, Currency::Credits);
    // Of several flags just the unknown one is dropped.
    EXPECT_EQ(As<Moves>("Hit, Surrender, Stand"), Moves::Hit | Moves::Stand);
  }
  EXPECT_EQ(heard, "Currency Gold;Currency 9;Moves Surrender;");
  EXPECT_THROW(As<std::vector<Delta>>(json), JsonError);
}

struct Forgetful {
  int first = 0;
  std::string second;
  int third = 0;
  // `second` is left out, and the message names the neighbours on both sides of the gap.
  void Describe(ModelTable& table) { MODEL_FIELDS(table, first, third); }
};
// It inherits Answer's Describe, which knows nothing of `last`, so the gap lies behind the last
// member described.
struct ForgetfulAtTheEnd : Answer {
  std::int64_t last = 5;
};

TEST(ModelTableTest, FindsForgottenMembers) {
  try {
    ToJson(Forgetful());
    ADD_FAILURE();
  } catch (const std::logic_error& error) {
    EXPECT_NE(std::string(error.what()).find("Forgetful] describes no member between First and Third"),
              std::string::npos)
        << error.what();
  }
  EXPECT_THROW(ToJson(ForgetfulAtTheEnd()), std::logic_error);
}

TEST(JsonTypeTest, ReadsWhatTemplatesHold) {
  EXPECT_EQ(As<Vector2>(Json::Parse("[1, 2.5]")), Vector2(1, 2.5f));
  EXPECT_EQ(As<Vector3>(Json::Parse("[1, 2]")), Vector3(1, 2, 0));
  EXPECT_EQ(As<Rect>(Json::Parse("[1, 2, 3, 4]")), Rect(1, 2, 3, 4));
  // Two hex digits are a share of 255, so 33 is 51 / 255 = 0.2. Without a fourth pair or number
  // the alpha is 1.
  EXPECT_EQ(As<Color>("#ff0033"), Color(1, 0, 0.2f, 1));
  EXPECT_EQ(As<Color>("#FF003333"), Color(1, 0, 0.2f, 0.2f));
  EXPECT_EQ(As<Color>(Json::Parse("[0, 0.5, 1]")), Color(0, 0.5f, 1, 1));
  // Refused are four digits, letters that aren't hex, a colour's name, a list of two and a bare
  // number.
  for (const char* wrong : {"\"#ff00\"", "\"#ff00zz\"", "\"red\"", "[1,2]", "5"})
    EXPECT_THROW(As<Color>(Json::Parse(wrong)), JsonError) << wrong;
  EXPECT_EQ(As<std::vector<Currency>>(Json::Parse(R"(["credits", 2])")),
            (std::vector{Currency::Credits, Currency::Experience}));
}

}  // namespace
}  // namespace Velmora
