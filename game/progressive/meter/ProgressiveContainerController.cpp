/*
 * Runs the jackpot meter from the events of the progressive controller. A bet change queues a
 * state, which is applied at once if the meter is switched on and otherwise by Update once it is;
 * changeState turns it into colours, letters, sound and a warning panel. Other players' wins wait
 * in a queue that one task plays in order. The player's own win slides the meter away until the
 * celebration raises Closed. Events are heard only after initilize has tried for the logo and the
 * celebration.
 */
#include "game/progressive/meter/ProgressiveContainerController.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Animator.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/JackpotLook.h"
#include "game/progressive/meter/ProgressiveWinCelebration.h"
#include "game/progressive/meter/ProgressiveWinner.h"
#include "game/rating/RatingManager.h"
#include "game/social/ProfilePicController.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/HUDItem.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using enum ProgressiveMeterState;

constexpr Color DIM = Color::Hex(0x646464), BRIGHT_TEXT = Color::Hex(0xfffd82),
                DIM_TEXT = Color::Hex(0xe3c03e);
constexpr float TRANSITION_SECONDS = 0.25f, WARNING_SECONDS = 5, SECONDS_BEFORE_THE_LOGO = 2;
/// For a winner's name and picture.
constexpr float PATIENCE_SECONDS = 5;
constexpr int NAME_LETTERS = 12, AMOUNT_CHARACTERS = 5;

Ref<BlackjackProgressiveController> Jackpots() { return BlackjackProgressiveController::GetInstance(); }

void FadeAll(Ref<SceneObject> panel, float alpha, float seconds) {
  FadeAllTo(panel, alpha, seconds, Ease::Linear, Inactive::Include);
}

}  // namespace

void ProgressiveContainerController::Describe(ClassTable& table) {
  Component::Describe(table);
  using Self = ProgressiveContainerController;
  table.Fields<&Self::textObject, &Self::BodySprite, &Self::logoGo, &Self::jackpotLetters,
               &Self::ContainerActiveEffect, &Self::helpDialogButton, &Self::jackpotWarningUIQual,
               &Self::jackpotWarningUINonQual, &Self::CanIncreaseBetLevel, &Self::CannotIncreaseBetLevel,
               &Self::SpinningObject, &Self::WinnerElement, &Self::WinnerDataElement, &Self::RemoteWinner,
               &Self::WinCelebration>();
}

FrameTask ProgressiveContainerController::initilize(std::string jackpotKey, bool isNewGame) {
  gameId = std::move(jackpotKey);
  hasPoppedPopsicle = !isNewGame;
  co_await GameSeconds(SECONDS_BEFORE_THE_LOGO);
  co_await coLoadLogo();

  // Placed below the meter's parent and not the meter itself, since hideContainer moves the meter
  // and would carry the celebration out of sight with it.
  WinCelebrationInst = Copy(WinCelebration, {.parent = Object()->Parent(), .position = Vector3()});
  if (WinCelebrationInst) {
    WinCelebrationInst->initilize();
    WinCelebrationInst->Closed.Subscribe(*this, &ProgressiveContainerController::OnWinCelebrationComplete);
    // Set only when there is a celebration, which is why showWinCelebration uses
    // WinCelebrationInst without checking it.
    Jackpots()->winPresenter = {*this, [this](std::int64_t amount) { showWinCelebration(amount); }};
  }
  Listen();
}

void ProgressiveContainerController::Listen() {
  Jackpots()->BetChanged.Subscribe(*this, [this](bool isBetMax) {
    canIncreaseBetLevel = !isBetMax;
    evaluateProgressiveState();
  });
  Jackpots()->HideWarnings.Subscribe(*this, [this] { dismissAllWarningDialogs(); });
  Jackpots()->MeterWanted.Subscribe(*this,
                                    [this](bool isWanted) { isWanted ? showContainer() : hideContainer(); });
  // A spin clears the table for itself: warnings fade, the meter returns, and a celebration that
  // still stands is collected and sent off.
  Jackpots()->SpinStarted.Subscribe(*this, [this] {
    dismissAllWarningDialogs();
    showContainer();
    if (WinCelebrationInst) WinCelebrationInst->hideWinCelebration();
  });
  Jackpots()->RemoteWin.Subscribe(*this, [this](ProgressiveWinEventModel win) {
    remoteWins.push_back(win);
    AnnounceRemoteWins();
  });
  helpDialogButton->ButtonPressedEvent.Subscribe(*this, [this] { showHelpDialog(); });
  EventManager::LockView.Subscribe(*this, [this] { helpDialogButton->SetButtonEnabled(false); });
  EventManager::UnlockView.Subscribe(*this, [this] { helpDialogButton->SetButtonEnabled(true); });
}

