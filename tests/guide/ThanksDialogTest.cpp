#include "engine/assets/Bundle.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/storage/DataFolder.h"
#include "engine/value/Text.h"
#include "game/localization/Language.h"
#include "tests/guide/ThanksDialog.h"
#include "tests/support/GameTest.h"
#include "tests/support/SourceFolder.h"

namespace Velmora {
namespace {

std::string Example(std::string_view file) {
  return ReadFile(SourceFolder() / "tests/guide" / file, 1 << 20).value();
}

/// The game with the example that the README builds. Only here do its parts need to be brought in by hand.
class ThanksDialogTest : public GameTest {
 protected:
  ThanksDialogTest() {
    beforeFirstScene = [this] {
      The<ClassList>().Add<ThanksDialog>();
      The<Language>().AddSheet("rating.xml", Example("rating.xml"));
      TemplateLibrary* const library = &The<TemplateLibrary>();  // nobody has asked it for anything yet
      std::destroy_at(library);
      std::construct_at(library, templates);
    };
  }

 private:
  struct Templates : AssetSource {
    std::optional<std::string> Text(std::string_view path) override {
      return Contains(path, "ThanksDialog") ? Example("ThanksDialog.prefab") : The<Resources>().Text(path);
    }
    std::shared_ptr<void> Asset(const std::type_info& type, std::string_view path) override {
      return The<Resources>().Asset(type, path);
    }
  } templates;
};

TEST_F(ThanksDialogTest, TheChipsComeOnceThoughTheAnswerIsLost) {
  Start({.chips = 1000});
  DialogManager::GetInstance()->ShowDialogInAssetBundle<ThanksDialog>("main", "prefabs/Dialogs/ThanksDialog");
  Sees("Thank You!");
  server.Fail({.path = "rating", .noAnswer = true});
  Tap("Collect");
  ExpectError("bonus/rating");
  Tap("OK");  // that there is no connection
  Sees("Enjoy!");
  UntilGone("Enjoy!");
  EXPECT_EQ(SettledChips(), 1500);
}

}  // namespace
}  // namespace Velmora
