/*
 * Checks how sprites are made from loose textures and how placeholders in a template turn into
 * real sprites, colliders and texts. The placeholder tests load the shipped references first, then
 * either copy the page with its placeholders resolved or resolve them in place, one collection at
 * a time. The remaining tests cover a sleeper that switches off its neighbours and a loader that
 * copies a template when its object becomes active.
 */
#include <gmock/gmock.h>

#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/assets/DynamicSpriteManager.h"
#include "game/assets/SpritePlaceholders.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

using DynamicSpriteManagerTest = TestWorld;

TEST_F(DynamicSpriteManagerTest, ASpriteShowsItsTextureAroundItsMiddle) {
  const auto texture = std::make_shared<Texture>();
  texture->name = "logo";
  // Four bytes for each pixel, so the buffer matches the 64 by 32 that the picture claims.
  texture->picture = {64, 32, std::vector<std::uint8_t>(64 * 32 * 4)};
  const Ref<SceneObject> parent = NewObject("Table");
  parent->layer = 9;
  const Ref<Sprite> sprite = DynamicSpriteManager::CreateSpriteFromTexture(
      texture, {.name = "RoomLogo", .parent = parent, .position = {1, 2, 3}});
  ASSERT_TRUE(sprite && sprite->Shape());
  EXPECT_EQ(sprite->Object()->Path(), "/Table/RoomLogo");
  EXPECT_EQ(sprite->Object()->layer, 9);
  EXPECT_EQ(sprite->Size(), Vector2(64, 32));
  // Without an anchor the position is the sprite's middle, so the bounds are centred exactly on
  // it.
  EXPECT_EQ(sprite->WorldBounds().center, Vector3(1, 2, 3));

  const Ref<Sprite> corner = DynamicSpriteManager::CreateSpriteFromTexture(
      texture, {.region = Rect{0, 0, 16, 8}, .anchor = Vector2{0, 0}});
  // With the anchor at 0, 0 the sprite extends from the origin, which puts the centre at half of
  // the region's 16 by 8. The size comes from the region, not from the whole texture.
  EXPECT_EQ(corner->WorldBounds().center, Vector3(8, 4, 0));
  EXPECT_FALSE(DynamicSpriteManager::CreateSpriteFromTexture(nullptr));
  DynamicSpriteManager::DestroySprite(sprite);
  // Holds without a frame passing: the sprite's object has left its parent as soon as
  // DestroySprite returns.
  EXPECT_EQ(parent->ChildCount(), 0);
}

struct SpritePlaceholdersTest : TestWorld {
  const Ref<SceneObject> page = NewObject("Page");

  // Loading is a task and needs a component to run on, so a sleeper is added to the page for it.
  // The result is read after one second, by which time loading has to be finished.
  std::shared_ptr<SpriteDataReferences> BuiltInReferences() {
    OpenShippedContent();
    const auto loading =
        page->Add<PlaceholderSleeper>()->StartTask(SpriteCollectionRefUtil::LoadLocalPlaceholders());
    Seconds(1);
    return loading.Value();
  }
};

