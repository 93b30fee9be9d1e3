/*
 * Keeps texts on the screen in step with the language and with values that change.
 * DynamicTranslate stores a key and its parameters and fills them in again at each LanguageChange;
 * OneTimeTranslate also does so as soon as it awakes. LocalizeDynamicText holds no text itself: it
 * raises an event with its RichText, for a handler to fill.
 */
#include "game/localization/DynamicTranslate.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"

namespace Velmora {

void DynamicTranslate::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&DynamicTranslate::localizationKey>();
}

Ref<DynamicTranslate> DynamicTranslate::Add(Ref<SceneObject> textObject, const std::string& key,
                                            const Localizer::Parameters& parameters) {
  if (!textObject) return {};
  // An empty key is only logged: the component is still added, and Localize then leaves the text
  // as it is.
  if (key.empty()) KQLog::LogWarning("No localizationkey specified for gameObject " + textObject->name + "]");
  // A second call for the same object reuses its component, so the latest key and parameters
  // replace the earlier ones.
  const Ref<DynamicTranslate> translate = textObject->GetOrAdd<DynamicTranslate>();
  translate->localizationKey = key;
  translate->LocalizationParams = parameters;
  translate->Localize();
  return translate;
}

void DynamicTranslate::Awake() {
  Component::Awake();
  EventManager::LanguageChange.Subscribe(*this, &DynamicTranslate::Localize);
}

void DynamicTranslate::Localize() {
  if (!Object()->Get<RichText>()) {
    return KQLog::LogWarning(
        fmt::format("DynamicTranslate attached to non-TextMesh gameObject[{}]", Object()->name));
  }
  if (localizationKey.empty()) return;
  Localizer::SetLocalizedText(Object(), Localized(localizationKey), LocalizationParams);
}

void OneTimeTranslate::Describe(ClassTable& table) { DynamicTranslate::Describe(table); }

void OneTimeTranslate::Awake() {
  DynamicTranslate::Awake();
  // The base class has subscribed by now, so later changes of language are followed as well.
  if (Object()->Get<RichText>()) return Localize();
  KQLog::LogWarning(fmt::format(
      "OneTimeTranslate attached to gameObject[{}] with no TextMesh or RichText Component", Object()->name));
}

void LocalizeDynamicText::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&LocalizeDynamicText::type>();
}

void LocalizeDynamicText::Start() {
  Component::Start();
  // This kind asks for its value once and doesn't listen for jackpots.
  if (type == dynamicTypes::highestPercentageValue) return OnIAPProductsRecieved();
  // Asked for at once, because the subscription brings only later updates.
  OnJackpotValueUpdated();
  EventManager::SetJackpotValueUpdated.Subscribe(*this, [this] { OnJackpotValueUpdated(); });
}

void LocalizeDynamicText::OnIAPProductsRecieved() {
  if (const Ref<RichText> text = Object()->Get<RichText>()) EventManager::OnIAPValuePercentage(text);
}

void LocalizeDynamicText::OnJackpotValueUpdated() {
  if (const Ref<RichText> text = Object()->Get<RichText>()) EventManager::OnJackpotValue(text);
}

}  // namespace Velmora
