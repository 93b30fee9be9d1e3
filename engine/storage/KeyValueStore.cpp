/*
 * Answers from values held in memory and notes which keys have changed; Save hands both to the
 * derived class. The notes are cleared after a successful write and otherwise kept, so the next
 * save tries them again together with newer ones. The getters treat a value of the other type as
 * absent.
 */
#include "engine/storage/KeyValueStore.h"

#include "engine/world/Log.h"

namespace Velmora {

bool KeyValueStore::Has(std::string_view key) const { return values.contains(key); }

int KeyValueStore::GetInteger(std::string_view key, int absent) const {
  const auto found = values.find(key);
  const int* value = found == values.end() ? nullptr : std::get_if<int>(&found->second);
  return value ? *value : absent;
}

std::string KeyValueStore::GetText(std::string_view key, std::string_view absent) const {
  const auto found = values.find(key);
  const std::string* value = found == values.end() ? nullptr : std::get_if<std::string>(&found->second);
  return value ? *value : std::string(absent);
}

void KeyValueStore::Set(std::string_view key, Value value) {
  const auto found = values.find(key);
  if (found == values.end()) {
    values.emplace(key, std::move(value));
  } else if (found->second != value) {
    found->second = std::move(value);
  } else {
    // An equal value leaves no note, so Save has nothing to write for it.
    return;
  }
  changes.keys.emplace(key);
}

void KeyValueStore::Delete(std::string_view key) {
  const auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  changes.keys.emplace(key);
}

void KeyValueStore::DeleteAll() {
  values.clear();
  // Older notes are covered by the wipe; keys set later are written after it.
  changes = {.wiped = true, .keys = {}};
}

SaveOutcome KeyValueStore::Save() {
  if (!changes.Any()) return SaveOutcome::Saved;
  Written written = Write(values, changes);
  if (written.outcome == SaveOutcome::Saved) {
    changes = {};
  } else if (written.error != saveError) {
    // The same error several times in a row is logged once.
    LogError("The settings can't be saved: " + written.error);
  }
  saveError = std::move(written.error);
  return written.outcome;
}

}  // namespace Velmora
