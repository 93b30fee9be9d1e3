/*
 * Hands the class table the fields of StripData, a plain struct without a base class whose own
 * description would have to come first.
 */
#include "game/journeys/StripData.h"

#include "engine/assets/Bundle.h"
#include "engine/draw/gpu/Picture.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {

void StripData::Describe(ClassTable& table) {
  table.Fields<&StripData::ServerId, &StripData::tmxFile, &StripData::stripSpriteCollection,
               &StripData::dotTemplate, &StripData::tileTemplate, &StripData::WelcomeDialogTitle,
               &StripData::leftRoundel, &StripData::leftRoundelDialog>();
}

}  // namespace Velmora
