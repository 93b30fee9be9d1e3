/*
 * Draws squares on a real, mostly offscreen screen of 32 x 32 pixels and reads the colours back.
 * Fill() puts one square through the DrawQueue and keeps the picture, from which At() takes single
 * pixels, counted from the upper left. Definitions in this program stand in for two SDL functions
 * and one of the driver's, steered by the variables at the top. Tests that need another kind of
 * screen close the fixture's and open their own.
 */
#include <GLES2/gl2.h>
#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include "engine/draw/gpu/DrawQueue.h"

namespace {

int displayHertz = 0, beatsPerPicture = 0;
bool isOldChip = false;

}  // namespace

/// The system's own functions, with a display of this test.
extern "C" int SDL_GetCurrentDisplayMode(int, SDL_DisplayMode* mode) {
  mode->refresh_rate = displayHertz;
  return 0;
}
extern "C" int SDL_GL_SetSwapInterval(int beats) {
  beatsPerPicture = beats;
  return 0;
}
/// The driver's own function; an old chip doesn't know the word for high precision in fragment shaders.
extern "C" void glShaderSource(GLuint shader, GLsizei count, const char* const* texts, const GLint* lengths) {
  // RTLD_NEXT finds the driver's function behind this one; a plain call would come back here
  // without end.
  static const auto real = reinterpret_cast<decltype(&glShaderSource)>(dlsym(RTLD_NEXT, "glShaderSource"));
  std::string text = *texts;
  // One letter is replaced, so the shader's test for the word fails while the length stays the
  // same and the given lengths remain right. Just the first text is passed on, so callers must
  // give one that ends in a null.
  if (const auto at = text.find("GL_FRAGMENT_PRECISION_HIGH"); isOldChip && at != text.npos) text[at] = '_';
  const char* const told = text.c_str();
  real(shader, count, &told, lengths);
}

namespace Velmora {
namespace {

/// Draws real pixels, without a window: one unit is one pixel.
class ScreenTest : public testing::Test {
 protected:
  struct Pixel {
    int r, g, b;
    bool operator==(const Pixel&) const = default;
    friend void PrintTo(Pixel p, std::ostream* out) { *out << p.r << "," << p.g << "," << p.b; }
  };

  ScreenTest() {
    view.height = 32;
    view.screen = {32, 32};
    view.place.origin.z = -10;
  }
  // The flag outlives the fixture, so it is put back here even when a test ends early.
  ~ScreenTest() override { isOldChip = false; }
  /// Draws a square of 16 pixels round the middle, over what was drawn before.
  void Fill(Texture* texture, Shading shading, Ink ink, int cutoff = 255) {
    Mesh mesh;
    for (const float y : {-8.0f, 8.0f}) {
      for (const float x : {-8.0f, 8.0f}) {
        const Vector2 pixel(texture && x > 0 ? float(texture->Width()) : 0,
                            texture && y < 0 ? float(texture->Height()) : 0);
        mesh.corners.push_back({.position = {x, y}, .pixel = pixel, .cutoff = std::uint8_t(cutoff)});
      }
    }
    // The item points to this placement and to the mesh, so it is drawn before both go out of
    // scope.
    const Placement place;
    DrawItem item{&mesh, &place, texture, shading, ink, std::uint8_t(cutoff)};
    item.smear = smear;
    queue.Add(item);
    queue.Draw(*screen, {&view, 1});
    frame = screen->ReadFrame();
  }
  Pixel At(int x, int y) const {
    const std::uint8_t* p = &frame.pixels[(std::size_t(y) * frame.width + x) * 4];
    return {p[0], p[1], p[2]};
  }

