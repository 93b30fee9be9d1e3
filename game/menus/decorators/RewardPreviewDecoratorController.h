#pragma once
#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

class RichText;
class Sprite;

/// Below a reward's picture: its name, and its price or "View".
class RewardPreviewBottomPanelController : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> ButtonText, RewardText;

  void ConfigureBottomPanel(const std::string& buttonText, const std::string& rewardText,
                            bool useLoyaltyIcon);
};

/// Above it: the house that gives it, and a banner. An empty text hides its part.
class RewardPreviewTopPanelController : public Component {
 public:
  static void Describe(ClassTable& table);
  Ref<RichText> PropertyText, SnipeText;
  Ref<SceneObject> SnipeObject;
  Ref<Sprite> SnipeBanner;

  void ConfigureTopPanel(const std::string& propertyText, const std::string& snipeText, Color snipeColor);
};

/// Hangs both on the card of a reward, from the catalogue or from the wallet.
class RewardPreviewDecoratorController : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }

 private:
  void Build() override;
  FrameTask coLoad();
};

}  // namespace Velmora
