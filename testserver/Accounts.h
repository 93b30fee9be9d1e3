#pragma once
#include <filesystem>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "testserver/Player.h"

struct sqlite3;

namespace Velmora::ServerSide {

enum class LogIn { Accepted, UnknownAccount, WrongSecret, PlayedElsewhere };

/// A player under his id.
struct Account {
  std::string id;
  Player player;
};

/// The players and their secrets, in a file that outlives the server. Of the secrets it has only salted
/// hashes.
class Accounts {
 public:
  /// Without a file they end with the server.
  explicit Accounts(const std::filesystem::path& file);

  struct Credentials {
    std::string id, password;
  };
  /// A device that is known has lost its password, and gets a new one for the same account.
  Credentials Register(std::string_view device, const Player& newcomer);
  LogIn ByPassword(std::string_view device, std::string_view password, Account& account);
  LogIn ByToken(std::string_view token, Account& account);
  /// The account is that social identity's from now on, in place of any it had, and no device's any more.
  void GiveTo(std::string_view identity, const std::string& id);
  std::optional<Account> OwnedBy(std::string_view identity);
  /// The new session takes the place of the one before.
  std::string BeginSession(const std::string& id);
  void EndSession(const std::string& id);
  void Save(const Account& account);
  /// Throws when there is no such account.
  Account Open(const std::string& id);

 private:
  using Values = std::initializer_list<std::string_view>;
  /// Runs one statement; the first row that it gives.
  std::vector<std::string> Run(const char* sql, Values values = {});

  struct Close {
    void operator()(sqlite3* opened) const;
  };
  std::unique_ptr<sqlite3, Close> database;
};

}  // namespace Velmora::ServerSide
