#include "tests/game/restless/Mischief.h"

#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/views/NetworkEventHandler.h"

namespace Velmora {
namespace {

using enum Mischief::Kind;
constexpr int SILENT = Lost | AnswerLost, STATUS_500 = Refused | Answered500;
constexpr int FAILED = SILENT | STATUS_500 | Garbled | TokenEnded;
constexpr int UNANSWERED = FAILED | SessionLost;

/// In the place of a part of the path: the error itself names the request, or the file.
constexpr std::string_view NAMED = "";

/// The start-up waits for the terms to be accepted.
constexpr double START_UP = 120, UNTIL_AGREED = 30, WHOLE_RUN = 1e9;
/// The player asks for it once more, and that answer comes late.
constexpr double UNTIL_REPEATED = UNTIL_AGREED + Mischief::LONGEST_DELAY;

struct Explanation {
  std::string_view error, path;
  int kinds = FAILED;
  /// How long after the game has noticed the prank.
  double seconds = 1;
};
constexpr Explanation EXPLANATIONS[] = {
    // The network's own words
    {"[SERVER RESPONSE FAILURE]", NAMED, FAILED | Repeated},
    {"failed with no errorCode", NAMED, SILENT},
    {"failed: errorCode[500]", NAMED, STATUS_500},
    {"errorCode[401]", NAMED, TokenEnded},
    {"can't be read", NAMED, Garbled},
    {"recovery failure", "/api/", STATUS_500 | TokenEnded | Garbled | SessionLost},
    {"slot game action recovery: Startup failed", "/api/startup", UNANSWERED},
    {"slot game action recovery: Game_GetMetaData failed", "slots/state", UNANSWERED},
    // The new session's own answer may come late.
    {"does not match currentGame", "slots/", STATUS_500 | TokenEnded, UNTIL_REPEATED},
    // What was behind the second door can't be asked for, so the session begins anew.
    {"both doors are closed again", "/pickgamepickb", AnswerLost | Answered500 | Garbled, UNTIL_REPEATED},
    // A video that was paid is refused when it is asked for again; the new session shows its chips.
    {"bonus/video\nerrorCode[400]", "/bonus/video", AnswerLost | Answered500 | Garbled, UNTIL_REPEATED},
    {"bonus/video] failed: errorCode[400]", "/bonus/video", AnswerLost | Answered500 | Garbled,
     UNTIL_REPEATED},
    // Only a session under the new identity tells whether it was linked.
    {"GET startup\nerrorCode[401]", "/credentials/", FAILED | SessionLost, WHOLE_RUN},

    // Those of whoever has asked
    {"Error getting purchasable products", "/purchase/bundles", UNANSWERED},
    // Nothing is sold while the list of products is being fetched, or waits behind another request.
    {"Notifying purchase error", "/api/", UNANSWERED | Late},
    {"errorCode[CANT_MAKE_PAYMENTS]", "/api/", UNANSWERED | Late},
    {"Error validating purchase receipt", "/purchase/google", UNANSWERED | Repeated},
    {"errorCode[RECEIPT_VALIDATION_FAILURE]", "/purchase/google", UNANSWERED},
    {"The terms of service were not accepted", "/termsofservice/", UNANSWERED},
    {"Failed to get association preview", "/credentials/preview/", UNANSWERED},
    {"Failed to associate ", "/credentials/", UNANSWERED},
    {"Reward Property fetch from server failed", "/rewards/properties", UNANSWERED},
    {"Rewards List failed to retrieve", "/rewards/available", UNANSWERED},
    {"Reward partner restrictions failed to retrieve", "/rewards/restrictions", UNANSWERED},
    {"Couldn't get the reward details", "/rewards/available/", UNANSWERED},
    {"Failure getting strip state", "/challenges/strip/", UNANSWERED},
    {"Failure activating challenge", "/challenges/activechallenge/", UNANSWERED},
    {"failed for getting Strip Friends", "/friends/strip", UNANSWERED},
    {"StripFriends from Server failed", "/friends/strip", UNANSWERED},
    {"Error getting game state", "slots/state", UNANSWERED},
    {"failure to Collect HourlyBonus", "/hourlybonuswheel/", UNANSWERED},
    {"Error collecting default video bonus", "/bonus/video", UNANSWERED, UNTIL_REPEATED},

    // Bundles
    {"Error loading bundle", NAMED},
    {"Unable to load bundle", NAMED},
    {"Attempt to load asset prior to bundle being loaded", NAMED},
    // A page tells of it only when its other bundles have come, however late.
    {"] has not come", NAMED, FAILED, START_UP},
    // It names all that were waited for together.
    {"Bundle load attempt encountered an error", ".bundle"},
    {"] failed to load", ".bundle", FAILED, START_UP},
    {"SpriteCollectionsReference  null", ".bundle"},
    {"Prefab for dialog at path", ".bundle"},

    // Other files
    {"Fetching IP Address returned", "/ip"},
    {"Could not find AssetManifest", "/AssetManifest"},
    {", line 1: Missing a closing quotation mark", ".json", Garbled},
    {"has no card to show", ".json", FAILED, WHOLE_RUN},
    // Until the server's list has come, the store shows the game's own.
    {"INVALID_PRODUCT_ID_FOR_PURCHASE", "/purchase/bundles", FAILED, WHOLE_RUN},
    {"leads to what doesn't exist", "/liteconfig/", FAILED, WHOLE_RUN},
    {"Could not load file: EN_Dynamic_Sheet", "/AssetManifest", FAILED, START_UP},
    {"Could not load file: EN_Dynamic_Sheet", "Dynamic_Sheet"},
    {"The texts EN_Dynamic_Sheet can't be read", "Dynamic_Sheet", Garbled},
    {"fetch Version number for lite config failed", "/version.txt"},
    // Without a version there are only the built-in menus.
    {"/liteconfig/-1/", "/version.txt", FAILED, WHOLE_RUN},
    {"DebugClients key is missing", "/version.txt", FAILED, START_UP},
    {"DebugClients key is missing", "/DebugConfig.json", FAILED, START_UP},
    {"Error downloading config data", NAMED},
    {"Error downloading menu data", NAMED},
    {"Downloading Video file", NAMED},
    {"Error playing video", ".mp4", Garbled, WHOLE_RUN},
    {"Error loading user profile image", NAMED},
    {"Error Downloading Sprite Image", NAMED},
    {"Error loading reward image", NAMED},
    {"Error loading purchased reward image", NAMED},
    {"Issue downloading assets for Popup", "/liteconfig/content/", FAILED | Late},
    // Bundles come one after the other, so any that is late holds up the popup's own.
    {"Issue downloading assets for Popup", ".bundle", FAILED | Late},
};

bool Has(std::string_view text, std::string_view part) {
  return ToLower(text).find(ToLower(part)) != text.npos;
}

/// As the game's log calls it.
std::string_view NameOf(std::string_view path) {
  if (Has(path, "/coupon/")) return "coupon/";
  for (const std::string_view root : {"/api/", "/assetbundles/"}) {
    if (Has(path, root)) path.remove_prefix(path.find(root) + root.size());
  }
  return path.substr(0, path.find(".bundle"));
}

}  // namespace

Mischief::Prank Mischief::Choose(Random& random) {
  const Prank pranks[] = {
      {"is lost", {.noRequest = true}},
      {"is refused with 500", {.refusal = 500}},
      {"is refused with 401", {.refusal = 401}},
      {"is answered late", {.delaySeconds = random.Float(1, LONGEST_DELAY)}},
      {"is done, and its answer lost", {.noAnswer = true}},
      {"is done, and answered with 500", {.status = 500}},
      {"is answered with broken JSON", {.body = R"({"Common": {"Bal)"}},
  };
  return pranks[random.Whole(int(std::size(pranks)))];
}

Mischief::Kind Mischief::KindOf(const Fault& fault) {
  if (fault.noRequest) return Lost;
  if (fault.noAnswer) return AnswerLost;
  if (fault.refusal) return fault.refusal == 401 ? TokenEnded : Refused;
  if (fault.status) return Answered500;
  return fault.body.empty() ? Late : Garbled;
}

void Mischief::Note(const Fault& fault, const std::string& path, double timeLimitSeconds) {
  const bool isTooLate = timeLimitSeconds > 0 && fault.delaySeconds > timeLimitSeconds;
  Note(isTooLate ? AnswerLost : KindOf(fault), path, isTooLate ? timeLimitSeconds : fault.delaySeconds);
  // Who is tired of waiting may begin anew.
  if (fault.delaySeconds > NetworkEventHandler::REQUEST_TIMEOUT_PROMPT_INTERVAL && Has(path, "/api/"))
    Note(SessionLost, path, NetworkEventHandler::REQUEST_TIMEOUT_PROMPT_INTERVAL);
  // Nobody but who signs in anew goes on.
  if (fault.refusal == 401 && path.ends_with("/startup")) Note(SessionLost, path, fault.delaySeconds);
}

void Mischief::Note(Kind kind, const std::string& path, double delaySeconds) {
  played.push_back({kind, path, RealTime() + delaySeconds});
}

void Mischief::Forget() {
  std::erase_if(played,
                [](const Played& prank) { return prank.kind != Garbled || !prank.path.ends_with(".mp4"); });
}

bool Mischief::Explains(std::string_view error) const {
  for (const Explanation& row : EXPLANATIONS) {
    if (!Has(error, row.error)) continue;
    for (const auto& [kind, path, noticed] : played) {
      if (!(kind & row.kinds) || RealTime() - noticed > (kind == SessionLost ? UNTIL_AGREED : row.seconds))
        continue;
      if (kind == SessionLost || (row.path == NAMED ? Has(error, NameOf(path)) : Has(path, row.path)))
        return true;
    }
  }
  return false;
}

}  // namespace Velmora
