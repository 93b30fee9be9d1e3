/*
 * Saves pictures of the screen and composes the report that a failed wait prints. Picture writes
 * only when a folder is set and leaves the game at the size it had; Report always saves one, under
 * the test's name. Both go through SaveScreen, which opens the offscreen target at first use and
 * keeps it.
 */
#include <fstream>

#include "engine/assets/PictureFile.h"
#include "engine/draw/Drawing.h"
#include "engine/tasks/Tasks.h"
#include "engine/value/Text.h"
#include "tests/support/GameTestDevice.h"
#include "tests/support/Screen.h"
#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

constexpr std::size_t REQUESTS_TOLD = 8;

std::string TestName() {
  // Works only while a test runs, since there is no current test otherwise. A parameterized name
  // has a slash that would make a folder: "SplitTest.Pays/0" becomes "SplitTest.Pays-0".
  const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
  return Replace(fmt::format("{}.{}", test.test_suite_name(), test.name()), "/", "-");
}

}  // namespace

void GameTest::Picture(std::string_view name) {
  const char* folder = std::getenv("VELMORA_PICTURES");
  if (!folder) return;
  // Where the game was opened at another size, the picture's comes without a moment passing.
  const auto change = [this](auto size) {
    if (size == device->size) return;
    ResizeScreen(size.width, size.height);
    for (int frame = 0; frame < 2; ++frame) device->world->Frame(0);
  };
  const Device::Size before = device->size;
  // A size that the test chose by resizing is kept for the picture; only the opening size is
  // exchanged. The change back below then does nothing.
  if (before == device->opened) change(device->pictured);
  if (!SaveScreen(std::filesystem::path(folder) / fmt::format("{}.png", name)))
    ADD_FAILURE() << "The picture " << Quoted(name) << " can't be written to " << folder;
  change(before);
}

void GameTest::Look(std::string_view name, double afterSeconds) {
  Seconds(afterSeconds);
  Picture(name);
}

bool GameTest::SaveScreen(const std::filesystem::path& file) {
  if (!device->screen)
    device->screen =
        OpenScreen({.width = device->size.width, .height = device->size.height, .offscreen = true});
  std::filesystem::create_directories(file.parent_path());
  std::ofstream out(file, std::ios::binary);
  out << WritePng(The<Drawing>().TakePicture(*device->screen));
  return out.good();
}

std::string GameTest::Report() {
  const std::filesystem::path picture = BuildFolder() / "tests/failed" / (TestName() + ".png");
  SaveScreen(picture);
  std::string told =
      Screen::Describe() + "Waiting tasks:\n" + The<Tasks>().Describe() + "\nThe last requests:\n";
  const std::span<const Device::Exchange> exchanges = device->exchanges;
  // A span can't give more than it has, so with three requests only three are asked for.
  for (const Device::Exchange& exchange : exchanges.last(std::min(REQUESTS_TOLD, exchanges.size())))
    told += fmt::format("  {}: {}\n", exchange.path, exchange.outcome);
  // The set tells a repeated warning once, in alphabetical order rather than in the order of
  // logging.
  for (const std::string& warning : std::set(device->warnings.begin(), device->warnings.end()))
    told += "Warning: " + warning + "\n";
  return told + "The screen: " + picture.string();
}

}  // namespace Velmora
