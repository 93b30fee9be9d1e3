#include "engine/scene/ClassList.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/controllers/BJUIController.h"

namespace Velmora {

void InstallTable(ClassList& classes) {
  classes.Add<BJUIController>();
  classes.Add<BlackjackSubView>();
}

}  // namespace Velmora
