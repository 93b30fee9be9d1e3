/*
 * Turns card definitions into cards in the scene. One template for each template type is loaded
 * and kept in a map; BuildCard copies the fitting one, has the decorators' builders added, and
 * only then starts the card. Without coInitMenuCardFactory the map is empty and BuildCard gives
 * none; coBuildCardOfGame awaits it by itself.
 */
#include "game/menus/MenuCardFactory.h"

#include <fmt/format.h>

#include "game/assets/AssetBundleManager.h"
#include "game/framework/KQLog.h"
#include "game/menus/MenuCard.h"
#include "game/menus/decorators/DecoratorFactory.h"
#include "game/menus/decorators/ParallaxerDecoratorController.h"
#include "game/remoteconfig/LiteConfigDataController.h"

namespace Velmora {

FrameTask MenuCardFactory::coInitMenuCardFactory() {
  std::vector<TaskHandle> loads;
  // All the loads are started before the first is awaited, so they run side by side.
  for (const auto type : AllOf<MenuCardTemplateType>()) loads.push_back(StartTask(coLoadTemplate(type)));
  co_await WhenAll(loads);
}

FrameTask MenuCardFactory::coLoadTemplate(MenuCardTemplateType type) {
  const Ref<SceneObject> loaded = co_await AssetBundleManager::GetInstance()->GetTemplate(
      "main", fmt::format("{}{}MenuCard", MenuCard::TEMPLATE_FOLDER, NameOf(type)),
      {.forceBundleLoad = true, .persistent = true});
  templates[type] = loaded;
}

Ref<MenuCard> MenuCardFactory::BuildCard(MenuData::Card cardData, int layer, Ref<SceneObject> parent) const {
  const auto source = templates.find(cardData->cardTemplateType);
  // A load that brought nothing still leaves an entry, so an empty one counts as missing, too.
  if (source == templates.end() || !source->second) return {};
  const Ref<SceneObject> object = Copy(source->second, {.parent = parent});
  object->name = cardData->cardID;
  object->SetLayerBelow(layer);
  const Ref<MenuCard> card = object->Get<MenuCard>();
  card->SetMenuData(cardData);
  for (const std::shared_ptr<Decorator>& decorator : cardData->cardDecoratorsList) {
    The<DecoratorFactory>().CreateAndAddDecoratorBuilderToMenuCard(decorator, card);
  }
  // Asked after the decorators have subscribed to the card and before InitMenuCard, so a refused
  // card goes without ever watching its loads.
  if (card->LeadsNowhere()) {
    KQLog::LogErrorOnce(fmt::format("The card {} leads to what doesn't exist", cardData->cardID));
    Destroy(object);
    return {};
  }
  // Every card gets this one, whatever its definition says, hence the blank Decorator. It must be
  // in the list before InitMenuCard subscribes to the builders.
  const auto parallaxer = object->Add<ParallaxerDecoratorController>();
  parallaxer->BuildDecorator(std::make_shared<Decorator>(), object, card);
  card->AddIMCDecorator(parallaxer);
  card->InitMenuCard(parallaxer);
  return card;
}

Task<Ref<MenuCard>> MenuCardFactory::coBuildCardOfGame(std::string gameId, std::vector<std::string> menus,
                                                       Ref<SceneObject> parent, std::string complaint) {
  co_await coInitMenuCardFactory();
  for (const std::string& name : menus) {
    const std::shared_ptr<MenuData> menu = co_await LiteConfigDataController::Get()->GetMenuDataForMenu(name);
    const MenuData::Card cardData = menu ? menu->GetMenuCardWithRoomData("GameId", gameId) : nullptr;
    if (!cardData) continue;
    const Ref<MenuCard> card = BuildCard(cardData, parent->layer, parent);
    // A card that is found but can't be built ends the search: the later menus aren't asked, and
    // the complaint isn't logged.
    if (!card) co_return {};
    card->Object()->SetLocalPosition({});
    card->EnableReflection(false);
    co_return card;
  }
  KQLog::LogError(complaint + gameId);
  co_return {};
}

}  // namespace Velmora
