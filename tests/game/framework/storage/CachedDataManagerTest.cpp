/*
 * Drives the data cache and the disk writer frame by frame in a test world. Each fake controller
 * adds its letter to a shared string when its fetch begins and then waits a frame before it
 * reports success, so a test can tell which fetches began, in what order, and whether they have
 * ended. Reading that string through the fixture also empties it, so an expectation covers only
 * what happened since the last read.
 */
#include <gtest/gtest.h>

#include "engine/storage/KeyValueStore.h"
#include "game/framework/storage/AsyncDiskWriteManager.h"
#include "game/framework/storage/CachedDataManager.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

struct Fetches : std::string {};

template <char name, bool again>
struct Data : ICachedDataController {
  Task<bool> FetchData() override {
    The<Fetches>() += name;
    co_await NextFrame();
    isThere = true;
    co_return true;
  }
  bool IsFetchedAgain() const override { return again; }
  bool isThere = false;
};
using Tips = Data<'t', false>;
using Menus = Data<'m', true>;
using Cards = Data<'c', false>;

struct CachedDataManagerTest : TestWorld {
  Ref<CachedDataManager> cache = CachedDataManager::GetInstance();
  std::string Fetched() { return std::exchange(world.The<Fetches>(), {}); }
  // Runs two frames because a fetch needs one to end; only then is the task's result taken.
  std::shared_ptr<Cards> GetCards() {
    const auto found = cache->StartTask(cache->coAddAndGetController<Cards>());
    Frames(2);
    return found.Value();
  }
};

TEST_F(CachedDataManagerTest, DataIsFetchedSideBySideOnceAndReadByItsClass) {
  const auto fetch = [this] { return cache->Init({MakeOwned<Tips>(), MakeOwned<Menus>()}); };
  const TaskHandle first = cache->StartTask(fetch());
  // Both letters are there before any frame has run, so the second fetch did not wait for the
  // first.
  EXPECT_EQ(Fetched(), "tm");
  EXPECT_FALSE(cache->GetController<Tips>()->isThere);
  Frames(2);
  EXPECT_TRUE(first.HasFinished());
  EXPECT_TRUE(cache->GetController<Tips>()->isThere);

  // Fresh controllers of the same two classes are handed in, yet the task ends at once and nothing
  // is fetched.
  EXPECT_TRUE(cache->StartTask(fetch()).HasFinished());
  EXPECT_EQ(Fetched(), "");
  cache->StartTask(cache->FetchAgain());
  EXPECT_EQ(Fetched(), "m");
}

TEST_F(CachedDataManagerTest, OtherDataIsFetchedWhenItIsFirstNeeded) {
  const auto cards = GetCards();
  ASSERT_TRUE(cards);
  EXPECT_TRUE(cards->isThere);
  EXPECT_EQ(GetCards(), cards);
  // One letter for two requests: the second got the first one's controller.
  EXPECT_EQ(Fetched(), "c");
}

TEST_F(CachedDataManagerTest, OneLargeValueIsWrittenAtATime) {
  const auto writer = AsyncDiskWriteManager::GetInstance();
  EXPECT_TRUE(writer->StoreStringToDiskAsync("friends", Json::List({1, 2})));
  // Refused rather than queued while the first write is under way; two frames later the key can be
  // written again.
  EXPECT_FALSE(writer->StoreStringToDiskAsync("friends", Json::List()));
  Frames(2);
  EXPECT_EQ(The<KeyValueStore>().GetText("friends"), "[1,2]");
  EXPECT_TRUE(writer->StoreStringToDiskAsync("friends", Json::List()));
}

}  // namespace
}  // namespace Velmora
