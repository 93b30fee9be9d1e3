#pragma once
#include <string>

namespace Velmora {

/// In whose name rewards are bought. The device keeps them from the first purchase until the player logs out,
/// in its protected store.
struct BuyerDetails {
  std::string firstName, lastName, email;

  static BuyerDetails Stored();
  static void Clear();
  void Store() const;
  bool IsComplete() const { return !firstName.empty() && !lastName.empty() && !email.empty(); }
};

}  // namespace Velmora
