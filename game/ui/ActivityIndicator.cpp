/*
 * Picks a text by the real time since a start moment, and moves that moment forward so that the
 * texts go round during a long wait.
 */
#include "game/ui/ActivityIndicator.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/localization/Language.h"

namespace Velmora {
namespace {

/// After the last of them it begins again at the first.
constexpr double LAST_SECONDS = 40, FIRST_SECONDS = 5;

struct Row {
  double afterSeconds;
  const char* key;
};
// Longest time first, as Update takes the first row that has been passed: at 12 seconds it skips
// 30 and 20 and shows the row for 10.
constexpr Row TEXTS[] = {
    {30, "COMMUNITY_NETWORK_ACTIVITY_1"},
    {20, "COMMUNITY_NETWORK_ACTIVITY_2"},
    {10, "COMMUNITY_NETWORK_ACTIVITY_3"},
    {4, "COMMUNITY_NETWORK_ACTIVITY_4"},
};

}  // namespace

void ActivityIndicator::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ActivityIndicator::activityMesh>();
}

void ActivityIndicator::OnEnable() {
  Component::OnEnable();
  if (activityMesh) activityMesh->text.clear();
  requestStartTime = RealTime();
}

void ActivityIndicator::Update() {
  Component::Update();
  const double now = RealTime();
  // Beyond 40 seconds the age becomes 5, just past the 4 of the last row, so no blank gap returns.
  if (now - requestStartTime > LAST_SECONDS) requestStartTime = now - FIRST_SECONDS;
  if (!activityMesh) return;
  for (const Row& row : TEXTS) {
    if (now - requestStartTime <= row.afterSeconds) continue;
    activityMesh->text = Localized(row.key);
    return;
  }
}

}  // namespace Velmora
