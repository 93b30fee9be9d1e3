/*
 * Fills in the strip's dialogs once their templates are loaded: a journey's title for the welcome,
 * logo buttons for the games that count towards a challenge, and the name of a new zone. The
 * wrong-game dialog does the most: it takes the games from the challenge, fits them to the places
 * in its template and replaces each place with a logo dressed as a button. Pressing one closes the
 * dialog, and the launch of the game hangs on that dismissal.
 */
#include "game/challenges/StripDialogs.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/challenges/MenuCardDialogs.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/KQLog.h"
#include "game/journeys/JourneyManager.h"
#include "game/journeys/StripData.h"
#include "game/localization/Language.h"
#include "game/net/models/Challenges.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/buttons/ScalingButton.h"

namespace Velmora {
namespace {

/// For one, two and three logos.
constexpr float LOGO_SCALES[] = {0.5f, 0.4f, 0.3f};
/// Smaller than before the clouds.
constexpr float PICTURE_ON_A_BUTTON = 0.7f;

// Expects a logo with a child named Picture. The button template is copied onto the logo itself,
// and its parts are then looked up below the logo.
void DressAsButton(Ref<SceneObject> logo, const std::string& game) {
  logo->Find("Picture")->SetLocalScale(PICTURE_ON_A_BUTTON);
  const Ref<SceneObject> button =
      CopyOnto(The<TemplateLibrary>().Template("Bundles/main/prefabs/Dialogs/Strip/GameButton"), logo);
  const bool isUnlocked = PlayerProgressManager::GetInstance()->HasPlayerUnlockedGame(game);
  button->Find<Sprite>("Figure")->sprite = "figure_" + game;
  if (!isUnlocked) button->Find<Sprite>("Plate")->sprite = "button_grey";
  // The template carries both marks, and the one that doesn't apply is removed: an unlocked game
  // loses its Lock, a locked one its Play.
  Destroy(button->Find(isUnlocked ? "Lock" : "Play"));
}

}  // namespace

void StripWelcomeDialog::Awake() {
  Dialog::Awake();
  GetManager()->StartTask(coCreate());
}

FrameTask StripWelcomeDialog::coCreate() {
  const std::string journey = JourneyController::GetInstance()->currentJourney;
  // Without a journey the title is left as the template has it; the same goes for missing data,
  // which is logged.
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

// The lambda's copy of the shared pointer keeps the challenge alive until the dialog has loaded.
void WrongGameDialog::Open(std::string currentGameName, std::shared_ptr<const Challenge> challenge) {
  DialogManager::GetInstance()->ShowDialogInAssetBundle<WrongGameDialog>(
      "main", "prefabs/Dialogs/Strip/WrongGameDialog", [=](Ref<WrongGameDialog> dialog) {
        dialog->BuildDialogWithChallengeMeta(currentGameName, *challenge);
      });
}

void WrongGameDialog::BuildDialogWithChallengeMeta(const std::string& currentGameName,
                                                   const Challenge& challengeMeta) {
  messageText->text =
      Localized("DIALOG_WRONG_GAME_FOR_CHALLENGE", ToUpper(Localized("GAME_NAME_" + currentGameName)));
  std::vector<std::string> games = GamesOf(challengeMeta);
  // Cuts the list to the places there are: five games and three places leave the first three
  // games. The min keeps resize from adding empty names.
  games.resize(std::min(games.size(), logos.size()));
  PositionLogos(games.size());
  // Two games take LOGO_SCALES[1], which is 0.4. With no games the loop body isn't entered, so the
  // index below zero is never formed.
  for (std::size_t i = 0; i < games.size(); ++i) OfferGame(games[i], logos[i], LOGO_SCALES[games.size() - 1]);
}

// One or two logos are moved to fill the room; three keep the places that the template gives them.
void WrongGameDialog::PositionLogos(std::size_t numVisible) {
  if (numVisible == 1) logos[0]->SetLocalY(-140);
  if (numVisible != 2) return;
  logos[0]->SetLocalY(-60);
  logos[1]->SetLocalY(-200);
}

void WrongGameDialog::OfferGame(const std::string& game, Ref<SceneObject> place, float scale) {
  const Ref<SceneObject> logo = Copy(The<TemplateLibrary>().Template("Prefabs/Transitions/Game/Logo_" + game),
                                     {.parent = place->Parent(), .position = place->LocalPosition()});
  // Without a logo for the game its place stays as it is and gets no button.
  if (!logo) return;
  DressAsButton(logo, game);
  logo->SetLayerBelow(place->layer);
  logo->SetLocalScale(scale);
  // Last use of the place: its parent, position and layer have been taken over by now.
  Destroy(place);
  logo->Add<ScalingButton>()->ButtonPressedEvent.Subscribe(*this, [this, game] {
    // Asked at the press and not when the button is built; for a locked game the press does
    // nothing and the dialog stays open.
    if (!PlayerProgressManager::GetInstance()->HasPlayerUnlockedGame(game)) return;
    // Set before OnOk, so that it is there when the dismissal comes. The game is launched from
    // there rather than on top of this dialog.
    dismissedCallback = [game] { LoadGameDialog::GoToGame(game); };
    OnOk();
  });
}

void ZoneUnlockedDialog::Describe(ClassTable& table) {
  Dialog::Describe(table);
  table.Fields<&ZoneUnlockedDialog::zoneTitleMesh>();
  table.Operations<&ZoneUnlockedDialog::ContinuePressed>();
}

void ZoneUnlockedDialog::SetZoneTitle(const std::string& zoneTitle) { zoneTitleMesh->text = zoneTitle; }

void ZoneUnlockedDialog::ContinuePressed() {
  // The action runs before the dialog is told to close.
  continueAction();
  OnOk();
}

}  // namespace Velmora
