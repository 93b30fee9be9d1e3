#pragma once
#include "engine/scene/SceneEvent.h"
#include "engine/value/NamedEnum.h"
#include "game/framework/scene/InterfaceComponents.h"

// By these a template follows the player's log-in without code of its own.
namespace Velmora {

NAMED_ENUM(AuthBoolDataSourceType, Apple, Facebook, Any);
NAMED_ENUM(AuthBoolDataSourceInformation, LoggedIn, Available);

/// A fact about the player's sign-in, for templates to bind to.
class AuthBoolDataSource : public SolvantaBoolDataSource {
 public:
  static void Describe(ClassTable& table);
  AuthBoolDataSourceType AuthType = AuthBoolDataSourceType::Any;
  AuthBoolDataSourceInformation AuthInformation = AuthBoolDataSourceInformation::LoggedIn;

  bool GetValue() override { return Fact() != invertValue; }

 private:
  bool Fact() const;
};

/// Lets templates answer each step of a sign-in. No template uses it yet.
class AuthEventListenerInvoker : public Component {
 public:
  static void Describe(ClassTable& table);
  SceneEvent FacebookLoggedInResponse, FacebookLoggedOutResponse, FacebookLoginStartResponse,
      FacebookLoginFailedResponse, FacebookLoginCancelledResponse;
  SceneEvent AppleLoggedInResponse, AppleLoggedOutResponse, AppleLoginStartResponse, AppleLoginFailedResponse,
      AppleLoginCancelledResponse;

  void Awake() override;
};

}  // namespace Velmora
