/*
 * Tests the cameras, fades, object helpers and screen geometry on the game's shipped first scene.
 * The fixture sizes the screen, opens the shipped content, loads the scene and fetches the camera
 * manager; the tests then add their own objects and compare positions, orders or callbacks. Both
 * test suites are aliases of this one fixture. Its destructor demands an empty log, so a test that
 * provokes messages has to check and clear them itself. Many of the numbers follow from a view
 * 1536 units high shown on 1280 by 720 pixels.
 */
#include <gmock/gmock.h>

#include "engine/draw/gpu/Gpu.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/input/BoxCollider.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/framework/config/CommonConfig.h"
#include "game/framework/scene/CameraManager.h"
#include "game/framework/scene/SceneObjectUtils.h"
#include "game/views/ScreenUtils.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

using Utils = SceneObjectUtils;

/// The game's own first scene.
struct FirstScene : TestWorld {
  Ref<CameraManager> cameras;
  int callbacks = 0;
  // Copies of this function all raise the same counter through this, so a test can see how many
  // fades have called back, but not which.
  std::function<void()> count = [this] { ++callbacks; };

  FirstScene() {
    // The expected pixels and widths below hold for this 16:9 size only.
    world.The<Gpu>().Resize(1280, 720);
    // Has to come before the scene is loaded, as the scene's template is part of this content.
    OpenShippedContent();
    world.The<Scene>().Load(world.The<TemplateLibrary>().Template("scenes/first"));
    cameras = CameraManager::GetInstance();
  }
  ~FirstScene() override { EXPECT_THAT(log, testing::IsEmpty()); }

  // The cover is looked up as the first child of the active camera's object and is empty while
  // there is none. Some camera must be active.
  Ref<Sprite> FadeSprite() {
    const Ref<SceneObject> shown = cameras->ActiveCamera()->Object()->Child(0);
    return shown ? shown->Get<Sprite>() : Ref<Sprite>();
  }
  /// A white square of 100 units.
  static Ref<Sprite> NewSquare(std::string_view name, Ref<SceneObject> parent, Vector3 position = {}) {
    const Ref<SceneObject> object = NewObject(name, parent);
    object->SetLocalPosition(position);
    const Ref<Sprite> sprite = object->Add<Sprite>();
    sprite->collection = The<TemplateLibrary>().Asset<SpriteCollection>("art/ui");
    sprite->sprite = "white";
    // Together with size this makes the square 100 by 100 units, which the expected bounds rely
    // on.
    sprite->kind = SpriteLayout::Kind::Sliced;
    sprite->size = {100, 100};
    return sprite;
  }
};

using CameraManagerTest = FirstScene;
using SceneObjectUtilsTest = FirstScene;

TEST_F(CameraManagerTest, TheFirstSceneHasACameraForEachLayer) {
  EXPECT_EQ(cameras->ActiveCamera(), cameras->mainCamera);
  EXPECT_FALSE(cameras->stripCamera->IsActive());
  EXPECT_FALSE(cameras->uiDialogCamera->IsActive());
  // These two start switched off, yet the table expects them to be found for their layers.
  cameras->stripCamera->Object()->SetActive(true);
  cameras->uiDialogCamera->Object()->SetActive(true);

  const std::pair<int, Ref<Camera>> cases[] = {
      {CommonConfig::LAYER_INDEX_DEFAULT, cameras->mainCamera},
      {CommonConfig::LAYER_INDEX_TRANSPARENT, {}},
      {CommonConfig::LAYER_INDEX_MAIN, cameras->mainCamera},
      {CommonConfig::LAYER_INDEX_SUBVIEW, cameras->subViewCamera},
      {CommonConfig::LAYER_INDEX_SLIDER, cameras->mainCamera},
      {CommonConfig::LAYER_INDEX_DIALOG, cameras->dialogCamera},
      {CommonConfig::LAYER_INDEX_TOPUI, cameras->dialogCamera},
      {CommonConfig::LAYER_INDEX_REELS_BG, cameras->backgroundCamera},
      {CommonConfig::LAYER_INDEX_STRIP, cameras->stripCamera},
      {25, cameras->uiDialogCamera},
  };
  std::uint32_t drawn = 0;
  for (const auto& [layer, camera] : cases) EXPECT_EQ(CameraOfLayer(layer), camera) << layer;
  for (const auto& camera : {cameras->mainCamera, cameras->subViewCamera, cameras->dialogCamera,
                             cameras->uiDialogCamera, cameras->backgroundCamera, cameras->stripCamera}) {
    // Each layer is one bit of the mask. A bit already collected from an earlier camera would mean
    // that two cameras draw the same layer.
    EXPECT_EQ(drawn & camera->cullingMask, 0u) << "Drawn twice";
    drawn |= camera->cullingMask;
  }
}

