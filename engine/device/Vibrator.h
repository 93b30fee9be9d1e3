#pragma once

namespace Velmora {

/// Shakes the device. A desktop can't.
class Vibrator {
 public:
  virtual ~Vibrator() = default;
  virtual void Vibrate() {}
};

}  // namespace Velmora
