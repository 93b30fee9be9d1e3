/*
 * Two components that act on the SoundSource beside them, each asking SoundManager whether its
 * kind of sound is wanted. PlayAudioOnEnable plays whenever it is enabled, and StartMusicSwitch
 * decides at its start.
 */
#include "game/audio/AudioComponents.h"

#include "engine/scene/ClassTable.h"
#include "engine/sound/SoundSource.h"
#include "game/audio/SoundManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void PlayAudioOnEnable::Describe(ClassTable& table) { Component::Describe(table); }

void PlayAudioOnEnable::OnEnable() {
  Component::OnEnable();
  const Ref<SoundSource> source = Object()->Get<SoundSource>();
  if (!source) return KQLog::LogError(this, "Missing audio file");
  if (SoundManager::IsSoundEnabled()) source->Play();
}

void StartMusicSwitch::Describe(ClassTable& table) { Component::Describe(table); }

void StartMusicSwitch::Start() {
  Component::Start();
  const Ref<SoundSource> source = Object()->Get<SoundSource>();
  if (!source) return;
  if (SoundManager::isMusicEnabled()) {
    source->Play();
  } else {
    // The source is removed, not just left silent, so nothing can start it later.
    Destroy(source);
  }
}

}  // namespace Velmora