FrameTask ProgressiveContainerController::coLoadLogo() {
  const auto art = co_await JackpotLook::coLoadArt(gameId);
  if (!art || !art->jackpotLevel) co_return;
  JackpotLook::DressBanner(BodySprite, jackpotLetters->Object(), *art->jackpotLevel,
                           JackpotLook::Letters::Bold);
  // The 1.5 is halved again in PutGameLogo, so the logo ends up at 0.75 of LogoScale and at half
  // of LogoOffSet.
  LogoInst = JackpotLook::PutGameLogo(logoGo, art->LogoTexture, art->LogoOffSet, art->LogoScale * 1.5f);
}

// Whatever was under way when it was switched off has ended there.
void ProgressiveContainerController::OnEnable() {
  Component::OnEnable();
  // Otherwise ShowWarning would take the same panel for one still standing and not bring it up
  // again.
  shownWarning = nullptr;
  for (const Ref<SceneObject>& part : {jackpotWarningUIQual, jackpotWarningUINonQual, WinnerElement})
    part->SetActive(false);
  // A turn that was cut short may have left it at an angle; a turn of no length, completed at
  // once, sets it straight.
  TurnTo(SpinningObject, {}, 0).Complete();
  ShowWinnerData(false);
  // Queues the present state once more so that Update restores its colours and letters. A state
  // queued while the meter was off takes precedence, and before the first bet change both are
  // eNone and nothing is applied.
  if (queuedGameState == eNone) queuedGameState = currentGameState;
  AnnounceRemoteWins();
}

void ProgressiveContainerController::Update() {
  const std::int64_t value = Jackpots()->getCurrentProgressiveValue();
  // The text is formatted only when the value differs from the last one shown. Because shownValue
  // starts at -1, a jackpot of 0 is written too.
  if (std::exchange(shownValue, value) != value) textObject->text = Util::formatNumber(value);

  // A state still waits here only if the bet changed while the meter was off, or OnEnable queued
  // it. It brings a warning only on a first entry, whereas a bet change made in sight always asks
  // for one.
  if (queuedGameState == eNone) return;
  const bool isFirstEntry = Jackpots()->consumeFirstEntry();
  if (isFirstEntry && queuedGameState == eStateNonqualifying) hasPoppedPopsicle = false;
  changeState(queuedGameState, isFirstEntry);
}

void ProgressiveContainerController::evaluateProgressiveState() {
  queuedGameState = Jackpots()->progressiveIsQualified() ? eStateQualifying : eStateNonqualifying;
  if (Object()->IsActiveInScene()) changeState(queuedGameState, true);
}

void ProgressiveContainerController::changeState(ProgressiveMeterState state, bool shouldShowWarningDialog) {
  // Cleared so that Update doesn't apply the same state again in the next frame.
  queuedGameState = eNone;
  const bool isQualifying = state == eStateQualifying;
  if (shouldShowWarningDialog) {
    isQualifying ? ShowWarning(jackpotWarningUIQual, jackpotWarningUINonQual)
                 : ShowWarning(jackpotWarningUINonQual, jackpotWarningUIQual);
  }
  ShowLook(isQualifying);
  // Needs the old state, so currentGameState is set afterwards. Going from nonqualifying to
  // qualifying plays the sound; a further bet change within qualifying, or switching the meter
  // back on, is silent.
  if (isQualifying && currentGameState != state) JackpotLook::Play(SoundList::SFX_prog_activate);
  currentGameState = state;
}

Color ProgressiveContainerController::TextColor(bool isQualifying) const {
  return isQualifying ? BRIGHT_TEXT : DIM_TEXT;
}

