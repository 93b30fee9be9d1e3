#include <gmock/gmock.h>

#include "engine/draw/Drawing.h"
#include "engine/input/BoxCollider.h"
#include "engine/motion/MotionClasses.h"
#include "engine/scene/ClassList.h"
#include "engine/sound/SoundSource.h"
#include "tests/support/LoggedLines.h"

namespace Velmora {
namespace {

TEST(EngineClasses, EachDescribesWhatItsBasesDo) {
  World world;
  const LoggedLines logged;
  ClassList& classes = The<ClassList>();
  for (const auto add : {AddDrawClasses, AddInputClasses, AddMotionClasses, AddSoundClasses}) add(classes);
  EXPECT_THAT(classes.Faults(), testing::IsEmpty());
  EXPECT_THAT(logged, testing::IsEmpty());
}

}  // namespace
}  // namespace Velmora
