/*
 * Packs a small folder of content as the packer does for the game, and opens the result again with
 * the game's own Bundle and Json. A test changes its private copy of the sources, packs, and then
 * compares manifest, assets or pixels, or else expects an error that names the file and the
 * mistake. Later packings in a test write over the same output, which is how versions, leftovers
 * and the cache are examined.
 */
#include <SDL_image.h>
#include <gmock/gmock.h>

#include "engine/assets/Bundle.h"
#include "engine/draw/gpu/Picture.h"
#include "engine/sound/SoundClip.h"
#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/value/json/Json.h"
#include "packer/Content.h"
#include "packer/Files.h"
#include "tests/support/SourceFolder.h"
#include "tests/support/TemporaryFolder.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Shared by the tests and never written to; they work on the copy that the fixture makes.
const std::filesystem::path SOURCES = SourceFolder() / "tests/packer/content";

// Holds the temporary folder with the copied sources and the output next to each other.
struct PackContentTest : testing::Test {
  TemporaryFolder folder;
  // Both paths are built from the folder, which therefore has to be declared before them.
  std::filesystem::path sources = folder / "sources", out = folder / "out";

  PackContentTest() { std::filesystem::copy(SOURCES, sources, std::filesystem::copy_options::recursive); }

  // Reads the manifest back from the disk, so the tests see what was written. An error of the
  // packer passes through to the caller, on which the tests of faults rely.
  Json Pack() {
    PackContent(sources, out);
    return Json::Parse(ReadWhole(out / "network/AssetManifest-Android.json"));
  }
  std::shared_ptr<Bundle> Open(std::string_view file) { return Bundle::OpenFile((out / file).string()); }
};

TEST_F(PackContentTest, TheManifestNamesEveryBundleAndRemoteFile) {
  const Json manifest = Pack();
  // A name with a folder is divided between two entries: "_rooms/lounge" has the route "_rooms/"
  // and the file "lounge.bundle". The included bundle stands here twice because it is packed both
  // beside the game's data and for the network, and the size in the manifest has to fit both
  // files.
  const struct {
    const char *name, *type, *route, *file, *packedAs;
  } cases[] = {
      {"main", "exported", "", "main.bundle", "network/assetbundles/main.bundle"},
      {"_rooms/lounge", "exported", "_rooms/", "lounge.bundle", "network/assetbundles/_rooms/lounge.bundle"},
      {"starter", "included", "", "starter.bundle", "data/assetbundles/starter.bundle"},
      {"starter", "included", "", "starter.bundle", "network/assetbundles/starter.bundle"},
  };
  for (const auto& expected : cases) {
    const Json& entry = manifest["Bundles"][expected.name];
    EXPECT_EQ(entry["Type"].Text(), expected.type);
    EXPECT_EQ(entry["Route"].Text(), expected.route);
    EXPECT_EQ(entry["File"].Text(), expected.file);
    EXPECT_THAT(std::string(entry["Crc"].Text()), testing::MatchesRegex("[0-9a-f]{32}"));
    // The manifest keeps the size as text, so the real size is turned into text for the
    // comparison.
    EXPECT_EQ(entry["Size"].Text(), std::to_string(std::filesystem::file_size(out / expected.packedAs)));
  }
  EXPECT_EQ(manifest["Bundles"]["local"]["Type"].Text(), "resource");
  // The three names of the table and "local", which is a resource and has no bundle file checked
  // here.
  EXPECT_EQ(manifest["Bundles"].Size(), 4);

  const Json& remote = manifest["Configs"]["en_Dynamic_Sheet"];
  // Route and file name together lead to the packed copy below the network folder; its text shows
  // that it is the right one.
  EXPECT_EQ(ReadWhole(out / "network" / remote["Route"].Text() / remote["File"].Text()), "<texts/>\n");
  // The game carries the same manifest in its resources. If the two differed, it would start with
  // other versions than the network offers.
  EXPECT_EQ(Open("data/resources.bundle")->Text("Bundles/AssetManifest-Android"), manifest.Write());
}

