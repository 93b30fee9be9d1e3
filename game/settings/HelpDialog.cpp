/*
 * Sends the player from the help dialog to the web pages named in the config, one method for each
 * button. Debug builds add a check of the support metadata.
 */
#include "game/settings/HelpDialog.h"

#include "engine/scene/ClassTable.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/platform/NativeBridge.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

// Takes a pointer to the member and not an address, so the config is read at the moment of the
// click.
void Open(std::string WebPages::* page) {
  NativeBridge::OpenUrl(ConfigManager::getConfigModel().pages.*page);
}

}  // namespace

void HelpDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Operations<&HelpDialog::OnFanPageClick, &HelpDialog::OnPrivacyClick, &HelpDialog::OnTermsClick>();
#ifndef NDEBUG
  // Under the same condition as the method itself, which release builds don't have.
  table.Operations<&HelpDialog::TestSupportMetadata>();
#endif
}

void HelpDialog::OnFanPageClick() { Open(&WebPages::fanPage); }
void HelpDialog::OnPrivacyClick() { Open(&WebPages::privacy); }
void HelpDialog::OnTermsClick() { Open(&WebPages::terms); }

#ifndef NDEBUG
void HelpDialog::TestSupportMetadata() {
  std::string names = "Support metadata:";
  for (const auto& [name, value] : PlayerProgressManager::GetInstance()->ExtractSupportMetaData())
    names += " " + name;
  KQLog::Log(names);
}
#endif

}  // namespace Velmora
