#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <variant>

namespace Velmora {

enum class SaveOutcome { Saved, StorageFull, Failed };

/// The small values that this device remembers between runs: whole numbers and texts by key.
/// Reads see what was set, saved or not. Changes are written by Save, all of them or none, so that a wipe
/// with new values behind it can't be caught half done.
class KeyValueStore {
 public:
  using Value = std::variant<int, std::string>;

  virtual ~KeyValueStore() = default;

  bool Has(std::string_view key) const;
  int GetInteger(std::string_view key, int absent = 0) const;
  std::string GetText(std::string_view key, std::string_view absent = {}) const;

  void SetInteger(std::string_view key, int value) { Set(key, value); }
  void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
  void Delete(std::string_view key);
  void DeleteAll();

  /// What can't be written stays set and goes with the next save.
  SaveOutcome Save();
  /// Why the last save failed; empty when it did not.
  const std::string& SaveError() const { return saveError; }

 protected:
  using Values = std::map<std::string, Value, std::less<>>;
  struct Changes {
    bool wiped = false;                       // everything saved before is gone, then come the keys
    std::set<std::string, std::less<>> keys;  // set anew, or deleted when `values` lacks them
    bool Any() const { return wiped || !keys.empty(); }
  };
  struct Written {
    SaveOutcome outcome = SaveOutcome::Saved;
    std::string error;
  };

  virtual Written Write(const Values& values, const Changes& changes) = 0;

  void Set(std::string_view key, Value value);

  Values values;

 private:
  Changes changes;
  std::string saveError;
};

/// Forgets everything at the end; for tests.
class MemoryKeyValueStore : public KeyValueStore {
 public:
  SaveOutcome nextSave = SaveOutcome::Saved;

 protected:
  Written Write(const Values& values, const Changes& changes) override {
    return {nextSave, nextSave == SaveOutcome::Saved ? "" : "scripted"};
  }
};

/// Keeps the values in a file that survives a crash. A file that can't be read is put aside as "NAME.damaged"
/// and the store starts with what was left of it. What is still unsaved at the end is saved then.
std::unique_ptr<KeyValueStore> OpenKeyValueStore(const std::filesystem::path& file);

}  // namespace Velmora