TEST_F(PackContentTest, AssetsAreFoundByTheirPathsInWhateverCase) {
  Pack();
  const auto main = Open("network/assetbundles/main.bundle");
  EXPECT_THAT(*main->Text("Assets/Bundles/main/prefabs/dialogs/Hello.prefab"), HasSubstr("\"Hello\""));
  // A full path counts with its ending: the same sound is not found as an mp3.
  EXPECT_TRUE(main->Contains("assets/bundles/main/audio/click.aif"));
  EXPECT_FALSE(main->Contains("assets/bundles/main/audio/click.mp3"));
  // An asset is also found by its short path, without the bundle's folder and without an ending.
  // Its name keeps the capital letter of its file.
  EXPECT_EQ(main->Asset<SoundClip>("Audio/Click")->name, "Click");

  const auto sign = main->Asset<Texture>("Assets/Bundles/main/sign.png");
  // 8 by 4 pixels with four bytes each.
  ASSERT_EQ(sign->Unpacked().pixels.size(), 8 * 4 * 4);
  // Bytes 12 to 19 are the fourth and fifth pixel of the first row, on both sides of the border
  // between two colours. The fifth is a blue of half opacity: 255 times 128/255 gives 128, so
  // colour and alpha are the same number.
  EXPECT_THAT(std::vector(sign->picture.pixels.begin() + 12, sign->picture.pixels.begin() + 20),
              ElementsAre(255, 0, 0, 255, 0, 0, 128, 128))
      << "colours are multiplied with alpha";

  const auto resources = Open("data/resources.bundle");
  // Resources are asked for without a leading "Assets" and without an ending, and here, too, the
  // case doesn't matter.
  EXPECT_EQ(resources->Text("bundles/LOCAL/greeting"), "Hello\n");
  EXPECT_TRUE(resources->Asset<SoundClip>("sounds/tick"));
  EXPECT_EQ(resources->Text("Configs/limits"), "{\"limit\": 25}\n");
}

TEST_F(PackContentTest, ADrawingsOwnDefinitionHoldsOverTheSharedOneOfThatName) {
  // The drawing defines a red "disc" itself and uses it by that id, which the shared definitions
  // have as well. Taking the shared one would draw that over the red square.
  WriteWhole(
      sources / "bundles/main/own.svg",
      R"(<svg width="1" height="1"><rect id="disc" width="1" height="1" fill="#f00"/><use href="#disc"/></svg>)");
  Pack();
  const auto own = Open("network/assetbundles/main.bundle")->Asset<Texture>("own");
  // One pixel, red and opaque.
  EXPECT_THAT(own->Unpacked().pixels, ElementsAre(255, 0, 0, 255));
}

TEST_F(PackContentTest, ADrawingShowsWhateverIsEmbeddedInIt) {
  // An 8 by 8 picture in plain white, the same size as the drawings below, so that a correct
  // result is white to the last pixel.
  const std::shared_ptr<SDL_Surface> white(SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 24, SDL_PIXELFORMAT_RGB24),
                                           SDL_FreeSurface);
  SDL_FillRect(white.get(), nullptr, SDL_MapRGB(white->format, 255, 255, 255));
  IMG_SaveJPG(white.get(), (folder / "white.jpg").c_str(), 90);
  std::string photo = ReadWhole(folder / "white.jpg");
  // Grows the file to 8 MiB with zeros, and Base64 makes a third more of it: the attribute is
  // about 11 million characters long, far beyond an ordinary one.
  photo.resize(8 << 20);  // what follows the picture's end counts for nothing
  // The text "before" comes ahead of the svg element, where a style sheet instruction belongs, and
  // "inside" goes into it. In the data addresses %7B and %7D are the braces of a rule that fills
  // paths with white.
  const struct {
    const char* what;
    std::string before, inside;
  } cases[] = {
      {"a large photo", "",
       "<image width='8' height='8' href='data:image/jpeg;base64," + ToBase64(photo) + "'/>"},
      {"a gradient whose name has a blank", "",
       "<linearGradient id='My white'><stop stop-color='#fff'/></linearGradient>"
       "<path d='M0,0h8v8h-8z' fill='url( \"#My white\" )'/>"},
      {"a style sheet", "<?xml-stylesheet type='text/css' href='data:text/css,path%7Bfill:white%7D'?>",
       "<path d='M0,0h8v8h-8z'/>"},
      {"an imported one", "",
       "<style>@import url(\"data:text/css,path%7Bfill:white%7D\");</style><path d='M0,0h8v8h-8z'/>"},
  };
  for (const auto& [what, before, inside] : cases) {
    WriteWhole(sources / "bundles/main/own.svg", before + "<svg width='8' height='8'>" + inside + "</svg>");
    Pack();
    const auto own = Open("network/assetbundles/main.bundle")->Asset<Texture>("own");
    // White and opaque means 255 in all 256 bytes. A path that missed its style would be black, as
    // SVG fills by default, and a picture left out would be transparent.
    EXPECT_EQ(own->Unpacked().pixels, std::vector<std::uint8_t>(8 * 8 * 4, 255)) << what;
  }
}

