#pragma once
#include "engine/device/FacebookSdk.h"
#include "engine/device/SignInWithApple.h"
#include "engine/tasks/Owner.h"

// Both log-ins offer the three people whom the test server knows.
namespace Velmora {

/// The three are friends of each other. It remembers who has logged in.
class FacebookStandIn : public FacebookSdk {
 public:
  void Init(std::function<void()> ready) override;
  std::optional<Token> CurrentToken() const override;
  void LogIn(const std::vector<std::string>& readPermissions, Done done) override;
  void LogOut() override;
  void Graph(const GraphRequest& request, Done done) override;

 private:
  struct Answering : Owner {};
  Owned<Answering> answering = MakeOwned<Answering>();
  bool isReady = false;
};

/// Apple's sign-in as a sheet on which one chooses the answer.
class MockSignInWithApple : public ISignInWithApple {
 public:
  bool IsSignInWithAppleSupported() const override { return true; }
  void Login(std::function<void(SignInWithAppleLoginResponse)> answer) override;
  void GetCredentialsState(const std::string& userId, std::function<void(CredentialState)> answer) override;

 private:
  struct Answering : Owner {};
  Owned<Answering> answering = MakeOwned<Answering>();
};

}  // namespace Velmora
