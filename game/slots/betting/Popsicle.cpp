/*
 * Runs the sliding bet panel of a slot machine: it holds the bet as an index into a ladder of
 * amounts, dresses the buttons to match and passes spins on to the controller of the parent view.
 * Stored bets, level defaults, single steps, Bet Max and reductions for lack of chips all end in
 * SetBetline, which stores the index and tells the view and the progressive jackpot. That call
 * needs parentView and the buttons to be set. Opening and closing are tasks that start the slide,
 * wait for its length and only then report.
 */
#include "game/slots/betting/Popsicle.h"

#include <algorithm>
#include <climits>

#include "engine/device/DeviceFacts.h"
#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/storage/KeyValueStore.h"
#include "engine/text/RichText.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/events/EventManager.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/scene/Sprite2DUtils.h"
#include "game/framework/text/Util.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/DefaultBetsByLevelDataController.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;
using ButtonState = PopsicleButton::State;

constexpr int LAST_RUNG = std::size(Config::SlotsLineBets) - 1, NO_RUNG = -1;
constexpr float OPEN_Y_POS = 250, CLOSED_Y_POS = 30, UNSAFE_MARGIN = 100;
constexpr float SLIDE_SECONDS = Config::MasterAnimationTuner(Config::POPSICLE_POP_INTERVAL);
constexpr float TURN_SECONDS = Config::MasterAnimationTuner(Config::POPSICLE_SYMBOL_ROTATE_INTERVAL);
constexpr float CLOSE_DELAY_SECONDS = 0.75f;
constexpr Color LOCKED_COLOR{0.5f, 0.5f, 0.5f, 1};

Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }

}  // namespace

void PopsicleButton::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&PopsicleButton::lockObject, &PopsicleButton::unlockLevel>();
}

// The first call keeps the sprite as it was designed. It is put back before each colouring, so
// that grey or green is made from the original and not from a sprite already coloured.
void PopsicleButton::Show(State newState) {
  state = newState;
  SetActive(lockObject, IsLocked());
  const Ref<Sprite> base = Object()->Find<Sprite>("Base");
  if (unlockedSprite.empty()) unlockedSprite = base->sprite;
  base->sprite = unlockedSprite;
  if (state != State::Unlocked) base->sprite = Sprite2DUtils::InColor(base, IsLocked() ? "grey" : "green");
}

void Popsicle::Describe(ClassTable& table) {
  PopSlideItem::Describe(table);
  table.Fields<&Popsicle::message, &Popsicle::betLineText, &Popsicle::gripSprite, &Popsicle::slideSymbol,
               &Popsicle::AutoSpinButton, &Popsicle::plusBetButton, &Popsicle::minusBetButton,
               &Popsicle::betMaxButton, &Popsicle::HelpButtonObject, &Popsicle::BetUIObject,
               &Popsicle::LockFill>();
  table.Operations<&Popsicle::OnPopPopsicle, &Popsicle::OnBetLinePlus, &Popsicle::OnBetLineMinus,
                   &Popsicle::OnBetMax, &Popsicle::OnAutoSpin, &Popsicle::OnPays>();
}

void Popsicle::Awake() {
  PopSlideItem::Awake();
  ShowAutoSpinLock(false);
  LimitTouchesWhileDragged(Config::ZPOS_POPSICLE);
  EventManager::DialogOpened.Subscribe(*this, [this] { PopClose(); });
  // The level counts as one higher here, because the event comes at the start of the level-up.
  EventManager::LevelUpStart.Subscribe(*this, [this] { ShowAutoSpinLock(true); });

  // It hangs from the edge of the safe area, and the screen goes on below that.
  const int unsafe = The<DeviceFacts>().safeArea.bottom;
  betAreaAdjustment = unsafe > 0 ? float(unsafe) * ScreenUtils::ScreenToWorldFactor() + UNSAFE_MARGIN : 0;
  // The height in the open panel is noted before the shift; Slide returns to it.
  betAreaY = BetUIObject->LocalPosition().y;
  BetUIObject->SetLocalY(betAreaY - betAreaAdjustment);
  Object()->SetLocalY(CLOSED_Y_POS);
}

