/*
 * Measures the processor time of played frames and keeps the longest under the name of what is
 * shown once the frame is over. Play resets the flag and the time spent elsewhere, plays the frame
 * and subtracts what PlayElsewhere has added meanwhile. The destructor writes the results, so it
 * must run while the test is still the current one.
 */
#include "tests/support/FrameTimes.h"

#include <cstdlib>
#include <ctime>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>

#include "engine/assets/LoadQueue.h"
#include "engine/draw/Drawing.h"
#include "engine/scene/Scene.h"
#include "engine/world/World.h"
#include "game/dialogs/Dialog.h"
#include "game/views/SubViewController.h"

namespace Velmora {
namespace {

const char* const FILE_NAME = std::getenv("VELMORA_FRAME_TIMES");

double ThreadMilliseconds() {
  timespec used;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
  return double(used.tv_sec) * 1e3 + double(used.tv_nsec) / 1e6;
}

template <class T>
Ref<T> AnyActive() {
  for (const Ref<SceneObject>& root : The<Scene>().Roots()) {
    if (const Ref<T> found = root->IsActive() ? root->FirstBelow<T>() : nullptr) return found;
  }
  return {};
}

std::string WhatIsShown() {
  // A dialog goes before the page, which may be active beneath it.
  if (const Ref<Dialog> dialog = AnyActive<Dialog>()) return dialog->Object()->name;
  const Ref<SubViewController> page = AnyActive<SubViewController>();
  return page ? page->Object()->name : "between pages";
}

}  // namespace

void FrameTimes::Play(float seconds) {
  if (!FILE_NAME) return World::Get().Frame(seconds);
  isDownloading = false;
  The<Drawing>();  // lays out the texts and sorts all that is seen; only the driver's share is left out
  The<LoadQueue>().WorkAhead();  // a device has other threads for it
  elsewhereMilliseconds = 0;
  const double begun = ThreadMilliseconds();
  World::Get().Frame(seconds);
  // Of 12 ms in which PlayElsewhere ran for 5, 7 count.
  const double taken = ThreadMilliseconds() - begun - elsewhereMilliseconds;
  // Cleared before the frame, so if it is true now, it was set while the frame played.
  if (isDownloading) return;
  double& longest = longestMilliseconds[WhatIsShown()];
  longest = std::max(longest, taken);
}

void FrameTimes::PlayElsewhere(const std::function<void()>& work) {
  const double begun = ThreadMilliseconds();
  work();
  elsewhereMilliseconds += ThreadMilliseconds() - begun;
}

FrameTimes::~FrameTimes() {
  const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
  if (!FILE_NAME || !test) return;
  // Appends, so the lines of many tests gather in one file.
  std::ofstream file(FILE_NAME, std::ios::app);
  for (const auto& [what, milliseconds] : longestMilliseconds) {
    file << fmt::format("{:.1f}\t{}\t{}.{}", milliseconds, what, test->test_suite_name(), test->name())
         << std::endl;
  }
}

}  // namespace Velmora
