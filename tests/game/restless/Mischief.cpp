#include "tests/game/restless/Mischief.h"

#include "engine/world/World.h"

namespace Velmora {
namespace {

using enum Mischief::Kind;
constexpr int SILENT = Lost | AnswerLost, STATUS_500 = Refused | Answered500;
constexpr int FAILED = SILENT | STATUS_500 | Garbled;

/// In the place of a part of the path: the error itself names the request, or the file.
constexpr std::string_view NAMED = "";

struct Explanation {
  std::string_view error, path;
  int kinds = FAILED;
  /// How long after the prank is noticed. Longer for what comes only when the player has closed a dialog.
  double seconds = 1;
};
constexpr Explanation EXPLANATIONS[] = {
    {"[SERVER RESPONSE FAILURE]", NAMED},
    {"failed with no errorCode", NAMED, SILENT},
    {"failed: errorCode[500]", NAMED, STATUS_500},
    {"can't be read", NAMED, Garbled},
    {"recovery failure", "/api/", STATUS_500 | Garbled},
    {"Error during slot game action recovery: Startup failed", "/api/"},
    {"Error during slot game action recovery: Game_GetMetaData failed", "slots/state"},
    {"Couldn't get the reward details", "/rewards/available/"},
    {"Error validating purchase receipt", "/purchase/"},
    {"errorCode[RECEIPT_VALIDATION_FAILURE]", "/purchase/"},

    {"Error loading bundle", NAMED},
    {"Bundle load attempt encountered an error", NAMED},
    {"Error downloading config data", NAMED},
    {"Error downloading menu data", NAMED},
    {"The asset manifest can't be read", "anifest", Garbled},
};

bool Has(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

/// As the game's log calls it.
std::string_view NameOf(std::string_view path) {
  if (Has(path, "/coupon/")) return "coupon/";
  for (const std::string_view root : {"/api/", "/assetbundles/"}) {
    if (Has(path, root)) path.remove_prefix(path.find(root) + root.size());
  }
  return path.substr(0, path.find(".bundle"));
}

}  // namespace

Mischief::Prank Mischief::Choose(Random& random, std::string path) {
  const Prank pranks[] = {
      {Lost, "is lost", {.noRequest = true}},
      {Refused, "is refused with 500", {.refusal = 500}},
      {Late, "is answered late", {.delaySeconds = random.Float(1, 40)}},
      {AnswerLost, "is done, and its answer lost", {.noAnswer = true}},
      {Answered500, "is done, and answered with 500", {.status = 500}},
      {Garbled, "is answered with broken JSON", {.body = R"({"Common": {"Bal)"}},
  };
  const Prank& prank = pranks[random.Whole(int(std::size(pranks)))];
  played.push_back({prank.kind, std::move(path), UtcNow() + TimeSpan::FromSeconds(prank.fault.delaySeconds)});
  return prank;
}

bool Mischief::Explains(std::string_view error) const {
  for (const Explanation& row : EXPLANATIONS) {
    if (!Has(error, row.error)) continue;
    for (const auto& [kind, path, noticed] : played) {
      const bool isItsRequest = row.path == NAMED ? Has(error, NameOf(path)) : Has(path, row.path);
      if (kind & row.kinds && isItsRequest && (UtcNow() - noticed).TotalSeconds() <= row.seconds) return true;
    }
  }
  return false;
}

}  // namespace Velmora
