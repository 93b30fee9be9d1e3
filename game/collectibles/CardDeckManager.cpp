/*
 * Loads the parts of a playing card from asset bundles, keeps copies of the object templates below
 * a hidden object and builds new cards from them. A preload has to finish before cards are asked
 * for, because it fills the base, the front template and the back texture that NewCard checks. A
 * base is loaded only while it is missing, whereas each preload fetches the skin anew. The two
 * update coroutines run the tables' preload and then hand the new front or back to an event.
 */
#include "game/collectibles/CardDeckManager.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/collectibles/GameCardUpdater.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"

namespace Velmora {
namespace {

constexpr float CARD_WIDTH = 135;
constexpr AssetLoad FETCH{.forceBundleLoad = true};

}  // namespace

std::string CardDeckManager::GetBundleForCardFront(std::string_view room) {
  return BlackJackConfig::GetBundleForCardFront(room);
}

std::string CardDeckManager::GetBundleForCardBack(std::string_view game, std::string_view room) {
  return BlackJackConfig::GetBundleForCardBack(game, room);
}

FrameTask CardDeckManager::PreloadCardTemplates(std::string game, std::string room) {
  // Both names are stored before the first wait, as GetBundleForCurrentCardBack reads them below.
  // For "SingleDeck" and "Corvel" the back's asset is "corvel_singledeck".
  gameName = ToLower(game);
  roomName = ToLower(room);
  co_await coLoadBase(&CardDeckManager::cardBaseTemplate, "Prefabs/Cards/CardBase");
  co_await coLoadSkin(GetBundleForCardFront(roomName), "CardRoyals", GetBundleForCurrentCardBack(),
                      roomName + "_" + gameName);
}

FrameTask CardDeckManager::PreloadPokerCardTemplates(std::string variantName) {
  co_await coLoadBase(&CardDeckManager::cardBasePokerTemplate, "Prefabs/Cards/CardBasePoker");
  co_await coLoadBase(&CardDeckManager::cardBasePokerSmallTemplate, "Prefabs/Cards/CardBasePokerSmall");
  // gameName and roomName stay untouched, so GetBundleForCurrentCardBack goes on naming the
  // tables' bundle while the poker skin is loaded.
  const std::string variant = ToLower(variantName), bundle = "_cardspoker/" + variant;
  co_await coLoadSkin(bundle, "front/CardRoyals", bundle, "back/" + variant + "_pokerback");
}

FrameTask CardDeckManager::coUpdateCardFront(std::string room) {
  // This fetches the back for the new room as well, though only the front is announced.
  co_await PreloadCardTemplates(gameName, room);
  if (currentCardFrontTemplate) BlackjackEventManager::OnUpdateCardFront(currentCardFrontTemplate);
}

FrameTask CardDeckManager::coUpdateCardBack(std::string game, std::string room) {
  co_await PreloadCardTemplates(game, room);
  const Ref<SceneObject> back = GetCardBackInstance();
  if (back) BlackjackEventManager::OnUpdateCardBack(back);
  // The back was made just for the event, so a listener can't keep this object itself.
  Destroy(back);
}

Task<Ref<SceneObject>> CardDeckManager::coLoadAndKeep(std::string bundle, std::string path) {
  const Ref<SceneObject> loaded =
      co_await AssetBundleManager::GetInstance()->GetTemplate(bundle, path, FETCH);
  if (!loaded) co_return nullptr;
  // Made at the first load and switched off before a copy is put below it.
  if (!shelf) {
    shelf = NewObject("CardTemplates", Object());
    shelf->SetActive(false);
  }
  const Ref<SceneObject> kept = Copy(loaded, {.parent = shelf});
  kept->name = loaded->name;
  co_return kept;
}

FrameTask CardDeckManager::coLoadBase(Ref<SceneObject> CardDeckManager::* base, std::string path) {
  if (this->*base) co_return;
  const Ref<SceneObject> loaded =
      co_await coLoadAndKeep(std::string(BlackJackConfig::BUNDLE_GAME_BLACKJACK_GENERIC), path);
  // Another preload may have filled the base during the wait; the exchange then destroys the
  // earlier copy instead of leaving it on the shelf.
  if (loaded) Destroy(std::exchange(this->*base, loaded));
}

FrameTask CardDeckManager::coLoadSkin(std::string frontBundle, std::string front, std::string backBundle,
                                      std::string back) {
  const Ref<SceneObject> royals = co_await coLoadAndKeep(frontBundle, front);
  if (royals) Destroy(std::exchange(currentCardFrontTemplate, royals));
  const auto texture =
      co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<Texture>(backBundle, back, FETCH);
  if (texture) currentCardBackTexture = texture;
}

Ref<SceneObject> CardDeckManager::NewCard(Ref<SceneObject> base, bool withRoyals) const {
  // A small poker card needs no front template. The back is demanded here although Complete adds
  // it later, so no card is begun that would lack one.
  if (!base || !currentCardBackTexture || (withRoyals && !currentCardFrontTemplate)) {
    KQLog::LogError("Called without preloading cards, returning null");
    return nullptr;
  }
  const Ref<SceneObject> card = Copy(base);
  card->Add<GameCardUpdater>();
  return card;
}

Ref<SceneObject> CardDeckManager::GetCardBackInstance() const {
  if (!currentCardBackTexture) {
    KQLog::LogError("Called without preloading Cards, returning null");
    return nullptr;
  }
  const Ref<Sprite> back = NewObject("Back")->Add<Sprite>();
  // The second argument grows with the picture, so that the back keeps a card's width: a texture
  // 270 wide gives 270 / 135 = 2.
  back->collection =
      CollectionOf(currentCardBackTexture, float(currentCardBackTexture->Width()) / CARD_WIDTH);
  back->sprite = currentCardBackTexture->name;
  return back->Object();
}

}  // namespace Velmora
