/*
 * Plays a list of sprite names by setting `sprite` from the time that has passed, and leaves
 * finding and drawing the picture to `Sprite`.
 */
#include "engine/draw/sprites/AnimatedSprite.h"

#include "engine/scene/ClassTable.h"

namespace Velmora {

void AnimatedSprite::Describe(ClassTable& table) {
  Sprite::Describe(table);
  table.Fields<&AnimatedSprite::pictures, &AnimatedSprite::picturesPerSecond, &AnimatedSprite::loop,
               &AnimatedSprite::playOnStart>();
  table.Operations<&AnimatedSprite::Play, &AnimatedSprite::Stop>();
}

void AnimatedSprite::Play() {
  playing = !pictures.empty();
  time = 0;
  // Shows the first picture at once, without waiting for the next `Update`.
  if (playing) sprite = pictures.front();
}

void AnimatedSprite::Start() {
  Sprite::Start();
  // If something has called `Play` before, it is not begun again.
  if (playOnStart && !playing) Play();
}

void AnimatedSprite::Update() {
  if (!playing || pictures.empty()) return;
  time += Object()->StepSeconds();
  // A negative number must not reach the conversion to an unsigned one. Four pictures at 15 a
  // second give 4 after 0.3 seconds: a loop shows the first again, otherwise it stops on the last.
  auto shown = std::size_t(std::max(0.0f, time * picturesPerSecond));
  if (!loop && shown >= pictures.size()) playing = false;
  sprite = pictures[playing ? shown % pictures.size() : pictures.size() - 1];
}

}  // namespace Velmora
