#pragma once
#include <string>

namespace Velmora {

/// The service that watches the quality of the ads shown. In this form nobody does.
class AdQuality {
 public:
  virtual ~AdQuality() = default;
  virtual void Initialize(const std::string& appKey) {}
  virtual void SetUserConsent(bool consents) {}
};

}  // namespace Velmora
