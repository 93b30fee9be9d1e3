/*
 * Offers a bonus game after a swing, plays it and settles it with the server. ShowOffer brings up
 * one of two buttons, for the tents that go with a collectible or for the table's own game; a
 * launch passes through Launch into coPlay, and TryRecoverBonusGame gets there with a game already
 * begun. bonusWager is shared by the button, the test of the credits and the log. The task handles
 * `offering`, `asking` and `playing` let an offer or game be stopped and a second tap be refused.
 */
#include "game/table/bonus/BJBonusController.h"

#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/choreography/ChoreographyManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/localization/Language.h"
#include "game/table/BlackjackSubView.h"
#include "game/table/TableTemplates.h"
#include "game/table/bonus/BonusGameLaunchDialog.h"
#include "game/table/bonus/CoverGames.h"
#include "game/table/bonus/TableBonusGame.h"
#include "game/table/controllers/BJCollectibleController.h"
#include "game/table/controllers/BJDialogController.h"
#include "game/table/controllers/BJUIController.h"
#include "game/table/hands/BJHandController.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;

constexpr Vector3 OWN_GAME_BUTTON_POSITION{-400, 100, -3};
constexpr const char* TENT_DIALOG = "tents/BonusGameLaunchDialog";
constexpr float TENT_BUTTON_SCALE = 0.75f;
/// From the server's answer until the game is there.
constexpr float OWN_GAME_DELAY_SECONDS = 0.5f, TENTS_DELAY_SECONDS = 1.5f;
constexpr float WIN_TEXT_SECONDS = 1;

void Play(std::string_view bundle, const SoundPath& sound, float volume) {
  SoundManager::GetInstance()->playSoundEffect(bundle, sound, {.volume = volume});
}

}  // namespace

void BJBonusController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Operations<&BJBonusController::BJBonusTapped, &BJBonusController::CollectibleBonusTapped>();
}

// The own game's button, sounds and template are found through this; the tents have their paths
// written out where they are used.
BJBonusController::GameAssets BJBonusController::Assets() const {
  return {Config::BUNDLE_BONUS_GAMES_BALL_CUP, "Bonusbtn", "bj_cups_bonus_doubleUp", "CupGame"};
}

std::string BJBonusController::TellPrizes(std::int64_t price) const {
  return Localized("BONUS_CUPS_PRIZE", CupGame::PrizeFor(price));
}

void BJBonusController::PlayLaunchSound() {
  Play(Assets().bundle, "bj_cups_bonus_intro_shuffle_sequence_01", 1);
}

// Also asked by BlackjackSubView, which leaves out the acknowledgement of the swing and stops
// automatic deals while this is true. commonBlock needs no test, as GameState::From refuses an
// answer without one.
bool BJBonusController::HasOffer() const {
  return table->collectibleController->IsReservedForBonus() ||
         table->state->commonBlock->bonusGameEvent == table->BlackjackBonusId();
}

void BJBonusController::ShowOffer() {
  if (!HasOffer() || table->isBetMode) return;
  // Without a cost in the answer, the former wager stays.
  if (const auto cost = table->state->commonBlock->bonusGameCost) bonusWager = cost->ToInt64();
  // The tents come before the table's own game if both are due.
  ReplaceTask(offering, table->collectibleController->IsReservedForBonus() ? coTryShowCollectibleBonusButton()
                                                                           : coTryShowBJBonusButton());
}

FrameTask BJBonusController::coTryShowCollectibleBonusButton() {
  // Its dialog comes with the tents, which may have to be fetched.
  if (!co_await coFetchTemplate(Config::BUNDLE_BONUS_GAMES_TENT, TENT_DIALOG)) co_return;
  bonusButton = table->mpf->Find("TentGameBonusbtn");
  if (!bonusButton) co_return;
  LogBonusVisit();
  Play(Config::BUNDLE_GAME_BLACKJACK_GENERIC, "Audio/SFX/bj_audio_WinBack_flourish_v2", 0.5f);
  bonusButton->Get<BetAmountAutoSize>()->PopUp(bonusWager, TENT_BUTTON_SCALE, table);
}

