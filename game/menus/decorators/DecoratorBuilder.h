#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/Event.h"
#include "engine/tasks/FrameTask.h"
#include "game/remoteconfig/Decorator.h"

namespace Velmora {

class MenuCard;

NAMED_ENUM(DecoratorState, Uninitialized, Initialized, Locked, Ready, HandlingClick);

/// Turns one decorator into something to see or to tap. Its owner (a card, a popup, a button) has
/// DecoratorFactory make it, then reads its state, since it may be ready at once, and listens for the rest.
/// All that it makes and starts ends with the owner's object.
class IDecoratorBuilder {
 public:
  virtual ~IDecoratorBuilder() = default;

  /// It has been put into the state of that name.
  Event<> DecoratorInitialized, DecoratorReady, DecoratorHandlingClick;

  /// What it makes goes below `parent`. The card is none where it doesn't dress one.
  void BuildDecorator(std::shared_ptr<Decorator> decorator, Ref<SceneObject> parent, Ref<MenuCard> card = {});
  DecoratorState State() const { return state; }
  const Decorator& AssociatedDecorator() const { return *decorator; }
  /// None as long as it has made nothing.
  Ref<SceneObject> GetDecoratorObject() const { return made; }

  /// It takes the player to what doesn't exist.
  virtual bool LeadsNowhere() const { return false; }

  /// The owner has come before the player and takes taps, or does so no longer.
  virtual void DecoratorActivated() {}
  virtual void DecoratorDeactivated() {}

 protected:
  virtual void Build() = 0;
  void SetState(DecoratorState newState);
  template <class Kind>
  Kind& DecoratorAs() const {
    return dynamic_cast<Kind&>(*decorator);
  }

  Ref<SceneObject> parent, made;
  Ref<MenuCard> card;

 private:
  std::shared_ptr<Decorator> decorator;
  DecoratorState state = DecoratorState::Uninitialized;
};

/// Starts a task of a card or a builder so that it goes on while they are hidden. It ends with them.
TaskHandle StartLoading(FrameTask task);
/// A copy of one of the templates that cards are made of, on the layer of its parent. None when it is
/// missing.
Task<Ref<SceneObject>> coPlaceCardPart(std::string templateName, Ref<SceneObject> parent, std::string name);

/// The base of the builders that are components of their own.
class DecoratorBuilder : public Component, public IDecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { Component::Describe(table); }
};

/// A builder that loads something. What it makes stays hidden, so that its owner can show everything at once.
class DecoratorLoader : public DecoratorBuilder {
 public:
  static void Describe(ClassTable& table) { DecoratorBuilder::Describe(table); }

  void ShowAsset();
  bool HaveAssetsStartedLoading() const { return load == Load::Running || load == Load::Done; }
  bool AreAssetsLoaded() const { return load == Load::Done; }
  /// Loaded or failed: nobody waits for it any more. A card's may still come later, and shows by itself.
  bool IsLoadOver() const { return load == Load::Done || load == Load::Failed; }
  /// From 0 to 1, and -1 after a failure. A load that tells of no progress seems to take three seconds.
  float AssetLoadingPercentage() const;

 protected:
  void BeginLoad();
  void SetProgress(float part) { progress = part; }
  /// Answers whether it has come. A card is there without its pictures, which wait for their turn; a popup
  /// isn't shown before it has them.
  Task<bool> coFetchBundle(std::string bundle);
  /// After a failure: the line may be gone for a while, as in a train. Whoever waits for this load goes on
  /// without it, and the answer comes when it is time to try again. False where nobody would show it any
  /// more: only cards do.
  Task<bool> coWaitToTryAgain();
  /// With none it has failed.
  void EndLoad(Ref<SceneObject> object);
  /// The template of an AssetDecorator, in a holder that stands where the decorator says.
  Task<Ref<SceneObject>> coLoadTemplate();

 private:
  enum class Load { NotBegun, Running, Done, Failed };
  Load load = Load::NotBegun;
  double beginTime = 0;
  std::optional<float> progress;
  bool isShown = false;
  /// Longer each time: it may never come.
  float secondsToNextTry = 5;
};

}  // namespace Velmora
