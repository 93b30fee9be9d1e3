#pragma once
#include <string_view>

#include "game/framework/Manager.h"
#include "game/net/ApiController.h"
#include "game/net/ServerCall.h"

namespace Velmora {

struct Index;
struct StartUpInfo;

/// The game's one door to its server: one operation each for whatever the server can do. ServerCall.h tells
/// how they are called.
///
/// A new operation is a declaration here, in the section of its area, and a row in the source that the
/// section names:
///
///     ServerCall<DailyBonusPrize> Server::DailyBonus_Collect() const { return dailyBonus.Post({"collect"});
///     }
///
/// The answers' models are only declared here. ServerRow.h tells what can be said about a request besides its
/// path. A new area is one more ApiController below, with its line in the table in the source. Games that
/// share their operations have a controller of their own, and the rows here lead to it.
class RadezidarIdeDodAvazadIreror : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<RadezidarIdeDodAvazadIreror> GetInstance() {
    return Manager::GetInstance<RadezidarIdeDodAvazadIreror>();
  }

  /// Takes the areas' paths, at every connection. An index without any leaves them as they were.
  void InitializeDynamicEndpointControllers(const Index& index);

  /// Puts the session in order after a move at a table, or at a machine, has failed. Answers whether it is.
  Task<bool> RecoverForBlackjack();
  Task<bool> RecoverForSlotGameAction();

  // ---- Account: AccountOperations.cpp

  ServerCall<> AcceptTermsOfService() const;

 private:
  ApiController termsOfService;
};

using Server = RadezidarIdeDodAvazadIreror;

}  // namespace Velmora
