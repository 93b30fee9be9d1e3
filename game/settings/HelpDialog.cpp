#include "game/settings/HelpDialog.h"

#include "engine/scene/ClassTable.h"
#include "game/audio/SoundManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/ConfigManager.h"
#include "game/platform/NativeBridge.h"
#include "game/platform/services/SupportDeskManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

void PlayClick() { SoundManager::GetInstance()->playSoundEffect("main", SoundList::SFX_card_click_generic); }

void Open(std::string WebPages::* page) {
  PlayClick();
  NativeBridge::OpenUrl(ConfigManager::getConfigModel().pages.*page);
}

}  // namespace

void HelpDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Operations<&HelpDialog::OnFanPageClick, &HelpDialog::OnFaqClick, &HelpDialog::OnPrivacyClick,
                   &HelpDialog::OnTermsClick>();
#ifndef NDEBUG
  table.Operations<&HelpDialog::TestSupportMetadata>();
#endif
}

void HelpDialog::OnFanPageClick() { Open(&WebPages::fanPage); }
void HelpDialog::OnPrivacyClick() { Open(&WebPages::privacy); }
void HelpDialog::OnTermsClick() { Open(&WebPages::terms); }

void HelpDialog::OnFaqClick() {
  PlayClick();
  SupportDeskManager::GetInstance()->InitializeFAQ();
}

#ifndef NDEBUG
void HelpDialog::TestSupportMetadata() {
  std::string names = "Support metadata:";
  for (const auto& [name, value] : PlayerProgressManager::GetInstance()->ExtractSupportMetaData()) names += " " + name;
  KQLog::Log(names);
}
#endif

}  // namespace Velmora
