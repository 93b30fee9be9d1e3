/*
 * Opens the help dialogs and looks after the items at the sides of a table. A help dialog is
 * loaded in a task whose handle turns away further presses until the loading is over.
 * coCreateAccumulators has to run before the items are used, since it makes the two sidebars that
 * hold them. An item is added there if its feature is already unlocked, or later by a
 * choreographed sequence when the unlocking is announced. Until its prefab has loaded, the item's
 * field is null, and the methods that update it check for that.
 */
#include "engine/draw/gpu/Picture.h"
#include "engine/value/Text.h"
#include "game/assets/AssetBundleManager.h"
#include "game/assets/SpritePlaceholders.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/collectibles/CollectibleManager.h"
#include "game/collectibles/views/CollectibleAccumulator.h"
#include "game/collectibles/views/CollectibleHelpDialog.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/hud/Sidebars.h"
#include "game/player/BlackjackGameManager.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/cards/TableSounds.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/controllers/BoldPlayMeter.h"
#include "game/table/dialogs/RulesDialogs.h"
#include "game/tutorial/BlackjackTutorialManager.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

constexpr float SIDEBAR_START_Y = -300;
constexpr float COLLECTIBLE_AWARDS_DELAY_SECONDS = 0.4f;
constexpr int COLLECTIBLE_SIDEBAR_INDEX = 1;
constexpr int BOLD_PLAY_INDEX = 0;
constexpr float BOLD_PLAY_ARRIVAL_SECONDS = 0.35f;
// For assets that a room may do without. Each use below either leaves the asset out or falls back
// to other rules, so a miss isn't logged as an error.
constexpr AssetLoad MAY_BE_MISSING{.forceBundleLoad = true, .logMissingAssetError = false};

}  // namespace

void BJUIController::LaunchBlackjackRulesDialog() {
  LaunchRulesDialog("prefabs/Dialogs/BlackjackRulesDialog", std::string(Config::BUNDLE_HELP_RULES),
                    "RulesDialogCollectionRef");
}

void BJUIController::LaunchInsuranceRulesDialog() {
  LaunchRulesDialog("prefabs/Dialogs/InsuranceRulesDialog", std::string(Config::BUNDLE_HELP_RULES),
                    "RulesDialogCollectionRef");
}

void BJUIController::LaunchRulesDialog(std::string path, std::string helpBundle, std::string collectionRef,
                                       std::string dialogBundle) {
  // A press during loading is dropped, not kept for later. The task ends as soon as the dialog has
  // been handed over, so the handle doesn't tell whether a dialog is still open.
  if (!launchingRules.IsRunning())
    launchingRules = StartTask(coLaunchRulesDialog(path, helpBundle, collectionRef, dialogBundle));
}

// The strings are taken by value because they are needed after waits, when the caller's own may be
// gone.
FrameTask BJUIController::coLaunchRulesDialog(std::string path, std::string helpBundle,
                                              std::string collectionRef, std::string dialogBundle) {
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const auto pictures = co_await bundles->GetAssetFromBundle<SpriteCollectionReference>(
      helpBundle, collectionRef, {.forceBundleLoad = true});
  // With one bundle for both, the dialog would have to come from the bundle that has just failed.
  // With two, the dialog is still tried.
  if (!pictures && dialogBundle == helpBundle) co_return;  // the player has been told
  const Ref<SceneObject> source = co_await bundles->GetTemplate(dialogBundle, path);
  if (!source) co_return;
  DialogManager::GetInstance()->ShowDialog<BlackjackRulesDialog>(
      source, DialogTagEnum::None,
      [&](Ref<SceneObject> copy) { SpriteCollectionRefUtil::InitializePlaceholders(pictures, copy); });
}

void BJUIController::LaunchSidebetRulesDialog() {
  // A table whose own rules are the side bet's comes here again when there are none.
  if (launchingSidebetRules.IsRunning()) return;
  // Comes after the check, so a press that is dropped makes no click.
  PlayMainSound(SoundList::SFX_ui_button_click);
  launchingSidebetRules = StartTask(coLaunchSidebetRulesDialog());
}

