#pragma once
#include "engine/value/NamedEnum.h"
#include "game/localization/Localizer.h"

namespace Velmora {

/// Keeps an object's text in the player's language, whatever that becomes.
class DynamicTranslate : public Component {
 public:
  static void Describe(ClassTable& table);
  /// From now on the object shows this text. None is left alone.
  static Ref<DynamicTranslate> Add(Ref<SceneObject> textObject, const std::string& key,
                                   const Localizer::Parameters& parameters = {});

  std::string localizationKey;
  Localizer::Parameters LocalizationParams;
  /// To be called when these have changed.
  void Localize();
  void Relocalize() { Localize(); }

  void Awake() override;
};

/// The same for templates, which name the key.
class OneTimeTranslate : public DynamicTranslate {
 public:
  static void Describe(ClassTable& table);
  void Awake() override;
};

/// Its text is a number that others know, and write into it. No template uses it yet.
class LocalizeDynamicText : public Component {
 public:
  NAMED_MEMBER_ENUM(dynamicTypes, highestPercentageValue, highestJackpotValue);
  static void Describe(ClassTable& table);

  dynamicTypes type = dynamicTypes::highestPercentageValue;

  /// Each asks for its number again.
  void OnIAPProductsRecieved();
  void OnJackpotValueUpdated();

  void Start() override;
};

}  // namespace Velmora