TEST_F(CameraManagerTest, AFadeCoversTheScreenUntilItIsCleared) {
  cameras->Fade("black", 0.5f, false, count);
  Seconds(0.25);
  // Halfway through, the cover is about half opaque; the tolerance accepts 0.3 to 0.6.
  EXPECT_NEAR(FadeSprite()->color.a, 0.45, 0.15);
  EXPECT_EQ(FadeSprite()->WorldBounds().size.y, 1536);
  // As high as the view and 16:9 wide, which is about 2730.67 units.
  EXPECT_NEAR(FadeSprite()->WorldBounds().size.x, 1536 * 16 / 9.0, 0.01);
  EXPECT_EQ(callbacks, 0);
  Seconds(0.6);
  EXPECT_EQ(callbacks, 1);
  // The fade has ended and called back, but the cover stays, and that still counts as fading.
  EXPECT_TRUE(cameras->IsFading());

  // With no duration the callback runs inside the call, before any frame.
  cameras->FadeToClear(0, true, count);
  EXPECT_EQ(callbacks, 2);
  EXPECT_FALSE(cameras->IsFading());
  cameras->FadeToClear(1, true, count);
  EXPECT_EQ(callbacks, 3) << "There is nothing to wait for";
}

TEST_F(CameraManagerTest, ANewFadeTakesThePlaceOfTheOldOne) {
  cameras->Fade("black", 0.5f, true, count);
  // Without a duration the new fade is black at once, though the first had 0.5 seconds to go.
  cameras->Fade("black", 0, false, count);
  EXPECT_EQ(FadeSprite()->color, Color::Black());
  EXPECT_EQ(callbacks, 1);
  cameras->FadeToClear(0.5f, true, count);
  Frames(3);
  EXPECT_EQ(callbacks, 2) << "The first one is told, too";
  EXPECT_TRUE(cameras->IsFading());
  Seconds(0.9);
  // Three calls and three callbacks: a fade that is replaced still calls back, and none does so
  // twice.
  EXPECT_EQ(callbacks, 3);
  EXPECT_FALSE(cameras->IsFading());
}

// Callers may wait for the callback to go on, so it has to come even if nothing can be shown. As
// the fixture wants an empty log, neither failure may write a message.
TEST_F(CameraManagerTest, WhatCannotFadeCallsBackAllTheSame) {
  cameras->Fade("no such colour", 1, true, count);
  EXPECT_EQ(callbacks, 1);

  cameras->mainCamera->Object()->SetActive(false);
  // With the main camera off, the sub-view camera takes over; with both off there is none, and
  // Fade() has nothing to cover.
  EXPECT_EQ(cameras->ActiveCamera(), cameras->subViewCamera);
  EXPECT_FALSE(cameras->IsMainCameraActive());
  cameras->subViewCamera->Object()->SetActive(false);
  EXPECT_FALSE(cameras->ActiveCamera());
  cameras->Fade("black", 1, true, count);
  EXPECT_EQ(callbacks, 2);
  EXPECT_FALSE(cameras->IsFading());
  cameras->SwitchToMainCamera();
  EXPECT_TRUE(cameras->IsMainCameraActive());
}

