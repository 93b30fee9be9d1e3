#pragma once
#include <string>

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameTask.h"
#include "game/audio/SoundList.h"
#include "game/framework/config/CommonConfig.h"

/// What the two bonus games of the frontier town have in common.
namespace Velmora::RurezozuBonus {

/// A copy of a template of the machine's bundle; none when it is missing, or its parent has gone meanwhile.
Task<Ref<SceneObject>> coAdd(std::string path, Ref<SceneObject> parent, Vector3 position = {});
/// The same for a game's scenery, through which the wind blows. Throws when there is none.
Task<Ref<SceneObject>> coAddScenery(std::string path, Ref<SceneObject> parent);

void Play(SoundList sound, bool loop = false);
void StopLoop(SoundList sound);

/// How far from the scenery's middle a sign slides to be gone.
constexpr float OUT_OF_SIGHT_Y = 1100;
/// To that height. A sign that is gone can't be seen on a tall screen either.
Tween Slide(Ref<SceneObject> sign, float y, float seconds, Ease ease = Ease::QuadOut);

/// Darkens the scenery and counts the winnings up before it.
FrameTask coCelebrate(Ref<SceneObject> scenery, int winnings, bool withFireworks);
/// To the analysts, and to the way back to the machine.
void ReportPayout(CommonConfig::CommonGameTypes game, int winnings);

}  // namespace Velmora::RurezozuBonus
