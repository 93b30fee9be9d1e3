#pragma once
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "tests/game/table/TableTest.h"
#include "testserver/Player.h"

namespace Velmora {

/// For what pays besides play.
struct BonusTest : TableTest {
  static Newcomer WithBonuses() { return {.level = 3, .hasBonusesDue = true}; }

  /// Waits until nothing is on its way to the meters, and expects that they and the balances are the
  /// server's.
  void ExpectSettled(Decimal chips, Decimal loyalty = 0, Place place = Place::current()) {
    const testing::ScopedTrace trace(place.file_name(), int(place.line()), "settled here");
    const Ref<MainView> view = Find<MainView>();
    Until(
        [&] {
          return !view->chipsRollUp->IsThereClaimsToBeHandled() &&
                 !view->loyaltyRollUp->IsThereClaimsToBeHandled();
        },
        place);
    const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
    for (const Decimal& known :
         {server.Chips(), player->CreditsBalance(), view->chipsRollUp->DisplayedValue()})
      EXPECT_EQ(known, chips);
    server.WithPlayer([&](ServerSide::Player& kept) { EXPECT_EQ(kept.loyalty, loyalty); });
    for (const Decimal& known : {player->LoyaltyBalance(), view->loyaltyRollUp->DisplayedValue()})
      EXPECT_EQ(known, loyalty);
  }

  /// The network asks whether to try again, or to begin anew.
  void Retry() {
    ExpectError("SERVER RESPONSE FAILURE");
    ExpectError("Authenticated transaction");
    Tap("OKButton");
    UntilGone("InformationDialog");
  }

  /// The timer's points would come between a test and what it is about.
  void StopLoyaltyTimer() { Find("LoyaltyTimer")->SetActive(false); }
};

}  // namespace Velmora
