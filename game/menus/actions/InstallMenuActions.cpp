/*
 * Adds "OnClick" and "WalletCardClick" to the factory that InstallMenus fills, too; both may stand
 * anywhere, on a card or off one, and the class list is left untouched.
 */
#include "engine/scene/ClassList.h"
#include "engine/world/World.h"
#include "game/menus/actions/OnClickDecoratorController.h"
#include "game/menus/actions/WalletClickDecoratorController.h"
#include "game/menus/decorators/DecoratorFactory.h"

namespace Velmora {

void InstallMenuActions(ClassList& classes) {
  The<DecoratorFactory>().Register<OnClickDecoratorController>("OnClick", DecoratorFactory::Fits::Anywhere);
  The<DecoratorFactory>().Register<WalletClickDecoratorController>("WalletCardClick",
                                                                   DecoratorFactory::Fits::Anywhere);
}

}  // namespace Velmora
