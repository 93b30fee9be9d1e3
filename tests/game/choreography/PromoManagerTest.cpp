/*
 * Checks that one trigger location runs the popup, then the ad, then the responder, and that the
 * task given to the caller finishes, with or without listeners.
 */
#include "game/choreography/PromoManager.h"
#include "tests/game/choreography/ChoreographyTest.h"

namespace Velmora {
namespace {

using PromoManagerTest = ChoreographyTest;

TEST_F(PromoManagerTest, PopupsAdsAndRespondersTakeTheirTurnsAndWhoWaitsIsAlwaysReleased) {
  const Ref<PromoManager> promos = PromoManager::GetInstance();
  const TaskHandle nothing = promos->TriggerLocationForEvents("PostHand");
  Frames();
  EXPECT_TRUE(nothing.HasFinished());

  TaskHandle popup;
  promos->popups.AddListener(
      *actor, [&](const std::string&) { return popup = actor->StartTask(actor->coTell("popup", 100)); });
  promos->ads.AddListener(*actor,
                          [&](const std::string& at) { return actor->StartTask(actor->coTell(at, 2)); });
  choreography->AddTriggerLocationEventResponder({"PostHand"}, [this] { story("gift"); });
  const TaskHandle waited = promos->TriggerLocationForEvents(EventTriggerLocation::PostHand);
  EXPECT_EQ(Play(), "popup1 popup2");
  // The popup would last 100 frames. Stopping it from outside must count as its end, or the ad,
  // the responder and the waiting caller would hang on it.
  popup.Stop();
  EXPECT_EQ(Play(10), "popup- PostHand1 PostHand2 PostHand- gift");
  EXPECT_TRUE(waited.HasFinished());
}

}  // namespace
}  // namespace Velmora
