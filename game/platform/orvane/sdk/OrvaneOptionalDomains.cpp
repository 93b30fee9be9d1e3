/*
 * Logs the operation under the stub's own class name, then answers false.
 */
#include "game/platform/orvane/sdk/OrvaneOptionalDomains.h"

#include "game/platform/orvane/sdk/OrvaneSDK.h"

namespace Velmora::Orvane {

bool OrvaneDomainStub::Refuse(const char* operation) const {
  OrvaneSDK::Log(className, operation);
  return false;
}

}  // namespace Velmora::Orvane