/// Millimetres, and its own words between those of the picture.
TEST_F(PackContentTest, ADrawingIsPackedAsItsProgramHasSavedIt) {
  // Full of things that must be passed over: a comment that contains an svg tag, another with a
  // closing tag, elements and attributes of the editor, even an impossible page colour among them.
  // The font "Nowhere" is named in several places where no letter is drawn with it, and so isn't
  // missed.
  const std::string saved = R"(<?xml version="1.0" encoding="UTF-8" standalone="no"?>
<!-- Created with <svg width="1"> -->
<svg width="2.1166668mm" height="1.0583334mm" viewBox="0 0 2.1166668 1.0583334" inkscape:version="1.2"
   xmlns:inkscape="http://www.inkscape.org/namespaces/inkscape" xmlns:rdf="http://www.w3.org/1999/02/22-rdf-syntax-ns#"
   xmlns:sodipodi="http://sodipodi.sourceforge.net/DTD/sodipodi-0.dtd" xmlns="http://www.w3.org/2000/svg">
  <sodipodi:namedview pagecolor="#fffffg" inkscape:zoom="auto"/>
  <metadata><rdf:RDF><Work rdf:about=""/></rdf:RDF></metadata>
  <g aria-label="It was a text" style="font-family:Nowhere"><path style="font-family:Nowhere" d="M0 0"/></g>
  <text style="font-family:Nowhere"><tspan/></text>
  <g inkscape:label="#1" style="font-family:Nowhere">
    <rect style="fill:#ff0000" width="1.0583334" height="1.0583334"/>
    <use href="#disc" x="21.5"/>
  </g>
</svg>
<!-- </g> -->
)";
  const std::filesystem::path file = sources / "bundles/main/saved.svg";
  WriteWhole(file, saved);
  Pack();
  const auto texture = Open("network/assetbundles/main.bundle")->Asset<Texture>("saved");
  // At 96 pixels to 25.4 millimetres, 2.1166668 mm are 8 pixels and 1.0583334 mm are 4.
  ASSERT_EQ(std::pair(texture->Width(), texture->Height()), std::pair(8, 4));
  const std::vector<std::uint8_t>& pixels = texture->Unpacked().pixels;
  // The rectangle is 1.0583334 units wide, half of the view box, and so covers four of the eight
  // columns: the fourth pixel is red and the fifth empty.
  EXPECT_THAT(std::vector(pixels.begin() + 12, pixels.begin() + 20), ElementsAre(255, 0, 0, 255, 0, 0, 0, 0));
  // Byte 31 is the alpha of the eighth pixel, the last of the first row.
  EXPECT_EQ(pixels[31], 255) << "of the shared disc";

  for (const auto& [part, slip, expected] :
       {std::tuple("<rect", "<recd", "saved.svg:11: a <recd> can't be drawn; did"),
        {"fill:#ff0000", "fill:url(#dics)", "saved.svg:11: style=\"fill:url(#dics)\""},
        {"<use href=\"#disc\" x=\"21.5\"/>", "<text>a</text>", "saved.svg:10: the font"}}) {
    WriteWhole(file, Replace(saved, part, slip));
    EXPECT_THAT([&] { Pack(); }, testing::ThrowsMessage<PackError>(HasSubstr(expected)));
  }
}

/// Whatever its name says: the game reads only PNG from a bundle.
TEST_F(PackContentTest, APhotoIsShownOrStoppedWithTheReason) {
  // Writes a white JPEG under whatever name it is given, so "garden.png" below has an ending that
  // doesn't fit its bytes.
  const auto photo = [&](const char* file, int width, int height) {
    const std::shared_ptr<SDL_Surface> surface(
        SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24), SDL_FreeSurface);
    SDL_FillRect(surface.get(), nullptr, SDL_MapRGB(surface->format, 255, 255, 255));
    std::filesystem::create_directories((sources / file).parent_path());
    IMG_SaveJPG(surface.get(), (sources / file).c_str(), 90);
  };
  // An ending in capitals, a wrong one, a photo among sprites, and one that is fetched by itself
  // and not from a bundle.
  for (const char* file : {"bundles/main/beach.JPG", "bundles/main/garden.png", "art/tokens/photo.jpeg",
                           "remote/liteconfig/content/sea.jpg"})
    photo(file, 3, 2);
  Pack();
  const auto main = Open("network/assetbundles/main.bundle");
  // The photos come out as four bytes a pixel, opaque white, although a JPEG has no alpha.
  for (const char* name : {"beach", "garden"})
    EXPECT_EQ(main->Asset<Texture>(name)->Unpacked().pixels, std::vector<std::uint8_t>(3 * 2 * 4, 255));
  // In a folder of sprites the photo becomes one of them, named after its file.
  EXPECT_TRUE(Open("network/assetbundles/_rooms/lounge.bundle")
                  ->Asset<SpriteCollection>("art/tokens")
                  ->Find("photo"));
  // A remote file is passed on byte for byte, whereas one in a bundle may have to be converted.
  EXPECT_EQ(ReadWhole(out / "network/liteconfig/content/sea.jpg"),
            ReadWhole(sources / "remote/liteconfig/content/sea.jpg"));

  for (const char* file : {"bundles/main/large.jpg", "remote/liteconfig/content/large.jpg"}) {
    // Only the height is beyond the limit of 4096; one side too long is enough.
    photo(file, 4, 5000);
    EXPECT_THAT([&] { Pack(); }, testing::ThrowsMessage<PackError>(HasSubstr(
                                     "large.jpg: is no PNG or JPEG of at most 4096 pixels a side")));
    // Taken away again, or the next round could fail because of this file and prove nothing about
    // its own.
    std::filesystem::remove(sources / file);
  }
}

