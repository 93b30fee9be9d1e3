/*
 * Builds every template of every bundle and looks up the names in it that would otherwise fail
 * only in play: sprites, icons, texts, animation states, tracks and operations. The checks don't
 * fail by themselves but log an error; Blame then moves the logged lines to the faults, together
 * with their place, and the test expects that list to be empty. So one run tells all faults at
 * once, along with anything that the engine itself logged while building. Two more tests search
 * the game's source for the texts and sounds it names. The last two try the checks on wrong names
 * and on the guide's example.
 */
#include <gmock/gmock.h>
#include <set>

#include "engine/assets/Bundle.h"
#include "engine/draw/meshes/Solid.h"
#include "engine/draw/sprites/AnimatedSprite.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ParticleSystem.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/DataFolder.h"
#include "engine/text/Fonts.h"
#include "engine/text/Markup.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/ShippedContent.h"
#include "game/audio/SoundList.h"
#include "game/localization/DynamicTranslate.h"
#include "game/localization/Language.h"
#include "game/ui/buttons/BaseButton.h"
#include "tests/support/SourceFolder.h"
#include "tests/support/TestWorld.h"

namespace Velmora {
namespace {

namespace fs = std::filesystem;

// The first is cut off a file's path to get the template's name, and the second goes before a
// bundle's name to make the root of its paths.
constexpr std::string_view TEMPLATE = ".prefab", IN_BUNDLE = "Assets/Bundles/";

// The ending includes its dot and is compared with the last one of the file only. A folder that
// doesn't exist gives an empty list, not an error.
std::vector<fs::path> FilesBelow(const fs::path& folder, std::string_view ending) {
  std::vector<fs::path> files;
  if (!fs::exists(folder)) return files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() == ending) files.push_back(entry.path());
  }
  return files;
}

// Looks at the components of this one object, not below it. No object counts as no operation, so a
// path that leads nowhere is reported as well.
bool HasOperation(Ref<SceneObject> object, std::string_view name) {
  return object && std::ranges::any_of(object->All<Component>(), [&](const Ref<Component>& component) {
           return component->Class().Table().FindOperation(name);
         });
}

/// Looks for the names that a template may get wrong without a word, since they count only when it plays.
struct TemplatesTest : TestWorld {
  std::vector<std::string> faults;
  // Counts each template that was tried, also one that couldn't be built.
  int templates = 0;

  TemplatesTest() {
    OpenShippedContent();
    const fs::path sheet = SourceFolder() / "content/remote/EN_Dynamic_Sheet.xml";
    // If the sheet can't be read, value() throws and the test fails here, before missing keys
    // could be reported one by one.
    The<Language>().AddSheet("dynamic", ReadFile(sheet, 1 << 20).value());
  }

  /// What was logged since the last call belongs to this place.
  void Blame(const std::string& place) {
    for (const std::string& line : log) faults.push_back(place + ": " + std::string(Trim(line)));
    // Otherwise these lines would be blamed on the next place, too.
    log.clear();
  }

  // Empty names pass, and each wrong one gets a line of its own.
  static void CheckSprites(const std::shared_ptr<SpriteCollection>& collection,
                           const std::vector<std::string>& names) {
    for (const std::string& name : names) {
      // Without a collection somebody else is to give it one.
      if (collection && !name.empty() && !collection->Find(name))
        LogError(fmt::format("there is no sprite \"{}\" in {}", name, collection->name));
    }
  }

  static void CheckText(std::string_view text) {
    for (const MarkupPiece& piece : ReadMarkup(text)) {
      // Icons are found whatever their case, unlike the sprites of a collection, whose name is
      // handed to Find as it is.
      const auto isIt = [&](const SpriteShape& icon) { return EqualIgnoringCase(icon.name, piece.sprite); };
      // A name such as coin_{0} is complete only once the text is filled in, so it can't be looked
      // up here.
      const bool isFilledIn = piece.sprite.find('{') != piece.sprite.npos;
      if (!piece.sprite.empty() && !isFilledIn && std::ranges::none_of(The<Fonts>().sprites->sprites, isIt))
        LogError(fmt::format("there is no icon \"{}\"", piece.sprite));
    }
  }