  std::unique_ptr<Gpu> screen = OpenScreen({.title = "test", .width = 32, .height = 32, .offscreen = true});
  View view;
  DrawQueue queue;
  Picture frame;
  float smear = 0;
};

TEST_F(ScreenTest, ColoursCoverMixAndAdd) {
  Fill(nullptr, Shading::Plain, Ink::Of({0, 0.4f, 0.8f}));
  EXPECT_EQ(At(16, 16), (Pixel{0, 102, 204}));
  EXPECT_EQ(At(2, 2), (Pixel{0, 0, 0}));
  Fill(nullptr, Shading::Plain, Ink::Of({1, 0, 0, 0.5f}));
  // Half of the red covers half of what was there: 128, 102 / 2 = 51 and 204 / 2 = 102. The
  // additive green below then adds 0.2 * 255 = 51 and leaves the rest as it is.
  EXPECT_EQ(At(16, 16), (Pixel{128, 51, 102}));
  Fill(nullptr, Shading::Plain, Ink::Of({0, 1, 0, 0.2f}, true));
  EXPECT_EQ(At(16, 16), (Pixel{128, 102, 102}));
}

TEST_F(ScreenTest, PicturesStandUprightAndFollowTheirChanges) {
  Texture texture;
  texture.picture = {2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255}};
  Fill(&texture, Shading::Plain, {});
  // The first row of a picture is its upper one. The pixels looked at lie near the square's
  // corners, where smoothing between the four colours wouldn't reach.
  EXPECT_EQ(At(9, 9), (Pixel{255, 0, 0}));
  EXPECT_EQ(At(22, 9), (Pixel{0, 255, 0}));
  EXPECT_EQ(At(9, 22), (Pixel{0, 0, 255}));
  texture.picture.pixels[0] = 0;
  // The pixels were edited in place, which has to be told before the next drawing.
  texture.Changed();
  Fill(&texture, Shading::Plain, {});
  EXPECT_EQ(At(9, 9), (Pixel{0, 0, 0}));
}

TEST_F(ScreenTest, CutoffShowsWhatHasAppearedAndOverlayKeepsLightAndDark) {
  Texture ramp;  // appears from left to right
  ramp.picture = {2, 1, {64, 64, 64, 64, 192, 192, 192, 192}};
  // A pixel shows where its value is below the cutoff: 64 does at 128, 192 doesn't.
  Fill(&ramp, Shading::Cutoff, Ink::Of({1, 0, 0}), 128);
  EXPECT_EQ(At(9, 16), (Pixel{255, 0, 0}));
  EXPECT_EQ(At(22, 16), (Pixel{0, 0, 0}));

  Texture greys;
  greys.picture = {2, 1, {0, 0, 0, 255, 255, 255, 255, 255}};
  Fill(&greys, Shading::Overlay, Ink::Of({1, 0.5f, 0}));
  EXPECT_EQ(At(9, 16), (Pixel{0, 0, 0}));
  EXPECT_EQ(At(22, 16), (Pixel{255, 255, 255}));
}

TEST_F(ScreenTest, LettersHaveSmoothEdgesOnOldChipsToo) {
  Texture letter;  // its ninth pixel lies just within the edge
  letter.holdsDistances = true;
  letter.picture = {16, 1};
  // The letter's pixels match the screen's one to one, starting at 8, so its ninth lands on 16.
  // With 130 it is just above the edge value of 128 and comes out partly covered, while its
  // neighbours are fully outside and inside.
  for (int x = 0; x < 16; ++x)
    letter.picture.pixels.push_back(std::uint8_t(130 + (x - 8) * 255 / (2 * LETTER_REACH)));
  for (const bool old : {false, true}) {
    SCOPED_TRACE(old);
    // Shaders are handed to the driver for a new screen, so the flag must be set before it opens.
    isOldChip = old;
    // Without this the old screen would be closed after the new one had opened, as an assignment
    // makes the new value first.
    screen.reset();
    screen = OpenScreen({.title = "test", .width = 32, .height = 32, .offscreen = true});
    queue.Clear(), Fill(&letter, Shading::Text, {}, 128);
    EXPECT_EQ(At(15, 16).r, 0);
    EXPECT_NEAR(At(16, 16).r, 184, 4);
    EXPECT_EQ(At(17, 16).r, 255);
  }
}

TEST_F(ScreenTest, ACameraDrawsOnlyWithinItsClipRectangle) {
  view.clip = Rect{0, 0, 16, 32};
  Fill(nullptr, Shading::Plain, {});
  EXPECT_EQ(At(15, 16), (Pixel{255, 255, 255}));
  EXPECT_EQ(At(16, 16), (Pixel{0, 0, 0}));
}

TEST_F(ScreenTest, ATextureMayOutliveItsScreen) {
  Texture texture;
  texture.picture = {1, 1, {255, 0, 0, 255}};
  for (int i = 0; i < 2; ++i) {
    Fill(&texture, Shading::Plain, {});
    EXPECT_EQ(At(16, 16), (Pixel{255, 0, 0}));
    screen.reset();
    screen = OpenScreen({.title = "test", .width = 32, .height = 32, .offscreen = true});
  }
}

TEST_F(ScreenTest, BeyondTheirRoomThePackedTexturesSeenLongestAgoAreFreed) {
  screen.reset();
  screen = OpenScreen({.title = "test", .width = 32, .height = 32, .offscreen = true, .textureBytes = 12});
  std::string unpacked;
  Texture textures[3];  // two have room
  for (int i = 0; i < 3; ++i) {
    textures[i].picture = {1, 1};
    // Adds the texture's letter each time it is unpacked, so the string tells which ones were and
    // in what order.
    textures[i].unpack = [&, i] { return unpacked += char('a' + i), Picture{1, 1, {255, 0, 0, 255}}; };
  }
  const auto showEach = [&] {
    for (Texture& texture : textures) queue.Clear(), Fill(&texture, Shading::Plain, {});
  };
  showEach();
  showEach();
  EXPECT_EQ(unpacked, "abc") << "what is in use stays, room or not";
  // Once the driver has the pixels, the copy in main memory is given back.
  EXPECT_EQ(textures[0].picture.pixels.capacity(), 0u);

  // After so many frames unseen the textures count as out of use. The first was seen longest ago
  // and goes; the other two fit and needn't be unpacked again.
  for (int frames = 0; frames < 130; ++frames) queue.Clear(), Fill(nullptr, Shading::Plain, {});
  for (const int i : {2, 1, 0}) queue.Clear(), Fill(&textures[i], Shading::Plain, {});
  EXPECT_EQ(unpacked, "abca");
  EXPECT_EQ(At(16, 16), (Pixel{255, 0, 0}));
}

TEST_F(ScreenTest, WhatWasUnpackedAheadIsWithTheDriverBeforeItIsDrawn) {
  // Declared before the texture, whose function refers to it, and so destroyed after it.
  int unpacked = 0;
  Texture texture;
  texture.picture = {1, 1};
  texture.unpack = [&] { return ++unpacked, Picture{1, 1, {255, 0, 0, 255}}; };
  {  // one that nobody wants any more
    Texture gone;
    gone.UnpackAhead();
  }
  texture.UnpackAhead();
  // A drawing that doesn't use the texture is enough to hand over its pixels; the next one then
  // draws it without unpacking again.
  Fill(nullptr, Shading::Plain, {});
  EXPECT_TRUE(texture.picture.pixels.empty());
  queue.Clear(), Fill(&texture, Shading::Plain, {});
  EXPECT_EQ(At(16, 16), (Pixel{255, 0, 0}));
  EXPECT_EQ(unpacked, 1);
}

TEST_F(ScreenTest, WhatSpinsIsSmearedUpAndDownOnly) {
  smear = 8;
  Fill(nullptr, Shading::Plain, {});
  EXPECT_GT(At(16, 16).r, 235);
  // Row 5 lies three above the square and gets light from the smear; row 26 is its mirror image,
  // and column 5 beside the square stays black.
  EXPECT_GT(At(16, 5).r, 60);
  EXPECT_LT(At(16, 5).r, At(16, 9).r);
  EXPECT_EQ(At(16, 5), At(16, 26));
  EXPECT_EQ(At(5, 16).r, 0);
}

TEST_F(ScreenTest, AWindowBecomesSmallerInItsOwnShapeWhereTheDisplayHasNoRoomForIt) {
  const struct {
    int width, height;
    // The display has 1000 x 600: 1280 x 720 is limited by its width, 720 * 1000 / 1280 = 562.5,
    // and 640 x 720 by its height, 640 * 600 / 720 = 533.3. Parts of a pixel are dropped.
    Vector2 opened;
  } cases[] = {{1280, 720, {1000, 562}}, {640, 720, {533, 600}}, {640, 480, {640, 480}}};
  for (const auto& [width, height, opened] : cases) {
    screen.reset();
    // It ends with its only window.
    FILE* const display =
        popen("exec timeout 60 Xvfb -displayfd 1 -terminate -screen 0 1000x600x24 2>/dev/null", "r");
    int number = 0;
    // The server writes its number once it is ready, so reading it also waits for the start.
    ASSERT_EQ(std::fscanf(display, "%d", &number), 1);
    setenv("DISPLAY", (":" + std::to_string(number)).c_str(), true);
    setenv("SDL_VIDEODRIVER", "x11", true);
    screen = OpenScreen({.title = "test", .width = width, .height = height});
    EXPECT_EQ(screen->Size(), opened);
    // The server ends when its last window closes, and pclose() waits for that, so the screen has
    // to go first.
    screen.reset();
    for (const char* name : {"DISPLAY", "SDL_VIDEODRIVER"}) unsetenv(name);
    pclose(display);
  }
}

/// The player moves the window from display to display.
TEST_F(ScreenTest, EachPictureStandsThereForAsManyBeatsAsTheOthers) {
  // The aim is about 60 pictures a second: 240 hertz gives four beats, and 119 counts as 120. At
  // 90 hertz two beats would leave 45 pictures, so it stays at one.
  const std::pair<int, int> cases[] = {{0, 1},  // it doesn't say
                                       {59, 1},  {60, 1},  {75, 1},  {90, 1}, {119, 2},
                                       {120, 2}, {144, 2}, {240, 4}, {30, 1}};
  for (const auto& [hertz, beats] : cases) {
    displayHertz = hertz;
    // The same screen is shown throughout, so the rate has to be asked for again after it changes.
    screen->Show();
    EXPECT_EQ(beatsPerPicture, beats) << hertz;
  }
}

}  // namespace
}  // namespace Velmora