FrameTask BJUIController::coLaunchSidebetRulesDialog() {
  // Lets the caller store the task's handle first. If the fallback below leads back to
  // LaunchSidebetRulesDialog, the check there then finds a running task and the circle ends;
  // without this wait the two could call each other endlessly.
  co_await NextFrame();
  const Ref<AssetBundleManager> bundles = AssetBundleManager::GetInstance();
  const std::string game = BlackjackGameManager::GetInstance()->gameID;
  const std::string room = ToLower(BlackjackGameManager::GetInstance()->roomName);
  const std::string bundle = BJSubviewConfig::GetSidebetRulesBundleName(game, room);
  // The first of two ways back to the table's own rules; the other follows when the bundle is
  // there but holds no dialog for this game and room.
  if (!bundles->DoesBundleExist(bundle)) co_return table->LaunchRulesDialog();

  const auto references = co_await SpriteCollectionRefUtil::LoadLocalPlaceholders();
  // A missing asset is left out of the list, so a room without cards of its own still gets the
  // base collection added below.
  const auto add = [](auto& list, auto found) {
    if (found) list.push_back(found);
  };
  add(references->SpriteCollectionRefs,
      co_await bundles->GetAssetFromBundle<SpriteCollectionReference>(
          Config::GetBundleForCardFront(room), "DataRefs/Cards_" + room + "CollectionRef", MAY_BE_MISSING));
  // Case matters in these names. For game "Ab" and room "Cd" the texture reference is
  // "cd_abTextureRef", while the dialog further down is "Ab_cdSidebetRulesDialog", with the game's
  // name as it stands.
  add(references->SpriteTextureRefs, co_await bundles->GetAssetFromBundle<SpriteFromTextureReference>(
                                         Config::GetBundleForCardBack(game, room),
                                         room + '_' + ToLower(game) + "TextureRef", MAY_BE_MISSING));
  add(references->SpriteCollectionRefs,
      co_await bundles->GetAssetFromBundle<SpriteCollectionReference>(
          std::string(Config::BUNDLE_GAME_BLACKJACK_GENERIC), "Datarefs/Cards_BaseCollectionRef"));
  // Stays null when the room has no card bundle or no picture in it, and is handed to the dialog
  // all the same.
  std::shared_ptr<Texture> logo;
  if (const std::string cards = Config::GetBundleForRoomCard(room); bundles->DoesBundleExist(cards))
    logo = co_await bundles->GetAssetFromBundle<Texture>(cards, room + "_foreground@2x", MAY_BE_MISSING);
  const Ref<SceneObject> source =
      co_await bundles->GetTemplate(bundle, game + '_' + room + "SidebetRulesDialog", MAY_BE_MISSING);
  if (!source) co_return table->LaunchRulesDialog();
  const auto fill = [&](Ref<SceneObject> copy) {
    SpriteCollectionRefUtil::InitializePlaceholders(*references, copy);
  };
  DialogManager::GetInstance()
      ->ShowDialog<SidebetRulesDialog>(source, DialogTagEnum::None, fill)
      ->Initialize(logo);
}

// Both sidebars are made before the first wait, so they can be shown or switched off while items
// are still loading. The items then come one after the other.
FrameTask BJUIController::coCreateAccumulators() {
  rightSideBarController = Object()->Add<MetaSidebarController>();
  rightSideBarController->Initialize(table, SIDEBAR_START_Y);
  sidebarController = Object()->Add<GameSidebarController>();
  sidebarController->Initialize(table, SIDEBAR_START_Y);
  if (BlackjackGameManager::GetInstance()->IsBoldPlayUnlocked()) co_await coCreateBoldPlayMeter();
  if (BlackjackGameManager::GetInstance()->AreCollectiblesUnlocked()) co_await coCreateCollectibleButton();
  co_await coCreateStripButton();
}

// Needs both sidebars, which it uses without a check, so coCreateAccumulators must have begun its
// work.
void BJUIController::ShowAccumulators(bool show) {
  sidebarController->ShowSideBar(show);
  rightSideBarController->ShowSideBar(show);
}

void BJUIController::EnableAccumulators(bool enable) {
  sidebarController->EnableHUDButtons(enable);
  rightSideBarController->EnableHUDButtons(enable);
}

FrameTask BJUIController::coCreateBoldPlayMeter() {
  // The meter may have been made with the table or by an earlier unlocking; a second one would
  // stand beside it and take over the field.
  if (boldPlayMeter) co_return;
  const Ref<SceneObject> source = co_await coLoadTableTemplate("Prefabs/BoldPlay/BoldPlayMeter");
  if (!source) co_return;
  boldPlayMeter = sidebarController->AddSideItemToIndex(source, BOLD_PLAY_INDEX, "BoldPlayMeter(Clone)")
                      ->Get<BoldPlayMeter>();
}

void BJUIController::BoldPlayUnlocked() {
  // A meter that is already there needs no arrival, so the lesson is marked as complete without
  // being given.
  if (boldPlayMeter) {
    return BlackjackTutorialManager::GetInstance()->SetTutorialStepState(TutorialStep::BoldPlay,
                                                                         TutorialStepState::COMPLETE);
  }
  const auto arrival = ChoreographyManager::GetInstance()->AddSequence(
      coCreateBoldPlayMeter(), {.priority = PriorityConfig::POST_LEVEL_UP_BOLD_METER_UNLOCK});
  // Bet mode is looked at when this step is reached, not when the sequence is put together. The
  // new item thus follows its sidebar, out of sight while bets are laid and in view during play.
  arrival->AppendTermViaAction({*this, [this] { ShowAccumulators(!table->isBetMode); }});
  arrival->AppendTerm(coTeachBoldPlay());
}

