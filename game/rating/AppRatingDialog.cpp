/*
 * Asks the player to rate the game and reports the answer to RatingManager as agreed, declined or
 * deferred. Each of the rate and no buttons reports first and then ends the dialog through OnOk,
 * while cancelling reports through the callback set in Awake.
 */
#include "game/rating/AppRatingDialog.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/platform/NativeBridge.h"
#include "game/rating/RatingManager.h"

namespace Velmora {

void AppRatingDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&AppRatingDialog::ChipTotal>();
  table.Operations<&AppRatingDialog::RateButtonPressed, &AppRatingDialog::NoButtonPressed,
                   &AppRatingDialog::LaterButtonPressed>();
}

void AppRatingDialog::Awake() {
  Dialog::Awake();
  if (ChipTotal) ChipTotal->text = std::to_string(RatingManager::GetInstance()->Incentive);
  cancelCallback = [](Ref<Dialog>) { RatingManager::GetInstance()->PlayerDeferred(); };
}

void AppRatingDialog::Start() {
  Dialog::Start();
  // Lasts until OnDestroy lifts it, so the two must stay paired whichever answer is given.
  SoundManager::MuteSoundEffects(true);
}

void AppRatingDialog::OnDestroy() {
  SoundManager::MuteSoundEffects(false);
  Dialog::OnDestroy();
}

void AppRatingDialog::RateButtonPressed() {
  // First, since the game may not come back from the store.
  RatingManager::GetInstance()->PlayerAgreed();
  NativeBridge::OpenUrl(std::string(BlackJackConfig::AppStoreURL));
  OnOk();
}

void AppRatingDialog::NoButtonPressed() {
  RatingManager::GetInstance()->PlayerDeclined();
  OnOk();
}

}  // namespace Velmora