  static void CheckTrack(Ref<SceneObject> animated, const AnimationTrack& track) {
    try {
      // Made only to see whether it throws, which it does for an object or value that it can't
      // resolve.
      AnimatedValue(animated, track);
    } catch (const std::runtime_error& error) {
      // Leaves at once, since the lines below follow the track's object without asking whether it
      // is there.
      return LogError(error.what());
    }
    const Ref<Sprite> sprite =
        (track.object.empty() ? animated : animated->Find(track.object))->Get<Sprite>();
    // Only the keys of a sprite track hold names, in their text.
    if (!sprite || !track.value.ends_with(".sprite")) return;
    for (const AnimationKey& key : track.keys) CheckSprites(sprite->collection, {key.text});
  }

  // Ways lead from single states and from the machine as a whole, and both kinds must end at a
  // state of this machine. An event without an object is meant for the animated object itself.
  static void CheckMachine(Ref<SceneObject> animated, const AnimationMachine& machine) {
    const auto checkWays = [&](const std::vector<AnimationTransition>& ways) {
      for (const AnimationTransition& way : ways) {
        if (!machine.Find(way.to)) LogError(fmt::format("there is no animation state \"{}\"", way.to));
      }
    };
    checkWays(machine.transitions);
    for (const AnimationState& state : machine.states) {
      checkWays(state.transitions);
      for (const AnimationTrack& track : state.tracks) CheckTrack(animated, track);
      for (const AnimationEvent& event : state.events) {
        if (!HasOperation(event.object.empty() ? animated : animated->Find(event.object), event.operation))
          LogError(fmt::format("nobody has the animation's operation \"{}\"", event.operation));
      }
    }
  }

  // The cases don't exclude each other: a component goes through each one whose type it has. What
  // they log is collected by the caller.
  static void Check(Ref<Component> component) {
    if (const auto sprite = component.As<Sprite>()) CheckSprites(sprite->collection, {sprite->sprite});
    if (const auto sprite = component.As<AnimatedSprite>())
      CheckSprites(sprite->collection, sprite->pictures);
    if (const auto solid = component.As<SolidSprite>())
      CheckSprites(solid->collection, {solid->face, solid->edge});
    if (const auto particles = component.As<ParticleSystem>()) {
      CheckSprites(particles->collection, {particles->sprite});
      CheckSprites(particles->collection, particles->sprites);
    }
    if (const auto text = component.As<RichText>()) CheckText(text->text);
    // Looks for wrong icons in the translated text as well; an empty key is left alone.
    if (const auto text = component.As<DynamicTranslate>(); text && !text->localizationKey.empty())
      CheckText(Localized(text->localizationKey));
    if (const auto animator = component.As<Animator>(); animator && animator->machine)
      CheckMachine(animator->Object(), *animator->machine);
    const auto button = component.As<BaseButton>();
    // A button without a target passes, whatever its message is.
    if (button && button->targetObject && !HasOperation(button->targetObject, button->messageName))
      LogError(fmt::format("{} has no operation \"{}\"", button->targetObject->Path(), button->messageName));
  }

  // The path is what the library is asked for, while the place is only what the faults are listed
  // under.
  void CheckTemplate(TemplateLibrary& library, const std::string& path, const std::string& place) {
    ++templates;
    const Ref<SceneObject> built = library.Template(path);
    if (!built) LogError("it can't be built");
    // Comes before the components are checked, so that what building logged is blamed on the
    // template and not on its first component.
    Blame(place);
    // Objects that are switched off are checked, too. If nothing was built, the list is empty and
    // the one fault above remains.
    for (const Ref<Component>& component :
         built ? built->AllBelow<Component>(Inactive::Include) : std::vector<Ref<Component>>()) {
      Check(component);
      Blame(place + " " + component->Object()->Path());
    }
  }

