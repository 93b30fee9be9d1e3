#include <cstdio>
#include <exception>

#include "game/Application.h"

/// The one argument is the link by which the game is opened.
int main(int count, char** arguments) {
  try {
    Velmora::Application(count > 1 ? arguments[1] : "").Run();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't run: %s\n", error.what());
    return 1;
  }
}
