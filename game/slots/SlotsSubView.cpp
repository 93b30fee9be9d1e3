/*
 * Builds and runs the page of a slot machine, from loading to leaving. PrepareView reads the
 * machine's data, then builds cabinet, backdrop, reels, bet panel and spin button, in an order
 * where later steps use what earlier ones made. OnViewWillAppear subscribes to events and
 * PlayOpeningAnimation brings in reels and buttons; OnViewWillDisappear ends the subscriptions
 * again. In between, presses of the spin button go to CurrentSpinController, while the cost of a
 * spin and the messages go through popsicle. The reels depend on metaData and
 * symbolsAtIndexPosition, which must be set before BuildSlotReels.
 */
#include "game/slots/SlotsSubView.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/draw/Renderer.h"
#include "engine/draw/ScreenSize.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/value/Random.h"
#include "engine/world/World.h"
#include "game/assets/AssetBundleManager.h"
#include "game/challenges/ChallengeAccumulator.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/config/BlackJackConfig.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/hud/Sidebars.h"
#include "game/hud/accumulators/LoyaltyBarAccumulator.h"
#include "game/localization/Language.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/freespins/AccumulatedFreeSpinController.h"
#include "game/slots/jackpot/SlotsProgressiveContainerController.h"
#include "game/slots/paytable/PaytableDialog.h"
#include "game/slots/reels/SlotReel.h"
#include "game/slots/spin/SlotsSpinController.h"
#include "game/slots/spin/SpinCompleteHandler.h"
#include "game/views/HUDItem.h"
#include "game/views/MainView.h"
#include "game/views/ScreenUtils.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Config = BlackJackConfig;
using Location = NinePointAnchor::Location;

/// For a server that names none.
const std::vector<std::string> USUAL_SYMBOLS = {"Wild",       "Major1",    "Major2",       "Major3", "Major4",
                                                "Minor1",     "Minor2",    "Minor3",       "Minor4", "Bonus",
                                                "WheelBonus", "PickBonus", "FreeSpinBonus"};

constexpr Vector3 POPSICLE_OFFSET{0, 85, Config::ZPOS_OFFSET_POPSICLE};
// Measured from the lower right corner: the button hides 200 to the right of it and 150 below, and
// rests 184 to the left and 118 above.
constexpr Vector3 SPIN_BUTTON_HIDING{200, -150, Config::ZPOS_OFFSET_SPIN_BUTTON},
    SPIN_BUTTON_VISIBLE{-184, 118, Config::ZPOS_OFFSET_SPIN_BUTTON};
// Both have the same height, so this button slides in sideways from the left edge.
constexpr Vector3 HELP_BUTTON_HIDING{-150, 93, Config::ZPOS_OFFSET_SPIN_BUTTON},
    HELP_BUTTON_VISIBLE{92, 93, Config::ZPOS_OFFSET_SPIN_BUTTON};
// CABINET_WIDTH is the width at scale 1; AnimateMPFToProperScale divides the room between the two
// side bars by it.
constexpr float SIDEBAR_Y = -355, SIDEBAR_WIDTH = 280, CABINET_WIDTH = 1780;

// 5/6, about 0.833. It is the scale at the start and also the smallest that
// AnimateMPFToProperScale allows.
constexpr float FIRST_SCALE = 1280.f / 1536;
constexpr float APPROACH_SECONDS = Config::MasterAnimationTuner(4.5f);
constexpr float HUD_DELAY_SECONDS = Config::MasterAnimationTuner(2);
constexpr float MESSAGE_SECONDS = 15;

Ref<AssetBundleManager> Bundles() { return AssetBundleManager::GetInstance(); }

}  // namespace

std::string SlotsSubView::Bundle() const { return Config::GetBundleForGame(GameName()); }

// "WheelBonus" counts as wild here and as a bonus in IsCardBonus, so the two answers don't exclude
// each other. An index outside the list makes at() throw.
bool SlotsSubView::IsCardWild(int index) const {
  const std::string& name = symbolsAtIndexPosition.at(index);
  return name == "Wild" || name == "WheelBonus";
}

