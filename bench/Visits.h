/*
 * Lists the pages that the benchmarks visit, each with a label and a pair of functions to open it
 * from the home page and to leave it again. The functions are plain pointers, so the lambdas can't
 * capture anything and reach the game through its managers.
 */
#pragma once
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/menus/GameLaunch.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {

inline void OpenMenu(const char* name) { EventManager::OnTransitionToMenu(name, false); }

/// The way from the home page to each of the others, and back.
inline const struct Visit {
  const char* name;
  void (*open)();
  // Entries that give only a name and an opening get this way back. The store opens by another
  // call and brings its own, which dismisses the dialogs.
  void (*close)() = [] { EventManager::OnTransitionToPrevious(); };
} VISITS[] = {
    {"games", [] { OpenMenu("Games"); }},
    {"slots", [] { OpenMenu("Slots"); }},
    {"more games", [] { OpenMenu("CrossPromo"); }},
    {"single deck", [] { GameLaunch::OpenRoom("SingleDeck", "corvel"); }},
    {"free bet", [] { GameLaunch::OpenRoom("FreeBet", "corvel"); }},
    {"progressive", [] { GameLaunch::OpenRoom("Progressive", "corvel"); }},
    {"DrelmJack", [] { GameLaunch::OpenRoom("DrelmJack", "alderwick"); }},
    {"Rurezozu", [] { GameLaunch::OpenMachine("Rurezozu"); }},
    {"Rizazed", [] { GameLaunch::OpenMachine("Rizazed"); }},
    {"video poker", [] { GameLaunch::OpenMachine("VideoPoker"); }},
    {"strip", [] { EventManager::OnTransitionToStrip(); }},
    {"store", [] { ViewManager::GetInstance()->GetMainView()->DisplayStore("Bench"); },
     [] { DialogManager::GetInstance()->DismissAllDialogs(); }},
};

}  // namespace Velmora
