/*
 * Turns amounts on their way to a meter into claims, each holding one call that has the meter pay
 * or refresh. `Add` registers a new amount with the main view and wraps the id it gets, while the
 * other makers wrap an id that exists already. An effect then keeps the claim until it arrives.
 */
#include "game/fx/celebrations/flights/MeterClaim.h"

#include "game/events/EventManager.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {

Ref<SceneObject> MeterIcon(DooberHitTarget meter) {
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  if (!view) return {};
  switch (meter) {
    case DooberHitTarget::Exp:
      return view->xpBezierTarget;
    case DooberHitTarget::Chip:
      return view->chipsBezierTarget;
    case DooberHitTarget::Loyalty:
      return view->loyaltyBezierTarget;
    default:
      return {};
  }
}

MeterClaim MeterClaim::Chips(int claimId, bool playSound) {
  if (claimId == NO_CLAIM) return MeterClaim([] { EventManager::OnUpdateChipDisplay(true, true); });
  return MeterClaim([=] { EventManager::OnClaimChips(claimId, playSound); });
}

MeterClaim MeterClaim::Loyalty(int claimId) {
  // Any negative id refreshes the display here, whereas chips and experience do so for `NO_CLAIM`
  // alone.
  if (claimId < 0) return MeterClaim([] { EventManager::OnUpdateLoyaltyDisplay(); });
  return MeterClaim([=] { EventManager::OnClaimLoyalty(claimId); });
}

MeterClaim MeterClaim::Experience(int claimId) {
  if (claimId == NO_CLAIM) return MeterClaim([] { EventManager::OnUpdateXPDisplay(); });
  return MeterClaim([=] { EventManager::OnClaimXp(claimId); });
}

MeterClaim MeterClaim::Add(DooberHitTarget meter, std::int64_t amount) {
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  // The claim returned is empty, and settling it does nothing.
  if (!view) return {};
  switch (meter) {
    case DooberHitTarget::Exp:
      return Experience(view->AddXpClaim(amount));
    case DooberHitTarget::Chip:
      return Chips(view->AddChipClaim(amount), true);
    case DooberHitTarget::Loyalty:
      return Loyalty(view->AddLoyaltyClaim(amount));
    default:
      return {};
  }
}

void MeterClaim::Settle() {
  // Emptied before the call, so a second `Settle`, the destructor or a call that leads back here
  // finds nothing left to pay.
  if (const auto call = std::exchange(settle, nullptr)) call();
}

}  // namespace Velmora
