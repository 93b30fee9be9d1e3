/*
 * Lets tests run the real page changes with pages that show nothing and only note what is asked of
 * them. The fixture gives the template library a source that answers any path below "/subviews/"
 * with a TracedPage labelled after the file. Each page looks itself up by that label in the shared
 * PageScript, to learn whether to wait or fail, and adds its notes to the trace there. Tests call
 * StartAtHome first, change the script, and then wait for pages with Reaches.
 */
#pragma once
#include <gmock/gmock.h>
#include <set>

#include "engine/assets/Bundle.h"
#include "engine/scene/ClassList.h"
#include "engine/scene/ClassTable.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/events/EventManager.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/views/HUDElementController.h"
#include "game/views/MainController.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"
#include "tests/support/GameTest.h"

namespace Velmora {

/// How the pages of a test behave, and what has happened to them. Pages are named like their templates.
struct PageScript {
  std::vector<std::string> trace;
  // Each set breaks a page at another stage: the template source finds no text, the page asks for
  // an unlisted bundle, or PrepareView throws.
  std::set<std::string> withoutTemplate, withoutBundle, failing;
  std::map<std::string, std::set<HUDElementType>> hidden{{"HomeView", {HUDElementType::BackButton}}};
  float buildSeconds = 0;
};

/// A page that shows nothing and writes down all that it is told.
class TracedPage : public SubViewController {
 public:
  static void Describe(ClassTable& table) {
    SubViewController::Describe(table);
    // The label must be a described field, because the template's JSON sets it by name.
    table.Fields<&TracedPage::label>();
  }
  std::string label;

  std::string GetSubviewName() const override { return label; }
  bool IsMainViewHUDItemVisible(HUDElementType type) const override {
    // A label without an entry gets an empty set from operator[], so such a page hides nothing.
    return !The<PageScript>().hidden[label].contains(type);
  }
  std::vector<std::string> GetBundleDependencies() const override {
    // This bundle is missing from the manifest that StartAtHome sets up, so the dependency can't
    // be met.
    if (The<PageScript>().withoutBundle.contains(label)) return {"_games/unheardof"};
    return {};
  }
  std::vector<std::string> GetAccessories() const override { return {}; }
  FrameTask PrepareView() override {
    Note("builds");
    // The wait comes before the failure, so a failing page also takes buildSeconds and leaves
    // "builds" in the trace.
    co_await GameSeconds(The<PageScript>().buildSeconds);
    if (The<PageScript>().failing.contains(label)) throw std::runtime_error("The page can't build itself");
    co_await SubViewController::PrepareView();
  }
  FrameTask PlayOpeningAnimation() override { co_return Note("opens"); }
  FrameTask PlayClosingAnimation() override { co_return Note("closes"); }
  void OnViewWillAppear() override { Note("will appear"); }
  void OnViewWillDisappear() override { Note("will disappear"); }
  void OnViewDidDisappear() override { Note("has disappeared"); }

 private:
  void Note(const char* what) const { The<PageScript>().trace.push_back(label + " " + what); }
};

/// The whole game, in which every page is a `TracedPage` and needs no download.
class TracedPagesTest : public GameTest {
 protected:
  TracedPagesTest() {
    beforeFirstScene = [this] {
      The<ClassList>().Add<TracedPage>();
      TemplateLibrary* const library = &The<TemplateLibrary>();  // nobody has asked it for anything yet
      // Destroyed and built again in the same place, so The<TemplateLibrary>() goes on giving the
      // same address, now with the test's own source behind it.
      std::destroy_at(library);
      std::construct_at(library, templates);
    };
  }

  void StartAtHome(Newcomer player = {}) {
    Start(std::move(player));
    AssetManifest builtIn;
    for (const char* game : {"singledeck", "freebet", "rurezozu", "strip"})
      builtIn.bundles[std::string("_games/") + game].type = "resource";
    AssetBundleManager::GetInstance()->UpdateAssetManifestFromCdn(builtIn);
    Reaches("HomeView");
    // Cleared last, so the opening of HomeView isn't in the trace. The other settings of the
    // script are kept.
    Script().trace.clear();
  }
  /// Until that page has the screen and takes input.
  void Reaches(std::string_view page, Place place = Place::current()) {
    // Both are needed: the name alone could already match while the change is still running.
    Until([&] { return !Pages()->IsTransitioning() && ViewManager::GetInstance()->GetTopViewName() == page; },
          place);
    // The default argument is evaluated at the call, so the message names the line of the test and
    // not this one.
    EXPECT_TRUE(GuiWidgetManager::GetInstance()->IsInputEnabled()) << "line " << place.line();
  }
  static void Play(const std::string& game) {
    EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, false);
  }

  static PageScript& Script() { return The<PageScript>(); }
  static Ref<MainController> Pages() { return ViewManager::GetInstance()->GetMainController(); }
  static Ref<MainView> View() { return ViewManager::GetInstance()->GetMainView(); }

 private:
  struct Templates : AssetSource {
    std::optional<std::string> Text(std::string_view path) override {
      // Only subviews are replaced; everything else comes from the real resources. A path ending
      // in "/subviews/SlotsView.json" gives the page name "SlotsView", cut at the last slash and
      // the first dot after it.
      if (path.find("/subviews/") == path.npos) return The<Resources>().Text(path);
      std::string page(path.substr(path.rfind('/') + 1));
      page = page.substr(0, page.find('.'));
      if (Script().withoutTemplate.contains(page)) return {};
      return R"({"TracedPage": {"label": ")" + page + R"("}})";
    }
    std::shared_ptr<void> Asset(const std::type_info& type, std::string_view path) override {
      return The<Resources>().Asset(type, path);
    }
  } templates;
};

}  // namespace Velmora