// Any name that contains "Bonus" counts, so a machine's own bonus symbols are recognised without
// being listed here.
bool SlotsSubView::IsCardBonus(int index) const {
  return symbolsAtIndexPosition.at(index).find("Bonus") != std::string::npos;
}

void SlotsSubView::PlaySound(SoundList sound, SoundEffect how) const {
  SoundManager::GetInstance()->playSoundEffect(Bundle(), sound, how);
}

void SlotsSubView::PlayTune(SoundList tune, float volume) const {
  SoundManager::GetInstance()->switchMusic(Bundle(), tune, {.volume = volume, .loop = false});
}

// The list must not be empty, since one of its elements is read in any case.
void SlotsSubView::PlayOneOf(std::span<const SoundList> sounds, float volume) const {
  PlaySound(sounds[The<Random>().Whole(int(sounds.size()))], {.volume = volume});
}

void SlotsSubView::Preload(std::span<const SoundList> sounds) const {
  for (const SoundList sound : sounds) SoundManager::GetInstance()->cacheSoundEffect(Bundle(), sound);
}

std::vector<std::string> SlotsSubView::GetBundleDependencies() const {
  return Config::GetBundlesToPlay(GameName());
}

// The order matters. Row and payline counts come from metaData, the backdrop hangs from the
// cabinet, and CreateSpinButton needs the popsicle of BuildGameView to show the cost. The
// controllers are activated only when all these parts exist.
FrameTask SlotsSubView::PrepareView() {
  metaData = The<CurrentMachine>().metaData;
  const SlotsModels::State& state = metaData->slotsState;
  symbolsAtIndexPosition =
      state.symbolsAtIndexPosition.empty() ? USUAL_SYMBOLS : state.symbolsAtIndexPosition;
  // Read once, from the state the page is opened with. OnViewWillAppear keeps the spin button
  // disabled if it is true.
  recoveringFreeSpinMode = state.freeSpinState && state.freeSpinState->numRemainingFreeSpins > 0;
  spinCompleteHandler = InitializeSpinControllers();
  spinCompleteHandler->Initialize(this);
  SoundManager::GetInstance()->stopMusic();

  cabinet = NewObject("Cabinet", viewAnchors->At(Location::MiddleCenter));
  cabinet->layer = Config::LAYER_INDEX_REELS_BG;
  cabinet->SetLocalScale(FIRST_SCALE);
  co_await BuildMPF();
  co_await BuildGameView();
  co_await CreateSpinButton();
  co_await SlotsProgressiveContainerController::CreateProgressiveContainer(this);
  for (const Ref<ISpinController>& controller : Object()->All<ISpinController>()) controller->Activate();

  // The first entry is the one shown while the bet panel is open, so the machine's own messages
  // have to be appended behind it. The list must be filled before LoopIdleMessages draws from it.
  genericLoopingMessages = {Localized("SLOTS_PLAY_LINES", NumberOfPaylines()),
                            Localized("SLOTS_BET_MAX_HINT")};
  std::ranges::copy(GetAdditionalGenericMessages(), std::back_inserter(genericLoopingMessages));
  LoopIdleMessages();
  InitializationHasCompleted();
}

// A machine that overrides this must still return a handler, because PrepareView initializes it at
// once.
Ref<SpinCompleteHandler> SlotsSubView::InitializeSpinControllers() {
  Object()->Add<SlotsSpinController>();
  Object()->Add<AccumulatedFreeSpinController>();
  return Object()->Add<SpinCompleteHandler>();
}

// The old backdrop is destroyed only after the new template has been found, so a missing one
// leaves the page as it was. The copy hangs from the cabinet and therefore grows with it.
Task<bool> SlotsSubView::coPlaceBackdrop(std::string path, Vector3 offset) {
  const Ref<SceneObject> source = co_await Bundles()->GetTemplate(Bundle(), path);
  if (!source) co_return false;
  Destroy(mpf);
  mpf = Copy(source, {.parent = cabinet, .position = offset});
  co_return true;
}

