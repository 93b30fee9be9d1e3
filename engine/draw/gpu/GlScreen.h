#pragma once
#include <deque>
#include <mutex>
#include <unordered_set>

#include "engine/draw/gpu/Gpu.h"

struct SDL_Window;

namespace Velmora {

/// Draws with OpenGL ES 2, in a window or offscreen.
class GlScreen final : public Gpu {
 public:
  explicit GlScreen(const ScreenOptions& options);
  ~GlScreen() override;

  Vector2 Size() const override;
  void Resize(int width, int height) override;
  void Draw(const DrawnFrame& frame) override;
  void Show() override;
  std::chrono::duration<double> ShortestFrame() const override;
  void KeepAwake(bool awake) override;
  Picture ReadFrame() override;
  std::string Driver() const override;

  /// The texture is unpacked and will soon be drawn. A few in each frame go to the driver before that, so
  /// that the first frame of a page isn't late for all of them. May run on any thread.
  static void Expect(Texture& texture);
  /// Takes the texture away from the driver; called when its last holder lets go.
  static void Forget(Texture& texture);

 private:
  struct Program {
    unsigned id;
    int matrix, pixelSize;
  };
  int DisplayHertz() const;
  void DrawView(const DrawnFrame& frame, const DrawnFrame::View& view);
  void Use(Texture& texture);
  void Upload(Texture& texture);
  void UploadExpected();
  void ReleaseUnseen();
  void Close();

  static GlScreen* open;
  static std::mutex expecting;
  static std::deque<Texture*> expected;
  const std::size_t textureBytes;
  SDL_Window* window = nullptr;
  void* context = nullptr;
  int displayHertz;
  Program programs[4] = {};
  unsigned corners = 0, indices = 0;
  Texture white;
  std::unordered_set<Texture*> known;
  std::int64_t framesDrawn = 0;
};

}  // namespace Velmora
