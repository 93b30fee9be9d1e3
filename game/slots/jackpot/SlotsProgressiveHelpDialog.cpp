/*
 * Fills the winner strip from the jackpot's paid wins, then repeats a two-part lesson on a mock
 * bet for as long as its task runs. SetupDialog sets the texts and cards, and coTeach starts once
 * the opening animation is over. ShowBet and ShowQualified change the look of the mock controls,
 * while the player's own bet is read but not changed. The cards, their index and the slider are
 * inherited, so FitSlider has to follow a change in the number of cards.
 */
#include "game/slots/jackpot/SlotsProgressiveHelpDialog.h"

#include <algorithm>

#include "engine/draw/sprites/Sprite.h"
#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/framework/text/Util.h"
#include "game/localization/Language.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/ProgressiveWinner.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/jackpot/SlotsProgressiveContainerController.h"
#include "game/slots/jackpot/SlotsProgressiveSubsymbol.h"
#include "game/ui/buttons/TapEffect.h"
#include "game/ui/scrolling/Slider.h"
#include "game/views/ScreenUtils.h"

namespace Velmora {
namespace {

constexpr float FIRST_WINNER_X = -550;
constexpr int WINNERS_IN_SIGHT = 3;
constexpr int FIRST_BET_LEVEL = 5, LAST_REEL = 4, MARK_HEIGHT = 300;
constexpr float INITIAL_TUTORIAL_HOLD_TIME = 0.25f, BET_BUTTON_TUTORIAL_HOLD_TIME = 0.15f,
                BET_BUTTON_TUTORIAL_INTERVAL_TIME = 0.85f, TUTORIAL_END_TIME = 2,
                HELP_SECTION_FLY_TIME = 0.5f, STEP3_TUTORIAL_TIME = 4;

Ref<BlackjackProgressiveController> Jackpots() { return BlackjackProgressiveController::GetInstance(); }

}  // namespace

void SlotsProgressiveHelpDialog::Describe(ClassTable& table) {
  SliderDialog::Describe(table);
  using Self = SlotsProgressiveHelpDialog;
  table.Fields<&Self::helpSection1GO, &Self::helpSection2GO, &Self::step1GO, &Self::step1ButtonEffectActive,
               &Self::step1ButtonEffectIdle, &Self::step1Text, &Self::step2ButtonText, &Self::leastBetText,
               &Self::step2ButtonFill, &Self::step2ButtonEffectActive, &Self::step3Symbol>();
}

void SlotsProgressiveHelpDialog::SetupDialog(const std::optional<ProgressiveDataModelElement>& jackpot) {
  leastBetText->text =
      Localized("JACKPOT_HELP_RAISE", Util::formatNumber(Jackpots()->getCurrentProgressiveMinBet()));
  // The controls are shown as not qualified just below, so a bet that already qualifies gives way
  // to the level the lesson starts from.
  ShowBet(Jackpots()->GetCurrentBetAmount() < Jackpots()->getCurrentProgressiveMinBet()
              ? Jackpots()->GetCurrentBetLevel()
              : FIRST_BET_LEVEL);
  ShowQualified(false);
  step3Symbol->initilize(MARK_HEIGHT);
  // Without a jackpot the texts and the lesson still work; the strip simply stays empty.
  if (!jackpot) return;

  const Ref<SceneObject> source =
      The<TemplateLibrary>().Template("Prefabs/Meta/Progressives/ProgressiveWinnerObj");
  for (const ProgressiveWinEventModel& win : jackpot->winEvents) {
    if (win.amountWon < 1) continue;
    // The place comes from the cards made so far, not from the win's index, so a skipped win
    // leaves no gap: of the sums 500, 0 and 200, the last becomes the second card.
    const Vector3 place(FIRST_WINNER_X + CARD_OFFSET * float(cards.size()), 0, 0);
    cards.push_back(Copy(source, {.parent = slider->GetUITransform(), .position = place}));
    cards.back()->SetLayerBelow(bodyTransform->layer);
    cards.back()->Get<ProgressiveWinner>()->SetupWinner(win.facebookId, win.amountWon);
  }
  FitSlider();
}

void SlotsProgressiveHelpDialog::Start() {
  SliderDialog::Start();
  // Fitted again after the base has started, so that the bounds for the present cards have the
  // last word.
  FitSlider();
}

int SlotsProgressiveHelpDialog::LastCardIndex() const {
  // The index of the left card when the last three are in sight: 5 cards give 2, and 2 cards give
  // 0 instead of -1. The cast comes before the subtraction because an unsigned size would wrap
  // around.
  return std::max(0, int(cards.size()) - WINNERS_IN_SIGHT);
}

void SlotsProgressiveHelpDialog::FitSlider() {
  UpdateSlider();
  slider->SetUIBounds(0, 0, CARD_OFFSET * float(LastCardIndex()), 0);
}

void SlotsProgressiveHelpDialog::OnSliderEndDrag(Vector2 dragOffset) {
  // Rounds the drag to whole cards, and a negative drag moves on to later ones: from index 0, a
  // drag of -1.6 card offsets rounds to -2 and gives index 2, if LastCardIndex allows it.
  cardIndex = std::clamp(cardIndex - int(std::lround(dragOffset.x / CARD_OFFSET)), 0, LastCardIndex());
  UpdateUI();
}

void SlotsProgressiveHelpDialog::OnAnimateInComplete() {
  SliderDialog::OnAnimateInComplete();
  // The lesson has no end of its own, so it is kept in a handle instead of being awaited here.
  ReplaceTask(lesson, coTeach());
}

FrameTask SlotsProgressiveHelpDialog::coTeach() {
  // Sets up what each later round finds by itself: section 1 at x = 0, the first bet level and the
  // unqualified look.
  helpSection2GO->SetActive(false);
  helpSection1GO->SetActive(true);
  helpSection1GO->SetLocalX(0);
  ShowBet(FIRST_BET_LEVEL);
  ShowQualified(false);
  // Read once, so all rounds of this lesson aim at the same minimum bet.
  const Decimal target = Jackpots()->getCurrentProgressiveMinBet();
  while (true) {
    co_await RealSeconds(INITIAL_TUTORIAL_HOLD_TIME);
    // Presses until the mock bet reaches the target: if levels 5 and 6 are too low and 7 is
    // enough, there are two presses. If level 5 is enough, there is none. The loop counts on some
    // level reaching the target.
    for (int level = FIRST_BET_LEVEL; Jackpots()->GetBetAmountForBetLevel(level) < target;) {
      co_await coPressPlus();
      ShowBet(++level);
    }
    ShowQualified(true);
    PlayMainSound(SoundList::SFX_prog_activate);
    co_await RealSeconds(TUTORIAL_END_TIME);

    co_await coChangeSection(helpSection1GO, helpSection2GO);
    step3Symbol->showEffect(LAST_REEL);
    SoundManager::GetInstance()->playSoundEffect("main", SoundList::SFX_prog_index_05, {.delay = 0.5f});
    // Section 1 is switched off by now, so its controls go back to the start unseen, ready for the
    // next round.
    ShowBet(FIRST_BET_LEVEL);
    ShowQualified(false);
    co_await RealSeconds(STEP3_TUTORIAL_TIME);

    step3Symbol->hideEffect();
    co_await coChangeSection(helpSection2GO, helpSection1GO);
  }
}

// One press takes about 1.2 seconds: 0.85 of waiting, 0.1 down, 0.15 held and 0.1 up. The caller
// raises the bet after that, when the button is back at full size.
FrameTask SlotsProgressiveHelpDialog::coPressPlus() {
  co_await RealSeconds(BET_BUTTON_TUTORIAL_INTERVAL_TIME);
  co_await ScaleTo(step1GO, 0.85f, 0.1f);
  TapEffect::GetInstance()->CreateTapEffectAtPosition(step1GO->WorldPosition() + Vector3(0, 0, -10),
                                                      step1GO->layer);
  co_await RealSeconds(BET_BUTTON_TUTORIAL_HOLD_TIME);
  PlayMainSound(SoundList::SFX_bet_increase);
  co_await ScaleTo(step1GO, 1, 0.1f);
}

// Both sections fly at the same time, and awaiting the second move covers the first, which lasts
// as long. With a width of 10, the coming one goes from 20 to 0 and the leaving one from 0 to -30.
// It stays out there, switched off, until SetLocalX places it for its next entry.
FrameTask SlotsProgressiveHelpDialog::coChangeSection(Ref<SceneObject> leaving, Ref<SceneObject> coming) {
  const float width = ScreenUtils::WorldWidth();
  coming->SetLocalX(2 * width);
  coming->SetActive(true);
  MoveBy(leaving, {-3 * width, 0, 0}, HELP_SECTION_FLY_TIME, Ease::SmallBackInOut);
  co_await MoveBy(coming, {-2 * width, 0, 0}, HELP_SECTION_FLY_TIME, Ease::SmallBackInOut);
  leaving->SetActive(false);
}

void SlotsProgressiveHelpDialog::ShowBet(int level) {
  step1Text->text = Util::formatNumber(BlackjackProgressiveController::GetBetPerLineForBetLevel(level));
  step2ButtonText->text = Util::formatNumber(Jackpots()->GetBetAmountForBetLevel(level));
}

void SlotsProgressiveHelpDialog::ShowQualified(bool isQualified) {
  // The plus button runs opposite to the spin button: its active effect asks for a press while the
  // bet is too low, and gives way to the idle one when the bet qualifies.
  step1ButtonEffectActive->SetActive(!isQualified);
  step1ButtonEffectIdle->SetActive(isQualified);
  step2ButtonEffectActive->SetActive(isQualified);
  step2ButtonFill->color =
      isQualified ? SlotsProgressiveContainerController::COLOR_JACKPOT : SpinButton::COLOR_NORMAL;
}

}  // namespace Velmora
