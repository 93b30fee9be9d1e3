/*
 * Ties a slot page to the meter of its progressive jackpot. CreateProgressiveContainer adds the
 * meter to the side bar, gives it the page, initialises it and then puts a hidden mark on each
 * symbol of the reels. From then on events drive it: a landed symbol shows its mark and joins
 * currentSpinSubsymbols, a win shows its sum on those marks, and the start of a spin hides and
 * forgets them. Changes of state switch the effects on the plus button and the spin button.
 */
#include "game/slots/jackpot/SlotsProgressiveContainerController.h"

#include "engine/scene/ClassTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/assets/AssetBundleManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/fx/EffectsUtils.h"
#include "game/hud/Sidebars.h"
#include "game/progressive/BlackjackProgressiveController.h"
#include "game/progressive/meter/JackpotLook.h"
#include "game/slots/SlotsSubView.h"
#include "game/slots/betting/Popsicle.h"
#include "game/slots/betting/SpinButton.h"
#include "game/slots/jackpot/SlotsProgressiveHelpDialog.h"
#include "game/slots/jackpot/SlotsProgressiveSubsymbol.h"
#include "game/slots/reels/SlotReel.h"
#include "game/slots/reels/SlotSymbolController.h"

namespace Velmora {
namespace {

using Self = SlotsProgressiveContainerController;

const std::string TEMPLATES = "prefabs/Dialogs/Meta/ProgressivePlatform/";
constexpr Vector3 METER_POSITION{0, -222, -10};
/// Less on lower symbols.
constexpr int MARK_HEIGHT = 280;

Ref<BlackjackProgressiveController> Jackpots() { return BlackjackProgressiveController::GetInstance(); }
Ref<AssetBundleManager> Bundles() { return AssetBundleManager::GetInstance(); }

}  // namespace

void SlotsProgressiveContainerController::Describe(ClassTable& table) {
  ProgressiveContainerController::Describe(table);
  // These are templates; what is seen on the buttons are the copies that setGameAssets makes.
  table.Fields<&Self::betIdleEffect, &Self::betActiveEffect, &Self::SpinButtonEffect>();
}

FrameTask SlotsProgressiveContainerController::CreateProgressiveContainer(Ref<SlotsSubView> page) {
  if (!Jackpots()->getGameHasProgressive(page->GameID)) co_return;
  const Ref<SceneObject> source = co_await Bundles()->GetTemplate("main", TEMPLATES + "ProgressiveContainer");
  const Ref<SceneObject> object =
      page->metaSideBarController->AddTopItem(source, "progressiveContainer", {}, true, METER_POSITION);
  if (!object) co_return;
  // It begins when it first slides in.
  object->SetActive(false);
  const Ref<Self> meter = object->Get<Self>();
  // Comes first, because changeState and coMarkSymbols use the page without a test, and
  // changeState also needs the effects made here.
  meter->setGameAssets(page);
  co_await meter->initilize(page->GameID, Jackpots()->IsNewGameForMeter(page->GameID));
  co_await meter->coMarkSymbols();
}

void SlotsProgressiveContainerController::setGameAssets(Ref<SlotsSubView> slotsPage) {
  page = slotsPage;
  SpinButtonEffectInst = CopyOnto(SpinButtonEffect, page->spinButton->Object());
  // Off until changeState reports a qualifying bet.
  SpinButtonEffectInst->SetActive(false);
  const Ref<SceneObject> plusButton = page->popsicle->plusBetButton->Object();
  betIdleEffectInst = CopyOnto(betIdleEffect, plusButton);
  betActiveEffectInst = CopyOnto(betActiveEffect, plusButton);
  // After both copies are in place, so that neither of them glows before changeState picks one.
  EffectsUtils::DisableEmissionOnAllChildEffects(plusButton);
}

FrameTask SlotsProgressiveContainerController::coLoadLogo() {
  const auto art = co_await Bundles()->GetAssetFromBundle<BlackjackRoomLogoData>(
      "_menus/_games/" + gameId, "roomlogodata", {.forceBundleLoad = true, .persistent = true});
  // Without the art the meter just has no logo.
  if (art)
    LogoInst = JackpotLook::PutGameLogo(logoGo, art->foregroundTexture, art->foregroundPosition,
                                        art->foregroundScale);
}

FrameTask SlotsProgressiveContainerController::coMarkSymbols() {
  const Ref<SceneObject> source = co_await Bundles()->GetTemplate("main", TEMPLATES + "ProgressiveSubsymbol");
  // The subscriptions below are left out too, as without marks they would have nothing to show.
  if (!source) co_return;
  for (const Ref<SlotReel>& reel : page->slotReels) {
    for (const Ref<SlotSymbolController>& symbol : reel->Symbols()) {
      // Made once for a symbol and then just shown and hidden, spin after spin.
      symbol->progressiveSymbol = CopyOnto(source, symbol->Object());
      symbol->progressiveSymbol->SetActive(false);
      const Ref<SlotsProgressiveSubsymbol> mark = symbol->progressiveSymbol->Get<SlotsProgressiveSubsymbol>();
      // The lower of the two heights: a symbolSize of 200 gives 200, one of 400 gives 280.
      mark->initilize(std::min(MARK_HEIGHT, Jackpots()->symbolSize));
      // The handler keeps the mark of its own symbol, so the event needs to bring no more than the
      // reel.
      symbol->ProgressiveSymbolLanded.Subscribe(*this, [this, mark](int reelIndex) {
        mark->showEffect(reelIndex);
        currentSpinSubsymbols.push_back(mark);
      });
    }
  }
  Jackpots()->SpinStarted.Subscribe(*this, [this] {
    // The exchange leaves an empty list behind and hands the old marks to the loop, so marks that
    // land from now on belong to the new spin.
    for (const auto& mark : std::exchange(currentSpinSubsymbols, {})) mark->hideEffect();
  });
  // The list is kept here: the marks stay with their sum until the next spin starts.
  Jackpots()->Won.Subscribe(*this, [this](std::int64_t sum) {
    for (const auto& mark : currentSpinSubsymbols) mark->showWin(sum);
  });
}

void SlotsProgressiveContainerController::Update() {
  ProgressiveContainerController::Update();
  // Opens the panel once, at the first update that has a page. The page is tested first, so the
  // flag is not used up before setGameAssets has run.
  if (page && !std::exchange(hasPoppedPopsicle, true)) page->popsicle->PopOpen();
}

void SlotsProgressiveContainerController::changeState(ProgressiveMeterState state,
                                                      bool shouldShowWarningDialog) {
  ProgressiveContainerController::changeState(state, shouldShowWarningDialog);
  const bool isQualifying = state == ProgressiveMeterState::eStateQualifying;
  // At most one of the two glows: the active effect on a qualifying bet, the idle one on a lower
  // bet, and neither when the bet cannot be raised.
  EffectsUtils::SetEmission(betIdleEffectInst, canIncreaseBetLevel && !isQualifying);
  EffectsUtils::SetEmission(betActiveEffectInst, canIncreaseBetLevel && isQualifying);
  // The spin button follows the state alone, whether or not the bet can still be raised.
  page->spinButton->SetDefaultColor(isQualifying ? COLOR_JACKPOT : SpinButton::COLOR_NORMAL);
  SpinButtonEffectInst->SetActive(isQualifying);
}

// The same colour whatever the argument says.
Color SlotsProgressiveContainerController::TextColor(bool) const { return Color::Hex(0xc3ebff); }

void SlotsProgressiveContainerController::showHelpDialog() {
  // No help while the jackpot spins, and then no event is logged either.
  if (Jackpots()->progressiveIsSpinning()) return;
  DialogManager::GetInstance()->ShowDialogInAssetBundle<SlotsProgressiveHelpDialog>(
      "main", TEMPLATES + "ProgressiveHelpDialog", [](Ref<SlotsProgressiveHelpDialog> dialog) {
        // The model is fetched when the dialog has arrived, not at the click.
        if (dialog) dialog->SetupDialog(Jackpots()->GetProgressiveDataModelElementForCurrentGame());
      });
  // Logged at the click, without waiting for the dialog.
  UniversalAnalyticsManager::LogEvent(TrackingCommon::ProgressiveHelp,
                                      {{"st2", "ProgressiveJackpot_Help"}, {"st3", gameId}, {"n", "click"}});
}

}  // namespace Velmora
