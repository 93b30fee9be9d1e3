/*
 * Adds the rating dialog and the rating manager to the class list.
 */
#include "engine/scene/ClassList.h"
#include "game/rating/AppRatingDialog.h"
#include "game/rating/RatingManager.h"

namespace Velmora {

void InstallRating(ClassList& classes) {
  classes.Add<AppRatingDialog>();
  classes.Add<RatingManager>();
}

}  // namespace Velmora
