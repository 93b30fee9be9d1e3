#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <random>
#include <string>
#include <vector>

#include "testserver/TestServer.h"

int main(int count, char** given) {
  Velmora::ServerSide::Settings settings{.seed = std::random_device()(),
                                         .newcomer = {.hasTermsToAccept = true}};
  std::vector<std::string> words(given + 1, given + count);
  if (words.size() > 2 && words[0] == "--data") {
    settings.data = words[1];
    words.erase(words.begin(), words.begin() + 2);
  }
  if (words.empty() || words.size() > 2) {
    std::fprintf(stderr, "Use: testserver [--data FILE] CONTENT_FOLDER [PORT]\n");
    return 2;
  }
  // Blocked before the server starts its threads, so that the signal comes to sigwait alone.
  sigset_t ending;
  sigemptyset(&ending);
  sigaddset(&ending, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ending, nullptr);

  try {
    Velmora::TestServer server(words[0], std::move(settings));
    server.Start(words.size() > 1 ? std::atoi(words[1].c_str()) : 0);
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
