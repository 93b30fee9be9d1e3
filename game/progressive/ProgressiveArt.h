#pragma once
#include <memory>
#include <string>

#include "engine/value/Color.h"
#include "engine/value/geometry/Vector.h"

namespace Velmora {

class ClassTable;
class Texture;

// Data assets with the looks of jackpots and the logos of games and rooms.

/// What the jackpots of one rank share: "progressiveleveldata".
struct ProgressiveLevelData {
  Color CardColor, BannerColor;
  /// The plain letters are the celebration's, the bold ones the meter's.
  std::shared_ptr<Texture> JTex, ATex, CTex, KTex, PTex, OTex, TTex;
  std::shared_ptr<Texture> JTexBold, ATexBold, CTexBold, KTexBold, PTexBold, OTexBold, TTexBold;
  std::shared_ptr<Texture> JTexGamesMenu;
  Vector3 JTexGamesMenuOffset;
  /// The ends of meter and banner.
  std::shared_ptr<Texture> EdgeTexture;
  std::shared_ptr<Texture> SubSymbolTop, SubSymbolBottom;

  static void Describe(ClassTable& table);
};

/// Of one jackpot: "progressivegamedata".
struct ProgressiveGameData {
  std::shared_ptr<Texture> LogoTexture;
  Vector3 LogoScale = Vector3::One(), LogoOffSet;
  Color colorTop, colorBottom;
  /// The end of the name of the bundle that has `jackpotLevel`.
  std::string JackpotLevelString;
  std::shared_ptr<ProgressiveLevelData> jackpotLevel;

  static void Describe(ClassTable& table);
};

/// "roomcarddata".
struct BlackjackGameLogoData {
  std::shared_ptr<Texture> foregroundTexture, backgroundTexture;
  Vector3 foregroundPosition, foregroundScale = Vector3::One();
  Vector3 backgroundPosition, backgroundScale = Vector3::One();

  static void Describe(ClassTable& table);
};
using BlackjackGameRoomLogoData = BlackjackGameLogoData;

/// "roomlogodata".
struct BlackjackRoomLogoData : BlackjackGameLogoData {
  std::shared_ptr<Texture> logoShadowTexture;
  Vector3 logoShadowPosition, logoShadowScale = Vector3::One();

  static void Describe(ClassTable& table);
};

}  // namespace Velmora
