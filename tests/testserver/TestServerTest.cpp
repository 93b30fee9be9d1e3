#include <fstream>
#include <gtest/gtest.h>
#include <httplib.h>

#include "tests/support/TemporaryFolder.h"
#include "testserver/TestServer.h"

namespace Velmora {
namespace {

TEST(TestServerTest, ItServesTheContentFolderAndNothingBesideIt) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder / "packed/assetbundles");
  std::ofstream(folder / "packed/assetbundles/main") << "bundle";
  std::ofstream(folder / "secret") << "secret";
  TestServer server(folder / "packed");
  server.Start();

  httplib::Client client("127.0.0.1", server.Port());
  EXPECT_EQ(client.Get("/content/assetbundles/main")->body, "bundle");
  for (const char* path :
       {"/content/nothing", "/content/../secret", "/content/%2e%2e/secret", "/secret", "/"}) {
    EXPECT_EQ(client.Get(path)->status, 404) << path;
  }
  TestServer second(folder.path);
  EXPECT_THROW(second.Start(server.Port()), std::runtime_error);
}

}  // namespace
}  // namespace Velmora