FrameTask SlotsSubView::BuildGameView() {
  BlackjackProgressiveController::GetInstance()->SetupControllerForGame(GameID, NumberOfPaylines(),
                                                                        int(SymbolHeight()));
  co_await BuildSlotReels();

  const Ref<SceneObject> panel = co_await Bundles()->GetTemplate("main", "prefabs/popsicle/Popsicle");
  popsicle =
      InstantiateAndAnchorTemplate(panel, Location::LowerCenter, POPSICLE_OFFSET)->FirstBelow<Popsicle>();
  popsicle->parentView = this;
  popsicle->Lock();  // until the spin controller unlocks it

  sidebarController = Object()->Add<GameSidebarController>();
  sidebarController->Initialize(this, SIDEBAR_Y);
  metaSideBarController = Object()->Add<MetaSidebarController>();
  metaSideBarController->Initialize(this, SIDEBAR_Y);
  const Ref<SceneObject> challenge = co_await ChallengeAccumulator::coAddTo(
      metaSideBarController, std::string(Config::BUNDLE_MAIN), "stripButton");
  // Without a challenge stripButton stays null, which is why OnViewWillAppear checks it before
  // each use.
  if (challenge) stripButton = challenge->Get<ScalingButton>();

  helpButton = InstantiateAndAnchorTemplate(The<TemplateLibrary>().Template("ui/HelpButton"),
                                            Location::LowerLeft, HELP_BUTTON_HIDING);
  helpButton->name = "HelpButton";
  helpButton->Get<ScalingButton>()->ButtonPressedEvent.Subscribe(*this, [this] { HelpButtonTapped(); });
  SlideInWithThePage(helpButton, HELP_BUTTON_HIDING, HELP_BUTTON_VISIBLE);
}

// The button starts out hidden and joins the page's HUD items, which PlayOpeningAnimation shows
// together. An HUDItem that the template already carries is reused, with its positions
// overwritten.
void SlotsSubView::SlideInWithThePage(Ref<SceneObject> button, Vector3 hiding, Vector3 visible) {
  const Ref<HUDItem> item = button->GetOrAdd<HUDItem>();
  item->showingPosition = item->hidingPosition = hiding;
  item->visiblePosition = visible;
  item->Hide();
  AddSubViewHUDItem(item);
}

FrameTask SlotsSubView::BuildSlotReels() {
  symbolTemplate = co_await Bundles()->GetTemplate(Bundle(), "prefabs/Slots/Reels/SlotSymbol");

  // The window just encloses the reels: 5 reels at a spacing of 328 make it 1640 wide, so the clip
  // below runs from -820 to 820 around its middle.
  const Vector2 size(REEL_SPACING * NUMBER_OF_REELS, SymbolHeight() * float(getVisibleSymbolsPerReel()));
  reelWindow = NewObject("Reels", cabinet);
  reelWindow->SetLocalY(REELS_Y);
  const Ref<SortingGroup> window = reelWindow->Add<SortingGroup>();
  window->clips = true;
  window->clip = {-size.x / 2, -size.y / 2, size.x, size.y};

  const SlotsModels::State& state = metaData->slotsState;
  // The last spin's symbols take precedence, so a returning player finds the reels as that spin
  // left them; otherwise those of the state itself are used.
  const auto& shown =
      state.lastSpinResult ? state.lastSpinResult->reelsBySymbolIndex : state.reelsBySymbolIndex;
  // Guards the access by index below: symbols that the machine can't show are not read at all, and
  // each reel gets an empty list instead.
  const bool isKnown = metaData->machine->CanShow(shown, symbolsAtIndexPosition.size());
  for (int index = 0; index < NUMBER_OF_REELS; ++index) {
    const Ref<SceneObject> reel = NewObject("SlotReel-" + std::to_string(index), reelWindow);
    // The integer division gives 2, so the reels stand at -656, -328, 0, 328 and 656, with the
    // third in the middle.
    reel->SetLocalX(REEL_SPACING * float(index - NUMBER_OF_REELS / 2));
    slotReels.push_back(reel->Add<SlotReel>());
    slotReels.back()->CreateReel({.symbolTemplate = symbolTemplate,
                                  .indexedSymbols = symbolsAtIndexPosition,
                                  .spinningSymbols = AvailableSymbols(index),
                                  .rows = getVisibleSymbolsPerReel(),
                                  .reelIndex = index,
                                  .symbolHeight = SymbolHeight(),
                                  .parentSubView = this},
                                 isKnown ? shown[index] : std::vector<int>());
  }
  // Done after the loop, when the reels hang from the window, so that they come onto the cabinet's
  // layer too.
  reelWindow->SetLayerBelow(cabinet->layer);
}

