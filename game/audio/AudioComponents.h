#pragma once
#include "engine/scene/Component.h"

namespace Velmora {

// For templates, beside a `SoundSource`.

/// Plays the source each time its object is switched on, if the player wants to hear sound effects.
/// No template uses it yet.
class PlayAudioOnEnable : public Component {
 public:
  static void Describe(ClassTable& table);
  void OnEnable() override;
};

/// The source is music: it plays from the start, if the player wants to hear music. No template uses it yet.
class StartMusicSwitch : public Component {
 public:
  static void Describe(ClassTable& table);
  void Start() override;
};

}  // namespace Velmora