TEST_F(PackContentTest, SpritesKeepWhatTheirDrawingSays) {
  Pack();
  const auto tokens =
      Open("network/assetbundles/_rooms/lounge.bundle")->Asset<SpriteCollection>("art/tokens");
  ASSERT_TRUE(tokens);
  EXPECT_EQ(tokens->name, "tokens");

  const SpriteShape* red = tokens->Find("token_red");
  // Both names come from a single drawing and its table, which has a row for each token.
  ASSERT_TRUE(red && tokens->Find("token_blue"));
  EXPECT_EQ(red->size, Vector2(80, 60));
  EXPECT_EQ(red->anchor, Vector2(0.5f, 0));
  // Four different numbers, so that two exchanged borders would be noticed.
  EXPECT_THAT((std::array{red->left, red->top, red->right, red->bottom}), ElementsAre(10, 20, 30, 5));

  // Half as many pixels as units; everything around the square is cut off.
  const SpriteShape* square = tokens->Find("square");
  EXPECT_EQ(square->size, Vector2(20, 16));
  // In units: a square of 8 by 6 within a sprite of 20 by 16. At half a pixel a unit that leaves 4
  // by 3 pixels on the sheet, as the next two checks say.
  EXPECT_EQ(square->visible, (Rect{4, 8, 8, 6}));
  EXPECT_EQ(square->source.width, 4);
  EXPECT_EQ(square->source.height, 3);
  const Picture& sheet = square->sheet->Unpacked();
  // The place on the sheet is counted from the bottom, but the rows of the picture are stored from
  // the top, so the row has to be turned round: on a sheet 64 high, 0 from the bottom is row 63.
  const auto pixel = [&](float x, float yFromBottom) {
    const size_t at = (size_t(sheet.height - 1 - yFromBottom) * sheet.width + size_t(x)) * 4;
    return std::vector(sheet.pixels.begin() + at, sheet.pixels.begin() + at + 4);
  };
  EXPECT_THAT(pixel(square->source.x, square->source.y), ElementsAre(255, 0, 0, 255));
  // The opposite corner. Right() and Top() lie just past the square, hence one less.
  EXPECT_THAT(pixel(square->source.Right() - 1, square->source.Top() - 1), ElementsAre(255, 0, 0, 255));
  // The column next to the square has to be empty, or a neighbour on the sheet would shine through
  // at its edge.
  EXPECT_THAT(pixel(square->source.Right(), square->source.y), ElementsAre(0, 0, 0, 0));
}

TEST_F(PackContentTest, OnlyChangedContentGetsANewVersion) {
  const Json before = Pack();
  // Packing again without a change must give the same text. A time or a random order in the output
  // would make players fetch everything anew.
  EXPECT_EQ(Pack().Write(), before.Write());

  // Touches a single bundle: its entry and the hash of the whole manifest must change, while the
  // entry of "main" stays as it was.
  WriteWhole(sources / "bundles/_rooms/lounge/Motto.txt", "Below us only carpets");
  const Json after = Pack();
  EXPECT_NE(after["Meta"]["_Hash"].Text(), before["Meta"]["_Hash"].Text());
  EXPECT_NE(after["Bundles"]["_rooms/lounge"].Write(), before["Bundles"]["_rooms/lounge"].Write());
  EXPECT_EQ(after["Bundles"]["main"].Write(), before["Bundles"]["main"].Write());
}

TEST_F(PackContentTest, WhatLeftTheSourcesLeavesTheOutput) {
  Pack();
  // A file in the output that the packer has not made. Cleaning up must be limited to its own
  // files, so this one has to survive.
  WriteWhole(out / "data/env.json", "somebody else's");
  std::filesystem::remove_all(sources / "included");
  // The bundle has to vanish from the manifest as well as from the disk; with just one of the two,
  // the game would look for a missing file or carry a useless one.
  EXPECT_FALSE(Pack()["Bundles"]["starter"].HasValue());
  EXPECT_FALSE(std::filesystem::exists(out / "data/assetbundles/starter.bundle"));
  EXPECT_TRUE(std::filesystem::exists(out / "data/env.json"));
}

