#pragma once
#include "game/events/ChoreographyManager.h"
#include "game/events/DialogOpener.h"
#include "game/events/EventManager.h"
#include "tests/engine/tasks/Stage.h"
#include "tests/support/TestWorld.h"

namespace Velmora {

/// A choreography that may play, and dialogs of which only the beginning and the end count: objects named
/// after their templates. There is none called "Missing".
class ChoreographyTest : public TestWorld {
 protected:
  Story story;
  Owned<Actor> actor = MakeOwned<Actor>(story);
  Ref<ChoreographyManager> choreography = ChoreographyManager::GetInstance();

  ChoreographyTest() {
    choreography->ReleaseChoreographyByPriority();
    The<DialogOpener>().openFromBundle = [this](const std::string&, const std::string& path,
                                                const Callback<Ref<Dialog>>& loaded) {
      if (path != "Missing") loaded(Open(path));
    };
    The<DialogOpener>().openPrompt = [this](const PromptDialog& prompt) { return Open(prompt.title); };
  }

  Ref<Dialog> Open(const std::string& name) {
    story(name);
    return {nullptr, NewObject(name)->life};
  }
  static void Close(std::string_view dialog) { Destroy(The<Scene>().Root(dialog)); }

  /// What happened in so many frames.
  std::string Play(int frames = 1) {
    Frames(frames);
    return story.Told();
  }
};

}  // namespace Velmora
