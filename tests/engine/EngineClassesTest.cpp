/*
 * Adds the engine's classes to a new World's list and expects no faults in their descriptions and
 * no line in the log.
 */
#include <gmock/gmock.h>

#include "engine/EngineClasses.h"
#include "engine/scene/ClassList.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

TEST(EngineClasses, EachDescribesWhatItsBasesDo) {
  World world;
  const LoggedLines logged;
  ClassList& classes = The<ClassList>();
  AddEngineClasses(classes);
  EXPECT_THAT(classes.Faults(), testing::IsEmpty());
  EXPECT_THAT(logged, testing::IsEmpty());
}

}  // namespace
}  // namespace Velmora
