/*
 * Hands an address to the desktop's opener, once Open has checked it; subclasses supply only Show.
 * Success means that the opener was started, not that a page appeared.
 */
#include "engine/device/Browser.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/value/Text.h"

namespace Velmora {
namespace {

constexpr std::string_view OPENED[] = {"https://", "http://", "market://"};

bool MayOpen(std::string_view address) {
  // Taken as unsigned, the bytes of UTF-8 letters lie above 127 and pass; as signed ones they
  // would count as control letters.
  const auto isControl = [](unsigned char letter) { return letter <= ' ' || letter == 127; };
  return std::ranges::none_of(address, isControl) &&
         std::ranges::any_of(OPENED, [&](std::string_view scheme) {
           return address.size() > scheme.size() &&
                  EqualIgnoringCase(address.substr(0, scheme.size()), scheme);
         });
}

}  // namespace

bool Browser::Open(const std::string& address) { return MayOpen(address) && Show(address); }

bool SystemBrowser::Show(const std::string& address) {
  if (running) waitpid(running, nullptr, WNOHANG);  // the one before has long ended
  std::string program = "xdg-open";
  std::string argument = address;
  char* const words[] = {program.data(), argument.data(), nullptr};
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);  // it outlives the game
  const bool started = posix_spawnp(&running, program.c_str(), nullptr, &attributes, words, environ) == 0;
  posix_spawnattr_destroy(&attributes);
  // A failed spawn leaves the id undefined, and 0 stands for no child to collect.
  if (!started) running = 0;
  return started;
}

}  // namespace Velmora
