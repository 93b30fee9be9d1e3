/*
 * Runs the test server as a program of its own until it is told to end. `TakeSettings` consumes
 * the options from the front of the command line and leaves the content folder and perhaps a port,
 * with which `main` starts the server. It then prints the address and sleeps until SIGTERM, which
 * ends it with 0; an exception on the way is printed and gives 1.
 */
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <random>
#include <string>
#include <vector>

#include "testserver/TestServer.h"

namespace {

constexpr const char* USE =
    "Use: testserver [--data FILE] [--level N] [--chips N] [--rooms N] [--no-terms] CONTENT_FOLDER [PORT]";

/// Takes the options off the words. Level, chips and rooms are those of the players who register.
Velmora::ServerSide::Settings TakeSettings(std::vector<std::string>& words) {
  Velmora::ServerSide::Settings settings{.seed = std::random_device()(),
                                         .newcomer = {.hasTermsToAccept = true,
                                                      .hasBonusesDue = true,
                                                      .playsChallenges = true,
                                                      .levelsUp = true,
                                                      .meetsLadyLuck = true,
                                                      .collects = true}};
  // Words are removed as they are read, so an option without its value ends in the usage text.
  const auto take = [&] {
    if (words.empty()) throw std::runtime_error(USE);
    const std::string word = words.front();
    words.erase(words.begin());
    return word;
  };
  const auto takeNumber = [&] {
    const std::string word = take();
    // Nine digits make at most 999,999,999, which fits an `int`, so `stoi` can't overflow. A minus
    // sign is no digit, so negative numbers are refused too.
    if (word.empty() || word.size() > 9 || word.find_first_not_of("0123456789") != word.npos)
      throw std::runtime_error("\"" + word + "\" is no number of up to nine digits");
    return std::stoi(word);
  };
  // Options must come before the folder: the first word without "--" ends the loop.
  while (!words.empty() && words.front().starts_with("--")) {
    const std::string option = take();
    if (option == "--data")
      settings.data = take();
    else if (option == "--level")
      settings.newcomer.level = takeNumber();
    else if (option == "--chips")
      settings.newcomer.chips = takeNumber();
    else if (option == "--rooms")
      settings.newcomer.rooms = takeNumber();
    else if (option == "--no-terms")
      settings.newcomer.hasTermsToAccept = false;
    else
      throw std::runtime_error(USE);
  }
  if (words.empty() || words.size() > 2) throw std::runtime_error(USE);
  return settings;
}

}  // namespace

int main(int count, char** given) {
  // Blocked before the server starts its threads, so that the signal comes to sigwait alone.
  sigset_t ending;
  sigemptyset(&ending);
  sigaddset(&ending, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ending, nullptr);

  try {
    std::vector<std::string> words(given + 1, given + count);
    Velmora::ServerSide::Settings settings = TakeSettings(words);
    Velmora::TestServer server(words[0], std::move(settings));
    // Without a port the server gets 0; the line printed next tells where it listens.
    server.Start(words.size() > 1 ? std::atoi(words[1].c_str()) : 0);
    std::printf("listening on %s\n", server.Address().c_str());
    // Output to a pipe is buffered, and a process waiting for the address would not see it while
    // this one sleeps below.
    std::fflush(stdout);
    int signal = 0;
    // Returning from here leaves the block, which destroys the server before the program ends.
    sigwait(&ending, &signal);
    return 0;
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "testserver: %s\n", problem.what());
    return 1;
  }
}
