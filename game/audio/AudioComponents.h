#pragma once
#include "engine/scene/Component.h"

namespace Velmora {

// For templates, beside a `SoundSource`.

/// Plays the source each time its object is switched on, if the player wants to hear sound effects.
class PlayAudioOnEnable : public Component {
 public:
  static void Describe(ClassTable& table);
  void OnEnable() override;
};

/// The source is music: it plays from the start, if the player wants to hear music.
class StartMusicSwitch : public Component {
 public:
  static void Describe(ClassTable& table);
  void Start() override;
};

}  // namespace Velmora
