/*
 * Sends tokens from symbols to the meter of free spins. The controller loads a token and its burst
 * by the machine's name and puts a copy of the token before each symbol; the script on the copy
 * waits, flies, leaves the burst and destroys its object. Living tokens hold the panel through its
 * counter waitForSpin.
 */
#include "game/slots/freespins/FreeSpinDoobers.h"

#include "engine/motion/Tween.h"
#include "game/assets/AssetBundleManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/slots/betting/Popsicle.h"

namespace Velmora {
namespace {

constexpr float WAIT_SECONDS = 1.1f, FLIGHT_SECONDS = 0.2f;
constexpr Vector3 BEFORE_THE_SYMBOL{0, 0, -120}, BEFORE_THE_METER{0, 0, -10};

}  // namespace

void DooberFlyScript::InitParams(Vector3 destination, Ref<SceneObject> burstTemplate, Ref<Popsicle> panel) {
  currentPopsicle = panel;
  // One count for each token, given back in OnDestroy: with three in the air it is 3 higher. So
  // InitParams may be called just once on a token.
  if (panel) ++panel->waitForSpin;
  StartTask(coFly(destination, burstTemplate));
}

FrameTask DooberFlyScript::coFly(Vector3 destination, Ref<SceneObject> burstTemplate) {
  co_await GameSeconds(WAIT_SECONDS);
  // The token keeps its own depth on the way; the burst appears at the depth of the destination.
  co_await MoveToPosition({destination.XY(), Object()->WorldPosition().z});
  if (const Ref<SceneObject> burst = Copy(burstTemplate, {.position = destination}))
    burst->SetParent(Object()->Parent());
  Destroy(Object());
}

FrameTask DooberFlyScript::MoveToPosition(Vector3 landing) {
  co_await MoveWorldTo(Object(), landing, FLIGHT_SECONDS, Ease::Linear);
}

void DooberFlyScript::OnDestroy() {
  // Here and not at the end of coFly, so that a token cleared in mid-flight gives its count back
  // too.
  if (currentPopsicle) --currentPopsicle->waitForSpin;
  Component::OnDestroy();
}

FrameTask FreeSpinDooberController::CreateFreeSpinDooberEffect(Ref<SceneObject> meter,
                                                               std::vector<Ref<SceneObject>> symbols,
                                                               std::string gameName, Ref<Popsicle> panel) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  Ref<SceneObject> source, burst;
  if (gameName.empty()) {
    source = co_await bundles->GetTemplate("main", "prefabs/accumulator/DooberFsGeneric");
  } else {
    const std::string bundle = BlackJackConfig::GetBundleForGame(gameName),
                      folder = "prefabs/Slots/Accumulators/";
    burst = co_await bundles->GetTemplate(bundle, folder + "RoundelBurst" + gameName);
    // A named machine needs both: without the burst the token is not loaded and nothing flies. The
    // generic token has no burst.
    if (burst) source = co_await bundles->GetTemplate(bundle, folder + "DooberFs" + gameName);
  }
  for (const Ref<SceneObject>& symbol : symbols) {
    // Tested after the loading, during which a symbol or the meter may have gone.
    if (!source || !symbol || !meter) continue;
    const Ref<SceneObject> token =
        AddObjToClearList(Copy(source, {.position = symbol->WorldPosition() + BEFORE_THE_SYMBOL}));
    token->GetOrAdd<DooberFlyScript>()->InitParams(meter->WorldPosition() + BEFORE_THE_METER, burst, panel);
  }
}

}  // namespace Velmora
