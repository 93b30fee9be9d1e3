#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "testserver/TestServer.h"

int main(int count, char** words) {
  if (count < 2 || count > 3) {
    std::fprintf(stderr, "Use: testserver CONTENT_FOLDER [PORT]\n");
    return 2;
  }
  // Blocked before the server starts its threads, so that the signal comes to sigwait alone.
  sigset_t ending;
  sigemptyset(&ending);
  sigaddset(&ending, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ending, nullptr);

  try {
    Velmora::TestServer server(words[1]);
    server.Start(count == 3 ? std::atoi(words[2]) : 0);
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
