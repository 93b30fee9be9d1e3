#pragma once
#include <map>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "game/remoteconfig/MenuData.h"

namespace Velmora {

class MenuCard;

/// Builds cards from their definitions. Whoever shows cards keeps one, and awaits its start first.
class MenuCardFactory : public Owner {
 public:
  FrameTask coInitMenuCardFactory();
  /// None when its template is missing, or its destination.
  Ref<MenuCard> BuildCard(MenuData::Card cardData, int layer, Ref<SceneObject> parent = {}) const;
  /// For a dialog, from the first of the menus that has one: on the parent's layer and without its
  /// reflection. It needs no start before. None, and logged, when there is no such card.
  Task<Ref<MenuCard>> coBuildCardOfGame(std::string gameId, std::vector<std::string> menus,
                                        Ref<SceneObject> parent,
                                        std::string complaint = "No menu card data found for game name: ");

 private:
  FrameTask coLoadTemplate(MenuCardTemplateType type);

  std::map<MenuCardTemplateType, Ref<SceneObject>> templates;
};

}  // namespace Velmora
