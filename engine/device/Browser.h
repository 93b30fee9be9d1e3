#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Velmora {

/// Opens addresses outside the game.
class Browser {
 public:
  virtual ~Browser() = default;

  /// False when nothing was opened: only web pages and the store's pages are.
  bool Open(const std::string& address);

 protected:
  virtual bool Show(const std::string& address) = 0;
};

/// The user's own browser.
class SystemBrowser : public Browser {
 protected:
  bool Show(const std::string& address) override;

 private:
  int running = 0;
};

/// Remembers what would have been opened; for tests.
class NoBrowser : public Browser {
 public:
  std::vector<std::string> opened;

 protected:
  bool Show(const std::string& address) override {
    opened.push_back(address);
    return true;
  }
};

}  // namespace Velmora