void Popsicle::OnEnable() {
  PopSlideItem::OnEnable();
  ShowHelpButton(true);
}

void Popsicle::OnDisable() {
  ShowHelpButton(false);
  PopSlideItem::OnDisable();
}

int Popsicle::GetWagerPerLine() const { return Config::SlotsLineBets[betLineIndex]; }

int Popsicle::GetMinimumBet() { return Config::SlotsLineBets[0]; }

// The level's default is asked for only while no bet is stored, since SetBetline stores whatever
// is chosen here. If the defaults are missing as well, the index stays -1 and is clamped to the
// lowest rung.
void Popsicle::RestoreBetline() {
  int index = The<KeyValueStore>().GetInteger(LASTBETKEY, NO_RUNG);
  const auto defaults = CachedDataManager::GetInstance()->GetController<DefaultBetsByLevelDataController>();
  if (index == NO_RUNG && defaults) index = defaults->GetDefaultLineBetIndexForLevel(Player()->currentLevel);
  SetBetline(index);
}

// Any index may be passed, as it is clamped to the ladder. The new value must be in place before
// the buttons are dressed, because AtMinBet and GetWagerPerLine read it.
void Popsicle::SetBetline(int index) {
  betLineIndex = std::clamp(index, 0, LAST_RUNG);
  The<KeyValueStore>().SetInteger(LASTBETKEY, betLineIndex);
  The<KeyValueStore>().Save();

  const bool isMax = betLineIndex == LAST_RUNG;
  plusBetButton->Show(isMax ? ButtonState::Locked : ButtonState::Unlocked);
  minusBetButton->Show(AtMinBet() ? ButtonState::Locked : ButtonState::Unlocked);
  // At the top rung this button turns green rather than locked: pressing it again still spins.
  betMaxButton->Show(isMax ? ButtonState::Active : ButtonState::Unlocked);
  betMaxButton->Object()->Find("onText")->SetActive(isMax);
  betMaxButton->Object()->Find("offText")->SetActive(!isMax);
  betLineText->text = Util::formatNumber(GetWagerPerLine());
  parentView->SetNormalSpinButton();
  BlackjackProgressiveController::GetInstance()->setCurrentBetLevel(betLineIndex, isMax);
}

// Goes down rung by rung until a spin on all lines can be paid. With rungs of 100, 200 and 500, 20
// lines and 4500 chips, 500 would cost 10000 and 200 costs 4000, so it stops at 200. The lowest
// rung is taken even if the chips don't cover it.
void Popsicle::ReduceBet(int numPaylines) {
  int index = betLineIndex;
  while (index > 0 && !Player()->HasEnoughCredits(Config::SlotsLineBets[index] * numPaylines)) --index;
  SetBetline(index);
}

void Popsicle::Step(int rungs) {
  const int index = betLineIndex + rungs;
  // A step past either end is refused with a sound and leaves the bet as it was.
  if (IsLocked() || index < 0 || index > LAST_RUNG) return PlayMainSound(SoundList::SFX_selection_error);
  PlayMainSound(rungs > 0 ? SoundList::SFX_bet_increase : SoundList::SFX_bet_decrease);
  SetBetline(index);
}

void Popsicle::OnBetMax() {
  if (IsLocked() || waitForSpin > 0) return;
  // The bet is raised first, so that the logged event and the spin both come after the change.
  SetBetline(LAST_RUNG);
  UniversalAnalyticsManager::LogEvent(
      TrackingSlots::BetMax,
      {{"st2", parentView->GetSubviewName()}, {"v", std::to_string(parentView->GetSpinCost())}});
  parentView->CurrentSpinController->SpinButtonPressed();
}

