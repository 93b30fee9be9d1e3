#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Velmora {

/// Facebook as a phone offers it. In this form nobody can log in, and every request fails.
class FacebookSdk {
 public:
  struct Token {
    std::string text, userId;
  };
  struct Result {
    /// Not empty: it has failed.
    std::string error;
    bool cancelled = false;
    /// JSON, as Facebook has sent it.
    std::string raw;
  };
  using Done = std::function<void(Result)>;

  struct GraphRequest {
    std::string method = "GET";
    std::string path;
    std::map<std::string, std::string> form;
  };
  /// What the player sends to friends through a screen of Facebook's.
  struct AppRequest {
    std::string title, message, data;
    std::vector<std::string> to, excluded;
    std::optional<int> maxRecipients;
  };

  virtual ~FacebookSdk() = default;

  /// What the game is registered as, once for each environment, and under which of these it logs in.
  std::vector<std::string> appLabels;
  std::size_t selectedApp = 0;

  /// Once it is ready, it knows of a log-in that it has kept from an earlier run.
  virtual void Init(std::function<void()> ready) { ready(); }
  /// None while nobody is logged in.
  virtual std::optional<Token> CurrentToken() const { return {}; }
  virtual void LogIn(const std::vector<std::string>& readPermissions, Done done) { Refuse(done); }
  virtual void LogOut() {}
  /// Tells the network what the player has spent.
  virtual void LogPurchase(float dollars) {}
  virtual void Graph(const GraphRequest& request, Done done) { Refuse(done); }
  virtual void SendAppRequest(const AppRequest& request, Done done) { Refuse(done); }

 private:
  static void Refuse(const Done& done) { done({.error = "Facebook is unavailable on this device."}); }
};

}  // namespace Velmora