TEST_F(SpritePlaceholdersTest, PlaceholdersGetTheLooksThatTheReferencesKnow) {
  const auto references = BuiltInReferences();
  ASSERT_TRUE(references);
  EXPECT_EQ(references->SpriteCollectionRefs.size(), 4);
  EXPECT_EQ(references->FontDataRefs.size(), 4);

  const Ref<SceneObject> hidden = NewObject("Hidden", page);
  // Placeholders on inactive objects must be replaced as well, though nothing on them has woken
  // yet.
  hidden->SetActive(false);
  const auto box = hidden->Add<Sprite2DSlicedSpritePlaceholder>();
  box->SpriteCollectionName = "ui";
  box->SpriteName = "panel";
  box->dimensions = {500, 300};
  box->CreateBoxCollider = true;
  const auto unknown = NewObject("Unknown", page)->Add<Sprite2DSpritePlaceholder>();
  // An unknown collection is passed over silently, while a wrong name in a known one is logged.
  // The log below therefore holds one line, the one for "pannel".
  unknown->SpriteCollectionName = "elsewhere";
  const auto misspelt = NewObject("Misspelt", page)->Add<Sprite2DSpritePlaceholder>();
  misspelt->SpriteCollectionName = "ui";
  misspelt->SpriteName = "pannel";
  const auto title = NewObject("Title", page)->Add<Sprite2DTextMeshPlaceholder>();
  title->FontName = "Title-Defaultdata";
  title->text = "Rules";

  // The results are looked for in the copy.
  const Ref<SceneObject> copy = SpriteCollectionRefUtil::InstantiateWithPlaceholders(page, references);
  const Ref<Sprite> sprite = copy->Find<Sprite>("Hidden");
  ASSERT_TRUE(sprite && sprite->Shape());
  EXPECT_EQ(sprite->Size(), Vector2(500, 300));
  EXPECT_EQ(copy->Find<BoxCollider>("Hidden")->size.x, 500);
  EXPECT_FALSE(copy->Find<Sprite>("Unknown") || copy->Find<Sprite>("Misspelt"));
  ASSERT_TRUE(copy->Find<RichText>("Title"));
  EXPECT_EQ(copy->Find<RichText>("Title")->look, Look::Title);
  EXPECT_THAT(log, testing::ElementsAre(HasSubstr("Sprite Name not found in Collection!")));
}

TEST_F(SpritePlaceholdersTest, PlainPlaceholdersAreReplacedByOneCollection) {
  const auto placeholder = page->Add<Sprite2DBaseSpritePlaceholder>();
  placeholder->SpriteCollectionName = "icons";
  placeholder->SpriteName = "chip";
  const auto references = BuiltInReferences();
  // The page is offered to each of the four collections in turn. Only "icons" may act on it, so
  // one sprite results, and the other three must not complain about a name that isn't theirs.
  for (const auto& reference : references->SpriteCollectionRefs)
    SpriteCollectionRefUtil::InitializePlaceholders(reference, page);
  EXPECT_EQ(page->All<Sprite>().size(), 1);
  EXPECT_FALSE(page->Get<Sprite2DBaseSpritePlaceholder>());
  EXPECT_THAT(log, IsEmpty());
}

TEST_F(SpritePlaceholdersTest, ASleeperKeepsItsNeighboursOffUntilTheyAreWanted) {
  const Ref<Sprite> sprite = page->Add<Sprite>();
  const auto sleeper = page->Add<PlaceholderSleeper>();
  sleeper->Init();
  // Init spares the sleeper itself, which has to stay enabled while its neighbours are off.
  EXPECT_FALSE(sprite->IsEnabled());
  EXPECT_TRUE(sleeper->IsEnabled());
  sleeper->Apply();
  EXPECT_TRUE(sprite->IsEnabled());
}

TEST_F(SpritePlaceholdersTest, ANestedTemplateIsCopiedWhenItsLoaderWakes) {
  const Ref<SceneObject> holder = NewObject("Holder", page);
  // The loader copies when it wakes, so its object stays inactive until the fields are set. Once
  // it is activated the copy exists at once, without a frame.
  holder->SetActive(false);
  const auto loader = holder->Add<NestedTemplateLoader>();
  loader->TemplateToLoad = NewObject("Card");
  loader->StartPosition = {5, 6, 7};
  loader->ClonedSceneObjectName = "FirstCard";
  loader->StartActive = false;
  holder->SetActive(true);
  const Ref<SceneObject> card = holder->Find("FirstCard");
  ASSERT_TRUE(card);
  EXPECT_EQ(card, loader->InstantiatedObject);
  EXPECT_EQ(card->LocalPosition(), Vector3(5, 6, 7));
  EXPECT_FALSE(card->IsActive());
}

}  // namespace
}  // namespace Velmora
