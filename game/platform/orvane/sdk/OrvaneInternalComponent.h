#pragma once
// The library activates itself while the application starts, and keeps what came of it. When the game has set
// all three listeners, it sends that to a scene object.
#include "engine/scene/Component.h"
#include "engine/tasks/Callback.h"
#include "game/platform/orvane/sdk/OrvaneModels.h"

namespace Velmora::Orvane {

/// Hears whether the library has started.
struct OrvaneActivationListener {
  Callback<> OnActivationSuccess;
  Callback<KQAuthenticationError> OnActivationFailure;
};

/// Hears which ad has brought the player.
struct OrvaneAttributionListener {
  Callback<std::optional<KQAttributionResult>> OnAttributionSuccess;
  Callback<KQAttributionError> OnAttributionFailure;
};

/// Hears of a link by which the game was opened.
struct OrvaneDeeplinkResponseListener {
  /// The keys are in small letters.
  Callback<TextMap> OnDeeplinkResponse;
};

/// Passes the library's messages on to the listeners that are set.
class OrvaneInternalComponent : public Component {
 public:
  static void Describe(ClassTable& table);
  /// The one on "OrvaneInternalCallbackObject".
  static Ref<OrvaneInternalComponent> GetInstance();

  std::optional<OrvaneActivationListener> ActivationListener;
  std::optional<OrvaneAttributionListener> AttributionListener;
  std::optional<OrvaneDeeplinkResponseListener> DeeplinkListener;

 private:
  void ActivationOnSuccess(const std::string& json);
  void ActivationOnFailure(const std::string& json);
  void AttributionOnSuccess(const std::string& json);
  void AttributionOnFailure(const std::string& json);
  void OnDeeplinkResponse(const std::string& json);
};

}  // namespace Velmora::Orvane
