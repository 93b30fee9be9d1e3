/*
 * Fills two registries of the engine for the game framework. The layer table gives each layer
 * index its readable name, and the one function writes these pairs into the World's LayerNames,
 * then adds the framework's component classes to the ClassList that the caller hands in. Nothing
 * is kept here: the names live in the World, so the function needs one to be current when it runs.
 */
#include "engine/scene/ClassList.h"
#include "engine/scene/Layers.h"
#include "engine/world/World.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/AnimationTriggerController.h"
#include "game/framework/scene/CameraManager.h"
#include "game/framework/scene/InterfaceComponents.h"
#include "game/framework/scene/MaterialOverrideController.h"
#include "game/framework/scene/PlatformSpecificURL.h"
#include "game/framework/scene/ScreenFitting.h"
#include "game/framework/scene/TabSetController.h"

namespace Velmora {
namespace {

// The name stands first for reading, but the index is what the name is stored under. The indices
// come from BlackJackConfig, so a renumbered layer takes its name along without a change here.
constexpr std::pair<const char*, int> LAYERS[] = {
    {"Default", BlackJackConfig::LAYER_INDEX_DEFAULT},
    {"Transparent", BlackJackConfig::LAYER_INDEX_TRANSPARENT},
    {"Main", BlackJackConfig::LAYER_INDEX_MAIN},
    {"SubView", BlackJackConfig::LAYER_INDEX_SUBVIEW},
    {"Menu", BlackJackConfig::LAYER_INDEX_MENU},
    {"MenuTables", BlackJackConfig::LAYER_INDEX_MENU_TABLES},
    {"Slider", BlackJackConfig::LAYER_INDEX_SLIDER},
    {"Dialog", BlackJackConfig::LAYER_INDEX_DIALOG},
    {"DialogMask", BlackJackConfig::LAYER_INDEX_DIALOG_MASK},
    {"Effects", BlackJackConfig::LAYER_INDEX_EFFECTS},
    {"TopUI", BlackJackConfig::LAYER_INDEX_TOPUI},
    {"ReelsBG", BlackJackConfig::LAYER_INDEX_REELS_BG},
    {"Strip", BlackJackConfig::LAYER_INDEX_STRIP},
    {"3DWorld", BlackJackConfig::LAYER_INDEX_3D_WORLD},
    {"3DBackground", BlackJackConfig::LAYER_INDEX_3D_BACKGROUND},
    {"CardActive", BlackJackConfig::LAYER_INDEX_CARD_ACTIVE},
    {"CardInactive", BlackJackConfig::LAYER_INDEX_CARD_INACTIVE},
    {"CardsDraw", BlackJackConfig::LAYER_INDEX_CARDS_DRAW},
    {"UIDialog", BlackJackConfig::LAYER_INDEX_UIDDIALOG},
    {"3DWorldMask", BlackJackConfig::LAYER_INDEX_3D_WORLD_MASK},
};

}  // namespace

void InstallFramework(ClassList& classes) {
  // Writes by index: the row "Slider" sets names[LAYER_INDEX_SLIDER]. Two rows with one index
  // would leave the name of the later one.
  for (const auto& [name, layer] : LAYERS) The<LayerNames>().names[layer] = name;

  // In alphabetical order, each class given as a type alone, so a new one also needs its header
  // among the includes above.
  classes.Add<AnimationTriggerController>();
  classes.Add<AutoScale>();
  classes.Add<CameraManager>();
  classes.Add<CopyTextMesh>();
  classes.Add<DestroySelf>();
  classes.Add<DialogInformationElement>();
  classes.Add<DialogLockableInformationElement>();
  classes.Add<MaterialOverrideController>();
  classes.Add<OnDestroyCallAction>();
  classes.Add<ParticleSizeMirrorRectT>();
  classes.Add<PlatformSpecificURL>();
  classes.Add<PositionSetter>();
  classes.Add<RetainScale>();
  classes.Add<SceneObject1to2Multiplexor>();
  classes.Add<SceneObject2to4Multiplexor>();
  classes.Add<SolvantaBoolDataSource>();
  classes.Add<Sprite2DCameraNinePointAnchor>();
  classes.Add<TabSetController>();
}

}  // namespace Velmora
