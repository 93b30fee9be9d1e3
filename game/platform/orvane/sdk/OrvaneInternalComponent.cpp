/*
 * Takes the outcome of activation, attribution and deep links as JSON text, turns it into records
 * with the parsers of OrvaneJson, and calls the matching listener. Each handler looks at its own
 * listener when the message comes. A message that finds none set is dropped, not kept for later.
 */
#include "game/platform/orvane/sdk/OrvaneInternalComponent.h"

#include "engine/scene/ClassTable.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"
#include "game/platform/orvane/sdk/OrvaneJson.h"

namespace Velmora::Orvane {

void OrvaneInternalComponent::Describe(ClassTable& table) {
  using Self = OrvaneInternalComponent;
  Component::Describe(table);
  table.Operations<&Self::ActivationOnSuccess, &Self::ActivationOnFailure, &Self::AttributionOnSuccess,
                   &Self::AttributionOnFailure, &Self::OnDeeplinkResponse>();
}

Ref<OrvaneInternalComponent> OrvaneInternalComponent::GetInstance() {
  constexpr std::string_view NAME = "OrvaneInternalCallbackObject";
  // An object already in the scene under this name is used again, so repeated calls reach the same
  // component and the listeners set on it.
  const Ref<SceneObject> home = The<Scene>().Find(NAME);
  return (home ? home : NewObject(NAME))->GetOrAdd<OrvaneInternalComponent>();
}

void OrvaneInternalComponent::ActivationOnSuccess(const std::string&) {
  if (ActivationListener) ActivationListener->OnActivationSuccess();
}

void OrvaneInternalComponent::ActivationOnFailure(const std::string& json) {
  if (ActivationListener) ActivationListener->OnActivationFailure(ParseAuthenticationError(json));
}

// The listener is called even when the JSON can't be read, and then gets none.
void OrvaneInternalComponent::AttributionOnSuccess(const std::string& json) {
  if (AttributionListener) AttributionListener->OnAttributionSuccess(ParseAttributionResults(json));
}

void OrvaneInternalComponent::AttributionOnFailure(const std::string& json) {
  if (AttributionListener) AttributionListener->OnAttributionFailure(ParseAttributionError(json));
}

void OrvaneInternalComponent::OnDeeplinkResponse(const std::string& json) {
  if (DeeplinkListener) DeeplinkListener->OnDeeplinkResponse(ParseDeeplink(json));
}

}  // namespace Velmora::Orvane