FrameTask BJBonusController::coTryShowBJBonusButton() {
  // The copy is made once; HideBonusButton merely switches it off, so later offers skip the fetch.
  // If no copy comes about, there is no button now and the next offer tries again.
  if (!ownGameButton) {
    const Ref<SceneObject> source = co_await coFetchTemplate(Assets().bundle, Assets().button);
    ownGameButton = Copy(source, {.parent = Object(), .position = OWN_GAME_BUTTON_POSITION});
    if (!ownGameButton) co_return;
  }
  LogBonusVisit();
  Play(Assets().bundle, Assets().offerSound, 0.75f);
  bonusButton = ownGameButton;
  const Ref<SceneObject> prizes = bonusButton->FindBelow("Prizes");
  prizes->SetActive(true);
  prizes->FirstBelow<RichText>()->text = TellPrizes(bonusWager);
  bonusButton->Get<BetAmountAutoSize>()->PopUp(bonusWager, 1, table);
}

// Stopping the offer first keeps a button that is still being fetched from popping up later. As
// bonusButton is emptied, a second call neither logs another decline nor hides anything.
void BJBonusController::HideBonusButton(bool playingBonusGame) {
  offering.Stop();
  if (!bonusButton) return;
  if (!playingBonusGame) LogBonusDecline();
  std::exchange(bonusButton, nullptr)->SetActive(false);
}

void BJBonusController::LogBonusVisit() const { LogBonus(TrackingBlackjack::BonusVisit, bonusWager); }
void BJBonusController::LogBonusDecline() const { LogBonus(TrackingBlackjack::BonusDecline); }

void BJBonusController::CollectibleBonusTapped() {
  if (bonusButton && !asking.IsRunning() && !IsBonusGameInProgress())
    asking = StartTask(coDisplayCollectibleBonusDialog());
}

FrameTask BJBonusController::coDisplayCollectibleBonusDialog() {
  Play(Config::BUNDLE_MAIN, SoundList::SFX_challenge_window_appear, 0.5f);
  const Ref<SceneObject> source = co_await coFetchTemplate(Config::BUNDLE_BONUS_GAMES_TENT, TENT_DIALOG);
  // The offer may have been hidden during the fetch.
  if (!source || !bonusButton) co_return;
  const auto dialog = DialogManager::GetInstance()->ShowDialog<BonusGameLaunchDialog>(source);
  dialog->Init(this, bonusWager, table->collectibleController->collectionItemModel);
  co_await UntilClosed(dialog);
}

void BJBonusController::LaunchBJBonusGame() { Launch(Kind::OwnGame); }
void BJBonusController::LaunchCollectibleBonusGame() { Launch(Kind::Tents); }

// A tap counts while the button is up and the swing has ended. coPlay clears isGameEnded at its
// start, which shuts out a second launch as well.
void BJBonusController::Launch(Kind kind) {
  if (bonusButton && table->inputEnabled && table->isGameEnded && !IsBonusGameInProgress())
    playing = StartTask(coPlay(kind, false));
}

// True tells coTakeRecoveryAction to stop there, without acknowledgement or end-game buttons;
// BackToTable brings the buttons after the game.
bool BJBonusController::TryRecoverBonusGame() {
  const auto& begun = table->state->commonBlock->bonusRecoveryState;
  if (!begun) return false;
  const bool isTents = begun->bonusGamePlayed == BJSubviewConfig::COLLECTIBLE_BONUS_ID;
  playing = StartTask(coRecover(isTents ? Kind::Tents : Kind::OwnGame));
  return true;
}

// A button that is still up is logged as declined.
void BJBonusController::Leave() {
  HideBonusButton(false);
  playing.Stop();
}

FrameTask BJBonusController::coRecover(Kind kind) {
  co_await Until([this] { return table->inputEnabled; });
  co_await ChoreographyManager::GetInstance()->WaitForPendingChoreography();
  co_await coPlay(kind, true);
}

