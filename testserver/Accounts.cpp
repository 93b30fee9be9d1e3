/*
 * Keeps the accounts in an SQLite database, one row for each with its player as JSON, and maps
 * social identities to them. Statements go through Run, which throws if one fails. Passwords and
 * session tokens are handed out in plain text once, by Register and BeginSession, and afterwards
 * only compared as hashes made with the account's salt.
 */
#include "testserver/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <sqlite3.h>
#include <stdexcept>

#include "engine/value/Encoding.h"

namespace Velmora::ServerSide {
namespace {

constexpr int BUSY_MILLISECONDS = 2000;
// The primary key gives an identity one account at most; GiveTo needs it to replace the former
// one.
constexpr const char* IDENTITIES =
    "CREATE TABLE IF NOT EXISTS identities (name TEXT PRIMARY KEY, account TEXT NOT NULL)";
// Register relies on the device being unique to find its conflict. A NULL token means that no
// session is open.
constexpr const char* ACCOUNTS =
    "CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, device TEXT UNIQUE NOT NULL,"
    " salt TEXT NOT NULL, password TEXT NOT NULL, token TEXT, formerToken TEXT, player TEXT NOT NULL)";

// The callers ask for multiples of 3 bytes, which Base64 writes without padding: 9 bytes become 12
// letters. Its URL alphabet has neither the dot that ends the id in a token nor the colon before a
// password.
std::string RandomText(int bytes) {
  std::string random(std::size_t(bytes), '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(random.data()), bytes) != 1)
    throw std::runtime_error("There are no random numbers for secrets");
  return ToBase64Url(random);
}

/// The secrets are long and random, so that few rounds are enough.
std::string Hash(std::string_view secret, std::string_view salt) {
  constexpr int ROUNDS = 1000;
  std::string hash(32, '\0');
  PKCS5_PBKDF2_HMAC(secret.data(), int(secret.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                    int(salt.size()), ROUNDS, EVP_sha256(), int(hash.size()),
                    reinterpret_cast<unsigned char*>(hash.data()));
  return ToBase64(hash);
}

bool AreSame(std::string_view a, std::string_view b) {
  // CRYPTO_memcmp reads equally many bytes from both sides, so the sizes must agree first. It
  // takes the same time wherever the texts differ.
  return a.size() == b.size() && !CRYPTO_memcmp(a.data(), b.data(), a.size());
}

Account Read(const std::string& id, const std::string& player) { return {id, Player(Json::Parse(player))}; }

}  // namespace

void Accounts::Close::operator()(sqlite3* opened) const { sqlite3_close(opened); }

Accounts::Accounts(const std::filesystem::path& file) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
  // SQLite can give a handle even when opening fails, so it is owned before the result is checked.
  database.reset(opened);
  if (result != SQLITE_OK) throw std::runtime_error("The accounts can't be opened: " + file.string());
  // Set before the first statement, so that the set-up too waits for a lock that another
  // connection holds.
  sqlite3_busy_timeout(opened, BUSY_MILLISECONDS);
  Run("PRAGMA journal_mode = WAL");
  // With the write-ahead log this can lose the latest commits in a power failure, but it doesn't
  // corrupt the file.
  Run("PRAGMA synchronous = NORMAL");
  Run(ACCOUNTS);
  Run(IDENTITIES);
}

std::vector<std::string> Accounts::Run(const char* sql, Values values) {
  sqlite3_stmt* prepared = nullptr;
  // If this fails, the statement stays null and sqlite3_step reports an error, which leads to the
  // throw below.
  sqlite3_prepare_v2(database.get(), sql, -1, &prepared, nullptr);
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
  int place = 0;
  // Places count from 1. SQLITE_STATIC makes no copy, so the values must live until the statement
  // is finalized, as temporaries in the caller's argument list do.
  for (const std::string_view value : values)
    sqlite3_bind_text(prepared, ++place, value.data(), int(value.size()), SQLITE_STATIC);
  std::vector<std::string> row;
  int result = sqlite3_step(prepared);
  // The row is copied at once, because the next step invalidates the column texts.
  for (int i = 0; result == SQLITE_ROW && i < sqlite3_column_count(prepared); ++i) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, i));
    row.emplace_back(text ? text : "");
  }
  while (result == SQLITE_ROW) result = sqlite3_step(prepared);  // only then it is done
  if (result != SQLITE_DONE)
    throw std::runtime_error(std::string("The accounts in \"") + sqlite3_db_filename(database.get(), "main") +
                             "\": " + sqlite3_errmsg(database.get()));
  return row;
}

