/*
 * Opens a window with an OpenGL ES 2 context through SDL and draws frames of batches into it. Draw
 * sends a frame's corners and indices to the driver, DrawView draws the batches of one camera, and
 * Use brings the driver's copy of a texture up to date before it is drawn. The textures that the
 * driver holds stand in known, which Use fills and Forget empties; those passed to Expect are
 * uploaded a few at a time at the end of Draw. The lock guards the queue of expected textures
 * alone, so the rest belongs on the thread that has the context.
 */
#include "engine/draw/gpu/GlScreen.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <chrono>
#include <stdexcept>

#include "engine/world/World.h"

namespace Velmora {
namespace {

// A corner's pixel counts in pixels of the sheet; place turns it into the parts of 1 that
// texture2D takes, while texel keeps the pixels, from which the last fragment shader works out the
// size on the screen.
constexpr const char* VERTEX = R"(
uniform mat4 matrix;
uniform vec2 pixelSize;
attribute vec3 position;
attribute vec2 pixel;
attribute vec4 ink;
attribute vec4 shape;
varying vec2 texel;
varying vec2 place;
varying vec4 color;
varying vec4 limits;
void main() {
  gl_Position = matrix * vec4(position, 1.0);
  texel = pixel;
  place = pixel * pixelSize;
  color = ink;
  limits = shape;
}
)";

/// Old chips are less precise here than for corners, and refuse a uniform that both shaders have.
constexpr const char* FRAGMENT_HEAD = R"(
#extension GL_OES_standard_derivatives : enable
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D picture;
varying vec2 texel;
varying vec2 place;
varying vec4 color;
varying vec4 limits;
const float reach = )";

/// By `Shading`.
constexpr const char* FRAGMENTS[] = {
    R"(
void main() { gl_FragColor = texture2D(picture, place) * color; }
)",
    R"(
void main() {
  vec4 t = texture2D(picture, place);
  float seen = step(0.002, t.a) * clamp((limits.x - t.a) / max(fwidth(t.a), 0.004) + 1.0, 0.0, 1.0);
  gl_FragColor = vec4(t.rgb / max(t.a, 0.002), 1.0) * color * seen;
}
)",
    R"(
void main() {
  vec4 t = texture2D(picture, place);
  vec3 grey = t.rgb / max(t.a, 0.002);
  vec3 tint = color.rgb / max(color.a, 0.002);
  vec3 dark = 2.0 * grey * tint;
  vec3 light = 1.0 - 2.0 * (1.0 - grey) * (1.0 - tint);
  gl_FragColor = vec4(mix(dark, light, step(0.5, grey)), 1.0) * t.a * color.a;
}
)",
    // How far the distance changes from one point of the screen to the next follows from the letter's size on
    // the screen.
    R"(
void main() {
  float distance = texture2D(picture, place).a;
  vec2 across = dFdx(texel), up = dFdy(texel);
  float point = sqrt(0.5 * (dot(across, across) + dot(up, up))) / (2.0 * reach);
  float blur = max(point, limits.y);
  float ink = clamp((distance - limits.x) / blur + 0.5, 0.0, 1.0);
  // Full strength stands for "not hollow". Otherwise it ends where the letter itself covers all.
  ink *= clamp((limits.z + floor(limits.z) - distance) / point + 1.5, 0.0, 1.0);
  gl_FragColor = color * ink;
}
)",
};

// A name's position here is the number that SetAttributes uses for it. Link binds the same numbers
// in each program, so one setup serves them all.
constexpr const char* ATTRIBUTES[] = {"position", "pixel", "ink", "shape"};

/// Throws with the driver's own words when it refused a shader or a program of them.
void Check(unsigned id, GLenum what, decltype(glGetShaderiv) ask, decltype(glGetShaderInfoLog) explain) {
  int good = 0;
  ask(id, what, &good);
  if (good) return;
  char why[1024] = {};
  explain(id, sizeof why, nullptr, why);
  throw std::runtime_error(std::string("The graphics driver refuses a shader: ") + why);
}

unsigned Compile(GLenum kind, const std::string& text) {
  const unsigned shader = glCreateShader(kind);
  const char* lines = text.c_str();
  glShaderSource(shader, 1, &lines, nullptr);
  glCompileShader(shader);
  Check(shader, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog);
  return shader;
}

