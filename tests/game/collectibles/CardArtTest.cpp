/*
 * Checks the art of cards and collectibles: skins per room and game, the change of a skin on a
 * living card, the pictures of the inventory, and the art of a jackpot level. Skins are first
 * loaded through the deck manager, and cards are then made from them. Several tests hold a
 * reference to an old object and expect it to turn null, which shows that a change replaces the
 * object rather than piling up a second one.
 */
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/collectibles/CardDeckManager.h"
#include "game/collectibles/CollectibleCardUtil.h"
#include "game/collectibles/CollectionDataController.h"
#include "game/events/BlackjackEventManager.h"
#include "game/framework/config/CommonConfig.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/ProgressiveArt.h"
#include "game/table/cards/BlackjackPlayingCard.h"
#include "tests/support/EmptyLobby.h"

namespace Velmora {
namespace {

using CardArtTest = GameTest;

TEST_F(CardArtTest, EveryRoomOfEveryGameHasASkinThatOutlastsItsBundles) {
  Start();
  const auto deck = CardDeckManager::GetInstance();
  // Asking for a card before any skin is loaded gives null and a logged error, not a crash.
  ExpectError("Called without preloading cards");
  EXPECT_FALSE(deck->GetCompletedCardInstance<BlackjackPlayingCard>());
  int place = 0;
  for (const DisplayItem& set : CollectionDataUtil::GetDisplayItems()) {
    // Takes one item for each room of a game, the first in its display order, since the skin
    // depends on the two names alone. That leaves the nine places counted at the end.
    if (set.displayOrder > 0) continue;
    Finish(deck->PreloadCardTemplates(set.gameName, set.roomName));
    // Both bundles go before a card is made, so a skin that still leaned on them would show up
    // here.
    for (const std::string& bundle :
         {deck->GetBundleForCardFront(set.roomName), deck->GetBundleForCurrentCardBack()}) {
      AssetBundleManager::GetInstance()->UnloadBundle(bundle);
    }
    Frames(3);
    for (const bool faceDown : {false, true}) {
      const auto card = deck->GetCompletedCardInstance<BlackjackPlayingCard>();
      ASSERT_TRUE(card);
      EXPECT_EQ(card->Back()->Get<Sprite>()->sprite, ToLower(set.roomName + "_" + set.gameName));
      // Walks through the court cards, 13 numbers to a suit with jack, queen and king at 11 to 13.
      // Place 4 gives 1 * 13 + 11 + 1 = 25, the queen of spades.
      card->ShowFace(place / 3 * 13 + 11 + place % 3);
      card->AttachToParent(nullptr, Vector3::One(), faceDown);
    }
    ++place;
  }
  EXPECT_EQ(place, 9);
}

TEST_F(CardArtTest, ACardKeepsItsFaceThroughEveryChangeOfSkin) {
  Start();
  const auto deck = CardDeckManager::GetInstance();
  Finish(deck->PreloadCardTemplates("SingleDeck", "Corvel"));
  const auto card = deck->GetCompletedCardInstance<BlackjackPlayingCard>();
  card->ShowFace(25);
  card->SortSpriteLayers(3);
  // Looks the queen up anew at each call, because every change of skin replaces the front and a
  // kept reference would be null.
  const auto queen = [&] { return card->Front()->Find<Sprite>("Royals/spades/queen"); };
  const int order = queen()->sortingOrder;
  for (const std::string room : {"tarnhold", "carnivelle"}) {
    const Ref<Sprite> before = queen();
    Finish(deck->coUpdateCardFront(room));
    Finish(deck->coUpdateCardBack("SingleDeck", room));
    EXPECT_FALSE(before);
    EXPECT_TRUE(queen()->IsActive());
    // The new front must take over the sorting order set by SortSpriteLayers, or the card would
    // change its place among its neighbours.
    EXPECT_EQ(queen()->sortingOrder, order);
    EXPECT_EQ(card->Back()->Get<Sprite>()->sprite, room + "_singledeck");
    EXPECT_LT(card->Back()->Forward().z, 0);
    // The new back must hang on the card; one left at the root of the scene would stay behind.
    EXPECT_FALSE(The<Scene>().Root("Back"));
  }
  const auto wholeFront = deck->GetCompletedCardInstance<BlackjackPlayingCard>();
  const Ref<SceneObject> skin = Copy(wholeFront->Object()->Find("Faces"), {.parent = NewObject("Skin")});
  skin->name = "Faces";
  // The same skin is announced twice, so the first change must leave it fit for use by the second.
  for (int swap = 0; swap < 2; ++swap) {
    const Ref<SceneObject> before = card->Front();
    BlackjackEventManager::OnUpdateCardFront(skin->Parent());
    EXPECT_FALSE(before);
    EXPECT_TRUE(queen()->IsActive());
  }
}

TEST_F(CardArtTest, EveryCollectibleOfTheInventoryHasItsPicture) {
  Start();
  EmptyLobby(*this);
  const auto show = [](Ref<SceneObject> card, int place) {
    card->SetLayerBelow(CommonConfig::LAYER_INDEX_DIALOG);
    // Ten cards to a row, 198 apart from -891 to 891, with rows 262 apart. Place 13 lies at x = 3
    // * 198 - 891 = -297 and y = 490 - 262 = 228.
    card->SetLocalPosition({float(place % 10) * 198 - 891, 490 - float(place / 10) * 262, -50});
    card->SetLocalScale(0.48f);
  };
  int place = 0;
  for (const DisplayItem& item : CollectionDataUtil::GetDisplayItems()) {
    const Ref<SceneObject> card = Finish(CollectibleCardUtil::coGetCollectibleCard({item, item.id}));
    ASSERT_TRUE(card) << item.id;
    EXPECT_TRUE(card->Get<Sprite>()->Shape() && card->Find<Sprite>("Item")->Shape()) << item.id;
    // Every item is checked above, but the picture has room for four rows: the whole of
    // SingleDeck, and of the other games one room for each half of the display order.
    if (item.gameName == "SingleDeck" || item.roomName == (item.displayOrder < 5 ? "alderwick" : "brennholt"))
      show(card, place++);
  }
  EXPECT_EQ(place, 40);
  Picture("collectibles");
}

TEST_F(CardArtTest, WhatThePlayerHasIsListedInTheInventorysOrder) {
  Start();
  // The item given first comes out last, as the order is that of the inventory. Entries that can't
  // be listed, such as the one without an id, are dropped without an error.
  const auto items = CollectionDataUtil::GetCollectionItems({{.id = "MobileBlackjackItem_115", .quantity = 2},
                                                             {.id = "mobileblackjackitem_111"},
                                                             {.id = "MobileBlackjackItem_110"},
                                                             {}});
  ASSERT_EQ(items.size(), 2);
  EXPECT_EQ(items[0].display.title, "Lucky Horseshoe");
  EXPECT_EQ(items[1].playerInfo.quantity, 2);
  EXPECT_EQ(CollectionDataUtil::GetCollectionItem("mobileblackjackitem_111")->playerInfo.quantity, 0);
  EXPECT_FALSE(CollectionDataUtil::GetCollectionItem("MobileBlackjackItem_999"));
}

TEST_F(CardArtTest, AJackpotGetsItsLevelsArtOnlyFromABundleOfTheManifest) {
  Start();
  const auto art =
      std::make_shared<ProgressiveGameData>(ProgressiveGameData{.JackpotLevelString = "../../main"});
  ExpectError("../../main");
  Finish(BlackjackProgressiveController::GetInstance()->LoadProgressiveData(art));
  EXPECT_FALSE(art->jackpotLevel);
  art->JackpotLevelString = "gold";
  Finish(BlackjackProgressiveController::GetInstance()->LoadProgressiveData(art));
  ASSERT_TRUE(art->jackpotLevel);
  EXPECT_TRUE(art->jackpotLevel->TTexBold && art->jackpotLevel->EdgeTexture);
}

}  // namespace
}  // namespace Velmora
