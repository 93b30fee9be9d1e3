/*
 * Asks the remote files for "EN_Dynamic_Sheet", waits for it, and lays it over the texts in
 * Language. It yields false when no sheet came or it couldn't be read.
 */
#include "game/localization/LocalizationLoadController.h"

#include <fmt/format.h>

#include "game/assets/RemoteLoadManager.h"
#include "game/localization/Language.h"

namespace Velmora {

Task<bool> LocalizationLoadController::FetchData() {
  const std::string name = fmt::format("{}_Dynamic_Sheet", Language::CODE);
  const Ref<RemoteLoadManager> files = RemoteLoadManager::GetInstance();
  files->LoadAsset(name);
  sheet = co_await files->getLoadedAsset(name);
  co_return sheet.has_value() && The<Language>().AddSheet(name, *sheet);
}

}  // namespace Velmora
