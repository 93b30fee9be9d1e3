// Each road is walked without trouble, and then with a few troubles that strike one request each. All of them
// at all requests: tests/troubles
#include <cstdlib>
#include <fmt/format.h>

#include "tests/game/restless/Walker.h"

namespace Velmora {
namespace {

/// So many turns it takes until every trouble has had one.
constexpr int TURNS = 12;

const std::vector<Road>& Roads() {
  static const std::vector<Road> roads = [] {
    std::vector<Road> all;
    for (const auto& area : {TableRoads(), MachineRoads(), BonusRoads(), AccountRoads()})
      all.insert(all.end(), area.begin(), area.end());
    return all;
  }();
  return roads;
}

struct Encounter {
  const Trouble* trouble;
  std::string request;
};

/// All that tests/troubles has asked for; else those whose turn it is, at one request each.
std::vector<Encounter> Choose(const std::vector<std::string>& requests, int turn) {
  const char *const wantedTrouble = std::getenv("VELMORA_TROUBLE"), *const wantedRequest =
                                                                        std::getenv("VELMORA_REQUEST");
  const auto isWanted = [](const std::string& name, const char* wanted) {
    return !wanted || wanted == std::string("*") || name == wanted;
  };
  std::vector<Encounter> chosen;
  Random random(turn);
  for (std::size_t i = 0; i < Troubles().size(); ++i) {
    const Trouble& trouble = Troubles()[i];
    if (wantedTrouble ? !isWanted(trouble.name, wantedTrouble) : i % TURNS != turn % TURNS) continue;
    std::vector<Encounter> met;
    for (const std::string& request : requests) {
      if ((trouble.strikesFiles || !Walker::IsForFile(request)) && isWanted(request, wantedRequest))
        met.push_back({&trouble, request});
    }
    if (!wantedTrouble) met = {met[random.Whole(int(met.size()))]};
    chosen.insert(chosen.end(), met.begin(), met.end());
  }
  return chosen;
}

class EveryTroubleTest : public testing::TestWithParam<int> {};

TEST_P(EveryTroubleTest, EndsAsIfNothingHadHappened) {
  const Road& road = Roads()[GetParam()];
  Walker clean(road);
  {
    SCOPED_TRACE(fmt::format("tests/troubles {}", road.name));
    clean.Walk();
  }
  if (HasFailure()) return;
  const std::vector<Encounter> encounters = Choose(clean.Requests(), GetParam());
  // One of several processes that share a road.
  const std::size_t share = WatchedPlayer::Setting("VELMORA_SHARE", 0),
                    shares = WatchedPlayer::Setting("VELMORA_SHARES", 1);
  int walks = 0;
  for (std::size_t i = share; i < encounters.size(); i += shares, ++walks) {
    const auto& [trouble, request] = encounters[i];
    SCOPED_TRACE(fmt::format("tests/troubles {} {} '{}'", road.name, trouble->name, request));
    Walker(road, trouble, request).Walk();
  }
  fmt::print("walked\t{}\t{}\t{}\n", road.name, clean.Requests().size(), walks);
}

INSTANTIATE_TEST_SUITE_P(, EveryTroubleTest, testing::Range(0, int(Roads().size())),
                         [](const auto& info) { return Roads()[info.param].name; });

}  // namespace
}  // namespace Velmora
