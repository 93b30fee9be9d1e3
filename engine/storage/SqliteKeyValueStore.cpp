/*
 * Stores settings in an SQLite table and copes with a file that is damaged or can't be written.
 * The constructor reads the rows into memory; after that the database is used for saves, each in
 * one transaction. A damaged file is renamed, and `isAnew` makes the next write carry all values
 * instead of the changes. When opening fails for another reason, the values are read through a
 * separate read-only connection, and later saves try to open the file again.
 */
#include <sqlite3.h>
#include <unistd.h>

#include "engine/storage/KeyValueStore.h"
#include "engine/value/Encoding.h"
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
constexpr const char* SET_SQL = "INSERT OR REPLACE INTO settings (key, value) VALUES (?, ?)";

bool IsDamage(int result) {
  return result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR;
}

class SqliteKeyValueStore : public KeyValueStore {
 public:
  explicit SqliteKeyValueStore(std::filesystem::path path) : file(std::move(path)) {
    int result = Open();
    if (result == SQLITE_OK) result = ReadAll(database.get());
    // ReadAll takes columns by position, so a table with other column names could pass it; this
    // checks that changes fit as well.
    if (result == SQLITE_OK && !Prepare(database.get(), SET_SQL)) result = SQLITE_CORRUPT;
    if (IsDamage(result)) {
      PutAside();
      // What could still be read.
      for (const auto& [key, value] : Values(std::exchange(values, {}))) Set(key, value);
      // Goes into a new file, since PutAside has let the old one go. If nothing could be read
      // there are no changes, and a later save creates it.
      Save();
    } else if (result != SQLITE_OK) {
      ReadWithoutWriting(result);
    }
  }

  // Has to be here and not in the base class, whose destructor could no longer reach this Write.
  ~SqliteKeyValueStore() override { Save(); }

 protected:
  Written Write(const Values& values, const Changes& changes) override {
    int result = WriteAtOnce(values, changes);
    // A damaged file can refuse changes as if it were on a disk that allows none.
    if (IsDamage(result) || (result == SQLITE_READONLY && access(file.c_str(), W_OK) == 0)) {
      PutAside();
      result = WriteAtOnce(values, changes);
    }
    if (result == SQLITE_OK) return {};
    return {result == SQLITE_FULL ? SaveOutcome::StorageFull : SaveOutcome::Failed, sqlite3_errstr(result)};
  }

 private:
  int WriteAtOnce(const Values& values, const Changes& changes) {
    int result = database ? SQLITE_OK : Open();
    if (result != SQLITE_OK) return result;
    // Asks for the write lock at once, so waiting for another connection, up to 2 seconds, comes
    // before any change.
    result = Run(database.get(), "BEGIN IMMEDIATE");
    if (result == SQLITE_OK) result = WriteChanges(values, isAnew ? AllOf(values) : changes);
    if (result == SQLITE_OK) result = Run(database.get(), "COMMIT");
    if (result == SQLITE_OK) {
      isAnew = false;
    } else if (!sqlite3_get_autocommit(database.get())) {
      // Some errors, a full disk among them, can end the transaction by themselves; then there is
      // nothing left to roll back.
      Run(database.get(), "ROLLBACK");
    }
    return result;
  }

  static Changes AllOf(const Values& values) {
    Changes all{.wiped = true};
    for (const auto& [key, value] : values) all.keys.insert(key);
    return all;
  }

  int Open() {
    sqlite3* opened = nullptr;
    int result = sqlite3_open(file.c_str(), &opened);
    // sqlite3_open can hand out a handle even when it fails, and that one has to be closed too.
    database.reset(opened);
    if (result == SQLITE_OK) sqlite3_busy_timeout(opened, BUSY_MILLISECONDS);
    if (result == SQLITE_OK) result = Run(opened, OPEN_SQL);
    if (result != SQLITE_OK) database.reset();
    return result;
  }

  void PutAside() {
    // Warns once until a save has succeeded, however often a file is put aside.
    if (!std::exchange(isAnew, true))
      LogWarning("The settings are damaged and start anew; the old file is kept beside them");
    database.reset();
    std::error_code ignored;
    std::filesystem::rename(file, file.string() + ".damaged", ignored);
    // SQLite finds these two by the name of the database, so they must not lie beside the new one.
    for (const char* ending : {"-wal", "-shm"}) std::filesystem::remove(file.string() + ending, ignored);
  }

  /// On a disk that is full or read only. The first way also sees what a crash has left in the log.
  void ReadWithoutWriting(int whyNotOpened) {
    std::error_code ignored;
    if (!std::filesystem::exists(file, ignored)) return;
    for (const char* how : {"?mode=ro", "?immutable=1"}) {
      sqlite3* opened = nullptr;
      // The path stands in a URI here, where a "?" would begin the parameters.
      sqlite3_open_v2(("file:" + EscapeUrl(file.string()) + how).c_str(), &opened,
                      SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, nullptr);
      const Database reading(opened);
      // In this mode SQLite needs no shared memory file for the log, which it couldn't create on a
      // read-only disk.
      Run(opened, "PRAGMA locking_mode = EXCLUSIVE");
      if (ReadAll(opened) != SQLITE_OK) continue;
      return LogWarning(std::string("The settings can be read, but not changed: ") +
                        sqlite3_errstr(whyNotOpened));
    }
    LogError(std::string("The settings can't be read: ") + sqlite3_errstr(whyNotOpened));
  }

  // Rows read before an error stay in `values`, where the constructor finds what it can rescue.
  // They go in directly and are not noted as changes.
  int ReadAll(sqlite3* from) {
    const Statement rows = Prepare(from, "SELECT * FROM settings");
    if (!rows) return sqlite3_errcode(from);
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
    const Statement set = Prepare(database.get(), SET_SQL);
    if (!remove || !set) return sqlite3_errcode(database.get());
    for (const std::string& key : changes.keys) {
      const auto found = values.find(key);
      sqlite3_stmt* statement = found == values.end() ? remove.get() : set.get();
      Bind(statement, 1, key);
      if (found != values.end())
        std::visit([&](const auto& value) { Bind(statement, 2, value); }, found->second);
      const int result = sqlite3_step(statement);
      if (result != SQLITE_DONE) return result;
      // A statement must be reset before it can take the next key.
      sqlite3_reset(statement);
    }
    return SQLITE_OK;
  }

  static std::string Text(sqlite3_stmt* row, int column) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
    // The length is asked for after the text, since fetching the text can convert the value. It
    // also keeps zeros inside.
    return text ? std::string(text, sqlite3_column_bytes(row, column)) : std::string();
  }
  static void Bind(sqlite3_stmt* statement, int place, int value) {
    sqlite3_bind_int(statement, place, value);
  }
  static void Bind(sqlite3_stmt* statement, int place, const std::string& value) {
    // SQLITE_STATIC makes no copy, so the string has to live until the step; the changed keys and
    // `values` do.
    sqlite3_bind_text(statement, place, value.data(), static_cast<int>(value.size()), SQLITE_STATIC);
  }

  const std::filesystem::path file;
  /// None while it can't be opened; every save tries again.
  Database database;
  /// The old file was put aside, and the new one doesn't hold the values yet.
  bool isAnew = false;
};

}  // namespace

std::unique_ptr<KeyValueStore> OpenKeyValueStore(const std::filesystem::path& file) {
  std::error_code ignored;
  // SQLite creates the file but not the folders above it.
  std::filesystem::create_directories(file.parent_path(), ignored);
  return std::make_unique<SqliteKeyValueStore>(file);
}

}  // namespace Velmora
