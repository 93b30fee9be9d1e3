/*
 * Adds the concrete views, dialogs and widgets of the rewards pages to the given ClassList.
 * RewardCardsView is not among them: it is abstract, so only the pages derived from it can be
 * created.
 */
#include "engine/scene/ClassList.h"
#include "game/rewards/RewardsView.h"
#include "game/rewards/RewardsWalletView.h"
#include "game/rewards/SortByPopsicle.h"
#include "game/rewards/dialogs/RewardEntryContent.h"
#include "game/rewards/dialogs/RewardNotices.h"
#include "game/rewards/dialogs/RewardPurchaseDialogShell.h"
#include "game/rewards/dialogs/ScrollableTextfield.h"
#include "game/rewards/dialogs/ViewPurchasedRewardDialog.h"

namespace Velmora {

void InstallRewards(ClassList& classes) {
  classes.Add<RewardEducationDialog>();
  classes.Add<RewardEntryContent>();
  classes.Add<RewardPurchaseDialogShell>();
  classes.Add<RewardsView>();
  classes.Add<RewardsWalletView>();
  classes.Add<ScrollableTextfield>();
  classes.Add<SortByPopsicle>();
  classes.Add<ViewPurchasedRewardDialog>();
}

}  // namespace Velmora
