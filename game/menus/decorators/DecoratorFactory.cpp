/*
 * Finds the builder registered for a decorator's type, puts it on the owner's object and starts
 * it. A card and any other object each have their own way in, and both share the lookup.
 */
#include "game/menus/decorators/DecoratorFactory.h"

#include "game/framework/KQLog.h"
#include "game/menus/MenuCard.h"

namespace Velmora {

Ref<IDecoratorBuilder> DecoratorFactory::CreateAndAddDecoratorBuilderToMenuCard(
    const std::shared_ptr<Decorator>& decorator, Ref<MenuCard> card) const {
  const Ref<IDecoratorBuilder> builder = AddBuilder(decorator->type, card->Object(), true);
  if (!builder) return {};
  // The card gets to know the builder before it builds, since Build may change its state at once.
  card->AddIMCDecorator(builder);
  // The builder sits on the card's object, but what it makes goes below the anchor that the
  // decorator names.
  builder->BuildDecorator(decorator, card->GetTransformForAnchor(decorator->decoTransform.anchor), card);
  return builder;
}

Ref<IDecoratorBuilder> DecoratorFactory::CreateAndAddDecoratorBuilderToSceneObject(
    const std::shared_ptr<Decorator>& decorator, Ref<SceneObject> object) const {
  const Ref<IDecoratorBuilder> builder = AddBuilder(decorator->type, object, false);
  // No card is passed on, so `card` stays empty in the builder.
  if (builder) builder->BuildDecorator(decorator, object);
  return builder;
}

Ref<IDecoratorBuilder> DecoratorFactory::AddBuilder(const std::string& type, Ref<SceneObject> object,
                                                    bool isCard) const {
  const auto found = builders.find(type);
  // A type meant for cards only is refused elsewhere with the same error as an unknown one.
  if (found != builders.end() && (isCard || found->second.fits == Fits::Anywhere)) {
    return found->second.addTo(object);
  }
  KQLog::LogError("Decorator Type " + type + " not recognized.");
  return {};
}

}  // namespace Velmora
