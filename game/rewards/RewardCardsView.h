#pragma once
#include <functional>

#include "game/choreography/EventTriggerLocation.h"
#include "game/menus/CardSliderView.h"

namespace Velmora {

class SortByPopsicle;

/// What catalogue and wallet share: a bar to sort by, and a menu in whose order "Reward" stands for the next
/// of the page's own cards and "Reward_End" for all that are left.
class RewardCardsView : public CardSliderView {
 public:
  static void Describe(ClassTable& table);

  /// Shown when there is nothing else.
  Ref<SceneObject> emptySectionText;

  bool IsMainViewHUDItemVisible(HUDElementType type) const override;
  void OnViewWillDisappear() override;
  void DestroyView() override;

 protected:
  struct Card {
    MenuData::Card data;
    std::function<void()> onClick;
  };
  virtual std::vector<Card> OwnCards() = 0;
  /// What becomes of one that the menu defines. Without data it is left out.
  virtual Card ConfiguredCard(MenuData::Card data) { return {std::move(data)}; }
  /// The name of a button of the bar.
  virtual void OnSortButtonPressed(const std::string& name) = 0;
  virtual void OnBackButtonPressed();

  /// With a picture from the web in its frame.
  static std::shared_ptr<MenuCardData> PictureCard(std::string id, std::string label, std::string url);
  /// With the panels that tell of a reward.
  static std::shared_ptr<MenuCardData> RewardCard(std::string id, std::string panelsLabel,
                                                  std::string imageUrl);
  static std::shared_ptr<Decorator> WebPicture(std::string label, std::string url);

  /// The bar of that template, with this button chosen, and the way back.
  FrameTask coAddControls(std::string popsicleName, std::string chosen);
  /// Nothing can be pressed meanwhile.
  void Reload();
  /// `location` runs before the cards fly out.
  FrameTask coClose(EventTriggerLocation location);
  FrameTask coBuildCards() override;

  Ref<SortByPopsicle> sortByPopsicle;
  /// What brings the cards in.
  TaskHandle opening;

 private:
  FrameTask coAdd(Card card);
};

}  // namespace Velmora