TEST_F(PackContentTest, FaultsInTheSourcesSayWhereAndWhat) {
  // A row is a file to write into the sources, its faulty text and a part of the message expected.
  // A number after a file's name is the line of the fault, counted from 1, and where a similar
  // name exists the message proposes it. In the table of tokens, for instance, the row "x #fff"
  // gives 2 values for the 3 columns name, face and label. Some rows have an empty text because
  // the path itself is the fault.
  const struct {
    const char *file, *text, *expected;
  } cases[] = {
      {"art/tokens/a.svg", "<svg width='8' height='8'><path fill='{hue}'/></svg>",
       "a.svg: the table has no column \"hue\""},
      {"art/tokens/a.svg", "<svg width='8' height='8'><g/></svg>", "\"a\" shows nothing"},
      {"art/tokens/a.svg", "<svg width='8' height='8'><path", "a.svg: line 1: "},
      {"art/tokens/a.svg", "<svg width='8'><path/></svg>", "wants width and height"},
      {"art/tokens/a.svg", "<svg width='9000' height='8'><path/></svg>", "data-scale"},
      {"art/tokens/a.svg", "<svg width='8' height='8'><text font-family='Comic Sans'>a</text></svg>",
       "the font family \"Comic Sans\" is not installed"},
      {"art/tokens/a.svg", "<svg width='8' height='8' data-slice='1 2'><g/></svg>",
       "data-slice=\"1 2\" wants 4 number(s)"},
      {"art/tokens/a.svg", "<svg width='8' height='8'>\n<use href='#dics'/></svg>",
       "a.svg:2: href=\"#dics\": nothing has the id \"dics\"; did you mean \"disc\"?"},
      {"art/tokens/a.svg", "<svg width='8' height='8'>\n<g fill='url(#dics)'/></svg>",
       "did you mean \"disc\"?"},
      {"art/tokens/a.svg", "<svg width='8' height='8'>\n<circle r='8O'/></svg>",
       "a.svg:2: r=\"8O\" has \"O\""},
      {"art/tokens/a.svg", "<svg width='8' height='8'><path d='M0,0 L1O,5'/></svg>", "a path has no \"O\""},
      {"art/tokens/a.svg", "<svg width='8' height='8'><g transform='rotat(5)'/></svg>",
       "did you mean \"rotate\"?"},
      {"art/tokens/a.svg", "<svg width='8' height='8'><g fill='#ffg'/></svg>", "a colour is # and 3 or 6"},
      {"art/tokens/a.svg", "<svg width='8' height='8'><cirlce r='8'/></svg>", "did you mean \"circle\"?"},
      {"art/tokens/a.svg", "<svg width='8' height='8'>\n<image xlink:href='photo.png'/></svg>",
       "a.svg:2: xlink:href=\"photo.png\" is only a link to another file: embed it"},
      {"art/tokens/a.svg", "<svg width='8' height='8'><filter><feImage href='/a.png'/></filter></svg>",
       "embed it"},
      {"art/tokens/a.svg",
       "<svg width='8' height='8'><g style='stroke:url(#shine);fill:url(b.svg#gold)'/></svg>", "embed it"},
      {"art/tokens/a.svg", "\n<?xml-stylesheet type='text/css' href='a.css'?><svg width='8' height='8'/>",
       "a.svg:2: <?xml-stylesheet type='text/css' href='a.css' is only a link to another file: embed it"},
      {"art/tokens/a.svg", "<svg width='8' height='8'>\n<style>@import 'a.css';</style></svg>",
       "a.svg:2: @import 'a.css' is only a link to another file: embed it"},
      {"resources/localization/EN/a.xml", "<texts>\n<entry name='A'>a\n<entry name='B'>b</entry>\n</texts>",
       "a.xml:2: <entry name='A'> wants an </entry>"},
      {"resources/localization/EN/a.xml", "<texts>\n<entry name='A'>a & b</entry></texts>",
       "a.xml:2: \"&\" is written \"&amp;\""},
      {"resources/localization/EN/a.xml", "<texts>\n<entry name='A'>a < b</entry></texts>",
       "a.xml:2: in a text \"<\" is written \"&lt;\""},
      {"resources/localization/EN/a.xml", "<texts><entry name='HELLO'>a</entry></texts>",
       "hello.xml:2: the key \"HELLO\" is also in a.xml:1"},
      {"remote/liteconfig/MenuConfig.json",
       R"({"MenuOrder": ["a"], "CardDefinitions": [{"CardID": "a", "Decorators": [
             {"Type": "Sprite", "AssetLoad": {"Bundle": "man", "Path": "sign"}}]}]})",
       "MenuConfig.json:2: there is no bundle \"man\"; did you mean \"main\"?"},
      {"remote/liteconfig/MenuConfig.json",
       R"({"MenuOrder": ["a"], "CardDefinitions": [{"CardID": "a", "Decorators": [
             {"Type": "Sprite", "AssetLoad": {"Bundle": "main", "Path": "sing"}}]}]})",
       "MenuConfig.json:2: the bundle \"main\" has no picture \"sing\"; did you mean \"sign\"?"},
      {"remote/liteconfig/EventBlockersConfig.json",
       R"({"Experiences": [{"Id": "a", "BuildDefinition": {"Decorators": [
             {"Type": "Sprite", "AssetLoad": {"Type": "LiteConfig", "Path": "pitcure.png"}}]}}]})",
       "EventBlockersConfig.json:2: there is no picture remote/liteconfig/content/pitcure.png; did you mean "
       "\"picture.png\"?"},
      {"remote/liteconfig/EventBlockersConfig.json",
       R"({"Experiences": [{"Id": "a", "BuildDefinition": {}, "ViewSettings": [
             {"LocationConfigs": [{"Locations": ["HomeMenuEntri"]}]}]}]})",
       "EventBlockersConfig.json:2: the game has no place \"HomeMenuEntri\"; did you mean "
       "\"HomeMenuEntry\"?"},
      {"art/tokens/token.table", "name face label\nx #fff\n", "token.table:2: 2 values for 3 columns"},
      {"sounds/a.sound", "\nwood loud=1", "a.sound:2: there is no \"loud\""},
      {"sounds/a.sound", "kazoo notes=C4", "a.sound:1: there is no instrument \"kazoo\""},
      {"sounds/a.sound", "say ../me Hello", "a.sound:1: there is no voice \"../me\""},
      {"sounds/a.sound", "say rms", "say wants a voice and words"},
      {"sounds/a.sound", "wood notes=H4", "a.sound:1: there is no note \"H4\": write C D E F G A B"},
      {"sounds/my/tick.sound", "wood", "tick.sound: makes \"sounds/tick.aif\", and so does "},
      {"bundles/main/a.prefab", "{\n\"name\": }", "a.prefab:2: "},
      {"remote/DebugConfig.json", "{\n\"DebugClient\": []}", "DebugConfig, line 2: DebugClient: is unknown"},
      {"bundles/Main/a.txt", "", "a bundle's name has only small letters"},
      {"included/main/a.txt", "", "there is another bundle \"main\""},
      {"remote/sheets/picture.jpg", "", "remote/liteconfig/content/picture.svg"},
      {"remote/liteconfig/content/Grün.jpg", "", "Grün.jpg: the game can't fetch \"Grün.jpg\": "},
      {"bundles/_rooms/grün/a.txt", "", "grün: the game can't fetch \"grün\": "},
      {"sounds/a.sound", "pack _rooms/grün a\nwood", "a.sound: the game can't fetch \"grün\": "},
      {"bundles/main/SIGN.svg", "<svg width='8' height='8'/>",
       "sign.svg: makes \"sign.png\" of the bundle \"main\", and so does "},
      {"fonts/fonts.table", "name file package\nx nowhere.otf fonts-x", "it comes with the package fonts-x"},
  };
  for (const auto& fault : cases) {
    const std::filesystem::path file = sources / fault.file;
    // Some rows replace a file that the sources already have. Its text is kept to be put back, and
    // an empty one means that there was none.
    const std::string before = std::filesystem::exists(file) ? ReadWhole(file) : "";
    WriteWhole(file, fault.text);
    try {
      Pack();
      // Reached only when the packing has gone through, which is the failure here.
      ADD_FAILURE() << fault.file << " should have failed: " << fault.text;
    } catch (const std::exception& error) {
      // Any standard exception will do, as long as its message has the expected part.
      EXPECT_THAT(error.what(), HasSubstr(fault.expected));
    }
    // From here on the sources are restored, so that the next row meets its own fault alone.
    std::filesystem::remove(file);
    // Takes away a folder that was made just for this file, such as "bundles/Main", whose very
    // name is a fault. A folder with other files in it stays.
    if (file.parent_path() != sources && std::filesystem::is_empty(file.parent_path()))
      std::filesystem::remove(file.parent_path());
    if (!before.empty()) WriteWhole(file, before);
  }
}

