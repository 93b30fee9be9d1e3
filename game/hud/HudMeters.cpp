/*
 * Keeps the chip, loyalty and experience meters in step with the player's balances. Awake hands
 * the meters and their icons to the main view and subscribes to the events, whose handlers then
 * set a meter rolling, make it jump, or redeem a claim. A balance that rises without anybody
 * showing it is caught up later by coCatchUp, which holds back while a meter has claims or a
 * dialog is open. For experience, `lastXP` decides between a quiet jump and a roll-up with
 * effects.
 */
#include "game/hud/HudMeters.h"

#include <fmt/format.h>

#include "engine/scene/ClassTable.h"
#include "engine/scene/TemplateLibrary.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/motion/PulseScale.h"
#include "game/hud/XPMeter.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/HUDElementController.h"
#include "game/views/MainView.h"
#include "game/views/SubViewController.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float BOUNCE_SCALE = 1.5f, BOUNCE_SECONDS = 0.4f;
constexpr std::string_view XP_EFFECT = "Bundles/main/prefabs/widgets/ExpMeterEffect";
constexpr Vector3 XP_EFFECT_OFFSET{-140, 0, -8};
constexpr float XP_EFFECT_SECONDS = 1;
/// Whoever lets a reward fly to its meter has claimed it by then.
constexpr float CLAIMED_SECONDS = 6;

constexpr KQLog::Category Trace{KQLog::LogFilter::UI};

Ref<PlayerProgressManager> Player() { return PlayerProgressManager::GetInstance(); }

void Bounce(Ref<SceneObject> icon) {
  EffectsManager::GetInstance()->BounceTargetObject(icon, {}, BOUNCE_SCALE, icon->layer, BOUNCE_SECONDS);
}

}  // namespace

void HudMeters::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&HudMeters::chipsRollUp, &HudMeters::loyaltyRollUp, &HudMeters::chipIcon,
               &HudMeters::loyaltyIcon, &HudMeters::xpMeter>();
}

Ref<HudMeters> HudMeters::Find() {
  // A missing view or header bar gives null rather than an error, so callers have to test the
  // result.
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  const Ref<HUDElementController> bar = view ? view->GetHUDElement(HUDElementType::HeaderBar) : nullptr;
  return bar ? bar->Object()->Get<HudMeters>() : nullptr;
}

void HudMeters::Awake() {
  Component::Awake();
  view = Object()->Above<MainView>();
  // Without a main view nothing is subscribed. Update still runs, but asks OnRollUpChip for no
  // sound and so does not touch the empty view.
  if (!view) return;
  view->chipsRollUp = chipsRollUp;
  view->loyaltyRollUp = loyaltyRollUp;
  view->experienceRollUp = xpMeter->experienceRollUp;
  view->chipsBezierTarget = chipIcon;
  view->loyaltyBezierTarget = loyaltyIcon;
  view->xpBezierTarget = xpMeter->xpIcon;
  // Added later, in the middle of a bounce, it would take the swollen size for the icon's own.
  for (const Ref<SceneObject>& icon : {chipIcon, loyaltyIcon}) icon->GetOrAdd<PulseScale>();

  view->MetersOutdated.Subscribe(*this, &HudMeters::UpdateAll);
  view->MetersReset.Subscribe(*this, &HudMeters::ResetMeters);
  // By then the player's state has taken the whole answer in, which may be another account's.
  EventManager::AppStart.AddListener(*this, [this] { ResetMeters(); });
  EventManager::UpdateChipDisplay.Subscribe(*this, &HudMeters::OnRollUpChip);
  EventManager::SpendChips.Subscribe(*this, &HudMeters::OnSpendChips);
  EventManager::UpdateLoyaltyDisplay.Subscribe(*this, &HudMeters::OnRollUpLoyalty);
  EventManager::BalancesUpdate.Subscribe(*this, [this](const auto&) { OnBalancesUpdate(); });
  EventManager::UpdateXPDisplay.Subscribe(*this, &HudMeters::OnUpdateXPDisplay);
  EventManager::ClaimXp.Subscribe(*this, &HudMeters::OnClaimXp);
  EventManager::LevelIconEffectForLevelUp.Subscribe(*this, [this] { xpMeter->LevelUpEventTriggered(); });
}

// Compares the ledger's counter with the one stored in the last frame. If it goes from 3 to 5 in
// between, the meter jumps once, and the next frame finds 5 equal to 5.
void HudMeters::Update() {
  // Whatever has ended a stake, its chips are on the meter again.
  if (std::exchange(chipsCameBack, The<Ledger>().ChipsCameBack()) != The<Ledger>().ChipsCameBack())
    OnRollUpChip(false, false);
}

void HudMeters::UpdateAll() {
  // The level is brought up to date first, because OnUpdateXPDisplay reads it for the meter.
  Player()->UpdatePlayerLevel();
  OnUpdateXPDisplay();
  ShowChipsAndLoyalty();
}

void HudMeters::ResetMeters() {
  // A last value of 0 sends OnUpdateXPDisplay down its quiet path, so a newly loaded balance is
  // not celebrated as a gain.
  lastXP = 0;
  OnUpdateXPDisplay();
  ShowChipsAndLoyalty();
}

void HudMeters::ShowChipsAndLoyalty() {
  chipsRollUp->SetRollUpTarget(Player()->CreditsBalance(), true);
  KQLog::LogWithFilter(KQLog::LogFilter::PLAYER,
                       fmt::format("UpdateLoyaltyDisplay: SETTING LOYALTY ROLLUP TARGET: {}",
                                   Player()->LoyaltyBalance().ToInt64()));
  loyaltyRollUp->SetRollUpTarget(Player()->LoyaltyBalance(), true);
}

