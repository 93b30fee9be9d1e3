// A newer server, or somebody who errs in a published file: one value is another than the game expects, and a
// restless child plays all the same. For more of them: VELMORA_SEEDS=1000 tests/run '*Strangers*'
#include <fmt/format.h>

#include "engine/value/Text.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/lobby/HomeView.h"
#include "packer/Files.h"
#include "tests/game/restless/RestlessChild.h"
#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

const Json STRANGE[] = {nullptr,      "Nonsense",     "",  7, 0, -1, 1'000'000'000'000'000,
                        Json::List(), Json::Object(), true};

// Counts the value itself and all within it, lists and objects included: {"a": 1, "b": [2]} has
// four.
int CountValues(const Json& json) {
  int count = 1;
  for (const Json& item : json.Items()) count += CountValues(item);
  for (const auto [key, value] : json.Members()) count += CountValues(value);
  return count;
}

/// Copies it with another value in the place that comes after so many others.
Json WithChange(const Json& json, int& place, const Json& strange) {
  // Counts down in the order of CountValues, a container before its contents. In {"a": 1, "b":
  // [2]} place 2 is the whole list. Past the hit the place is negative, so nothing else is
  // replaced.
  if (place-- == 0) return strange;
  Json copy = json;
  // Add appends, so a list has to be rebuilt from an empty one, while Set puts the new value under
  // the key that the copy already has.
  if (json.Is(Json::Kind::List)) copy = Json::List();
  for (const Json& item : json.Items()) copy.Add(WithChange(item, place, strange));
  for (const auto [key, value] : json.Members()) copy.Set(key, WithChange(value, place, strange));
  return copy;
}

class StrangersTest : public RestlessChild, public testing::WithParamInterface<int> {
 protected:
  StrangersTest() : RestlessChild(GetParam()) {}

  /// The same value of each answer or file.
  std::string Change(const std::string& text, const std::string& name) {
    const Json json = Json::ParseOrNone(text);
    // Drawn from the first text and kept, so that later answers are changed in the same place. One
    // with fewer values than that passes as it is.
    if (place < 0) place = random.Whole(CountValues(json));
    changed = fmt::format("value {} of {} is {}", place, name, strange.Write());
    // WithChange counts its argument down, and the place itself must last for the next answer.
    int left = place;
    return WithChange(json, left, strange).Write();
  }

  void Publish() {
    const auto network = BuildFolder() / "content/network";
    std::vector<std::string> files = {"AssetManifest-Android.json"};
    for (const auto& entry : std::filesystem::directory_iterator(network / "liteconfig/1"))
      files.push_back(entry.path().lexically_relative(network));
    // A directory is listed in no particular order; sorted, the same seed picks the same file.
    std::ranges::sort(files);
    const std::string file = files[random.Whole(int(files.size()))];
    server.Fail({.path = file, .body = Change(ReadWhole(network / file), file), .times = 1000});
  }

  /// From some moment on the operation that comes next.
  void Answer(const HttpRequest& request) {
    const std::string path = PathIn(request);
    // Until an operation is chosen, each request to the API has a chance of one in twenty to
    // become it. From then on that path alone is changed, each time it is asked for.
    if (!Contains(path, "api/") || (operation.empty() && !random.Chance(0.05f))) return;
    if (operation.empty()) operation = path;
    if (path != operation) return;
    // The server answers first, so that the change is made to a real answer; its status is passed
    // on as it was.
    const HttpAnswer answer = server.Answer(request).answer;
    server.Fail({.refusal = answer.status, .body = Change(answer.body, path)});
  }

  // Initialised after the base class, whose random it draws from.
  const Json strange = STRANGE[random.Whole(int(std::size(STRANGE)))];
  int place = -1;
  std::string operation, changed;
};

TEST_P(StrangersTest, LeaveNobodyBeforeABlankScreen) {
  constexpr int LEVEL = 30;
  AllowError("");
  hasStoreBlocker = hasAds = hasPopups = true;
  // Odd seeds change a published file before the start, even ones an operation's answers during
  // play.
  if (GetParam() % 2) {
    Publish();
  } else {
    beforeRequest = [this](const HttpRequest& request) { Answer(request); };
  }
  Launch({.level = LEVEL, .chips = 50'000, .rooms = 2, .hasBonusesDue = true, .collects = true});
  PlayASpell(LEVEL, 60);
  if (GoesHome(120)) {
    EXPECT_FALSE(Find<HomeView>()->Cards().empty()) << changed;
  } else {
    // Not getting home is allowed here, but then the game must be showing an alert or a dialog.
    EXPECT_TRUE(AlertManager::GetInstance()->IsAlertVisible() ||
                DialogManager::GetInstance()->IsDialogVisible())
        << changed << "\n"
        << Report();
  }
}

INSTANTIATE_TEST_SUITE_P(Seed, StrangersTest, testing::Range(0, RestlessChild::Setting("VELMORA_SEEDS", 12)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Velmora