TEST_F(PackContentTest, TheFileWithAMistakeIsNamedAndNoneThatLeadsThere) {
  const std::filesystem::path config = sources / "remote/liteconfig/1";
  // This file is correct in itself: its click leads to "Link_Tips", a place that the other file
  // defines.
  WriteWhole(config / "MenuConfig.json",
             R"({"MenuOrder": ["a"], "CardDefinitions": [{"CardID": "a", "Decorators": [
                 {"Type": "OnClick", "Action": "DATADRIVEN_POPUP", "Path": "Link_Tips"}]}]})");
  WriteWhole(config / "EventBlockersConfig.json",
             R"({"Experiences": [{"Id": "a", "BuildDefinition": {}, "ViewSettings": [
                 {"LocationConfigs": [{"Locations": ["Link_Tips"]}]}]} {}]})");
  EXPECT_THAT([&] { Pack(); },
              testing::ThrowsMessage<PackError>(testing::AllOf(HasSubstr("EventBlockersConfig, line 2: "),
                                                               testing::Not(HasSubstr("MenuConfig")))));
}

/// There are two rooms, and the den has less in it.
TEST_F(PackContentTest, WhereNothingIsNoClickLeadsAndNoRoomIsTakenOver) {
  // Empty folders are enough to count as bundles. The den has no back for "freebet", unlike the
  // lounge, and none of the other things that the lounge already has in the sources.
  for (const char* bundle :
       {"_rooms/den", "_menus/_rooms/lounge", "_menus/_rooms/den", "_cards/_lounge/front",
        "_cards/_lounge/_backs/singledeck", "_cards/_lounge/_backs/freebet", "_cards/_den/front",
        "_cards/_den/_backs/singledeck"})
    std::filesystem::create_directories(sources / "bundles" / bundle);
  const std::filesystem::path config = sources / "remote/liteconfig/1";
  // Builds a card with a single click; doubled braces are how fmt writes a plain one.
  const auto card = [](std::string_view id, std::string_view data, std::string_view click) {
    return fmt::format(R"({{"CardID": "{}", "Data": {{{}}}, "Decorators": [{{"Type": "OnClick", {}}}]}})", id,
                       data, click);
  };
  const auto menu = [](const std::vector<std::string>& cards) {
    return fmt::format("{{\"MenuOrder\": [\"a\"], \"CardDefinitions\": [\n{}]}}", Join(cards, ",\n"));
  };
  // A card that opens a room for a game. Its own click goes to the settings and so never is the
  // fault.
  const auto room = [&](std::string_view id, std::string_view game, std::string_view name) {
    return card(id, fmt::format(R"("GameId": "{}", "RoomId": "{}", "RoomPosition": "1")", game, name),
                R"("Action": "SETTINGS")");
  };
  const auto takeOver = [](std::string_view room, std::string_view bundle) {
    return fmt::format(R"({{"RoomTakeOver": [{{"RoomId": "{}", "Bundle": "{}",
                            "FeltColor": "0,0,0", "TableFontColor": "0,0,0"}}]}})",
                       room, bundle);
  };
  // These cards decide where a GAME click may lead: SingleDeck_Lounge, FreeBet_Lounge and
  // SingleDeck_den.
  WriteWhole(config / "RoomMenuConfig.json",
             menu({room("a", "SingleDeck", "Lounge"), room("b", "FreeBet", "Lounge"),
                   room("c", "SingleDeck", "den")}));
  // Makes "Link_Tips" a place for DATADRIVEN_POPUP and "a" an experience for DONT_SHOW_AGAIN.
  WriteWhole(config / "EventBlockersConfig.json",
             R"({"Experiences": [{"Id": "a", "BuildDefinition": {}, "ViewSettings": [
                 {"LocationConfigs": [{"Locations": ["Link_Tips"]}]}]}]})");
  // Its place serves VIDEO_AD alone, so that a click on the wrong kind of place can be told from a
  // right one.
  WriteWhole(config / "VideoAdConfig.json",
             R"({"Experiences": {"RewardedVideo": [{"Id": "a", "ViewSettings": [
                 {"Data": {"Faucet": "NoReward"}, "LocationConfigs": [{"Locations": ["RewardedVideoButton"]}]}]}]}})");

  // A menu with one card, "a", for the rows that are about nothing but its click.
  const auto click = [&](std::string_view click) { return menu({card("a", "", click)}); };
  const struct {
    const char* file;
    std::string text, expected;
  } cases[] = {
      {"MenuConfig", click(R"("Action": "MENU", "Path": "Slots")"), ""},
      {"MenuConfig", click(R"("Action": "MENU", "Path": "Slotts")"),
       "MenuConfig.json:2: MENU leads to no \"Slotts\"; did you mean \"Slots\"?"},
      {"MenuConfig", click(R"("Action": "GAME", "Path": "singledeck_lounge")"), ""},
      {"MenuConfig", click(R"("Action": "GAME", "Path": "Slots_Rurezozu")"), ""},
      {"MenuConfig", click(R"("Action": "GAME", "Path": "SingleDeck")"),
       "; there is SingleDeck_Lounge, FreeBet_"},
      {"MenuConfig", click(R"("Action": "ROOM_MENU", "Path": "FreeBett")"), "did you mean \"FreeBet\"?"},
      {"MenuConfig", click(R"("Action": "DATADRIVEN_POPUP", "Path": "Link_Tips")"), ""},
      {"MenuConfig", click(R"("Action": "DATADRIVEN_POPUP", "Path": "Link_Tipps")"),
       "did you mean \"Link_Tips\"?"},
      {"MenuConfig", click(R"("Action": "VIDEO_AD", "Path": "Link_Tips")"),
       "VIDEO_AD leads to no \"Link_Tips\"; there is RewardedVideoButton"},
      {"MenuConfig", click(R"("Action": "DONT_SHOW_AGAIN", "Path": "a")"), ""},
      {"MenuConfig", click(R"("Action": "DONT_SHOW_AGAIN", "Path": "b")"),
       "DONT_SHOW_AGAIN leads to no \"b\"; did you mean \"a\"?"},
      {"MenuConfig",
       menu({card("a", "", R"("Action": "GAME", "Path": "FreeBet_den")"), room("b", "FreeBet", "dne")}),
       "MenuConfig.json:3: there is no bundle \"_rooms/dne\""},
      {"MenuConfig", menu({room("a", "SingleDeck", "longe")}),
       "there is no bundle \"_rooms/longe\"; did you mean \"lounge\"?"},
      {"RoomTakeOverConfig", takeOver("den", "lounge"), ""},
      {"RoomTakeOverConfig", takeOver("Lounge", "lounge"),
       "there is no room \"Lounge\"; did you mean \"lounge\"?"},
      {"RoomTakeOverConfig", takeOver("lounge", "den"),
       "RoomTakeOverConfig.json:1: the bundle \"_rooms/den\" has no \"Motto\", as \"_rooms/lounge\" has; "
       "there is lounge"},
      {"MenuConfig", menu({card("a", "", R"("Action": "STRIP")"), card("a", "", R"("Action": "SETTINGS")")}),
       "MenuConfig, line 3: the card on line 2 has the CardID \"a\", too"},
      {"MenuConfig",
       menu({card("a", "", R"("Action": "STRIP")"),
             card("a", R"("Override": "yes")", R"("Action": "SETTINGS")")}),
       ""},
  };
  for (const auto& [name, text, expected] : cases) {
    SCOPED_TRACE(text);
    const std::filesystem::path file = config / (name + std::string(".json"));
    WriteWhole(file, text);
    // Stays empty if the packing succeeds. Only a PackError is caught; anything else ends the test
    // as a failure.
    std::string told;
    try {
      Pack();
    } catch (const PackError& error) {
      told = error.what();
    }
    // Needed beside the next check, because every text contains the empty one: an unexpected error
    // would otherwise pass.
    EXPECT_EQ(told.empty(), expected.empty()) << told;
    EXPECT_THAT(told, HasSubstr(expected));
    // The three files written before the loop stay for the next row; just the one under test goes.
    std::filesystem::remove(file);
  }
}

