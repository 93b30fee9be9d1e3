/*
 * Fills in the won amount and, for a large celebration, opens its core in two steps. Building
 * hides the core and playing springs it to full size, so the caller has to build before it plays.
 */
#include "game/fx/celebrations/Celebration.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/framework/text/Util.h"
#include "game/fx/motion/Springs.h"

namespace Velmora {

void Celebration::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&Celebration::celebrationType, &Celebration::winMessageMesh, &Celebration::winAmountMesh>();
}

void Celebration::SetWinAmount(std::int64_t amount) {
  if (winAmountMesh) winAmountMesh->text = Util::formatNumber(amount);
}

void LargeCelebration::Describe(ClassTable& table) {
  Celebration::Describe(table);
  table.Fields<&LargeCelebration::scalingCore>();
}

FrameTask LargeCelebration::BuildCelebrationHelper() {
  // Zero scale is where the spring begins; without it the core would show at full size before the
  // play starts.
  if (scalingCore) scalingCore->SetLocalScale(0);
  co_await NextFrame();
}

FrameTask LargeCelebration::AnimateCelebration() {
  co_await NextFrame();
  // A spring that is there already is used again, so playing twice doesn't add a second one.
  if (scalingCore) scalingCore->GetOrAdd<SpringToScale>()->Spring(Vector3::One());
}

}  // namespace Velmora