TEST_F(SceneObjectUtilsTest, PlaceholdersStandForWhatTheyAreNamedAfter) {
  const Ref<SceneObject> panel = NewObject("Panel"), body = NewObject("Body", panel);
  const Ref<SceneObject> placeholder = NewObject("NP-Title", body);
  // Only "NP-Title" exists so far. It is found by the bare name "Title" from its parent, but not
  // through a path.
  EXPECT_FALSE(Utils::GetChildSceneObjectByName(panel, "Body/Title"));
  EXPECT_EQ(Utils::GetChildSceneObjectByName(body, "Title"), placeholder);
  const Ref<SceneObject> title = NewObject("Title", body);
  // The real object wins over the placeholder, although it was added later.
  EXPECT_EQ(Utils::GetChildSceneObjectByName(body, "Title"), title);

  EXPECT_EQ(Utils::GetObjectInHierarchy(panel, "Body/Title"), title);
  // The object is there and merely lacks a Sprite, which isn't logged: the first message expected
  // below is already the one about "Foot".
  EXPECT_FALSE(Utils::GetComponentInHierarchy<Sprite>(panel, "Body/Title"));
  EXPECT_FALSE(Utils::GetComponentInHierarchy<Sprite>(panel, "Foot"));
  EXPECT_FALSE(Utils::GetChildComponent<Sprite>(panel, "Body"));
  // An empty parent is refused with a message, and the title stays where it was.
  Utils::AddExistingObjectAndPosition(title, {});
  EXPECT_EQ(title->Parent(), body);
  using testing::HasSubstr;
  EXPECT_THAT(log, testing::ElementsAre(HasSubstr("/Panel couldn't find component at name: Foot"),
                                        HasSubstr("Sprite from object: "),
                                        HasSubstr("Sprite] from child at path[Body]"),
                                        HasSubstr("gameObject[Title] to null parent!")));
  log.clear();

  Utils::SetActiveRecursively(panel, false);
  // Switching the panel back on isn't enough, since each object below it was switched off itself.
  panel->SetActive(true);
  EXPECT_FALSE(title->IsActive());
}

// The card's own position and scale mustn't count. The picture covers x from 50 to 150 and the
// glow from -350 to -250, together -350 to 150: centre -100, width 500. The switched-off square at
// y = 900 and the empty caption add nothing.
TEST_F(SceneObjectUtilsTest, BoundsAreMeasuredInTheObjectsOwnSpace) {
  const Ref<SceneObject> outer = NewObject("Outer"), card = NewObject("Card", outer);
  outer->SetLocalScale(0.5f);
  card->SetLocalScale(2);
  card->SetLocalPosition({40, 0, 5});
  NewSquare("Picture", card, {100, 0});
  NewSquare("NP-Glow", NewObject("Frame", card), {-300, 0});
  NewSquare("Hidden", card, {0, 900})->Object()->SetActive(false);
  NewObject("Caption", card)->Add<RichText>();

  EXPECT_EQ(Utils::GetSceneObjectBounds(card), (Bounds{{-100, 0, 0}, {500, 100, 0}}));
  // Leaving out "Frame" also leaves out the glow below it, so only the picture remains.
  EXPECT_EQ(Utils::GetSceneObjectBounds(card, {"Frame"}), (Bounds{{100, 0, 0}, {100, 100, 0}}));
  Utils::AddBoxCollider(card);
  EXPECT_EQ(card->Get<BoxCollider>()->size, Vector3(500, 100, 0));

  EXPECT_EQ(Utils::GetSceneObjectBounds(NewObject("Empty")), Bounds());
  // An object with nothing to measure gives empty bounds and one message, which is cleared for the
  // fixture's final check.
  EXPECT_EQ(log.size(), 1u);
  log.clear();
}

TEST_F(SceneObjectUtilsTest, AGroupsSizeReachesToItsOwnPlace) {
  const Ref<SceneObject> group = NewObject("Group"),
                         picture = NewSquare("Picture", group, {150, 0})->Object();
  picture->SetLocalScale({2, 2, 1});
  EXPECT_EQ(Utils::GetBoundSize(picture), Vector2(200, 200));
  // The picture, doubled to 200 units, reaches from x = 50 to 250. The group's own place at 0 is
  // included, hence 250 and not 200.
  EXPECT_EQ(Utils::GetBoundSize(group), Vector2(250, 200));
  Utils::ResetSceneObject(picture);
  // After the reset the picture is 100 units wide again and centred on the group, so the group's
  // place adds nothing.
  EXPECT_EQ(Utils::GetBoundSize(group), Vector2(100, 100));
}

TEST_F(SceneObjectUtilsTest, ObjectsAreVisibleWhileTheyTouchTheScreen) {
  const Ref<SceneObject> card = NewSquare("Card", {})->Object();
  const Rect rect = Utils::GetScreenRenderRect(card);
  // One unit is 720 / 1536 = 0.46875 pixels, so the left edge is 50 units or 23.44 pixels from the
  // middle: 616.56.
  EXPECT_NEAR(rect.x, 640 - 50 * 720 / 1536.0, 0.01);
  EXPECT_NEAR(rect.y, 360 - 50 * 720 / 1536.0, 0.01);
  EXPECT_NEAR(rect.width, 100 * 720 / 1536.0, 0.01);

  // Half the view is 1365.33 units wide and 768 high. With 50 units for half the card, it leaves
  // the screen beyond 1415.33 sideways and 818 upwards.
  const std::pair<Vector2, bool> cases[] = {
      {{1400, 0}, true}, {{1430, 0}, false}, {{-1430, 0}, false},
      {{0, 800}, true},  {{0, 830}, false},  {{0, -830}, false},
  };
  for (const auto& [position, visible] : cases) {
    card->SetLocalPosition(position);
    EXPECT_EQ(Utils::IsVisible(card), visible) << position.x << ", " << position.y;
  }
}

