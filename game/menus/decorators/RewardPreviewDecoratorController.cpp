/*
 * Turns a card's reward data into the texts of two panels, one at the card's bottom anchor and one
 * at its top. PreviewOf first reduces a bought or an available reward to one common set of values,
 * and coLoad then hands these to whichever panels could be placed. The panels know nothing of
 * rewards; they only show or hide what they are given.
 */
#include "game/menus/decorators/RewardPreviewDecoratorController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/KQLog.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/menus/MenuCard.h"
#include "game/net/models/Rewards.h"

namespace Velmora {
namespace {

// PreviewOf fills this by position, so the order of the fields matters. Those it leaves out keep
// their defaults, among them the "view" text on the button.
struct Preview {
  std::string name, property, buttonText = Localized("CARD_VIEW_REWARD");
  bool useLoyaltyIcon = false;
  std::string bannerText;
  Color bannerColor;
};

Preview PreviewOf(const MenuCardData& card) {
  // A purchased reward wins over an available one and sets just two fields, so its button shows
  // the "view" text, with no icon and no banner.
  if (const auto& bought = card.purchasedReward) return {bought->nameShort, bought->propertyName};
  const auto& reward = card.availableReward;
  // Without any reward the names stay empty, and the button carries the default text with the
  // icon.
  if (!reward) return {.useLoyaltyIcon = true};
  // Here the price replaces the default button text. An empty banner text is the sign for no
  // banner, which the top panel acts on.
  return {reward->nameShort,
          reward->propertyName,
          Util::formatNumber(reward->value.Truncate()),
          true,
          reward->IsShowingBanner() ? reward->GetBannerText() : "",
          reward->GetBannerColor()};
}

}  // namespace

void RewardPreviewBottomPanelController::Describe(ClassTable& table) {
  using This = RewardPreviewBottomPanelController;
  Component::Describe(table);
  table.Fields<&This::ButtonText, &This::RewardText>();
}

void RewardPreviewBottomPanelController::ConfigureBottomPanel(const std::string& buttonText,
                                                              const std::string& rewardText,
                                                              bool useLoyaltyIcon) {
  RewardText->text = rewardText;
  // The icon is a tag inside the text, so a price of 500 becomes "500<sprite name=lp>".
  ButtonText->text = useLoyaltyIcon ? buttonText + "<sprite name=lp>" : buttonText;
}

void RewardPreviewTopPanelController::Describe(ClassTable& table) {
  using This = RewardPreviewTopPanelController;
  Component::Describe(table);
  table.Fields<&This::PropertyText, &This::SnipeText, &This::SnipeObject, &This::SnipeBanner>();
}

void RewardPreviewTopPanelController::ConfigureTopPanel(const std::string& propertyText,
                                                        const std::string& snipeText, Color snipeColor) {
  SnipeObject->SetActive(!snipeText.empty());
  SnipeText->text = snipeText;
  SnipeBanner->color = snipeColor;
  PropertyText->Object()->SetActive(!propertyText.empty());
  PropertyText->text = propertyText;
}

void RewardPreviewDecoratorController::Build() {
  // The reward's data and both anchors come from the card, so without one nothing is loaded and
  // Ready is not set.
  if (!card) {
    return KQLog::LogError(
        "RewardPreviewCard Decorator Failed to build because Associated Menu card was not set!");
  }
  StartLoading(coLoad());
  SetState(DecoratorState::Ready);
}

FrameTask RewardPreviewDecoratorController::coLoad() {
  // Worked out once before the first wait, so both panels describe the same reward.
  const Preview preview = PreviewOf(card->Definition());
  const std::string bottomName = "RewardPreviewBottomPanel", topName = "RewardPreviewTopPanel";
  const Ref<SceneObject> bottom = co_await coPlaceCardPart(bottomName, card->bottomAnchorObject, bottomName);
  // Each panel is checked by itself: a missing bottom one doesn't keep the top one from appearing.
  if (bottom) {
    bottom->Get<RewardPreviewBottomPanelController>()->ConfigureBottomPanel(preview.buttonText, preview.name,
                                                                            preview.useLoyaltyIcon);
  }
  const Ref<SceneObject> top = co_await coPlaceCardPart(topName, card->topAnchorObject, topName);
  if (top) {
    top->Get<RewardPreviewTopPanelController>()->ConfigureTopPanel(preview.property, preview.bannerText,
                                                                   preview.bannerColor);
  }
}

}  // namespace Velmora
