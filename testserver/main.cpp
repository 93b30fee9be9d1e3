#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <random>
#include <string_view>

#include "testserver/TestServer.h"

int main(int count, char** words) {
  using namespace std::string_view_literals;
  Velmora::Server::Settings settings{.seed = std::random_device()()};
  const char *content = nullptr, *port = nullptr;
  bool understood = true;
  for (int i = 1; i < count; ++i) {
    if (words[i] == "--data"sv && i + 1 < count) {
      settings.data = words[++i];
    } else if (!content) {
      content = words[i];
    } else if (!port) {
      port = words[i];
    } else {
      understood = false;
    }
  }
  if (!content || !understood) {
    std::fprintf(stderr, "Use: testserver [--data FILE] CONTENT_FOLDER [PORT]\n");
    return 2;
  }
  // Blocked before the server starts its threads, so that the signal comes to sigwait alone.
  sigset_t ending;
  sigemptyset(&ending);
  sigaddset(&ending, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ending, nullptr);

  try {
    Velmora::TestServer server(content, std::move(settings));
    server.Start(port ? std::atoi(port) : 0);
    std::printf("listening on %s\n", server.Address().c_str());
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ending, &signal);
    return 0;
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "testserver: %s\n", problem.what());
    return 1;
  }
}