Accounts::Credentials Accounts::Register(std::string_view device, const Player& newcomer) {
  const std::string password = RandomText(24), salt = RandomText(12);
  // One statement serves both cases. A new device gets the fresh id and the newcomer; a known one
  // keeps its id and player, and RETURNING gives that old id. The tokens are cleared because their
  // hashes were made with the old salt.
  const auto row =
      Run("INSERT INTO accounts (id, device, salt, password, player) VALUES (?, ?, ?, ?, ?)"
          " ON CONFLICT (device) DO UPDATE SET salt = excluded.salt, password = excluded.password,"
          " token = NULL, formerToken = NULL RETURNING id",
          {RandomText(9), device, salt, Hash(password, salt), newcomer.ToKeep().Write()});
  return {row.at(0), password};
}

LogIn Accounts::ByPassword(std::string_view device, std::string_view password, Account& account) {
  const auto row = Run("SELECT id, salt, password, player FROM accounts WHERE device = ?", {device});
  if (row.empty()) return LogIn::UnknownAccount;
  if (!AreSame(Hash(password, row[1]), row[2])) return LogIn::WrongSecret;
  account = Read(row[0], row[3]);
  return LogIn::Accepted;
}

LogIn Accounts::ByToken(std::string_view token, Account& account) {
  // The id stands before the first dot and finds the row, whose salt is needed to hash the whole
  // token.
  const std::string_view id = token.substr(0, token.find('.'));
  const auto row = Run("SELECT id, salt, token, formerToken, player FROM accounts WHERE id = ?", {id});
  if (row.empty()) return LogIn::UnknownAccount;
  const std::string hash = Hash(token, row[1]);
  // After session A and then B, token holds B's hash and formerToken A's, so A learns that it was
  // replaced. Once a third session begins, A is just a wrong secret.
  if (AreSame(hash, row[3])) return LogIn::PlayedElsewhere;
  if (!AreSame(hash, row[2])) return LogIn::WrongSecret;
  account = Read(row[0], row[4]);
  return LogIn::Accepted;
}

void Accounts::GiveTo(std::string_view identity, const std::string& id) {
  Run("INSERT OR REPLACE INTO identities VALUES (?, ?)", {identity, id});
  // The column must be unique and not NULL, so random text takes the device's place. If the device
  // registers again, it gets a new account.
  Run("UPDATE accounts SET device = ? WHERE id = ?", {RandomText(24), id});
}

std::optional<Account> Accounts::OwnedBy(std::string_view identity) {
  const auto row = Run("SELECT account FROM identities WHERE name = ?", {identity});
  return row.empty() ? std::nullopt : std::optional(Open(row[0]));
}

std::string Accounts::BeginSession(const std::string& id) {
  const std::string token = id + "." + RandomText(24);
  const auto row = Run("SELECT salt FROM accounts WHERE id = ?", {id});
  // The right-hand sides see the row as it was, so formerToken gets the token that is being
  // replaced.
  Run("UPDATE accounts SET formerToken = token, token = ? WHERE id = ?", {Hash(token, row.at(0)), id});
  return token;
}

void Accounts::EndSession(const std::string& id) {
  Run("UPDATE accounts SET token = NULL WHERE id = ?", {id});
}

Account Accounts::Open(const std::string& id) {
  const auto row = Run("SELECT player FROM accounts WHERE id = ?", {id});
  if (row.empty()) throw std::runtime_error("There is no account \"" + id + '"');
  return Read(id, row[0]);
}

// Only the player is written, so a session begun during the same request stays. For an unknown id
// nothing happens.
void Accounts::Save(const Account& account) {
  Run("UPDATE accounts SET player = ? WHERE id = ?", {account.player.ToKeep().Write(), account.id});
}

}  // namespace Velmora::ServerSide
