#include "game/dialogs/ConnectDialogs.h"

#include "engine/world/World.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/DialogOpener.h"

namespace Velmora {

void ConnectDialogs() {
  DialogOpener& opener = The<DialogOpener>();
  opener.openFromBundle = [](const std::string& bundle, const std::string& path,
                             const Callback<Ref<Dialog>>& loaded) {
    DialogManager::GetInstance()->ShowDialogInAssetBundle(bundle, path, loaded);
  };
  opener.openPrompt = [](const PromptDialog& prompt) {
    return DialogManager::GetInstance()->ShowDialog(prompt);
  };
  opener.dismissActive = [] { DialogManager::GetInstance()->DismissDialog(); };
}

}  // namespace Velmora
