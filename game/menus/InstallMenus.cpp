/*
 * Makes the menu's parts known in two places: the class list gets the card and its panel
 * controllers, and the decorator factory ties the name of each decorator to the controller that
 * builds it. MenuCardFactory later hands the decorators of a card definition to that same factory,
 * so this has to run before the first card is built. The second argument says whether a decorator
 * may stand anywhere or on cards only.
 */
#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/menus/MenuCard.h"
#include "game/menus/decorators/ButtonDecoratorController.h"
#include "game/menus/decorators/CardPanels.h"
#include "game/menus/decorators/DecoratorFactory.h"
#include "game/menus/decorators/DestinationCards.h"
#include "game/menus/decorators/PictureBuilders.h"
#include "game/menus/decorators/RewardPreviewDecoratorController.h"
#include "game/menus/decorators/SnipeDecoratorController.h"
#include "game/menus/decorators/VideoDecoratorController.h"
#include "game/menus/decorators/ViewAttributionDecoratorController.h"

namespace Velmora {

void InstallMenus(ClassList& classes) {
  classes.Add<MCPanelController>();
  classes.Add<MenuCard>();
  classes.Add<RewardPreviewBottomPanelController>();
  classes.Add<RewardPreviewTopPanelController>();
  classes.Add<RoomMCBottomPanelController>();
  classes.Add<RoomMCTopPanelController>();

  using enum DecoratorFactory::Fits;
  DecoratorFactory& factory = The<DecoratorFactory>();
  // Registered again below as "ViewAttribution", so both names lead to the same controller.
  factory.Register<ViewAttributionDecoratorController>("AdjustViewAttribution", Anywhere);
  factory.Register<ButtonDecoratorController>("Button", Anywhere);
  factory.Register<GameCardDecoratorController>("GameCard", CardsOnly);
  // The string is the key, and it needn't match the class; "StripCard" and "Text" differ from
  // theirs, too.
  factory.Register<SceneObjectDecoratorController>("GameObject", Anywhere);
  factory.Register<RewardPreviewDecoratorController>("RewardPreview", CardsOnly);
  factory.Register<RoomCardDecoratorController>("RoomCard", CardsOnly);
  factory.Register<SnipeDecoratorController>("Snipe", CardsOnly);
  factory.Register<SpriteDecoratorController>("Sprite", Anywhere);
  factory.Register<StripMCDecoratorController>("StripCard", CardsOnly);
  factory.Register<TextMCDecoratorController>("Text", CardsOnly);
  factory.Register<TimerDecoratorController>("Timer", Anywhere);
  factory.Register<VideoDecoratorController>("Video", Anywhere);
  factory.Register<ViewAttributionDecoratorController>("ViewAttribution", Anywhere);
}

}  // namespace Velmora
