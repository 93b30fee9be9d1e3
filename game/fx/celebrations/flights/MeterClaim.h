#pragma once
#include <climits>
#include <functional>

#include "engine/scene/SceneObject.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

/// The meters of the heads-up display.
NAMED_ENUM(DooberHitTarget, Exp, Chip, Loyalty, None);

/// The meter's icon, at which all aims that flies there; none while there is no such meter.
Ref<SceneObject> MeterIcon(DooberHitTarget meter);

/// In the place of a claim's id: the meter is only to show the balance.
constexpr int NO_CLAIM = INT_MIN;

/// An amount that a meter waits for. The effect that carries it there settles it on arrival; should the
/// effect end before, or never begin, the claim is settled when it is let go. So a meter is paid exactly
/// once.
class MeterClaim {
 public:
  MeterClaim() = default;
  explicit MeterClaim(std::function<void()> settle) : settle(std::move(settle)) {}
  MeterClaim(MeterClaim&& other) noexcept : settle(std::exchange(other.settle, nullptr)) {}
  MeterClaim& operator=(MeterClaim other) noexcept {
    std::swap(settle, other.settle);
    return *this;
  }
  ~MeterClaim() { Settle(); }

  // For an id that the main view gave, or `NO_CLAIM`.
  static MeterClaim Chips(int claimId, bool playSound = false);
  static MeterClaim Loyalty(int claimId);
  static MeterClaim Experience(int claimId);
  /// A new claim of so much.
  static MeterClaim Add(DooberHitTarget meter, std::int64_t amount);

  void Settle();

 private:
  std::function<void()> settle;
};

}  // namespace Velmora
