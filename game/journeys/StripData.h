#pragma once
#include <memory>
#include <string>

#include "engine/scene/SceneObject.h"

namespace Velmora {

class SpriteCollection;
struct TextAsset;

/// The data asset "journeydata" of a journey's bundle: its map, and what that is drawn with.
struct StripData {
  /// By which the server knows the journey.
  std::string ServerId;
  std::shared_ptr<TextAsset> tmxFile;
  std::shared_ptr<SpriteCollection> stripSpriteCollection;
  /// Without them the strip takes its own.
  Ref<SceneObject> dotTemplate, tileTemplate;
  /// A key of the localization.
  std::string WelcomeDialogTitle;
  /// A button in place of the help, and the dialog that it opens.
  Ref<SceneObject> leftRoundel, leftRoundelDialog;

  static void Describe(ClassTable& table);
};

}  // namespace Velmora
