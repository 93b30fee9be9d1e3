#include "game/challenges/StripDialogs.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/journeys/JourneyManager.h"
#include "game/journeys/StripData.h"
#include "game/localization/Language.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

constexpr float LOGO_SPACING = 380;

}  // namespace

void StripWelcomeDialog::Awake() {
  Dialog::Awake();
  GetManager()->StartTask(coCreate());
}

FrameTask StripWelcomeDialog::coCreate() {
  const std::string journey = JourneyController::GetInstance()->currentJourney;
  if (journey.empty()) co_return;
  const auto data = co_await AssetBundleManager::GetInstance()->GetAssetFromBundle<StripData>(
      journey, "journeydata", {.forceBundleLoad = true});
  if (!data) co_return KQLog::LogError("Journey data not found at: journeys/stripquest/journeydata");
  SetTitle(true, data->WelcomeDialogTitle);
}

void WrongGameDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&WrongGameDialog::logos>();
}

void WrongGameDialog::BuildDialogWithChallengeMeta(const std::string& currentGameName,
                                                   const Challenge& challengeMeta) {
  messageText->text =
      Localized("DIALOG_WRONG_GAME_FOR_CHALLENGE", ToUpper(currentGameName), challengeMeta.challengeId);
  const std::size_t shown = std::min(challengeMeta.goals.size(), logos.size());
  for (std::size_t i = 0; i < logos.size(); ++i) {
    logos[i]->Object()->SetActive(i < shown);
    logos[i]->Object()->SetLocalX(LOGO_SPACING * (float(i) - (float(shown) - 1) / 2));
    if (i < shown) GetManager()->StartTask(coOfferGame(logos[i], challengeMeta.goals[i].actionId));
  }
}

FrameTask WrongGameDialog::coOfferGame(Ref<ScalingButton> logo, std::string game) {
  logo->ButtonPressedEvent.Subscribe(*this, [this, game] {
    if (!PlayerProgressManager::GetInstance()->HasPlayerUnlockedGame(game)) return;
    EventManager::OnTransitionToGame(game, {}, ViewTransitionType::GAME, true);
    OnOk();
  });
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string card = BlackJackConfig::GetBundleForGameCard(game);
  if (!bundles->DoesBundleExist(card)) co_return;
  const auto picture = co_await bundles->GetAssetFromBundle<Texture>(card, "logo", {.forceBundleLoad = true});
  if (!picture) co_return;
  const Ref<Sprite> sprite = logo->Object()->Find<Sprite>("Logo");
  sprite->collection = CollectionOf(picture);
  sprite->sprite = picture->name;
}

void ZoneUnlockedDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&ZoneUnlockedDialog::zoneTitleMesh>();
  table.Operations<&ZoneUnlockedDialog::ContinuePressed>();
}

void ZoneUnlockedDialog::SetZoneTitle(const std::string& zoneTitle) { zoneTitleMesh->text = zoneTitle; }

void ZoneUnlockedDialog::ContinuePressed() {
  continueAction();
  OnOk();
}

}  // namespace Velmora
