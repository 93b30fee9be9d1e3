#include <cstdio>
#include <exception>

#include "game/Application.h"

int main() {
  try {
    Velmora::Application().Run();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't run: %s\n", error.what());
    return 1;
  }
}
