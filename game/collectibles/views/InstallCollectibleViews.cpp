/*
 * Puts the component classes of the collectible screens into the ClassList that the caller passes
 * in, with one Add for each class. The class is named as a template argument, so its declaration
 * has to come in through these includes.
 */
#include "engine/scene/ClassList.h"
#include "game/collectibles/views/CollectibleAccumulator.h"
#include "game/collectibles/views/CollectibleCards.h"
#include "game/collectibles/views/CollectibleHelpDialog.h"
#include "game/collectibles/views/CollectibleRecoveryDialog.h"
#include "game/collectibles/views/UnlockRoomDialog.h"
#include "game/collectibles/views/book/CollectableCardSlider.h"
#include "game/collectibles/views/book/CollectibleSlider.h"
#include "game/collectibles/views/book/CollectionContent.h"
#include "game/collectibles/views/book/CollectionDialog.h"
#include "game/collectibles/views/book/StampBook.h"

namespace Velmora {

void InstallCollectibleViews(ClassList& classes) {
  // The calls follow the alphabet, not inheritance or use: CollectibleSlider, for one, stands
  // before the CollectionContent that shows it.
  classes.Add<CardBackSelector>();
  classes.Add<CardBackSlider>();
  classes.Add<CardFrontSlider>();
  classes.Add<CollectableCardSlider>();
  classes.Add<CollectableTrayFunctionality>();
  classes.Add<CollectibleAccumulator>();
  classes.Add<CollectibleAwardCard>();
  classes.Add<CollectibleCard>();
  classes.Add<CollectibleHelpDialog>();
  classes.Add<CollectibleRecoveryDialog>();
  classes.Add<CollectibleSlider>();
  classes.Add<CollectionContent>();
  classes.Add<CollectionDialog>();
  classes.Add<CoverFlowSelector>();
  classes.Add<StampBookContent>();
  classes.Add<StampBookSection>();
  classes.Add<StampIcon>();
  classes.Add<UnlockRoomDialog>();
}

}  // namespace Velmora
