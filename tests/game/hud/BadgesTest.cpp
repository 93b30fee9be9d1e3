/*
 * Places single badges from the template library in the scene and checks how they look after their
 * setters ran: the VIPFrame for its colour and size, the alert banner for its count and
 * visibility.
 */
#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/TemplateLibrary.h"
#include "game/lobby/MainMenuAlertBanner.h"
#include "game/player/VIPColors.h"
#include "game/player/VIPIcon.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

class BadgesTest : public GameTest {
 protected:
  static Ref<SceneObject> Put(std::string_view path, Vector3 position) {
    return Copy(The<TemplateLibrary>().Template(path), {.position = position});
  }
};

TEST_F(BadgesTest, AFrameTakesThePlayersColourAndGrowsUpFromItsPlaque) {
  Start({.level = 30});
  const Ref<VIPFrame> frame = Put("hud/VIPFrame", {0, -100, -200})->Get<VIPFrame>();
  const Vector3 plaque = frame->plaque->WorldPosition();
  // Two sizes in a row show that SetSize doesn't build on the one before. With 1.5 the frame's
  // centre rises from -100 to -35 while the plaque stays where it was.
  for (const float height : {3.f, 1.5f}) frame->SetSize(height);
  Frames();
  EXPECT_EQ(frame->plaque->WorldPosition(), plaque);
  EXPECT_EQ(frame->Object()->WorldPosition().y, -35);
  EXPECT_EQ(frame->highlight->scale.y, 1.5f);
  EXPECT_EQ(frame->Object()->Get<Sprite>()->color, VIPColors::GetPlayerLevelColor());
}

TEST_F(BadgesTest, AnAlertKeepsItsCountWhileItIsHidden) {
  Start();
  const auto banner = Put("hud/MainMenuAlertBanner", {0, 500, -200})->Get<MainMenuAlertBanner>();
  banner->SetVisible(false);
  // Setting a count must not bring a hidden banner back; the 12 is kept until it is shown.
  banner->SetAlertCount(12);
  EXPECT_FALSE(banner->IsVisible());
  banner->SetVisible(true);
  EXPECT_EQ(TextOf("MainMenuAlertBanner"), "12");
}

}  // namespace
}  // namespace Velmora
