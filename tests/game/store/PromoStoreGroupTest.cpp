/*
 * Builds a small store dialog out of bare scene objects and sends a promotion through it both
 * ways. apply carries colours and effects from the group into the scene, and build reads them back
 * from the scene into another group.
 */
#include "engine/draw/sprites/Sprite.h"
#include "game/fx/meshes/GradientController.h"
#include "game/store/PromoStoreGroup.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

class PromoStoreGroupTest : public TestWorld {
 protected:
  // BETWEEN is the mean of RED and BLUE in its colours, (1 + 0) / 2 for red and for blue, but its
  // alpha is 1 and not the mean of 0.75.
  static constexpr Color RED{1, 0, 0, 1}, BLUE{0, 0, 1, 0.5f}, BETWEEN{0.5f, 0, 0.5f, 1};
  static Ref<Sprite> Part(std::string_view name, Ref<SceneObject> parent) {
    return NewObject(name, parent)->Add<Sprite>();
  }

  // Members are built in the order they are declared, so dialog and body must stay above the parts
  // that hang on them.
  Ref<SceneObject> dialog = NewObject("StoreDialog(Clone)"), body = NewObject("Body", dialog);
  Ref<GradientController> top = Part("NP-backgroundTop", body)->Object()->Add<GradientController>();
  Ref<GradientController> bottom = Part("NP-backgroundBottom", dialog)->Object()->Add<GradientController>();
  Ref<SceneObject> placement = NewObject("StoreEffectPlacement", body);
  Ref<Sprite> Row(std::string_view container) {
    return Part("Body", NewObject(container, NewObject("StoreItem(Clone)", body)));
  }
};

TEST_F(PromoStoreGroupTest, APromotionPaintsWhatItFindsAndCanBeTakenBackFromTheDialog) {
  const Ref<Sprite> first = Row("BasicContainer(Clone)"), popular = Row("MostPopularContainer(Clone)"),
                    last = Row("BasicContainer(Clone)");
  const Ref<SceneObject> ownEffect = NewObject("Stars", placement), snow = NewObject("Snow");
  // The inner two background colours are left out, and the gradient has to fill them with BETWEEN.
  // The second effect is empty and must add no child, hence the count of 1 below.
  const PromoStoreGroup sale{.Effects = {{snow, {1, 2, 3}}, {}},
                             .Gradiant = true,
                             .TopStartBackgroundColor = RED,
                             .BottomEndBackgroundColor = BLUE,
                             .ContinerBaseColor = RED,
                             .MostPopularBaseColor = BLUE};
  sale.apply(dialog);
  Frames();
  EXPECT_EQ(std::tuple(top->startColor, top->endColor, bottom->startColor, bottom->endColor),
            std::tuple(RED, BETWEEN, BETWEEN, BLUE));
  EXPECT_EQ(std::tuple(first->color, popular->color, last->color), std::tuple(RED, BLUE, RED));
  EXPECT_FALSE(ownEffect);
  ASSERT_EQ(placement->ChildCount(), 1u);

  // Moved from 1 to 7, so that build can pass only by reading the scene: the sale's own data still
  // says 1.
  placement->Child(0)->SetLocalX(7);
  PromoStoreGroup taken{.Effects = sale.Effects, .Gradiant = true};
  taken.build(body);
  EXPECT_FALSE(taken.Gradiant);
  EXPECT_EQ(std::tuple(taken.TopEndBackgroundColor, taken.MostPopularBaseColor), std::tuple(BETWEEN, BLUE));
  ASSERT_EQ(taken.Effects.size(), 1u);
  EXPECT_TRUE(taken.Effects[0].Effect == snow && taken.Effects[0].Position == Vector3(7, 2, 3));
}

}  // namespace
}  // namespace Velmora
