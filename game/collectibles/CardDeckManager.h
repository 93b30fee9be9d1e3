#pragma once
#include <memory>
#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/framework/Manager.h"

namespace Velmora {

class Texture;

/// Makes playing cards of a base and the current skin: court figures that follow the room, and a back that
/// follows room and game. Tables and video poker share the one skin; the last to load it wins.
///
///     co_await CardDeckManager::GetInstance()->PreloadCardTemplates(gameId, roomName);
///     const auto card = CardDeckManager::GetInstance()->GetCompletedCardInstance<BlackjackPlayingCard>();
class CardDeckManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<CardDeckManager> GetInstance() { return Manager::GetInstance<CardDeckManager>(); }

  static std::string GetBundleForCardFront(std::string_view room);
  static std::string GetBundleForCardBack(std::string_view game, std::string_view room);
  std::string GetBundleForCurrentCardBack() const { return GetBundleForCardBack(gameName, roomName); }

  /// Of the tables' skin, in small letters.
  std::string gameName = "singledeck", roomName = "corvel";
  /// They outlast their bundles. What can't be loaded stays as it was.
  Ref<SceneObject> currentCardFrontTemplate;
  std::shared_ptr<Texture> currentCardBackTexture;

  FrameTask PreloadCardTemplates(std::string game, std::string room);
  FrameTask PreloadPokerCardTemplates(std::string variantName);
  /// These two also change the cards that exist.
  FrameTask coUpdateCardFront(std::string room);
  FrameTask coUpdateCardBack(std::string game, std::string room);

  // None, and logged, before the preload. A Card has `AddRoyals(template)` and `AddBackFace(object)`.

  template <class Card>
  Ref<Card> GetCompletedCardInstance() {
    return Complete<Card>(cardBaseTemplate, true);
  }
  /// A small one has no court figures.
  template <class Card>
  Ref<Card> GetCompletedPokerCardInstance(bool small) {
    return Complete<Card>(small ? cardBasePokerSmallTemplate : cardBasePokerTemplate, !small);
  }
  /// As large as a card, however fine its picture is.
  Ref<SceneObject> GetCardBackInstance() const;

 private:
  template <class Card>
  Ref<Card> Complete(Ref<SceneObject> base, bool withRoyals) {
    const Ref<SceneObject> object = NewCard(base, withRoyals);
    if (!object) return nullptr;
    const Ref<Card> card = object->GetOrAdd<Card>();
    if (withRoyals) card->AddRoyals(currentCardFrontTemplate);
    card->AddBackFace(GetCardBackInstance());
    return card;
  }
  Ref<SceneObject> NewCard(Ref<SceneObject> base, bool withRoyals) const;

  Task<Ref<SceneObject>> coLoadAndKeep(std::string bundle, std::string path);
  FrameTask coLoadBase(Ref<SceneObject> CardDeckManager::* base, std::string path);
  FrameTask coLoadSkin(std::string frontBundle, std::string front, std::string backBundle, std::string back);

  Ref<SceneObject> cardBaseTemplate, cardBasePokerTemplate, cardBasePokerSmallTemplate;
  /// Switched off; the templates' copies lie below it.
  Ref<SceneObject> shelf;
};

}  // namespace Velmora