  /// `root` is what all paths in the bundle begin with.
  void CheckBundle(Bundle& bundle, TemplateLibrary& library, const std::string& root) {
    for (const std::string& file : bundle.PathsIn("")) {
      // Cuts the root and the ending off: with the root "Assets/Bundles/fx/", the file
      // "Assets/Bundles/fx/coins/Gold.prefab" is asked for as "coins/Gold". The root is cut by its
      // length alone, so it has to fit the bundle.
      if (file.ends_with(TEMPLATE))
        CheckTemplate(library, file.substr(root.size(), file.size() - root.size() - TEMPLATE.size()), file);
    }
  }
};

TEST_F(TemplatesTest, EveryTemplateOfEveryBundleIsBuiltAndAllItsNamesExist) {
  TemplateLibrary& builtIn = The<TemplateLibrary>();
  // Paths in this bundle are asked for in full, so its root is empty.
  CheckBundle(*The<Resources>().bundle, builtIn, "");
  const fs::path folder = BuildFolder() / "content/network/assetbundles";
  for (const fs::path& file : FilesBelow(folder, ".bundle")) {
    const std::shared_ptr<Bundle> bundle = Bundle::OpenFile(file);
    ASSERT_TRUE(bundle) << file;
    TemplateLibrary library(*bundle, &builtIn);
    // The folders below the search folder belong to the name: fx/coins.bundle gives "fx/coins",
    // and so the root "Assets/Bundles/fx/coins/".
    const fs::path name = file.lexically_relative(folder).replace_extension();
    CheckBundle(*bundle, library, fmt::format("{}{}/", IN_BUNDLE, name.string()));
  }
  EXPECT_TRUE(faults.empty()) << Join(faults, "\n");
  // Fails if a template was left out of the bundles, and also if no bundles were found, when the
  // loop above would have passed without checking any.
  EXPECT_EQ(templates, FilesBelow(SourceFolder() / "content", TEMPLATE).size());
}

TEST_F(TemplatesTest, EveryTextThatTheCodeAsksForByNameExists) {
  constexpr std::string_view CALL = "Localized(\"";
  for (const fs::path& file : FilesBelow(SourceFolder() / "game", ".cpp")) {
    const std::string source = ReadFile(file, 1 << 20).value();
    for (std::size_t at = source.find(CALL); at != source.npos; at = source.find(CALL, at)) {
      at += CALL.size();
      const std::size_t end = source.find('"', at);
      // Only a key that is complete in the source is looked up. Localized("a_" + name) has a blank
      // behind the quote and is passed over. A missing key shows through what Localized logs.
      if (source[end + 1] == ')' || source[end + 1] == ',') CheckText(Localized(source.substr(at, end - at)));
    }
    Blame(file.filename());
  }
  EXPECT_TRUE(faults.empty()) << Join(faults, "\n");
}