// Clears the table, gets the outcome from the server, shows it, claims it and settles it. After a
// failed request the task ends without BackToTable, so isGameEnded stays false and Launch goes on
// refusing taps.
FrameTask BJBonusController::coPlay(Kind kind, bool isRecovery) {
  const bool isTents = kind == Kind::Tents;
  table->isGameEnded = false;
  // A game that can't be shown isn't paid for; one that is already must not be forfeited by another deal.
  const Ref<SceneObject> source =
      co_await (isTents ? coFetchTemplate(Config::BUNDLE_BONUS_GAMES_TENT, "tents/TentGame")
                        : coFetchTemplate(Assets().bundle, Assets().game));
  if (!source && isRecovery) co_return AskToComeBack();
  // The credits matter for a new game; one that is recovered has been begun already, so it goes on
  // even with less than bonusWager.
  if (!source || (!isRecovery && !table->HasSufficientCredits(bonusWager))) co_return BackToTable();

  co_await coClearTable(kind);
  const auto outcome = co_await table->coPlayBonusGameRequest(isRecovery);
  if (!outcome) co_return;
  if (isTents) Play(Config::BUNDLE_BONUS_GAMES_TENT, "tents/TentLaunch", 1);
  co_await GameSeconds(isTents ? TENTS_DELAY_SECONDS : OWN_GAME_DELAY_SECONDS);

  const Ref<TableBonusGame> game = Copy(source, {.parent = table->mpf})->Get<TableBonusGame>();
  game->Init(table, *outcome);
  co_await game->coShow();
  if (!co_await table->coClaimBonusGame()) co_return;
  if (!co_await (isTents ? coSettleTents(game) : coPayOut(game))) co_return;
  // The object lives on for LEAVING_SECONDS, while the table's buttons are back at once.
  DestroyAfter(game->Object(), TableBonusGame::LEAVING_SECONDS);
  BackToTable();
}

void BJBonusController::AskToComeBack() {
  const Ref<Dialog> notice = DialogManager::GetInstance()->ShowDialog({.useKeys = true,
                                                                       .title = "BONUS_WAITS_TITLE",
                                                                       .message = "BONUS_WAITS_MESSAGE",
                                                                       .hideCloseButton = true,
                                                                       .type = DialogType::Information});
  // The callback captures nothing, so it doesn't depend on this controller still being there.
  if (notice) notice->dismissedCallback = [] { EventManager::OnTransitionToPrevious(); };
}

FrameTask BJBonusController::coClearTable(Kind kind) {
  // The view is locked for the own game alone; coPayOut unlocks it.
  if (kind == Kind::OwnGame) {
    PlayLaunchSound();
    EventManager::OnLockView();
  }
  table->uiController->ShowAccumulators(false);
  Play(Config::BUNDLE_MAIN, SoundList::SFX_game_card_click, 0.5f);
  EventManager::OnUpdateChipDisplay(true, true);
  HideBonusButton(true);
  table->uiController->ShowUI(table->uiController->uiRootPlayEnd, false, true);
  co_await table->handController->ClearPlayersAndDealer();
}

// A win is credited through a claim of chips, while a game without one has to be acknowledged. If
// that fails, false comes back before the view is unlocked and the accumulators are shown.
Task<bool> BJBonusController::coPayOut(Ref<TableBonusGame> game) {
  const std::int64_t chips = game->Prize();
  LogBonus(TrackingBlackjack::BonusPayout, chips);
  if (chips > 0) {
    const Ref<EffectsManager> effects = EffectsManager::GetInstance();
    effects->CreateHourlyDoobers(ViewManager::GetInstance()->GetMainView()->AddChipClaim(chips));
    effects->ShowHourlyBonusText(chips, true, WIN_TEXT_SECONDS);
  } else if (!co_await table->AcknowledgeSwingResolutionRequest()) {
    co_return false;
  }
  game->OnSettled();
  EventManager::OnUnlockView();
  table->uiController->ShowAccumulators(true);
  table->PlayTheme();
  // The price of another round comes from the game. coTryShowBJBonusButton is called directly,
  // since ShowOffer could set bonusWager back to the cost in commonBlock. Taps work once
  // BackToTable has set isGameEnded.
  if (chips > 0 && game->NextWager() > 0) {
    bonusWager = game->NextWager();
    ReplaceTask(offering, coTryShowBJBonusButton());
  }
  co_return true;
}

// The acknowledgement comes ahead of the reward: if it fails, no collectible is shown as won and
// no room is opened.
Task<bool> BJBonusController::coSettleTents(Ref<TableBonusGame> game) {
  if (!co_await table->AcknowledgeSwingResolutionRequest()) co_return false;
  table->uiController->ShowAccumulators(true);
  if (game->WinsCollectible()) {
    co_await table->collectibleController->coWinCollectible(true);
    co_await table->dialogController->coShowRoomUnlock();
  }
  // The tents' chips, or those of a set whose news went with a lost answer.
  EventManager::OnUpdateChipDisplay(true, true);
  co_return true;
}

// Serves a game that was played and one that couldn't start alike. coPlay has cleared isGameEnded,
// and Launch needs it set for the next offer.
void BJBonusController::BackToTable() {
  table->isGameEnded = true;
  table->uiController->ShowUI(table->uiController->uiRootPlayEnd, true, true);
  table->uiController->EnableRebetButtons();
}

}  // namespace Velmora
