/*
 * Decides which log filters are on, and passes log lines on to the record stream when the
 * configuration asks for it. Each filter has two separate flags, one set by the configuration and
 * one by a cheat. Start restores both from the key-value store, configuration events then change
 * the first through Apply, and a pause or quit writes both back. Forwarding is independent of the
 * flags and hangs on the logger's broadcast.
 */
#include "game/debug/DebugManager.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/value/Text.h"
#include "engine/value/json/ModelTable.h"
#include "engine/world/World.h"
#include "game/analytics/RecordStreamManager.h"
#include "game/events/EventManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/remoteconfig/LiteConfigDataController.h"

namespace Velmora {
namespace {

constexpr std::string_view EVERYBODY = "allclients";

// The stored keys contain the filter's name, so renaming a filter loses what was saved for it.
std::string ConfiguredKey(KQLog::LogFilter filter) { return "DEBUG_" + NameOf(filter); }
std::string CheatedKey(KQLog::LogFilter filter) { return "DEBUG_CHEATED_" + NameOf(filter); }

/// Whether the word could be an e-mail, web or network address, or the id of an account or device.
bool IsPersonal(std::string_view word) {
  constexpr int DIGITS_OF_AN_ID = 8;
  if (word.find('@') != std::string_view::npos || Contains(word, "://")) return true;
  int digitsInARow = 0;
  for (const char letter : word) {
    // Hexadecimal letters count as digits, so "a1b2c3d4" reaches eight. The cast is needed because
    // isxdigit is undefined for negative char values.
    digitsInARow = std::isxdigit(static_cast<unsigned char>(letter)) ? digitsInARow + 1 : 0;
    if (digitsInARow == DIGITS_OF_AN_ID) return true;
  }
  const bool isOldNetworkAddress =
      std::ranges::count(word, '.') == 3 && word.find_first_not_of(".0123456789") == std::string_view::npos;
  // One colon is allowed, so "12:30" passes, but "12:30:45" already counts as an address: in doubt
  // the line is held back.
  const bool isNewNetworkAddress =
      std::ranges::count(word, ':') > 1 &&
      word.find_first_not_of(":.0123456789abcdefABCDEF") == std::string_view::npos;
  return isOldNetworkAddress || isNewNetworkAddress;
}

bool TellsOfAPerson(std::string_view line) {
  // With '=' and ',' among the separators, a value such as the one in "id=..." is tested apart
  // from its label.
  constexpr std::string_view BETWEEN_WORDS = " \t\n\r\"'()[]{}<>,;=";
  while (!line.empty()) {
    const std::size_t end = std::min(line.find_first_of(BETWEEN_WORDS), line.size());
    if (IsPersonal(line.substr(0, end))) return true;
    // After the last word there is no separator to skip, and removing more than is left would be
    // undefined.
    line.remove_prefix(std::min(end + 1, line.size()));
  }
  return false;
}

}  // namespace

void DebugManager::Describe(ClassTable& table) { Manager::Describe(table); }

void DebugManager::DebugGroup::Describe(ModelTable& table) { MODEL_FIELDS(table, supportCode, debugFilters); }

void DebugManager::Start() {
  Manager::Start();
  EventManager::FacebookLoginChange.Subscribe(*this, &DebugManager::resetConfiguration);
  EventManager::ConfigurationUpdate.Subscribe(*this, [this] {
    if (const auto configuration = LiteConfigDataController::Get())
      processConfigData(configuration->GetDebugConfig());
  });
  EventManager::ConfigurationReset.Subscribe(*this, &DebugManager::resetConfiguration);
  KQLog::Broadcaster.Subscribe(*this, &DebugManager::logToTolva);

  const KeyValueStore& store = The<KeyValueStore>();
  for (const KQLog::LogFilter filter : AllOf<KQLog::LogFilter>()) {
    // Without an entry in `toggles` a filter is ignored by cheats, configuration and saving alike.
    if (filter == KQLog::LogFilter::NOFILTER) continue;
    const DebugFilterToggle toggle{store.GetInteger(ConfiguredKey(filter)) > 0,
                                   store.GetInteger(CheatedKey(filter)) > 0};
    toggles[filter] = toggle;
    if (toggle.configDefined || toggle.cheatOverride) KQLog::ActivateFilter(filter);
  }
}

void DebugManager::ToggleDebugFilter(KQLog::LogFilter filter, bool enable) {
  const auto toggle = toggles.find(filter);
  if (toggle == toggles.end()) return;
  // The configuration's flag is left as it is. Switching off therefore silences the filter even if
  // the configuration wants it, until that is applied again.
  toggle->second.cheatOverride = enable;
  enable ? KQLog::ActivateFilter(filter) : KQLog::DeactivateFilter(filter);
}

void DebugManager::processConfigData(const Json& configuration) {
  RecordStreamManager& records = The<RecordStreamManager>();
  ReadJson(configuration["FireHoseDeliveryEnabled"], records.DeliveryStreamEnabled);
  ReadJson(configuration["KinesisStreamDeliveryEnabled"], records.RecordStreamDeliveryEnabled);
  tolvaEnable = As<bool>(configuration["TolvaEnable"]);

  // Must come before the groups are replaced, as their lists tell which filters to take back.
  resetConfiguration();
  allDebugGroup = configuredDebugGroup = {};
  const std::string player = PlayerProgressManager::GetInstance()->accountSupportCode;
  for (const DebugGroup& group : As<std::vector<DebugGroup>>(configuration["DebugClients"])) {
    // An empty code is ruled out first, or a group without a code would match a player whose code
    // isn't known. If several groups match, the last one counts.
    if (!player.empty() && group.supportCode == player) {
      configuredDebugGroup = group;
    } else if (EqualIgnoringCase(group.supportCode, EVERYBODY)) {
      allDebugGroup = group;
    }
  }
  Apply(allDebugGroup, true);
  Apply(configuredDebugGroup, true);
}

void DebugManager::resetConfiguration() {
  Apply(allDebugGroup, false);
  Apply(configuredDebugGroup, false);
}

void DebugManager::Apply(const DebugGroup& group, bool on) {
  for (const std::string& name : group.debugFilters) {
    const std::optional<KQLog::LogFilter> filter = FromName<KQLog::LogFilter>(name);
    const auto toggle = filter ? toggles.find(*filter) : toggles.end();
    if (toggle == toggles.end()) continue;
    toggle->second.configDefined = on;
    if (on) {
      // Names that match no known filter have been skipped by now, so one bad entry doesn't stop
      // the rest of the group.
      KQLog::ActivateFilter(*filter);
    } else if (!toggle->second.cheatOverride) {
      KQLog::DeactivateFilter(*filter);
    }
  }
}

void DebugManager::OnApplicationPause(bool paused) {
  // Mobile systems may end a paused app without a quit call, so this can be the last chance to
  // save.
  if (paused) SetPlayerPrefsForNextRun();
}
void DebugManager::OnApplicationQuit() { SetPlayerPrefsForNextRun(); }

void DebugManager::SetPlayerPrefsForNextRun() {
  KeyValueStore& store = The<KeyValueStore>();
  for (const auto& [filter, toggle] : toggles) {
    // Stored as 0 or 1, which Start reads back as "greater than 0".
    store.SetInteger(ConfiguredKey(filter), toggle.configDefined);
    store.SetInteger(CheatedKey(filter), toggle.cheatOverride);
  }
  store.Save();
}

void DebugManager::logToTolva(std::string_view logLevel, std::string_view message) {
  if (!tolvaEnable || forwarding.IsLocked() || TellsOfAPerson(message)) return;
  const CountedLock lock(forwarding);  // what sending itself logs would come back here
  // Line breaks are taken out, so a message of several lines arrives as one.
  The<RecordStreamManager>().Send(Json::Object({{"log_type", "tolva"},
                                                {"MSG", Replace(Replace(message, "\n", ""), "\r", "")},
                                                {"LE", std::string(logLevel)},
                                                {"type", "log"}}));
}

}  // namespace Velmora