// Bundle and path are members that a derived machine can change, provided it does so before
// PrepareView gets here.
FrameTask SlotsSubView::CreateSpinButton() {
  const Ref<SceneObject> source = co_await Bundles()->GetTemplate(spinButtonBundle, spinButtonPath);
  const Ref<SceneObject> button =
      InstantiateAndAnchorTemplate(source, Location::LowerRight, SPIN_BUTTON_HIDING);
  spinButton = button->GetOrAdd<SpinButton>();
  // CurrentSpinController is looked up at each press, so the button serves whichever controller is
  // playing, without a new subscription when paid spins and free spins change places.
  spinButton->ButtonPressedEvent.Subscribe(*this, [this] { CurrentSpinController->SpinButtonPressed(); });
  spinButton->AddIdleGlow();
  SetNormalSpinButton();

  SlideInWithThePage(button, SPIN_BUTTON_HIDING, SPIN_BUTTON_VISIBLE);
}

bool SlotsSubView::IsMainViewHUDItemVisible(HUDElementType type) const { return IsShownBesideAGame(type); }

void SlotsSubView::OnViewWillAppear() {
  SubViewController::OnViewWillAppear();
  // The handlers below outlive this call, so they capture this local lambda by copy.
  const auto enableStripButton = [this](bool enable) {
    if (stripButton) stripButton->SetButtonEnabled(enable);
  };
  // These last only while the page is shown: OnViewWillDisappear ends them all, and the next
  // appearance subscribes anew.
  subscriptions = {
      EventManager::LockView.Subscribe(*this, [=] { enableStripButton(false); }),
      EventManager::UnlockView.Subscribe(*this, [=] { enableStripButton(true); }),
      EventManager::PopsicleOpened.Subscribe(*this,
                                             [this] { popsicle->SetMessage(genericLoopingMessages[0]); }),
      EventManager::LoyaltyAccumulator.Subscribe(
          *this,
          [this](const LoyaltyBarAccumulator::Model& model, bool isAvailable) {
            if (loyaltyAccumulator)
              StartTask(loyaltyAccumulator->HandleLoyaltyAccumulation(model, isAvailable));
          }),
      EventManager::FacebookLoginChange.Subscribe(*this, [] { EventManager::OnTransitionToHome(); }),
      EventManager::AppleLoginChange.Subscribe(*this, [] { EventManager::OnTransitionToHome(); }),
  };
  HearFailedLogins();
  // With free spins left over from before, the player must not start a paid spin first.
  spinButton->SetButtonEnabled(!recoveringFreeSpinMode);
  // Belongs together with CancelBackButtonOverride in OnViewWillDisappear; otherwise the back
  // button would keep this action on the next page.
  ViewManager::GetInstance()->GetMainView()->SetBackButtonOverride(
      {*this, [] { EventManager::OnTransitionToMenu(std::string(Config::VIEW_SLOTS), true); }});
}

// Its button and meters wait for the opening, and the spin controller unlocks it then.
void SlotsSubView::OnViewDidAppear() { EventManager::OnLockView(); }

// The scale is the room between the side bars divided by the cabinet's width, held between 5/6 and
// 1. A world width of 2200 gives (2200 - 560) / 1780, about 0.92; 2000 would give 0.81 and is
// raised to 0.83; 2400 would give 1.03 and is cut to 1.
void SlotsSubView::AnimateMPFToProperScale() {
  const auto approach = [this](float seconds) {
    const float room = (ScreenUtils::WorldWidth() - 2 * SIDEBAR_WIDTH) / CABINET_WIDTH;
    ScaleTo(cabinet, std::clamp(room, FIRST_SCALE, 1.f), seconds, Ease::CubicOut);
  };
  approach(APPROACH_SECONDS);
  // A change of the screen's size is followed at once, without the slow approach of the opening.
  The<ScreenSize>().Changed.Subscribe(*this, [=] { approach(0); });
}