void ProgressiveContainerController::ShowLook(bool isQualifying) {
  // Inactive parts are coloured as well, so that they have the right shade when they are switched
  // on later.
  std::vector<Ref<Sprite>> body = BodySprite->Object()->AllBelow<Sprite>(Inactive::Include);
  body.push_back(LogoInst);
  for (const Ref<Sprite>& part : body)
    ColorTo(part, isQualifying ? Color::White() : DIM, TRANSITION_SECONDS, Ease::Linear);
  for (const Ref<RichText>& text : {textObject, WinnerDataElement->Get<RichText>()})
    ColorTo(text, TextColor(isQualifying), TRANSITION_SECONDS, Ease::Linear);
  ContainerActiveEffect->SetActive(isQualifying);
  toggleJackpotLetters(isQualifying);
}

void ProgressiveContainerController::toggleJackpotLetters(bool on) {
  const std::string wanted = on ? "On" : "Off";
  // "On" and "OnIdle" share a prefix, so asking for what is already playing or reached changes
  // nothing. After "Winner" neither prefix fits, and lettersShine decides: if they were lit and
  // shall be lit they go straight to "OnIdle", if they were dark they play "On".
  if (jackpotLetters->StateName().starts_with(wanted)) return;
  // After somebody's win they are as they were.
  jackpotLetters->Play(std::exchange(lettersShine, on) == on ? wanted + "Idle" : wanted);
  if (on) return;
  // They may have been pulsing.
  for (const Ref<SceneObject>& letter : jackpotLetters->Object()->Children())
    ScaleTo(letter, 1, TRANSITION_SECONDS, Ease::Linear);
}

void ProgressiveContainerController::ShowWarning(Ref<SceneObject> panel, Ref<SceneObject> other) {
  const bool isAtTheTop = Jackpots()->progressiveCanIncreaseBetLevel();
  CanIncreaseBetLevel->SetActive(!isAtTheTop);
  CannotIncreaseBetLevel->SetActive(isAtTheTop);
  // While the same panel is coming or standing only its two parts are switched, and its time isn't
  // started anew. A different panel replaces the running task.
  if (std::exchange(shownWarning, panel) != panel) ReplaceTask(warning, coShowWarning(panel, other));
}

FrameTask ProgressiveContainerController::coShowWarning(Ref<SceneObject> panel, Ref<SceneObject> other) {
  // The other panel may be at any stage of its fade, as its task has just been replaced. The wait
  // is twice the length of this fade, so it is invisible before it is switched off.
  if (other->IsActive()) {
    FadeAll(other, 0, 0.05f);
    co_await GameSeconds(0.1f);
    other->SetActive(false);
  }
  // Done before the panel is switched on, so that it doesn't flash up at full strength or at what
  // an interrupted fade left behind.
  for (const Ref<Renderer>& part : panel->AllBelow<Renderer>(Inactive::Include)) part->color.a = 0;
  panel->SetActive(true);
  FadeAll(panel, 1, TRANSITION_SECONDS);
  // Counted from the start of the fade-in: 0.25 + 5 = 5.25 seconds, and the fade-out brings the
  // whole to 5.75.
  co_await GameSeconds(TRANSITION_SECONDS + WARNING_SECONDS);
  co_await fadeAllWarningDialogs(0.5f);
}

void ProgressiveContainerController::dismissAllWarningDialogs() {
  // While a fade-out is running shownWarning is already null, so a second call leaves it to
  // finish.
  if (shownWarning && Object()->IsActiveInScene()) ReplaceTask(warning, fadeAllWarningDialogs(0.2f));
}

FrameTask ProgressiveContainerController::fadeAllWarningDialogs(float seconds) {
  // Cleared when the fade begins, not when it ends, so that a bet change in the meantime can bring
  // the same panel back.
  shownWarning = nullptr;
  // Both, because replacing coShowWarning early can leave the earlier panel switched on as well.
  const Ref<SceneObject> panels[] = {jackpotWarningUIQual, jackpotWarningUINonQual};
  for (const Ref<SceneObject>& panel : panels) FadeAll(panel, 0, seconds);
  co_await GameSeconds(seconds);
  for (const Ref<SceneObject>& panel : panels) panel->SetActive(false);
}

void ProgressiveContainerController::showWinCelebration(std::int64_t amount) {
  ViewManager::GetInstance()->GetMainView()->AddChipClaim(amount);
  // The true makes processWin update the chip display when the win is collected.
  WinCelebrationInst->showWinCelebration(amount, true);
  hideContainer();
}