unsigned Link(const char* fragment) {
  const unsigned program = glCreateProgram();
  // The fragment head breaks off in the middle of a constant; the value of LETTER_REACH and the
  // semicolon complete it.
  const unsigned shaders[] = {
      Compile(GL_VERTEX_SHADER, VERTEX),
      Compile(GL_FRAGMENT_SHADER, FRAGMENT_HEAD + std::to_string(LETTER_REACH) + ";" + fragment)};
  for (unsigned shader : shaders) glAttachShader(program, shader);
  // Such bindings take effect when the program is linked, so they have to come first.
  for (unsigned i = 0; i < std::size(ATTRIBUTES); ++i) glBindAttribLocation(program, i, ATTRIBUTES[i]);
  glLinkProgram(program);
  Check(program, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog);
  // The driver keeps attached shaders until their program is gone; this only gives up our hold on
  // them.
  for (unsigned shader : shaders) glDeleteShader(shader);
  return program;
}

/// Half as wide and high; an odd last row or column is dropped.
Picture Half(const Picture& whole) {
  constexpr int COLORS = 4;
  Picture half{std::max(1, whole.width / 2), std::max(1, whole.height / 2)};
  half.pixels.resize(std::size_t(half.width) * half.height * COLORS);
  // A picture one pixel wide or high has no neighbour on that side; a step of 0 takes the same
  // pixel twice instead of reading past the end.
  const int right = whole.width > 1 ? COLORS : 0, down = whole.height > 1 ? whole.width * COLORS : 0;
  std::uint8_t* to = half.pixels.data();
  for (int y = 0; y < half.height; ++y) {
    const std::uint8_t* from = whole.pixels.data() + std::size_t(y) * 2 * whole.width * COLORS;
    for (int x = 0; x < half.width; ++x, from += 2 * right) {
      // The added 2 rounds to the nearest: 10, 10, 10 and 12 sum to 42, and 44 / 4 gives 11.
      for (int i = 0; i < COLORS; ++i) {
        *to++ = std::uint8_t((from[i] + from[i + right] + from[i + down] + from[i + right + down] + 2) / 4);
      }
    }
  }
  return half;
}

/// Puts the window, with its frame, in the middle of what the system's bars leave free. Where that is too
/// little it becomes smaller, in its own shape.
void FitIntoDisplay(SDL_Window* window, int width, int height) {
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return;
  int top = 0, left = 0, bottom = 0, right = 0;
  SDL_PumpEvents();  // they tell of the frame
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
  // SDL measures a window without its frame, so the frame is taken off the room first.
  room = {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};
  // For a window of 2048 x 1536 in a room of 1536 x 768 the parts are 0.75 and 0.5; the smaller
  // one gives 1024 x 768. The 1 keeps the window from growing.
  const float part = std::min({1.0f, float(room.w) / float(width), float(room.h) / float(height)});
  width = int(float(width) * part), height = int(float(height) * part);
  SDL_SetWindowSize(window, width, height);
  SDL_SetWindowPosition(window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
}

/// Each picture stands there as long as the others when it takes the same number of the display's beats: as
/// many as come nearest to the pace that drawing aims at, without being slower.
int BeatsPerPicture(int hertz) {
  // Rounding down keeps the pace from falling below the aim: if that is 60, a display of 144 hertz
  // gets 145 / 60 = 2 beats, so 72 pictures a second. An interval of 0 wouldn't wait for the
  // display at all, hence at least 1.
  return std::max(1, (hertz + 1) / FRAMES_PER_SECOND);  // 59.94 may be told as 59
}

// The driver ties these settings to the buffer that is bound to GL_ARRAY_BUFFER at this moment, so
// corners must be bound before. Filling that buffer anew later doesn't undo them.
void SetAttributes() {
  const auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, position)));
  glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, pixel)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), at(offsetof(Corner, ink)));
  // Reads four bytes from cutoff on, so the values for shape must lie side by side in Corner.
  // GL_TRUE turns 0 to 255 into 0 to 1.
  glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), at(offsetof(Corner, cutoff)));
  for (unsigned i = 0; i < std::size(ATTRIBUTES); ++i) glEnableVertexAttribArray(i);
}

}  // namespace

GlScreen* GlScreen::open = nullptr;
std::mutex GlScreen::expecting;
std::deque<Texture*> GlScreen::expected;