// Waits between the starts, not for the ends: the last reel sets off 0.4 seconds after the first,
// and the task may finish while reels are still moving.
FrameTask SlotsSubView::coAnimateReelsIntoPlace() {
  for (int index = 0; index < NUMBER_OF_REELS; ++index) {
    slotReels[index]->IntroAnimation();
    co_await GameSeconds(0.1f);
  }
}

FrameTask SlotsSubView::PlayOpeningAnimation() {
  co_await NextFrame();
  preloadSoundFiles();
  StartTask(coAnimateReelsIntoPlace());
  // Kept in a local across the waits, so that the sound and the result shown after it belong to
  // the same spin.
  const SpinOutcome last = metaData->slotsState.lastSpinResult;
  // The HUD delay is split 60 to 40 so that the sound comes before the result; together the parts
  // make up HUD_DELAY_SECONDS.
  co_await GameSeconds(0.6f * HUD_DELAY_SECONDS);
  if (last) PlayMainSound(SoundList::SFX_reels_down_transition, 0.9f);
  co_await GameSeconds(0.4f * HUD_DELAY_SECONDS);
  if (last) CurrentSpinController->SpinResultHelper(last);

  StartTask(ShowSubViewHUDItems());
  EventManager::OnGameEntered(GameID);
  // Started but not awaited, so the controller's opening runs alongside the rest of this one.
  StartTask(CurrentSpinController->PlayOpeningAnimation());
  popsicle->RestoreBetline();
  co_await GameSeconds(0.5f);
  co_await SubViewController::PlayOpeningAnimation();
  // These visits are awaited in turn, the general one before the machine's own.
  // PlayClosingAnimation has them the other way round.
  co_await coVisit(EventTriggerLocation::SlotsViewLoad);
  co_await coVisit(GameID + "Load");
  co_await DrainSuppressionQueue();
}

void SlotsSubView::OnViewWillDisappear() {
  ViewManager::GetInstance()->GetMainView()->CancelBackButtonOverride();
  // The exchange empties the member before the first subscription ends, so none is ended twice if
  // the page disappears again.
  for (Subscription& subscription : std::exchange(subscriptions, {})) subscription.End();
  for (const Ref<ISpinController>& controller : Object()->All<ISpinController>())
    controller->OnViewWillDisappear();
  if (loyaltyAccumulator) loyaltyAccumulator->CloseTray();
  SoundManager::GetInstance()->fadeMusic(0, 2);
  SubViewController::OnViewWillDisappear();
}

FrameTask SlotsSubView::PlayClosingAnimation() {
  co_await coVisit("Leaving_" + GameID);
  co_await coVisit(EventTriggerLocation::LeavingSlotsView);
  co_await DrainSuppressionQueue();
  co_await SubViewController::PlayClosingAnimation();
}

void SlotsSubView::DestroyView() {
  EffectsManager::GetInstance()->ClearAllEffects();
  SoundManager::GetInstance()->stopAllLoopingSoundEffects();
  SoundManager::GetInstance()->resumeMusic();
  SubViewController::DestroyView();
  // Going into a bonus game is not reported as leaving the machine. PlayBonusGame sets the flag
  // before it starts the transition.
  if (!transitioningToBonusGame) EventManager::OnGameExit(GameName());
}

// A wager of 10 on each of 25 lines costs 250. All lines are always played, so only the wager per
// line changes the cost.
int SlotsSubView::GetSpinCost() const { return popsicle->GetWagerPerLine() * NumberOfPaylines(); }

bool SlotsSubView::HasChipsToSpin(bool waitOnPopsicle, Stake& stake) {
  return PlayerProgressManager::GetInstance()->SpendCredits(
      GetSpinCost(), stake, {.dialogDisplayCallback = waitOnPopsicle ? &popsicle->OnCloseCallback : nullptr});
}

