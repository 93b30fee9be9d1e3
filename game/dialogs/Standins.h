/*
 * Gives callers one shared sound manager whose playback call does nothing.
 */
#pragma once
namespace Velmora {
struct SoundManager {
  static SoundManager* GetInstance() {
    static SoundManager m;
    return &m;
  }
  void playSoundEffect(const char*, const char*, float) {}
};
}  // namespace Velmora
