#pragma once
#include "engine/text/RichText.h"
#include "game/ShippedContent.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "tests/engine/tasks/Stage.h"
#include "tests/support/TestWorld.h"

namespace Velmora {

/// A choreography that may play, and the dialogs that it opens, each told by its title.
class ChoreographyTest : public TestWorld {
 protected:
  /// A dialog of the bundle "main", with the title "Welcome!".
  static constexpr const char* TERMS = "prefabs/Dialogs/GDPRDialog";

  Story story;
  Owned<Actor> actor = MakeOwned<Actor>(story);
  Ref<ChoreographyManager> choreography = ChoreographyManager::GetInstance();

  ChoreographyTest() {
    choreography->ReleaseChoreographyByPriority();
    OpenShippedContent();
    EventManager::DialogOpened.Subscribe(*actor, [this](Ref<Dialog> dialog) { opened.push_back(dialog); });
  }

  static void Close() { Destroy(DialogManager::GetInstance()->ActiveDialog()->Object()); }

  /// What happened in so many frames.
  std::string Play(int frames = 1) {
    Frames(frames);
    for (const Ref<Dialog>& dialog : std::exchange(opened, {})) story(dialog->titleText->text);
    return story.Told();
  }

 private:
  std::vector<Ref<Dialog>> opened;
};

}  // namespace Velmora
