#pragma once
#include <map>
#include <memory>
#include <string>

#include "game/menus/decorators/DecoratorBuilder.h"

namespace Velmora {

/// Makes the builder for a decorator: `The<DecoratorFactory>()`. Each folder enters its builders when it is
/// installed.
class DecoratorFactory {
 public:
  enum class Fits { CardsOnly, Anywhere };
  /// `type` is the decorator's.
  template <class Builder>
  void Register(const std::string& type, Fits fits) {
    builders[type] = {
        [](Ref<SceneObject> object) -> Ref<IDecoratorBuilder> { return object->Add<Builder>(); }, fits};
  }

  // The builder is put on the owner's object and has begun to build. None, and an error, when there is none
  // for this decorator in that place.
  Ref<IDecoratorBuilder> CreateAndAddDecoratorBuilderToMenuCard(const std::shared_ptr<Decorator>& decorator,
                                                                Ref<MenuCard> card) const;
  Ref<IDecoratorBuilder> CreateAndAddDecoratorBuilderToSceneObject(
      const std::shared_ptr<Decorator>& decorator, Ref<SceneObject> object) const;

 private:
  struct Entry {
    Ref<IDecoratorBuilder> (*addTo)(Ref<SceneObject>);
    Fits fits;
  };
  Ref<IDecoratorBuilder> AddBuilder(const std::string& type, Ref<SceneObject> object, bool isCard) const;

  std::map<std::string, Entry> builders;
};

}  // namespace Velmora