TEST_F(SceneObjectUtilsTest, WhatIsNearerGetsAHigherSortingOrder) {
  const Ref<SceneObject> card = NewObject("Card");
  std::vector<Ref<Sprite>> sprites;
  for (const float depth : {3.f, 5.f, 1.f, 5.f}) sprites.push_back(NewSquare("Layer", card, {0, 0, depth}));
  Utils::TransformZLayerExpensive(card);
  std::vector<int> orders;
  for (const Ref<Sprite>& sprite : sprites) orders.push_back(sprite->sortingOrder);
  // The farthest, at depth 5, get 0 and share it; depth 3 gets 1 and depth 1 gets 2.
  EXPECT_EQ(orders, (std::vector{1, 0, 2, 0}));
}

TEST_F(SceneObjectUtilsTest, SpritesAreSortedLayerByLayer) {
  const Ref<SceneObject> card = NewObject("Card");
  const Ref<Sprite> far = NewSquare("Far", card, {0, 0, 5}), near = NewSquare("Near", card, {0, 0, -5});
  const Ref<Sprite> onFar = NewSquare("Mark", far->Object()), onNear = NewSquare("Mark", near->Object());
  const Ref<Sprite> hidden = NewSquare("Mark", NewObject("No sprite", card));
  Utils::TransformZLayerSort(card, 10);
  EXPECT_EQ((std::vector{far->sortingOrder, near->sortingOrder}), (std::vector{11, 11}));
  EXPECT_EQ((std::vector{onFar->sortingOrder, onNear->sortingOrder}), (std::vector{12, 10}));
  // Its parent has no sprite, and the sorting doesn't go on below such an object.
  EXPECT_EQ(hidden->sortingOrder, 0);
}

TEST_F(SceneObjectUtilsTest, TheInterfaceFollowsWhatAnotherCameraSees) {
  const Ref<Camera> table = NewObject("TableCamera")->Add<Camera>();
  // In perspective the place on the screen depends on the depth too, so copying x and y to the
  // button wouldn't do.
  table->orthographic = false;
  table->Object()->SetLocalPosition({500, 0, -1000});
  const Ref<SceneObject> button = NewObject("Button");
  const Vector3 seat(700, 100, 300);
  CameraPositionUtility::PositionUIAtPosition(table, button, seat, {0, 0, 50});
  EXPECT_EQ(button->WorldPosition().z, -150);
  const Vector3 there = table->WorldToScreen(seat),
                here = cameras->mainCamera->WorldToScreen(button->WorldPosition());
  // Only x and y are compared, because the two cameras see their objects at different distances.
  EXPECT_NEAR(here.x, there.x, 0.01);
  EXPECT_NEAR(here.y, there.y, 0.01);
}

TEST_F(SceneObjectUtilsTest, AShaderChangesOnlyForThoseWhoAreGivenIt) {
  const Ref<SceneObject> top = NewObject("Top");
  const auto below = NewObject("Below", NewObject("Between", top))->Add<Sprite>();
  const auto other = NewObject("Other")->Add<Sprite>();
  // Both sprites share one material object on purpose: the change must reach the one below "Top"
  // without writing into what they share.
  below->material = other->material = std::make_shared<Material>();
  Utils::setShaderRecursivly(top, "Custom/Additive");
  EXPECT_TRUE(below->material->IsAdditive());
  EXPECT_FALSE(other->material->IsAdditive());
}

TEST_F(SceneObjectUtilsTest, APlaceOnTheReelsIsSpreadSidewaysForTheMainCamera) {
  cameras->subViewCamera->Object()->SetWorldPosition({100, 50, -400});
  const Vector3 place = ScreenUtils::SubviewPositionToMainPosition({122, 60, -395});
  // Relative to the sub-view camera the place is (22, 10, 5). Only x is spread, from 22 to 37; y
  // and z stay.
  EXPECT_LT((place - Vector3(37, 10, 5)).Length(), 0.001f);
}

}  // namespace
}  // namespace Velmora