TEST_F(TemplatesTest, EverySoundThatTheCodeNamesIsInABundle) {
  // Of the generic bonus transition: a machine that uses it brings them, and none does.
  std::set<std::string, LessIgnoringCase> packed = {"bonus_game_in", "bonus_game_out", "bonus_game_inout"};
  for (const fs::path& file : FilesBelow(BuildFolder() / "content", ".bundle")) {
    for (const fs::path path : Bundle::OpenFile(file)->PathsIn("")) {
      // Only the file's bare name is kept, so "audio/Win.wav" becomes "Win", and the set finds it
      // in any case.
      if (ToLower(path.string()).find("audio/") != std::string::npos) packed.insert(path.stem());
    }
  }
  constexpr std::string_view LETTERS = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";
  // Goes through the source word by word, without regard to whether a word stands in code, a text
  // or a remark.
  const auto check = [&](std::string_view source) {
    for (std::size_t at = 0; (at = source.find_first_of(LETTERS, at)) != source.npos;) {
      const std::string word(source.substr(at, source.find_first_not_of(LETTERS, at) - at));
      // PlayTableSound("card_0") asks for "bj_audio_SFX_card_01", and PlayTableSound("win") for
      // "bj_audio_SFX_win". The source is a view, so taking all that stands before the word copies
      // nothing.
      const bool isOfTable = source.substr(0, at).ends_with("PlayTableSound(\"");
      at += word.size();
      // A table's sound may go on with a number that is drawn.
      const std::string sound = isOfTable ? "bj_audio_SFX_" + word + (word.ends_with("_0") ? "1" : "") : word;
      // Words without an underscore are left out even if the list has them, since they may well
      // mean something else.
      const bool isId = word.find('_') != word.npos && FromName<SoundList>(word);
      if ((isOfTable || isId) && !packed.contains(sound)) LogError("there is no sound " + sound);
    }
  };
  for (const char* ending : {".cpp", ".h"}) {
    for (const fs::path& file : FilesBelow(SourceFolder() / "game", ending)) {
      // The list itself names every sound, whether or not it is used, so it is not searched.
      if (file.filename() != "SoundList.h") check(ReadFile(file, 1 << 20).value());
      Blame(file.filename());
    }
  }
  EXPECT_TRUE(faults.empty()) << Join(faults, "\n");
}

/// The one template that it has is this text.
struct OneText : AssetSource {
  std::string text;
  std::optional<std::string> Text(std::string_view path) override {
    // Takes any path that begins so, in case the library asks with an ending.
    return path.starts_with("only") ? std::optional(text) : std::nullopt;
  }
  // Has no assets of its own, so the collection "art/ui" must come from the library that stands
  // behind this one.
  std::shared_ptr<void> Asset(const std::type_info&, std::string_view) override { return nullptr; }
};

// Each text holds a single wrong name. The first stands on a child that is switched off, to show
// that those are searched. Check has no case for OnPressed, so that complaint has to come from
// building the template.
TEST_F(TemplatesTest, AWrongNameIsFoundWhereverItStands) {
  for (const char* text : {
           R"({"children": [{"active": false, "Sprite": {"collection": "art/ui", "sprite": "wrong"}}]})",
           R"({"ParticleSystem": {"collection": "art/ui", "sprites": ["wrong"]}})",
           R"({"RichText": {"text": "<sprite name=wrong> 100"}})",
           R"({"OneTimeTranslate": {"localizationKey": "wrong"}})",
           R"({"ScalingButton": {"targetObject": ".", "messageName": "wrong"}})",
           R"({"ScalingButton": {"OnPressed": {"target": ".", "call": "wrong"}}})",
           R"({"Animator": {"machine": {"states": [{"tracks": [{"value": "wrong", "keys": [[0, 1]]}]}]}}})",
           R"({"Animator": {"machine": {"states": [{"events": [{"operation": "wrong"}]}]}}})",
           R"({"Animator": {"machine": {"transitions": [{"to": "wrong"}]}}})",
       }) {
    OneText files;
    files.text = text;
    TemplateLibrary library(files, &The<TemplateLibrary>());
    CheckTemplate(library, "only", "only");
    // Exactly one fault is expected, so a name reported twice fails as well. The exchange empties
    // the list for the next text.
    EXPECT_THAT(std::exchange(faults, {}), testing::ElementsAre(testing::HasSubstr("\"wrong\""))) << text;
  }
}

TEST_F(TemplatesTest, TheExampleOfTheGuideIsATemplateThatWorks) {
  const std::string guide = ReadFile(SourceFolder() / "content/TEMPLATES.md", 1 << 20).value();
  OneText files;
  // Takes what stands between the first two fences, so the example has to be the guide's first
  // block, with no word behind its opening fence.
  files.text = Split(guide, "```").at(1);
  TemplateLibrary library(files, &The<TemplateLibrary>());
  CheckTemplate(library, "only", "TEMPLATES.md");
  EXPECT_TRUE(faults.empty()) << Join(faults, "\n");
}

}  // namespace
}  // namespace Velmora