FrameTask BJUIController::coTeachBoldPlay() {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  tutorials->StartTutorial(TutorialStep::BoldPlay, true);
  co_await RealSeconds(BOLD_PLAY_ARRIVAL_SECONDS);
  // The prefab may have failed to load, or the tutorial may have ended during the short wait. Then
  // nothing is shrouded, but the step is still completed below, so that it doesn't stay open.
  if (boldPlayMeter && tutorials->IsTutorialInProgress(TutorialStep::BoldPlay)) {
    co_await tutorials->coActivateShrouding({.target = boldPlayMeter->Object(),
                                             .scale = 4,
                                             .effect = "TutorialSpinButtonEffect",
                                             .effectPosition = {-50, 0, 0}});
  }
  tutorials->CompleteTutorial(TutorialStep::BoldPlay, true);
}

// Follows the pattern of the bold play meter: nothing happens if the button exists, and the field
// stays null if the prefab doesn't load.
FrameTask BJUIController::coCreateCollectibleButton() {
  if (collectibleButton) co_return;
  const Ref<SceneObject> source = co_await coLoadTableTemplate("Prefabs/Accumulator/CollectibleAccumulator");
  if (!source) co_return;
  collectibleButton =
      rightSideBarController->AddSideItemToIndex(source, COLLECTIBLE_SIDEBAR_INDEX, "collectibleAccumulator");
}

// Unlike with bold play, a button that already exists doesn't cut this short: its creation returns
// at once and the dialog still comes. The tutorial step starts before the dialog and is completed
// by the term after it, so the order of the terms matters.
void BJUIController::CollectiblesUnlocked() {
  const Ref<BlackjackTutorialManager> tutorials = BlackjackTutorialManager::GetInstance();
  const auto arrival = ChoreographyManager::GetInstance()->AddSequence(
      coCreateCollectibleButton(), {.priority = PriorityConfig::POST_LEVEL_UP_COLLECTIBLES_UNLOCK});
  arrival->AppendTermViaAction({*this, [this, tutorials] {
                                  ShowAccumulators(!table->isBetMode);
                                  tutorials->StartTutorial(TutorialStep::Collectibles);
                                }});
  arrival->AppendDialogTerm(std::string(Config::BUNDLE_GAME_BLACKJACK_GENERIC),
                            CollectibleHelpDialog::TEMPLATE);
  arrival->AppendTermViaAction(
      {*this, [tutorials] { tutorials->CompleteTutorial(TutorialStep::Collectibles); }});
}

FrameTask BJUIController::coPlayCollectibleHitEffect() {
  // A card that opens a new room gets a sound of its own, played at 0.7 instead of 1. The sound
  // comes even when there is no button to show the rest on.
  const bool opensRoom = CollectibleManager::GetInstance()->newRoom.has_value();
  PlayTableSound(opensRoom ? "all_collectibles_acquired" : "collectible_acquired", opensRoom ? 0.7f : 1);
  if (!collectibleButton) co_return;
  const Ref<CollectibleAccumulator> meter = collectibleButton->Get<CollectibleAccumulator>();
  // The figures are brought up to date before the burst is loaded, so they don't wait for it; the
  // awards follow 0.4 seconds after the burst.
  meter->UpdateStats();
  const Ref<SceneObject> burst = co_await coLoadTableTemplate("Prefabs/Effects/RoundelBurstCollectable");
  // The burst hangs below this component's object and not below the button, so the button's world
  // position is turned into that object's own coordinates.
  Copy(burst, {.parent = Object(), .position = Object()->ToLocal(collectibleButton->WorldPosition())});
  co_await GameSeconds(COLLECTIBLE_AWARDS_DELAY_SECONDS);
  meter->DisplayAwards();
}

// Needs a state, which is read before anything is checked. Without a meter, or with an answer that
// has no bold play event, the meter is left as it is.
void BJUIController::UpdateBoldPlayMeter() {
  const GameState& state = *table->state;
  if (!boldPlayMeter || !state.commonBlock->boldPlayEvent) return;
  // Counts only the credits given as a bold play bonus, so an ordinary win in the same answer
  // isn't shown as the meter's.
  const Decimal bonus = state.balances.GetDeltaTotal(DeltaCurrencyType::Credits, DeltaReason::BoldPlayBonus);
  boldPlayMeter->PercentageTo(state.commonBlock->boldPlayEvent->boldMeterLevel, table->isRecovering,
                              table->GetActionHandMarker(), bonus.ToInt64());
}

}  // namespace Velmora