// The cost is read at the moment of the call, so the button shows a new bet only when this is
// called again.
void SlotsSubView::SetNormalSpinButton() { spinButton->SetTexts("", Localized("SLOTS_SPIN"), GetSpinCost()); }

void SlotsSubView::LoopIdleMessages() { ReplaceTask(idleMessages, coLoopIdleMessages()); }

// Never ends by itself; ShowMessage stops it through idleMessages. While the panel is open it
// keeps to the first message, otherwise it draws at random, and the same one may come twice in a
// row.
FrameTask SlotsSubView::coLoopIdleMessages() {
  while (true) {
    const int index = popsicle->IsOpen() ? 0 : The<Random>().Whole(int(genericLoopingMessages.size()));
    popsicle->SetMessage(genericLoopingMessages[index]);
    co_await GameSeconds(MESSAGE_SECONDS);
  }
}

void SlotsSubView::ShowMessage(std::string message) {
  // Without this the loop would replace the message within 15 seconds.
  idleMessages.Stop();
  popsicle->SetMessage(std::move(message));
}

void SlotsSubView::ShowTotalWin() {
  const SpinOutcome last = metaData->slotsState.lastSpinResult;
  const std::int64_t win = last ? last->TotalPayout() : 0;
  // No last spin and a spin without a win both count as 0 and bring back the changing messages.
  win > 0 ? ShowMessage(Localized("SLOTS_TOTAL_WIN", Util::formatNumber(win))) : LoopIdleMessages();
}

// Does nothing before BuildGameView has created the button.
void SlotsSubView::ShowHelpButton(bool show) {
  if (const Ref<HUDItem> item = helpButton ? helpButton->Get<HUDItem>() : nullptr)
    show ? item->Show() : void(item->Hide());
}

// loadingPaytable lets only one request run at a time: a second tap finds it true and returns.
// Both the filling and the failure callback must reset it, or the paytable could not be opened
// again.
void SlotsSubView::ShowPaytable() {
  if (std::exchange(loadingPaytable, true)) return;
  const auto fill = [this](Ref<PaytableDialog> dialog) {
    loadingPaytable = false;
    if (dialog) dialog->SetSpriteCollection(GameName(), this);
  };
  // A machine without a path of its own gets the common dialog from "main"; bundle and path have
  // to be switched together.
  const std::string own = PaytablePath();
  DialogManager::GetInstance()->ShowDialogInAssetBundle<PaytableDialog>(
      own.empty() ? "main" : Bundle(), own.empty() ? "prefabs/Paytable/PaytableDialog" : own, {*this, fill},
      {.failed = {*this, [this] { loadingPaytable = false; }}});
}

void SlotsSubView::HelpButtonTapped() {
  DialogManager::GetInstance()->ShowDialogInAssetBundle("main", "Prefabs/Dialogs/TutorialDialog");
}

// The page is loaded here to prove that it exists, before anything is changed. A name such as
// "Wheel" leads to "prefabs/subviews/WheelSubView" in that game's bundle. On failure auto spin and
// the flag stay untouched, and the caller learns of it by the false.
Task<bool> SlotsSubView::PlayBonusGame(std::shared_ptr<const SlotsBonusComponent> bonusGame) {
  const std::string name = bonusGame->GetName(), bundle = Config::GetBundleForBonusGame(name);
  Ref<SceneObject> page;
  if (Bundles()->DoesBundleExist(bundle)) {
    page = co_await Bundles()->GetTemplate(bundle, fmt::format("prefabs/subviews/{}SubView", name),
                                           {.forceBundleLoad = true, .logMissingAssetError = false});
  }
  if (!page) {
    KQLog::LogError(fmt::format("The bonus game [{}] has no page", name));
    co_return false;
  }
  CurrentSpinController->StopAutoSpin(true);
  // Must be set before the event, since DestroyView reads it when the transition removes this
  // page.
  transitioningToBonusGame = true;
  EventManager::OnTransitionToBonusGame(name, bonusGame->GetData(), ViewTransitionType::BONUSGAME_IN);
  co_return true;
}

}  // namespace Velmora
