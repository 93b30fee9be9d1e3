#include <sqlite3.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/world/Log.h"

namespace Velmora {
namespace {

constexpr int BUSY_MILLISECONDS = 2000;

struct Close {
  void operator()(sqlite3* database) const { sqlite3_close(database); }
  void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Database = std::unique_ptr<sqlite3, Close>;
using Statement = std::unique_ptr<sqlite3_stmt, Close>;

Statement Prepare(sqlite3* database, const char* sql) {
  sqlite3_stmt* statement = nullptr;
  sqlite3_prepare_v2(database, sql, -1, &statement, nullptr);
  return Statement(statement);
}

int Run(sqlite3* database, const char* sql) { return sqlite3_exec(database, sql, nullptr, nullptr, nullptr); }

// Each save reaches the file before the call returns, but does not wait for the disk: a crash of the game
// loses nothing, and a large text may be saved often.
constexpr const char* OPEN_SQL =
    "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
    "CREATE TABLE IF NOT EXISTS settings (key TEXT PRIMARY KEY NOT NULL, value NOT NULL);";

class SqliteKeyValueStore : public KeyValueStore {
 public:
  explicit SqliteKeyValueStore(const std::filesystem::path& file) {
    const int result = Open(file);
    if (result != SQLITE_NOTADB && result != SQLITE_CORRUPT) return;
    LogWarning("The settings are damaged and start anew; the old file is kept beside them");
    database.reset();
    values.clear();
    PutAside(file);
    Open(file);
  }

  ~SqliteKeyValueStore() override { Save(); }

 protected:
  Written Write(const Values& values, const Changes& changes) override {
    int result = Run(database.get(), "BEGIN IMMEDIATE");
    if (result == SQLITE_OK) result = WriteChanges(values, changes);
    if (result == SQLITE_OK) result = Run(database.get(), "COMMIT");
    if (result == SQLITE_OK) return {};
    if (!sqlite3_get_autocommit(database.get())) Run(database.get(), "ROLLBACK");
    return {result == SQLITE_FULL ? SaveOutcome::StorageFull : SaveOutcome::Failed, sqlite3_errstr(result)};
  }

 private:
  int Open(const std::filesystem::path& file) {
    sqlite3* opened = nullptr;
    int result = sqlite3_open(file.c_str(), &opened);
    database.reset(opened);
    if (result != SQLITE_OK) return result;
    sqlite3_busy_timeout(opened, BUSY_MILLISECONDS);
    result = Run(opened, OPEN_SQL);
    return result == SQLITE_OK ? ReadAll() : result;
  }

  int ReadAll() {
    const Statement rows = Prepare(database.get(), "SELECT key, value FROM settings");
    if (!rows) return sqlite3_errcode(database.get());
    int step = SQLITE_ROW;
    while ((step = sqlite3_step(rows.get())) == SQLITE_ROW) {
      Value& value = values[Text(rows.get(), 0)];
      if (sqlite3_column_type(rows.get(), 1) == SQLITE_INTEGER) {
        value = sqlite3_column_int(rows.get(), 1);
      } else {
        value = Text(rows.get(), 1);
      }
    }
    return step == SQLITE_DONE ? SQLITE_OK : step;
  }

  int WriteChanges(const Values& values, const Changes& changes) {
    if (changes.wiped) {
      const int result = Run(database.get(), "DELETE FROM settings");
      if (result != SQLITE_OK) return result;
    }
    const Statement remove = Prepare(database.get(), "DELETE FROM settings WHERE key = ?");
    const Statement set =
        Prepare(database.get(), "INSERT OR REPLACE INTO settings (key, value) VALUES (?, ?)");
    if (!remove || !set) return sqlite3_errcode(database.get());
    for (const std::string& key : changes.keys) {
      const auto found = values.find(key);
      sqlite3_stmt* statement = found == values.end() ? remove.get() : set.get();
      Bind(statement, 1, key);
      if (found != values.end())
        std::visit([&](const auto& value) { Bind(statement, 2, value); }, found->second);
      const int result = sqlite3_step(statement);
      if (result != SQLITE_DONE) return result;
      sqlite3_reset(statement);
    }
    return SQLITE_OK;
  }

  static void PutAside(const std::filesystem::path& file) {
    std::error_code ignored;
    std::filesystem::rename(file, file.string() + ".damaged", ignored);
    for (const char* ending : {"-wal", "-shm"}) std::filesystem::remove(file.string() + ending, ignored);
  }

  static std::string Text(sqlite3_stmt* row, int column) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    return text ? std::string(text, sqlite3_column_bytes(row, column)) : std::string();
  }
  static void Bind(sqlite3_stmt* statement, int place, int value) {
    sqlite3_bind_int(statement, place, value);
  }
  static void Bind(sqlite3_stmt* statement, int place, const std::string& value) {
    sqlite3_bind_text(statement, place, value.data(), static_cast<int>(value.size()), SQLITE_STATIC);
  }

  Database database;
};

}  // namespace

std::unique_ptr<KeyValueStore> OpenKeyValueStore(const std::filesystem::path& file) {
  std::error_code ignored;
  std::filesystem::create_directories(file.parent_path(), ignored);
  return std::make_unique<SqliteKeyValueStore>(file);
}

}  // namespace Velmora
