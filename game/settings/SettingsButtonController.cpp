/*
 * Keeps the picture on the settings button in step with the Facebook log-in: the player's own
 * after logging in, the default one after logging out.
 */
#include "game/settings/SettingsButtonController.h"

#include "engine/scene/ClassTable.h"
#include "game/social/AuthManager.h"
#include "game/social/ProfilePicController.h"
#include "game/social/facebook/FacebookManager.h"

namespace Velmora {

void SettingsButtonController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&SettingsButtonController::profilePicController>();
}

void SettingsButtonController::Start() {
  Component::Start();
  const Ref<FacebookManager> facebook = FacebookManager::GetInstance();
  // A log-in that finished before this component started raises no further event, so the present
  // state is checked once as well.
  if (AuthManager::GetInstance()->IsFacebookLoggedIn()) ShowPlayer();
  facebook->OnLoginFinished.Subscribe(*this, &SettingsButtonController::ShowPlayer);
  facebook->OnLogout.Subscribe(*this, [this] { profilePicController->ShowDefaultUserImage(); });
}

void SettingsButtonController::ShowPlayer() {
  profilePicController->GetProfileImage(FacebookManager::GetInstance()->UserId());
}

}  // namespace Velmora
