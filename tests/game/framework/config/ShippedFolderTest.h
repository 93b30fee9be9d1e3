#pragma once
#include "engine/storage/DataFolder.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TestWorld.h"

namespace Velmora {

/// A World whose shipped files the test writes itself.
struct ShippedFolderTest : TestWorld {
  TemporaryFolder folder;

  ShippedFolderTest() {
    const DataFolder data(folder.path);
    world.Provide(std::make_unique<DataFolders>(DataFolders{data, data}));
  }
  static void Write(std::string_view name, std::string_view text) {
    The<DataFolders>().shipped.Write(name, text);
  }
};

}  // namespace Velmora
