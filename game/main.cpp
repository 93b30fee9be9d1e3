#include <cstdio>
#include <exception>

#include "game/Application.h"

/// The argument is the link that the game is opened with, if any.
int main(int count, char** arguments) {
  try {
    Velmora::Application(count > 1 ? arguments[1] : "").Run();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't run: %s\n", error.what());
    return 1;
  }
}
