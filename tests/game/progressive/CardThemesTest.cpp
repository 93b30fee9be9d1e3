/*
 * Builds a bare card out of scene objects, lets the jackpots choose its theme and then loads
 * another by name, to check that the new art takes the place of the old instead of piling up on
 * it. The theme and the lone logo load over several frames, so each step waits for its results.
 */
#include "engine/draw/sprites/Sprite.h"
#include "game/progressive/meter/CardThemes.h"
#include "tests/support/GameTest.h"

namespace Velmora {
namespace {

using CardThemesTest = GameTest;

TEST_F(CardThemesTest, ACardTakesTheArtOfTheFullestJackpotAndAnotherReplacesIt) {
  Start({.level = 30});
  const Ref<SceneObject> card = NewObject("Card");
  card->Add<Sprite>();
  const Ref<SceneObject> letter = NewObject("PlaceholderJ", card), logo = NewObject("Logo", card);
  const Ref<Sprite> pieces = NewObject("JackpotColorPieces", card)->Add<Sprite>();
  const Ref<ThemeAssetDynamic> theme = card->Add<ThemeAssetDynamic>();
  const Ref<SetGameLogoDynamic> gameLogo = NewObject("Alone", card)->Add<SetGameLogoDynamic>();

  theme->OnJackpotValueUpdated();
  gameLogo->OnJackpotValueUpdated();
  Until([&] { return logo->Find("Logo") && gameLogo->Object()->Find("GameLogo"); });
  EXPECT_EQ(theme->gameId, "Rizazed");
  EXPECT_EQ(card->Get<Sprite>()->MaterialColor("_Color"), Color::Hex(0xd4262f));
  // These are kept to tell old from new: the first logo must be destroyed, while the letter must
  // outlive the change.
  const Ref<SceneObject> firstLetter = letter->Find("J"), firstLogo = gameLogo->Object()->Find("GameLogo");
  const Color firstColor = pieces->color;

  theme->LoadProgressiveTheme("Rurezozu");
  gameLogo->LoadLogo("Rurezozu");
  Until([&] { return pieces->color != firstColor && !firstLogo; });
  Seconds(0.1);
  EXPECT_TRUE(firstLetter);
  EXPECT_EQ(logo->ChildCount(), 1);
  EXPECT_EQ(gameLogo->Object()->ChildCount(), 1);
}

}  // namespace
}  // namespace Velmora