TEST_F(PackContentTest, TheCacheGivesTheSameBytesAndNoticesEveryChangeAndDamage) {
  // Packs with the given cache and returns the entries of the bundles. These hold checksum and
  // size, so equal entries stand for equal files. The empty path gives the result against which
  // the cached ones are measured.
  const auto packed = [&](const std::filesystem::path& cache) {
    PackContent(sources, out, cache);
    return Json::Parse(ReadWhole(out / "network/AssetManifest-Android.json"))["Bundles"].Write();
  };
  const std::filesystem::path cache = folder / "cache";
  const std::string first = packed({});
  // The first packing with the cache finds it empty and fills it.
  EXPECT_EQ(packed(cache), first);
  // Without entries the checks below would pass and say nothing about reading from a cache.
  ASSERT_FALSE(std::filesystem::is_empty(cache));
  EXPECT_EQ(packed(cache), first);
  // Cuts each entry to half its length, like a write that was interrupted. The packer has to
  // notice this and make the content again instead of packing the remains.
  for (const auto& entry : std::filesystem::directory_iterator(cache))
    resize_file(entry, entry.file_size() / 2);
  EXPECT_EQ(packed(cache), first);

  // Another drawing under the same name: a cache that went by names would return the old sprite.
  WriteWhole(sources / "art/tokens/square.svg",
             R"(<svg width="9" height="9"><rect width="9" height="9"/></svg>)");
  EXPECT_NE(packed(cache), first);
  // The packing one line above has already stored the new drawing, so this compares what comes
  // from the cache with a packing that starts from the sources.
  EXPECT_EQ(packed(cache), packed({}));
}

}  // namespace
}  // namespace Velmora
