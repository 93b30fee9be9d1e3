/*
 * Plays a video on a textured rectangle, with its sound beside it. `Prepare` has the file read and
 * decoded through the `LoadQueue`, and `TakeIn` receives the result. From then on `Update` adds
 * the real time of each frame to `seconds`, and the pictures follow that clock. Work on the file
 * goes through `Decode`, which turns an exception into `Fail`; that drops the source, so `file`
 * may be null after it.
 */
#include "engine/video/VideoPlayer.h"

#include "engine/assets/Bundle.h"
#include "engine/assets/LoadQueue.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/DataFolder.h"
#include "engine/video/VideoFile.h"
#include "engine/world/World.h"

namespace Velmora {

namespace {

/// Where decoding can't keep up, the picture falls behind rather than the game.
constexpr int MOST_PICTURES_IN_A_FRAME = 8;

}  // namespace

// Shared by the reading function and the player. The player compares the pointer, so a result for
// a source that has been replaced meanwhile is dropped.
struct VideoPlayer::Preparation {
  std::shared_ptr<VideoFile> file;
  std::string error;
};

void VideoPlayer::Describe(ClassTable& table) {
  Renderer::Describe(table);
  table.Fields<&VideoPlayer::size, &VideoPlayer::isLooping, &VideoPlayer::volume>();
  table.Operations<&VideoPlayer::Play, &VideoPlayer::Pause, &VideoPlayer::Stop>();
}

void VideoPlayer::SetSource(std::string path, std::shared_ptr<TextAsset> video) {
  if (path == url && video == clip) return;
  url = std::move(path), clip = std::move(video);
  preparation = {}, file = {}, voice = {}, texture = {};
  state = State::Stopped, seconds = 0;
}

void VideoPlayer::Prepare() {
  if (file || preparation) return;
  preparation = std::make_shared<Preparation>();
  // Works on copies of the source, so that `SetSource` can change the members while it runs.
  const auto read = [made = preparation, url = url, clip = clip] {
    try {
      const std::optional<std::string> bytes = clip ? clip->text : ReadFile(url, VideoFile::MOST_BYTES);
      if (!bytes) throw std::runtime_error("It is missing or too large");
      made->file = std::make_shared<VideoFile>(*bytes);
    } catch (const std::exception& error) {
      made->error = error.what();
    }
  };
  The<LoadQueue>().Start(read, [self = Ref<VideoPlayer>(this), made = preparation] {
    if (self && self->preparation == made) self->TakeIn(*made);
  });
}

void VideoPlayer::TakeIn(Preparation& done) {
  // Cleared first, so that after a failure `Prepare` can begin again. `done` lives on, held by the
  // caller.
  preparation = {};
  if (!done.file) return Fail(done.error);
  file = done.file;
  texture = std::make_shared<Texture>();
  if (Decode([this] { ShowDuePicture(); })) prepareCompleted.Raise();
}

void VideoPlayer::Play() {
  if (state == State::Playing) return;
  // Stopped with time on the clock means that it ran to its end, so it has to be rewound. A paused
  // video goes on where it was.
  if (state == State::Stopped && seconds > 0) Stop();
  state = State::Starting;
  Prepare();
}

void VideoPlayer::Pause() {
  if (state == State::Stopped) return;
  state = State::Paused;
  if (voice) voice->SetPaused(true);
}

void VideoPlayer::Stop() {
  state = State::Stopped;
  if (file) Decode([this] { Rewind(); });
}

void VideoPlayer::OnDisable() {
  Renderer::OnDisable();
  if (voice) voice->SetPaused(true);
}

void VideoPlayer::OnApplicationPause(bool paused) {
  if (paused && voice) voice->SetPaused(true);  // the next frame lets it go on
}

void VideoPlayer::Update() {
  if (!file || state == State::Stopped || state == State::Paused) return;
  // The sound starts at its beginning, so a voice is made only while the clock stands at 0.
  if (!voice && file->sound && seconds == 0) voice = The<Speaker>().Play(file->sound, volume, false);
  if (voice) {
    voice->SetVolume(volume);
    voice->SetPaused(false);
  }
  if (std::exchange(state, State::Playing) == State::Starting) return started.Raise();

  seconds += World::Get().clock.realStep;
  // The order matters: after a failed `Decode` there is no `file` to ask. The end comes only when
  // the last picture has had its time.
  if (!Decode([this] { ShowDuePicture(); }) || !file->IsAtEnd() || seconds < file->NextSeconds()) return;
  voice = {};
  // Set before the event, so that a listener that calls `Play` finds it stopped and has it
  // rewound.
  if (!isLooping) state = State::Stopped;
  if (!isLooping || Decode([this] { Rewind(); })) loopPointReached.Raise();
}

void VideoPlayer::Rewind() {
  voice = {}, seconds = 0;
  file->Rewind();
  ShowDuePicture();
}

void VideoPlayer::ShowDuePicture() {
  // With a picture each 0.04 seconds, a pause of 0.4 makes 10 due: 8 are taken now, the rest from
  // the next frame on.
  for (int i = 0; i < MOST_PICTURES_IN_A_FRAME && !file->IsAtEnd() && file->NextSeconds() <= seconds; ++i) {
    file->Take(texture->picture);
    texture->Changed();
  }
}

bool VideoPlayer::Decode(const std::function<void()>& work) {
  try {
    work();
    return true;
  } catch (const std::runtime_error& error) {
    Fail(error.what());
    return false;
  }
}

void VideoPlayer::Fail(std::string why) {
  SetSource({}, {});
  // Needed although `SetSource` stops too: without any source that returns early, and `Starting`
  // would remain.
  state = State::Stopped;
  errorReceived.Raise(std::move(why));
}

Bounds VideoPlayer::LocalBounds() {
  if (!texture) return {{}, size};
  const Vector2 pixels{float(texture->Width()), float(texture->Height())};
  // The smaller factor keeps the proportions: 400 by 400 pixels in 640 by 360 are scaled by 0.9,
  // to 360 by 360.
  return {{}, pixels * std::min(size.x / pixels.x, size.y / pixels.y)};
}

void VideoPlayer::AddTo(DrawQueue& queue, DrawItem item) {
  if (!texture) return;
  const Vector2 shown = LocalBounds().size.XY();
  mesh.Clear();
  for (const Vector2 parts : {Vector2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
    mesh.corners.push_back({(parts - Vector2{0.5f, 0.5f}) * shown, PixelAt(*texture, parts)});
  }
  item.mesh = &mesh;
  item.texture = texture.get();
  queue.Add(item);
}

}  // namespace Velmora
