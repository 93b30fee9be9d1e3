/*
 * Enters the classes of video poker, from its controllers and layouts to its cards and widgets, in
 * the list that the caller hands over.
 */
#include "engine/scene/ClassList.h"
#include "game/videopoker/VPGamePlayController.h"
#include "game/videopoker/VPSpeedController.h"
#include "game/videopoker/VPThemeController.h"
#include "game/videopoker/widgets/ChipSelector.h"
#include "game/videopoker/widgets/VPBettingWidget.h"
#include "game/videopoker/widgets/VPMultihandGridWidget.h"
#include "game/videopoker/widgets/VPPaytableWidget.h"
#include "game/videopoker/widgets/VPPaytableWidgetMulti.h"
#include "game/videopoker/widgets/VPWidgetLayout.h"
#include "game/videopoker/widgets/VPWinCountWidget.h"

namespace Velmora {

void InstallVideoPoker(ClassList& classes) {
  // The lines are in alphabetical order, upper and lower case taken as equal.
  classes.Add<ChipSelector>();
  classes.Add<MultiHandVPLayout>();
  classes.Add<PokerPlayingCard>();
  // A derived class has a line of its own, even where its Describe only passes the table on to its
  // base, as this one's does.
  classes.Add<PokerPlayingCardSmall>();
  classes.Add<SingleHandVPLayout>();
  classes.Add<VideoPokerSubView>();
  classes.Add<VPBettingWidget>();
  // The factory is a component as well, so it is listed like the things that can be seen.
  classes.Add<VPCardFactory>();
  classes.Add<VPGamePlayController>();
  classes.Add<VPHand>();
  classes.Add<VPMultihandGridWidget>();
  classes.Add<VPPaytableWidget>();
  classes.Add<VPPaytableWidgetMulti>();
  classes.Add<VPPaytableWidgetSingle>();
  classes.Add<VPPlayer>();
  classes.Add<VPSpeedController>();
  classes.Add<VPThemeController>();
  classes.Add<VPWinCountWidget>();
  classes.Add<WinPayCounter>();
}

}  // namespace Velmora