void ProgressiveContainerController::hideContainer() {
  const Ref<HUDItem> item = Object()->Get<HUDItem>();
  // Guards showContainer too: containerHidden is set only beyond this point, so a meter without a
  // HUDItem returns early there.
  if (!item) return;
  containerHidden = true;
  JackpotLook::Play(SoundList::SFX_prog_jackpot_meter_up);
  MoveTo(Object(), item->hidingPosition, TRANSITION_SECONDS);
}

void ProgressiveContainerController::OnWinCelebrationComplete() {
  RatingManager::GetInstance()->Check2ShowRatingDialog(RatingManager::WinningEnum::LevelUpAndProgressive);
  showContainer();
  Jackpots()->handleWinCelebrationComplete();
}

void ProgressiveContainerController::showContainer() {
  // Makes repeated calls silent. When a spin ends a celebration this is called twice, by
  // SpinStarted and again on Closed, and only the first call moves the meter.
  if (!std::exchange(containerHidden, false)) return;
  JackpotLook::Play(SoundList::SFX_prog_jackpot_meter_down);
  Object()->Get<HUDItem>()->Show();
}

void ProgressiveContainerController::AnnounceRemoteWins() {
  // At most one task plays the queue. A win that comes while it runs is picked up by its loop, and
  // one that comes while the meter is off waits for OnEnable.
  if (!announcing.IsRunning() && Object()->IsActiveInScene()) announcing = StartTask(coAnnounceRemoteWins());
}

FrameTask ProgressiveContainerController::coAnnounceRemoteWins() {
  // A win leaves the queue only after it has been played. One cut off by switching off the meter
  // is still at the front and is played from its start next time.
  for (; !remoteWins.empty(); remoteWins.pop_front())
    co_await coPlayRemoteWinnerAnimation(remoteWins.front());
}

FrameTask ProgressiveContainerController::coPlayRemoteWinnerAnimation(ProgressiveWinEventModel win) {
  RemoteWinner->SetupWinner(win.facebookId, win.amountWon);
  // After five seconds it goes ahead with what there is, if need be the guest name and the default
  // picture.
  for (float waited = 0; !RemoteWinner->IsKnown() && waited < PATIENCE_SECONDS;
       waited += Object()->StepSeconds())
    co_await NextFrame();
  const Ref<RichText> line = WinnerDataElement->Get<RichText>();
  line->markup = false;
  line->text = ToUpper(Localized("JACKPOT_SOMEBODY_WON", RemoteWinner->Name(NAME_LETTERS),
                                 NumberUtil::formatNumberToCharacters(win.amountWon, AMOUNT_CHARACTERS)));

  const auto turn = [this](float degrees, float seconds) {
    return TurnBy(SpinningObject, {degrees, 0, 0}, seconds, Ease::BackIn);
  };
  // Cut short, they would stay half lit.
  co_await Until([this] { return jackpotLetters->StateName().ends_with("Idle"); });
  JackpotLook::Play(SoundList::SFX_prog_win_announcement);
  jackpotLetters->Play("Winner");
  // Not awaited, so the winner's line replaces the number after 1.05 of the 1.2 seconds, while the
  // meter is still turning.
  turn(360, 1.2f);
  co_await GameSeconds(1.05f);
  ShowWinnerData(true);
  WinnerDataElement->FirstBelow<ProfilePicController>()->Clone(RemoteWinner->Portrait());
  co_await GameSeconds(2.5f);

  // The back is needed only between these two half turns, which together bring the front round
  // again.
  WinnerElement->SetActive(true);
  co_await turn(180, 0.6f);
  co_await GameSeconds(1.5f);
  co_await turn(180, 0.6f);
  WinnerElement->SetActive(false);
  co_await GameSeconds(2.5f);

  // Turns back the other way, and the number returns halfway through the 0.8 seconds. In all 360 +
  // 180 + 180 - 360 = 360 degrees, so it ends facing as it began.
  turn(-360, 0.8f);
  co_await GameSeconds(0.4f);
  ShowWinnerData(false);
  co_await GameSeconds(1.4f);
  // Read only now, since the bet may have changed during the announcement. Before any bet change
  // the state is eNone, which lights the letters.
  toggleJackpotLetters(currentGameState != eStateNonqualifying);
}

void ProgressiveContainerController::ShowWinnerData(bool show) {
  textObject->Object()->SetActive(!show);
  WinnerDataElement->SetActive(show);
}

}  // namespace Velmora