GlScreen::GlScreen(const ScreenOptions& options)
    : Gpu(options.width, options.height),
      textureBytes(options.textureBytes),
      displayHertz(FRAMES_PER_SECOND) {
  if (open) throw std::logic_error("A screen is open already");
  const char* wanted = std::getenv("SDL_VIDEODRIVER");
  if (options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  const bool ready = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  // Done before the result is looked at, so that it happens after a failure too.
  if (options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, wanted);
  if (!ready) throw std::runtime_error(std::string("No picture can be shown here: ") + SDL_GetError());

  SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
  // Attributes count for windows and contexts created after them.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
  SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
  window =
      SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                       options.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (window) context = SDL_GL_CreateContext(window);
  if (!context) {
    // Kept before Close, whose own calls to SDL could replace the message. Close is called by hand
    // because a constructor that throws runs no destructor.
    const std::string why = SDL_GetError();
    Close();
    throw std::runtime_error("No picture can be drawn here: " + why);
  }
  if (Driver() != "offscreen") FitIntoDisplay(window, options.width, options.height);
  // Starts with the assumed rate; Show sets the interval again as soon as the display tells
  // another.
  SDL_GL_SetSwapInterval(BeatsPerPicture(displayHertz));
  KeepAwake(false);

  // DrawView picks a program by the number of its Shading, so the order must be the same as in
  // FRAGMENTS.
  for (std::size_t i = 0; i < std::size(programs); ++i) {
    const unsigned id = Link(FRAGMENTS[i]);
    programs[i] = {id, glGetUniformLocation(id, "matrix"), glGetUniformLocation(id, "pixelSize")};
  }
  glGenBuffers(1, &corners);
  glGenBuffers(1, &indices);
  // Both buffers stay bound from here on; Draw fills them without binding them again.
  glBindBuffer(GL_ARRAY_BUFFER, corners);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  SetAttributes();
  glEnable(GL_BLEND);
  // Colors arrive already multiplied by their alpha, and what lies behind is weakened by 1 -
  // alpha. With alpha 0 a color is purely added, as light.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // Pictures with one byte a pixel can have rows of any length, while the default expects each row
  // to begin at a multiple of 4.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  white.picture = {1, 1, {255, 255, 255, 255}};
  // Set last, so that a constructor that throws leaves no screen marked as open.
  open = this;
}

// The textures have to go while their context still lives. Forget sets their driverId to 0, so
// another screen would upload them afresh.
GlScreen::~GlScreen() {
  while (!known.empty()) Forget(**known.begin());
  open = nullptr;
  Close();
}

// Also serves a constructor that failed halfway, which is why window and context may be missing.
void GlScreen::Close() {
  if (context) SDL_GL_DeleteContext(context);
  if (window) SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// Only queues the texture; the upload itself waits for UploadExpected.
void GlScreen::Expect(Texture& texture) {
  const std::lock_guard lock(expecting);
  expected.push_back(&texture);
}

void GlScreen::UploadExpected() {
  using Time = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds ROOM_IN_A_FRAME{2};
  const Time::time_point start = Time::now();
  // The time is checked before each texture, so a large one may run past the limit, but no other
  // begins after it.
  while (Time::now() - start < ROOM_IN_A_FRAME) {
    Texture* next = nullptr;
    {
      // Held only while the queue is touched, so that Expect never waits for an upload.
      const std::lock_guard lock(expecting);
      if (expected.empty()) return;
      next = expected.front();
      expected.pop_front();
    }
    // It may have been drawn meanwhile, or packed again.
    if (!next->driverId && !next->picture.pixels.empty()) Use(*next);
  }
}

void GlScreen::Forget(Texture& texture) {
  {
    const std::lock_guard lock(expecting);
    std::erase(expected, &texture);
  }
  // Without an open screen, or for a texture that it doesn't know, there is nothing to delete.
  if (!open || !open->known.erase(&texture)) return;
  glDeleteTextures(1, &texture.driverId);
  // With 0 here, Use creates and uploads the texture again if it is drawn once more.
  texture.driverId = 0;
}

/// One in a frame at most.
void GlScreen::ReleaseUnseen() {
  constexpr int KEPT_FRAMES = 60;
  std::size_t bytes = 0;
  Texture* oldest = nullptr;
  for (Texture* texture : known) {
    // Textures without unpack are neither counted nor released.
    if (!texture->unpack) continue;
    // Four bytes a pixel plus a third for the smaller pictures make 16 / 3: a sheet of 1024 x 1024
    // counts as 5592405 bytes.
    bytes += std::size_t(texture->Width()) * texture->Height() * 16 / 3;  // with its smaller pictures
    if (!oldest || texture->lastDrawn < oldest->lastDrawn) oldest = texture;
  }
  // More than 0 bytes means that a texture was counted, so oldest is set here. Textures drawn
  // within the last 60 frames stay even above the limit, or they would be uploaded again at once.
  if (bytes > textureBytes && framesDrawn - oldest->lastDrawn >= KEPT_FRAMES) Forget(*oldest);
}

// In real pixels, which on dense displays are more than the units that Resize takes.
Vector2 GlScreen::Size() const {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  return {float(width), float(height)};
}

void GlScreen::Resize(int width, int height) { SDL_SetWindowSize(window, width, height); }

std::string GlScreen::Driver() const { return SDL_GetCurrentVideoDriver(); }

void GlScreen::Show() {
  // Without a window nothing holds us back, and the driver would pile up frames that it hasn't drawn yet.
  if (Driver() == "offscreen") glFinish();
  // The player may have moved the window to another display.
  if (const int hertz = DisplayHertz(); hertz != std::exchange(displayHertz, hertz))
    SDL_GL_SetSwapInterval(BeatsPerPicture(hertz));
  SDL_GL_SwapWindow(window);
}

int GlScreen::DisplayHertz() const {
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode);
  // The mode stays zeroed if SDL can't tell it, and the rate that drawing aims at takes its place.
  return mode.refresh_rate > 0 ? mode.refresh_rate : FRAMES_PER_SECOND;
}

std::chrono::duration<double> GlScreen::ShortestFrame() const {
  const int beats = SDL_GL_GetSwapInterval();  // some drivers take no more than one
  // Where swapping doesn't wait for the display, the base class sets the pace.
  if (beats < 1 || Driver() == "offscreen") return Gpu::ShortestFrame();
  // A frame that begins a little late must not miss its turn.
  constexpr double PART_OF_PICTURE = 0.9;
  // At 60 hertz and one beat this is 0.9 / 60 = 15 ms instead of 16.7; the swap waits for the
  // rest.
  return std::chrono::duration<double>(PART_OF_PICTURE * beats / displayHertz);
}

void GlScreen::KeepAwake(bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

void GlScreen::Draw(const DrawnFrame& frame) {
  Gpu::Draw(frame);
  // Counted before the drawing, as Use marks textures with this number and ReleaseUnseen compares
  // against it.
  ++framesDrawn;
  const auto bytes = [](const auto& list) { return GLsizeiptr(list.size_bytes()); };
  // Replacing the whole store lets the driver hand out fresh room instead of waiting until the
  // last frame's has been read.
  glBufferData(GL_ARRAY_BUFFER, bytes(frame.corners), frame.corners.data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, bytes(frame.indices), frame.indices.data(), GL_STREAM_DRAW);
  const Vector2 size = Size();
  // A first view that fills the whole screen with its background makes another clearing needless.
  // Otherwise old content could remain between the views.
  const bool covered =
      !frame.views.empty() && frame.views[0].background && frame.views[0].area == Rect{0, 0, size.x, size.y};
  if (!covered) {
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // Clearing obeys the scissor too, so a view's background fills its own area and no more.
  glEnable(GL_SCISSOR_TEST);
  for (const DrawnFrame::View& view : frame.views) DrawView(frame, view);
  glDisable(GL_SCISSOR_TEST);
  // Comes after the views, so that textures needed in this frame have had their turn in Use
  // already.
  UploadExpected();
  ReleaseUnseen();
}

void GlScreen::DrawView(const DrawnFrame& frame, const DrawnFrame::View& view) {
  const Vector2 size = Size();
  // The matrix is made for the whole screen; the view's area only cuts off, through the scissor.
  glViewport(0, 0, int(size.x), int(size.y));
  // The edges are rounded, not the width, so that neighbours meet: areas from 0 to 100.4 and from
  // 100.4 to 200 share the edge 100. A negative width or height would be an error for the driver,
  // hence the 0.
  const int left = int(std::lround(view.area.x)), bottom = int(std::lround(view.area.y));
  glScissor(left, bottom, std::max(0, int(std::lround(view.area.Right())) - left),
            std::max(0, int(std::lround(view.area.Top())) - bottom));
  if (view.background) {
    const Color color = *view.background;
    // Multiplied by alpha, as the blending expects of all colors.
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // Both start empty in each view, so that a program gets this view's matrix at its first use
  // here.
  const Program* used = nullptr;
  const Texture* bound = nullptr;
  for (std::size_t i = view.firstBatch; i < view.firstBatch + view.batchCount; ++i) {
    const DrawnFrame::Batch& batch = frame.batches[i];
    const Program& program = programs[int(batch.shading)];
    // White leaves a color as it is when multiplied, so things without a picture show their plain
    // ink.
    Texture& texture = batch.texture && batch.texture->Width() > 0 ? *batch.texture : white;
    if (&program != used) {
      glUseProgram(program.id);
      glUniformMatrix4fv(program.matrix, 1, GL_FALSE, view.matrix);
    }
    if (&texture != bound) Use(texture);
    // Each program keeps its own pixelSize, so it must be set after a change of program as well as
    // of texture.
    if (&program != used || &texture != bound) {
      glUniform2f(program.pixelSize, 1.0f / float(texture.Width()), 1.0f / float(texture.Height()));
    }
    used = &program, bound = &texture;
    // The driver wants the start in bytes, while firstIndex counts indices of four bytes.
    glDrawElements(GL_TRIANGLES, GLsizei(batch.indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(batch.firstIndex * sizeof(std::uint32_t)));
  }
}

void GlScreen::Use(Texture& texture) {
  if (!texture.driverId) {
    glGenTextures(1, &texture.driverId);
    known.insert(&texture);
    // No real picture has this size, so the comparison below leads to an upload.
    texture.driverWidth = texture.driverHeight = 0;
  }
  glBindTexture(GL_TEXTURE_2D, texture.driverId);
  texture.lastDrawn = framesDrawn;
  if (texture.driverWidth != texture.Width() || texture.driverHeight != texture.Height()) {
    Upload(texture);
  } else if (texture.changedFrom < texture.changedTo) {
    // With one byte a pixel and no smaller pictures, the changed rows are enough: rows 10 to 14 of
    // a sheet 512 wide are 2048 bytes from byte 5120 on.
    if (texture.holdsDistances) {
      glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture.changedFrom, texture.Width(),
                      texture.changedTo - texture.changedFrom, GL_ALPHA, GL_UNSIGNED_BYTE,
                      texture.picture.pixels.data() + std::size_t(texture.changedFrom) * texture.Width());
    } else {
      // The smaller pictures depend on the large one, so all of them are made and sent again.
      Upload(texture);
    }
  }
  // An empty range tells Texture::Changed to start a new one.
  texture.changedFrom = texture.changedTo = 0;
}

void GlScreen::Upload(Texture& texture) {
  const GLenum format = texture.holdsDistances ? GL_ALPHA : GL_RGBA;
  const bool smaller = !texture.holdsDistances && texture.Width() * texture.Height() > 1;
  // The filter stands first, or some drivers make the smaller pictures once more by themselves.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  // ES 2 requires clamping for sides that aren't powers of two; it also keeps the opposite edge
  // from showing through.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  const auto send = [&](int level, const Picture& picture) {
    glTexImage2D(GL_TEXTURE_2D, level, GLint(format), picture.width, picture.height, 0, format,
                 GL_UNSIGNED_BYTE, picture.pixels.data());
  };
  send(0, texture.Unpacked());
  if (smaller) {
    Picture half = Half(texture.picture);
    // The row of levels must reach 1 x 1, or the driver takes the texture for incomplete: 8 x 2
    // goes on with 4 x 1, 2 x 1 and 1 x 1.
    for (int level = 1;; ++level) {
      send(level, half);
      if (half.width == 1 && half.height == 1) break;
      half = Half(half);
    }
  }
  texture.driverWidth = texture.Width(), texture.driverHeight = texture.Height();
  // Stands last, because Half reads the picture above.
  texture.Repack();
}

Picture GlScreen::ReadFrame() {
  const Vector2 size = Size();
  Picture frame{int(size.x), int(size.y)};
  const std::size_t row = std::size_t(frame.width) * 4;
  frame.pixels.resize(row * frame.height);
  glReadPixels(0, 0, frame.width, frame.height, GL_RGBA, GL_UNSIGNED_BYTE, frame.pixels.data());
  // The driver gives the lowest row first, so the rows are swapped around the middle; with an odd
  // height the middle one stays.
  for (int y = 0; y < frame.height / 2; ++y) {
    std::swap_ranges(frame.pixels.begin() + y * row, frame.pixels.begin() + (y + 1) * row,
                     frame.pixels.end() - (y + 1) * row);
  }
  // Blending leaves various alphas behind, but the picture on the screen has no holes.
  for (std::size_t i = 3; i < frame.pixels.size(); i += 4) frame.pixels[i] = 255;
  return frame;
}

std::unique_ptr<Gpu> OpenScreen(const ScreenOptions& options) { return std::make_unique<GlScreen>(options); }

}  // namespace Velmora

#if __has_feature(address_sanitizer)
// The driver keeps a little for good. It must stay loaded until leaks are counted, or they can't be told from
// ours.
extern "C" int dlclose(void*) { return 0; }
// The leak checker asks for this text; each line excuses leaks whose call stack passes through the
// named library.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:_dri.so\nleak:libEGL\nleak:libGLX\nleak:libglapi\nleak:libGLdispatch\nleak:libLLVM\nleak:"
         "libX11\nleak:libfontconfig\n";
}
#endif
