/*
 * Holds secrets in memory by name and writes the whole set anew when one changes. The file store
 * reads its file once, when it is made; from then on Get answers from memory and Write replaces
 * the file.
 */
#include "engine/storage/ProtectedStore.h"

#include "engine/storage/DataFolder.h"

namespace Velmora {
namespace {

constexpr std::size_t LARGEST_FILE = 1 << 20;

// The file is a row of texts, each with a zero behind it: name, secret, name, secret ...
class FileProtectedStore : public ProtectedStore {
 public:
  explicit FileProtectedStore(std::filesystem::path path) : file(std::move(path)) {
    // Half-written copies may hold secrets too, so they go first.
    RemoveUnfinishedCopies(file);
    const std::string bytes = ReadFile(file, LARGEST_FILE).value_or("");
    std::string_view rest = bytes;
    while (const auto name = Next(rest)) {
      const auto secret = Next(rest);
      // A name without a secret behind it, as at the end of a cut file, is passed over.
      if (secret) secrets.emplace(*name, *secret);
    }
  }

 protected:
  bool Write(const Secrets& secrets) override {
    std::string bytes;
    for (const auto& [name, secret] : secrets)
      bytes.append(name).append(1, '\0').append(secret).append(1, '\0');
    std::error_code error;
    std::filesystem::create_directories(file.parent_path(), error);
    // Set at each write, so a folder that existed before is closed to others too.
    if (!error) std::filesystem::permissions(file.parent_path(), std::filesystem::perms::owner_all, error);
    return !error && ReplaceFile(file, bytes, FileAccess::OwnerOnly);
  }

 private:
  // Cuts one text off the front of `rest`. The result points into the caller's bytes and is valid
  // as long as they are.
  static std::optional<std::string_view> Next(std::string_view& rest) {
    const std::size_t end = rest.find('\0');
    if (end == std::string_view::npos) return std::nullopt;
    const std::string_view text = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    return text;
  }

  std::filesystem::path file;
};

}  // namespace

std::string ProtectedStore::Get(std::string_view name) const {
  const auto found = secrets.find(name);
  return found == secrets.end() ? std::string() : found->second;
}

bool ProtectedStore::Set(std::string_view name, std::string_view secret) {
  // A zero inside would split the text in two when the file is read back.
  if (name.find('\0') != std::string_view::npos || secret.find('\0') != std::string_view::npos) return false;
  secrets.insert_or_assign(std::string(name), secret);
  return Write(secrets);
}

bool ProtectedStore::Delete(std::string_view name) {
  const auto found = secrets.find(name);
  if (found == secrets.end()) return true;
  secrets.erase(found);
  return Write(secrets);
}

bool ProtectedStore::HasRoom() {
  Secrets more = secrets;
  more.emplace("trial", std::string(100, ' '));
  // The trial entry is put into a copy; the second write takes it out of storage again.
  return Write(more) && Write(secrets);
}

std::unique_ptr<ProtectedStore> OpenProtectedStore(const std::filesystem::path& file) {
  return std::make_unique<FileProtectedStore>(file);
}

}  // namespace Velmora
