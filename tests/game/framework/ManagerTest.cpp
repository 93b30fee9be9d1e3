/*
 * Asks for managers through GetInstance and checks which object answers and how often it is
 * initialized. One that is already in the scene is taken; otherwise a new one is made on a child
 * of managers.
 */
#include "engine/scene/ClassTable.h"
#include "game/framework/Manager.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

class Clerk : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<Clerk> GetInstance() { return Manager::GetInstance<Clerk>(); }
  // Counts the calls, so that a second initialization would show as 2.
  void Initialize() override { ++initialized; }
  int initialized = 0;
};

class HeadClerk : public Clerk {
 public:
  static void Describe(ClassTable& table) { Clerk::Describe(table); }
  // Naming Clerk as the base makes both classes share one instance: after this call
  // Clerk::GetInstance() answers with the HeadClerk too.
  static Ref<HeadClerk> GetInstance() { return Manager::GetInstance<HeadClerk, Clerk>(); }
};

using ManagerTest = TestWorld;

TEST_F(ManagerTest, ASubclassInTheSceneAnswersForItsBaseAndIsInitializedOnce) {
  const Ref<HeadClerk> placed = managers->Add<HeadClerk>();
  // Adding the component doesn't initialize it; that waits for the first GetInstance().
  EXPECT_EQ(placed->initialized, 0);
  EXPECT_EQ(Clerk::GetInstance(), placed);
  EXPECT_EQ(HeadClerk::GetInstance(), placed);
  EXPECT_EQ(placed->initialized, 1);
}

TEST_F(ManagerTest, WhoeverIsAskedForFirstIsMadeOnAChildNamedAfterTheBase) {
  const Ref<HeadClerk> made = HeadClerk::GetInstance();
  EXPECT_EQ(made->Object(), managers->Find("Clerk"));
  EXPECT_EQ(Clerk::GetInstance(), made);
  EXPECT_EQ(made->initialized, 1);
}

TEST_F(ManagerTest, ADestroyedOneIsReplaced) {
  const Ref<Clerk> first = Clerk::GetInstance();
  Destroy(first->Object());
  const Ref<Clerk> second = Clerk::GetInstance();
  EXPECT_FALSE(second == first);
  EXPECT_EQ(second->initialized, 1);
}

}  // namespace
}  // namespace Velmora
