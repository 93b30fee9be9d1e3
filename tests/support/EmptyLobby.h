#pragma once
#include "game/lobby/LobbyNudges.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// Takes the cards and the pointing hand from the home page, so that a widget is alone in its pictures.
inline void EmptyLobby(GameTest& test) {
  for (const char* part : {"HomeView/PromoBanner", "HomeView/Slider", "HomeView/CardSliderPageIndicator"})
    test.Find(part)->SetActive(false);
  Destroy(test.Find<LobbyNudges>());
}

}  // namespace Velmora