void Popsicle::OnAutoSpin() {
  if (IsLocked() || !IsOpen()) return;
  // OnClose takes this flag and clears it, so it delays one closing only.
  delayClose = true;
  SoundManager::GetInstance()->playSoundEffect(Config::BUNDLE_GAME_BLACKJACK_SLOTS_GENERIC,
                                               SoundList::SFX_autospin_select);
  if (parentView->CurrentSpinController->TryStartAutoSpin(INT_MAX)) {
    ResumeAutoSpins();
  } else {
    Player()->ShowLowFundsDialogFlow();
  }
  Reset();
}

void Popsicle::OnPays() {
  if (!IsLocked()) parentView->ShowPaytable();
}

void Popsicle::OnPopPopsicle() { IsOpen() ? PopClose() : PopOpen(); }

void Popsicle::SetMessage(std::string text) { message->text = std::move(text); }

void Popsicle::ShowAutoSpinLock(bool willLevelUp) {
  // During auto-spin the button is lit, and that must not be painted over. There may be no parent
  // view yet when Awake calls.
  if (parentView && parentView->CurrentSpinController->IsAutoSpinMode()) return;
  // The flag adds one level: with an unlock level of 5, a player at 4 is locked out, but not once
  // his level-up has started.
  const bool isLocked = Player()->currentLevel + willLevelUp < AutoSpinButton->unlockLevel;
  AutoSpinButton->Show(isLocked ? ButtonState::Locked : ButtonState::Unlocked);
}

void Popsicle::StopAutospin(bool preserveAutoSpins) {
  AutoSpinButton->Show(ButtonState::Unlocked);
  if (!preserveAutoSpins) ShowHelpButton(true);
}

void Popsicle::ResumeAutoSpins() {
  AutoSpinButton->Show(ButtonState::Active);
  ShowHelpButton(false);
}

void Popsicle::ShowHelpButton(bool show) { SetActive(HelpButtonObject, show); }

void Popsicle::Lock() {
  PopSlideItem::Lock();
  ShowLock(true);
}

void Popsicle::Unlock() {
  PopSlideItem::Unlock();
  ShowLock(false);
}

void Popsicle::ShowLock(bool isLocked) {
  gripSprite->sprite = isLocked ? "Popsicle_TabArrow_Disabled" : "Popsicle_TabArrow";
  for (const Ref<Renderer>& fill : LockFill) fill->color = isLocked ? LOCKED_COLOR : Color::White();
}

// Only starts the movements; OnOpen and OnClose wait for SLIDE_SECONDS themselves. The bet area
// moves within the panel as well, so that it clears the margin below the safe area when closed.
void Popsicle::Slide(bool open) {
  const auto moveToHeight = [](Ref<SceneObject> object, float y) {
    MoveTo(object, {object->LocalPosition().x, y, object->LocalPosition().z}, SLIDE_SECONDS, Ease::QuadIn);
  };
  moveToHeight(Object(), open ? OPEN_Y_POS : CLOSED_Y_POS);
  moveToHeight(BetUIObject, open ? betAreaY : betAreaY - betAreaAdjustment);
  TurnTo(slideSymbol, {0, 0, open ? 0.f : -180.f}, TURN_SECONDS, Ease::QuadIn);
}

FrameTask Popsicle::OnOpen() {
  ShowHelpButton(true);
  Object()->SetLayerBelow(Config::LAYER_INDEX_TOPUI);
  // The bet stays the same; the call brings the buttons and the text up to date.
  SetBetline(betLineIndex);
  Slide(true);
  co_await GameSeconds(SLIDE_SECONDS);
  EventManager::OnPopsicleOpened();
  co_await NextFrame();
}

FrameTask Popsicle::OnClose() {
  if (std::exchange(delayClose, false)) co_await RealSeconds(CLOSE_DELAY_SECONDS);
  // A dialog that has made it close may have paused the game.
  Object()->SetLayerBelow(Config::LAYER_INDEX_DEFAULT);
  Slide(false);
  co_await GameSeconds(SLIDE_SECONDS);
  if (!OnCloseCallback) co_return;
  // The callback is taken out before it is called, so it runs once, and one that it sets in turn
  // is kept for the next closing.
  std::exchange(OnCloseCallback, {})(false);
  StopAutospin(false);
}

}  // namespace Velmora
