#pragma once
#include "engine/draw/sprites/Sprite.h"

namespace Velmora {

/// A sprite that runs through pictures of its collection.
class AnimatedSprite : public Sprite {
 public:
  static void Describe(ClassTable& table);

  std::vector<std::string> pictures;
  float picturesPerSecond = 15;
  bool loop = true;
  bool playOnStart = true;

  /// From the first picture.
  void Play();
  /// The picture that shows stays.
  void Stop() { playing = false; }
  bool IsPlaying() const { return playing; }

  void Start() override;
  void Update() override;

 private:
  bool playing = false;
  float time = 0;
};

}  // namespace Velmora