void HudMeters::OnRollUpChip(bool rollup, bool playSound) {
  // Has to be asked before the meter changes, while it still shows the old value. Fractions don't
  // count: a balance of 100.6 does not bounce the icon of a meter that shows 100.
  if (Player()->CreditsBalance().Floor() > chipsRollUp->DisplayedValue()) Bounce(chipIcon);
  Trace(fmt::format("SETTING {}CHIP ROLLUP TARGET: {}", rollup ? "" : "FORCED ",
                    Player()->CreditsBalance().ToInt64()));
  if (rollup) {
    chipsRollUp->SetRollUpTarget(Player()->CreditsBalance(), false);
  } else {
    // A forced jump gives up the outstanding claims and shows the whole balance at once; a roll-up
    // leaves the claims alone.
    chipsRollUp->ClearAllClaims();
    chipsRollUp->ForceJumpToValue(Player()->CreditsBalance());
  }
  if (playSound && chipsRollUp->IsThereClaimsToBeHandled()) view->PlayChipCountLoop();
}

void HudMeters::OnSpendChips(int amount) {
  // Takes the amount off the target, not off the figure on show or the balance: a meter on its way
  // from 400 to 1000 heads for 950 after 50 are spent.
  chipsRollUp->SetRollUpTarget(chipsRollUp->GetRollupTarget() - amount, true);
}

void HudMeters::OnRollUpLoyalty() {
  // Ends here when the meter already shows the balance, so that the icon does not bounce for
  // nothing. coCatchUp relies on this check.
  if (loyaltyRollUp->currentValue == Player()->LoyaltyBalance()) return;
  Trace(fmt::format("OnRollUpLoyalty: SETTING LOYALTY ROLLUP TARGET: {}",
                    Player()->LoyaltyBalance().ToInt64()));
  loyaltyRollUp->SetRollUpTarget(Player()->LoyaltyBalance(), true);
  Bounce(loyaltyIcon);
}

void HudMeters::OnBalancesUpdate() {
  // Here the target is only lowered. A rise is left to whoever shows the reward, and failing that
  // to coCatchUp.
  if (chipsRollUp->GetRollupTarget() > Player()->CreditsBalance())
    chipsRollUp->UpdateRollUpTarget(Player()->CreditsBalance());
  // One task is enough, for it reads the balances anew on each round and so notices later changes
  // too.
  if (!catchingUp.IsRunning()) catchingUp = StartTask(coCatchUp());
}

/// With what nobody lets fly: the points that a table earns, or the chips of an answer whose table was left.
/// A game shows its chips when it sees fit, and so does a dialog.
FrameTask HudMeters::coCatchUp() {
  // Compares whole numbers, so 250 is not behind 250.75, and the loop does not run on for a
  // fraction. A target above the balance counts as a difference as well.
  const auto isBehind = [](Ref<RollUpRichTextField> meter, Decimal balance) {
    return meter->GetRollupTarget().Floor() != balance.Floor();
  };
  const auto lacksPoints = [&] { return isBehind(loyaltyRollUp, Player()->LoyaltyBalance()); };
  // Chips are caught up only on a page with an empty GameID.
  const auto lacksChips = [&] {
    const Ref<SubViewController> page = view->GetSubview();
    return page && page->GameID.empty() && isBehind(chipsRollUp, Player()->CreditsBalance());
  };
  // Lets the other listeners of the same event set their targets first.
  co_await NextFrame();
  while (lacksPoints() || lacksChips()) {
    co_await GameSeconds(CLAIMED_SECONDS);
    // An open dialog puts the catching up off by another full wait; the condition of the loop is
    // then asked again.
    if (DialogManager::GetInstance()->IsDialogVisible()) continue;
    if (!loyaltyRollUp->IsThereClaimsToBeHandled()) OnRollUpLoyalty();
    // The page or the balance may have changed during the wait, so the chips are checked again;
    // OnRollUpLoyalty makes its own comparison. Rolling up, not forcing, keeps claims from being
    // cleared.
    if (!chipsRollUp->IsThereClaimsToBeHandled() && lacksChips()) OnRollUpChip(true, false);
  }
}

void HudMeters::OnUpdateXPDisplay() {
  const Decimal experience = Player()->ExperienceBalance();
  // The new value is stored before either path is taken, so a repeated event is quiet. From 0 to
  // 500 the meter jumps, from 500 to 650 it rolls with bounce and effect, and a second 650 merely
  // sets it again.
  const Decimal before = std::exchange(lastXP, experience);
  if (before == 0 || before == experience) return xpMeter->JumpToValues(Player()->currentLevel, experience);
  // In this order, so that the meter runs full when a level ends.
  xpMeter->RollUpExperience(experience);
  xpMeter->SetLevel(Player()->currentLevel);
  Bounce(xpMeter->xpIcon);
  const Ref<SceneObject> effect = The<TemplateLibrary>().Template(XP_EFFECT);
  DestroyAfter(Copy(effect, {.parent = xpMeter->Object(), .position = XP_EFFECT_OFFSET}), XP_EFFECT_SECONDS);
}

void HudMeters::OnClaimXp(int claimId) {
  Trace(fmt::format("CLAIMING XP: claimId[{}]", claimId));
  // The value that the redeemed claim gives back counts as already shown, so a following update
  // with the same experience stays quiet.
  lastXP = xpMeter->RedeemClaim(claimId, Player()->ExperienceBalance());
}

}  // namespace Velmora
