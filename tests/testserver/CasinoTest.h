#pragma once
#include <gtest/gtest.h>
#include <sstream>

#include "engine/value/Encoding.h"
#include "testserver/Casino.h"
#include "testserver/areas/tables/Tables.h"

namespace Velmora {

/// "Win Lose": of all the hands in a table's answer.
inline std::string Results(const Json& answer) {
  constexpr const char* NAMES[] = {"InProgress", "InsurancePending", "Waiting", "Busted", "Lose", "Push",
                                   "Win",        "Blackjack"};
  std::string results;
  for (const Json& seat : answer["State"]["Seats"].Items()) {
    for (const Json& hand : seat["Hands"].Items()) {
      results += (results.empty() ? "" : " ") + std::string(NAMES[As<int>(hand["HandResult"])]);
    }
  }
  return results;
}

/// The server's areas by themselves: one player's bare requests, on a clock that the test moves.
struct CasinoTest : testing::Test {
  DateTime now{2026, 1, 1, 12, 0, 0, DateTime::Zone::Utc};
  ServerSide::Casino casino{{.now = [this] { return now; }}};
  std::string authorization, credentials;
  int devices = 0, status = 0;

  /// A new player begins his session; answers the start-up.
  Json Enter(ServerSide::Newcomer newcomer = {}) {
    casino.settings.newcomer = std::move(newcomer);
    const std::string device = std::to_string(++devices);
    const Json registered = Post("users/device", Json::Object({{"DeviceId", device}}).Write());
    credentials = "Basic " + ToBase64("device-" + device + ":" + std::string(registered["Password"].Text()));
    return StartUp();
  }
  Json StartUp() {
    authorization = credentials;
    const Json startUp = Get("startup");
    authorization = "Token " + std::string(startUp["AccessToken"].Text());
    return startUp;
  }

  Json Ask(const char* method, const std::string& path, std::string body = "", HttpHeaders headers = {}) {
    const std::string address = "http://127.0.0.1";
    headers.Set("Authorization", authorization);
    const HttpRequest request{method, address + "/" + path, std::move(headers), std::move(body)};
    auto answer = casino.Do(request, path.substr(0, path.find('?')), address);
    status = answer.status;
    return std::move(answer.body);
  }
  Json Get(const std::string& path) { return Ask("GET", path); }
  Json Post(const std::string& path, std::string body = "") { return Ask("POST", path, std::move(body)); }
  Decimal Chips() { return As<Decimal>(Get("balances")["Credits"]); }

  /// A swing at a table such as "freebetblackjack/1/", with 100 on the middle seat; all its answers. The
  /// moves stand between blanks, with "Insure" and "Decline" for the insurance.
  std::vector<Json> Play(const std::string& table, const char* cards, const char* moves = "",
                         int sideBet = 0) {
    casino.The<ServerSide::RiggedDeals>().Add(cards);
    std::vector answers{
        Post(table + "Deal", fmt::format(R"({{"Wagers": [0, 100], "SideBets": [0, {}]}})", sideBet))};
    std::istringstream words(moves);
    for (std::string move; status == 200 && words >> move;) {
      const bool isInsurance = move == "Insure" || move == "Decline";
      answers.push_back(Post(table + (isInsurance ? "Insurance" : move),
                             fmt::format(R"({{"InsuranceAccepted": [{}]}})", move == "Insure")));
    }
    EXPECT_EQ(status, 200) << answers.back().Write();
    return answers;
  }

  Json Acknowledge(const std::string& table) { return Post(table + "AcknowledgeSwingResolution"); }

  /// The chips of the answer's deltas; all, or those of one reason.
  static Decimal ChipsIn(const Json& answer, std::string_view reason = {}) {
    Decimal sum;
    for (const Json& delta : answer["Common"]["Balances"]["Deltas"].Items()) {
      if (delta["CurrencyType"].Text() == "1" && (reason.empty() || delta["Reason"].Text() == reason))
        sum += As<Decimal>(delta["Amount"]);
    }
    return sum;
  }
};

}  // namespace Velmora
