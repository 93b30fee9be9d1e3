/*
 * Lists for the class table the members of the art assets that jackpots and logos use. Each struct
 * names its own fields, and a struct that builds on another calls that one's Describe as well. A
 * member added to a struct has to be added here too, or the table does not learn of it.
 */
#include "game/progressive/ProgressiveArt.h"

#include "engine/draw/gpu/Picture.h"
#include "engine/scene/ClassTable.h"

namespace Velmora {

void ProgressiveLevelData::Describe(ClassTable& table) {
  using Data = ProgressiveLevelData;
  table.Fields<&Data::CardColor, &Data::BannerColor, &Data::JTex, &Data::ATex, &Data::CTex, &Data::KTex,
               &Data::PTex, &Data::OTex, &Data::TTex, &Data::JTexBold, &Data::ATexBold, &Data::CTexBold,
               &Data::KTexBold, &Data::PTexBold, &Data::OTexBold, &Data::TTexBold, &Data::JTexGamesMenu,
               &Data::JTexGamesMenuOffset, &Data::EdgeTexture, &Data::SubSymbolTop, &Data::SubSymbolBottom>();
}

void ProgressiveGameData::Describe(ClassTable& table) {
  using Data = ProgressiveGameData;
  // The level is listed beside its name; where it is already set, LoadProgressiveData loads
  // nothing.
  table.Fields<&Data::LogoTexture, &Data::LogoScale, &Data::LogoOffSet, &Data::colorTop, &Data::colorBottom,
               &Data::JackpotLevelString, &Data::jackpotLevel>();
}

void BlackjackGameLogoData::Describe(ClassTable& table) {
  using Data = BlackjackGameLogoData;
  table.Fields<&Data::foregroundTexture, &Data::foregroundPosition, &Data::foregroundScale,
               &Data::backgroundTexture, &Data::backgroundPosition, &Data::backgroundScale>();
}

void BlackjackRoomLogoData::Describe(ClassTable& table) {
  using Data = BlackjackRoomLogoData;
  // Brings in the six inherited fields; the list below has only those of the shadow.
  BlackjackGameLogoData::Describe(table);
  table.Fields<&Data::logoShadowTexture, &Data::logoShadowPosition, &Data::logoShadowScale>();
}

}  // namespace Velmora
