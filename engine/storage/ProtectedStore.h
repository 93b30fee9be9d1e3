#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Velmora {

/// Secrets by name: passwords and tokens. Apart from the settings, and never part of a log.
class ProtectedStore {
 public:
  virtual ~ProtectedStore() = default;

  /// Empty when there is none.
  std::string Get(std::string_view name) const;
  /// Kept at once; false when it could not be written, and then it lasts for this run only.
  bool Set(std::string_view name, std::string_view secret);
  bool Delete(std::string_view name);
  /// Whether another secret could be written now.
  bool HasRoom();

 protected:
  using Secrets = std::map<std::string, std::string, std::less<>>;
  virtual bool Write(const Secrets& secrets) = 0;

  Secrets secrets;
};

/// Forgets everything at the end; for tests.
class MemoryProtectedStore : public ProtectedStore {
 public:
  bool isFull = false;

 protected:
  bool Write(const Secrets&) override { return !isFull; }
};

/// Keeps the secrets in a file that only its owner can read, in a folder that only its owner can enter.
std::unique_ptr<ProtectedStore> OpenProtectedStore(const std::filesystem::path& file);

}  // namespace Velmora
