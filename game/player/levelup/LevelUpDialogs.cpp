/*
 * Fills and runs two dialogs: one congratulates the player on a new level and pays its award, the
 * other tells what the next level will bring. They share LevelDialog, which finds the named parts,
 * ties the checkbox to the stored setting and shows what a level unlocks. Nearly everything
 * depends on the level field, so it has to be set before unlocks are asked about. In the first
 * dialog, OK stays off while an unlock is being revealed, and pressing it sends the chips and
 * loyalty points flying; in the second, Awake fills in the texts and Start shows the unlock.
 */
#include "game/player/levelup/LevelUpDialogs.h"

#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"
#include "game/framework/UntilRaised.h"
#include "game/framework/text/Util.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/localization/Language.h"
#include "game/menus/MenuCard.h"
#include "game/menus/MenuCardFactory.h"
#include "game/player/BlackjackGameManager.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/VIPIcon.h"
#include "game/player/levelup/LevelUpFlow.h"
#include "game/ui/buttons/CheckboxBase.h"
#include "game/ui/buttons/ScalingButton.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

constexpr float CAPITALS_TITLE_SIZE = 78;
using Games = BlackjackGameManager;

// Each pairs the test for whether a level unlocks something with the name of its picture under
// ChangeableAward.
constexpr std::pair SEATS{&Games::IsSeatRightUnlockedAtLevel, "SeatUnlockAward"};
constexpr std::pair COLLECTIBLES{&Games::AreCollectiblesUnlockedAtLevel, "CollectiblesUnlockAward"};
constexpr std::pair BOLD_PLAY{&Games::IsBoldPlayUnlockedAtLevel, "BoldPlayUnlockAward"};
constexpr std::pair AUTO_BET{&Games::IsAutoBetUnlockedAtLevel, "AutoBetUnlockAward"};

constexpr Vector3 CARD_SCALE{0.75f, 0.75f, 1};
constexpr float CARD_SCALE_SECONDS = 1.5f, LEVEL_WAIT_SECONDS = 0.5f, LEVEL_TWEEN_SECONDS = 0.5f;
constexpr Vector2 ICON_CORNER{-540, 450};
constexpr float ICON_CORNER_SCALE = 0.55f;
constexpr int FIRST_LEVEL_WITH_CHECKBOX = 15;

// The callback is taken by value, because the task goes on after the call that started it has
// returned.
FrameTask coWhenChipsHaveFlown(Callback<> flown) {
  co_await UntilRaised(EventManager::DooberFlyComplete);
  flown();
}

}  // namespace

void LevelDialog::Awake() {
  Dialog::Awake();
  const Ref<SceneObject> checkbox = bodyTransform->FindBelow("Never");
  // Without a checkbox lvUpCheckBox stays unset, which is why its users test it first.
  if (!checkbox) return;
  lvUpCheckBox = checkbox->Get<CheckboxBase>();
  // The setting is flipped without asking the checkbox for its state, so the two agree only if the
  // checkbox showed the setting beforehand.
  lvUpCheckBox->OnCheckboxModifiedEvent.Subscribe(*this,
                                                  [] { LEVEL_UP_DIALOGS.Set(!LEVEL_UP_DIALOGS.IsOn()); });
}

// Callers use the result without a check, so the names they pass must match the dialog's layout.
Ref<SceneObject> LevelDialog::Part(std::string_view path) const {
  return bodyTransform->Find("InnerContentArea")->Find(path);
}

void LevelDialog::SetChipText(std::int64_t chips) {
  Part("ChipAmountText")->Get<RichText>()->text =
      ExtensionUltilities::FormatNumberWithSeperators(chips, CommonConfig::CHIP_FORMAT);
}

// Shows a single unlock for the level: a game goes before the strip, and the strip before the
// pictures. Among the pictures the first match in the caller's order wins.
FrameTask LevelDialog::coDisplayUnlockedItem(Display display) {
  const Ref<Games> games = Games::GetInstance();
  const Ref<SceneObject> awards = Part("ChangeableAward");
  if (games->IsGameUnlockedAtLevel(level)) {
    const std::string game = games->GetGameUnlockedAtLevel(level);
    co_await coDisplayCard(game, {"BlackjackMenu", "SlotsMenu"}, awards->Find("GameUnlockAward"),
                           display.canTapCard, display.noGameCard);
  } else if (games->IsStripUnlockedAtLevel(level)) {
    co_await coDisplayCard("Strip", {"HomeMenu"}, awards->Find("StripUnlockAward"), display.canTapCard,
                           display.noStripCard);
  } else {
    for (const auto& [isAtLevel, picture] : display.pictures) {
      if (std::invoke(isAtLevel, games.operator->(), level)) co_return awards->Find(picture)->SetActive(true);
    }
  }
}

FrameTask LevelDialog::coDisplayCard(std::string game, std::vector<std::string> menus, Ref<SceneObject> award,
                                     bool canTap, std::string complaint) {
  const Owned<MenuCardFactory> factory = MakeOwned<MenuCardFactory>();
  award->SetActive(true);
  // The award is active but has no size while its card is being built, so nothing half done is
  // seen. If no card comes, it stays that way.
  award->SetLocalScale(0);
  const Ref<MenuCard> card = co_await factory->coBuildCardOfGame(game, menus, award, complaint);
  if (!card) co_return;
  if (canTap) card->ActivateCard();  // video poker opens by a click action, which waits for this
  if (!canTap && card->associatedButton) card->associatedButton->SetAcceptingInput(false);
  // Not awaited, so the caller goes on while the card is still growing. It runs on real time, like
  // the other tweens here.
  ScaleTo(award, CARD_SCALE, CARD_SCALE_SECONDS, Ease::ElasticOut).OnRealTime();
}

void BlackjackLevelUpDialog::Awake() {
  LevelDialog::Awake();
  okCallback = [this](Ref<Dialog>) { OkButtonPressed(); };
}

void BlackjackLevelUpDialog::SetLevel(int newLevel) {
  // Set first, because RevealsUnlock reads it.
  level = newLevel;
  // Or he takes his chips and never sees it.
  if (RevealsUnlock()) okButton->SetButtonEnabled(false);
  Part("VIPIcon")->Get<VIPIcon>()->SetLevel(level);
  // The checkbox is hidden at level 14 and shows from level 15 on.
  if (lvUpCheckBox) lvUpCheckBox->Object()->SetActive(level >= FIRST_LEVEL_WITH_CHECKBOX);
}

void BlackjackLevelUpDialog::SetChipAwardAmountText(std::int64_t chips) {
  // Kept for OkButtonPressed, which pays this amount.
  chipAwardTotal = chips;
  SetChipText(chips);
  Part("ChipAmountText")->SetActive(chips > 0);
}

void BlackjackLevelUpDialog::SetLoyaltyAwardAmountText(std::int64_t loyalty) {
  loyaltyAwardTotal = loyalty;
  const Ref<SceneObject> points = Part("LoyaltyAmountText");
  points->Get<RichText>()->text =
      ExtensionUltilities::FormatNumberWithSeperators(loyalty, CommonConfig::LOYALTY_FORMAT);
  points->SetActive(loyalty > 0);
  // With both amounts the chips mirror the points about the middle: points at x 200 put the chips
  // at -200. Alone, the chips stand at 0.
  Part("ChipAmountText")->SetLocalX(loyalty > 0 ? -points->LocalPosition().x : 0);
}

void BlackjackLevelUpDialog::SetNextTeaserAward(const LevelUpTeaser& teaser) {
  // Level 0 means there is no teaser, and the icon keeps the level it has.
  if (teaser.level != 0) Part("VIPIcon")->Get<VIPIcon>()->SetLevel(teaser.level);
}

void BlackjackLevelUpDialog::Start() {
  PlayMainSound(SoundList::SFX_level_window_appear, 0.5f);
  PlayerProgressManager::GetInstance()->UpdatePlayerLevel();
  LevelDialog::Start();
}

void BlackjackLevelUpDialog::OnAnimateInComplete() {
  LevelDialog::OnAnimateInComplete();
  // The reveal is started once, even if the dialog animates in again.
  if (std::exchange(hasOpened, true)) return;
  // SetLevel asked the same question when it switched OK off, and this task switches it on again.
  // The two tests must agree, or the button would stay off.
  if (RevealsUnlock()) DialogManager::GetInstance()->StartTask(coRevealUnlock());
}

/// New seats have a dialog of their own, at the table.
bool BlackjackLevelUpDialog::RevealsUnlock() const {
  const Ref<Games> games = Games::GetInstance();
  return games->IsAnyUnlockAtLevel(level) && !games->IsSeatRightUnlockedAtLevel(level);
}

FrameTask BlackjackLevelUpDialog::coRevealUnlock() {
  Part("LevelUpEffect")->SetActive(false);
  co_await RealSeconds(LEVEL_WAIT_SECONDS);
  Part("YouveReachedLevelText")->SetActive(false);

  const Ref<SceneObject> icon = Part("VIPIcon");
  // Only the move is awaited. The scaling takes the same half second, so both are over before the
  // unlock is shown.
  ScaleTo(icon, ICON_CORNER_SCALE, LEVEL_TWEEN_SECONDS, Ease::SineOut).OnRealTime();
  co_await MoveTo(icon, {ICON_CORNER.x, ICON_CORNER.y, icon->LocalPosition().z}, LEVEL_TWEEN_SECONDS,
                  Ease::SineOut)
      .OnRealTime();
  Part("YouveUnlockedText")->SetActive(true);
  // SEATS is left out, as RevealsUnlock has already ruled those levels out.
  co_await coDisplayUnlockedItem({.canTapCard = true,
                                  .pictures = {AUTO_BET, COLLECTIBLES, BOLD_PLAY},
                                  .noGameCard = "DisplayGameUnlock: No menu card data found for game name: ",
                                  .noStripCard = "DisplayStripUnlock: No menucarddata found for "});
  // Reached even when no card was found, since coDisplayCard then simply returns.
  okButton->SetButtonEnabled(true);
}

void BlackjackLevelUpDialog::OkButtonPressed() {
  if (loyaltyAwardTotal > 0) FlyLoyalty();
  // With no chips to fly, the end of the flight is announced at once for those who wait for it.
  if (chipAwardTotal < 1) return EventManager::OnDooberFlyComplete();
  // The claim ties this amount on the main view to the chips that are launched next.
  const int claim = ViewManager::GetInstance()->GetMainView()->AddChipClaim(chipAwardTotal);
  EffectsManager::GetInstance()->SpawnChipDoobersWithClaim(
      PlaceOfIcon(Part("ChipAmountText")->Get<RichText>(), "chip"), claim);
  PlayMainSound(SoundList::SFX_challenge_window_close_chipsrise);
  // The task runs on DialogManager and holds its own copy of the callback, so it needs nothing
  // from this dialog while the chips fly.
  DialogManager::GetInstance()->StartTask(coWhenChipsHaveFlown(chipsFlown));
}

void BlackjackLevelUpDialog::FlyLoyalty() {
  // Tells OnAnimateOutComplete that the points are on their way, so it doesn't ask for the loyalty
  // display to be updated as well.
  hasLoyaltyFlown = true;
  const int claim = ViewManager::GetInstance()->GetMainView()->AddLoyaltyClaim(loyaltyAwardTotal);
  EffectsManager::GetInstance()->CreateLoyaltyChipsWithClaim(
      PlaceOfIcon(Part("LoyaltyAmountText")->Get<RichText>(), "lp"), claim);
}

void BlackjackLevelUpDialog::OnAnimateOutComplete() {
  if (!hasLoyaltyFlown) EventManager::OnUpdateLoyaltyDisplay();
  LevelUpFlow::AnnounceUnlocks(level, true);
  LevelDialog::OnAnimateOutComplete();
}

void BlackjackLevelUpEducationDialog::Describe(ClassTable& table) {
  LevelDialog::Describe(table);
  table.Operations<&BlackjackLevelUpEducationDialog::OnViewRewardsButtonPressed>();
}

void BlackjackLevelUpEducationDialog::Awake() {
  LevelDialog::Awake();
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  // This sets level, which the unlock test and the teaser below rely on.
  SetNextLevelNumber(player->currentLevel + 1);
  const bool unlocks = Games::GetInstance()->IsAnyUnlockAtLevel(level);
  // Never below zero, and without the fraction: an end of 5000 and a balance of 4200.5 give 799,
  // while a balance of 5100 gives 0.
  const std::string missing = Util::formatNumber(
      std::max<Decimal>(player->levelInfo->experienceEnd - player->ExperienceBalance(), 0).Truncate());
  Part("XPToLevelText")->Get<RichText>()->text =
      unlocks ? Localized("DIALOG_VIP_LEVEL_EDU_XP_TO_NEXT_LVL", missing)
              : Localized("DIALOG_VIP_LEVEL_EDU_XP_TO_NEXT_LVL_NO_AWARD", missing);
  titleText->text = Localized("LEVEL_NEXT_TITLE");
  // Just one of the two icons shows, depending on whether the next level unlocks something.
  Part("CornerVIPIcon")->SetActive(unlocks);
  Part("CenterVIPIcon")->SetActive(!unlocks);
  // Comes last, because at the highest level it replaces the title and the experience text set
  // above.
  SetNextTeaserAward(player->levelInfo->levelUpTeaser.value_or(LevelUpTeaser()));
}

void BlackjackLevelUpEducationDialog::Start() {
  PlayMainSound(SoundList::SFX_HUD_XP_meter_click_open);
  // The checkbox takes on the stored setting here, so that each later click flips both alike.
  if (lvUpCheckBox) lvUpCheckBox->SetIsChecked(LEVEL_UP_DIALOGS.IsOn());
  // This is a preview, so the card can't be tapped, and new seats are shown as well.
  if (Games::GetInstance()->IsAnyUnlockAtLevel(level))
    DialogManager::GetInstance()->StartTask(
        coDisplayUnlockedItem({.canTapCard = false,
                               .pictures = {SEATS, COLLECTIBLES, BOLD_PLAY, AUTO_BET},
                               .noGameCard = "DisplayGameUnlock: No menucarddata found for gamename: ",
                               .noStripCard = "DisplayStripUnlock: No menucard data found for "}));
  LevelDialog::Start();
}

// Keeps the field and both icons in step, whichever icon is visible.
void BlackjackLevelUpEducationDialog::SetNextLevelNumber(int nextLevel) {
  level = nextLevel;
  for (const char* icon : {"CenterVIPIcon", "CornerVIPIcon"}) Part(icon)->Get<VIPIcon>()->SetLevel(level);
}

void BlackjackLevelUpEducationDialog::SetNextTeaserAward(const LevelUpTeaser& teaser) {
  // The points that are known are the next level's; the chips may be those of one farther off.
  const bool isNextLevels = teaser.level == level;
  const Decimal points = PlayerProgressManager::GetInstance()->levelInfo->loyaltyAwardedForCompletion;
  SetChipText(teaser.advertisedChipAward);
  // At level 12 a teaser for level 12 gets the points after its chips. One for level 15 shows
  // chips only, and its text names level 15.
  if (isNextLevels && points > 0)
    Part("ChipAmountText")->Get<RichText>()->text +=
        "  " + ExtensionUltilities::FormatNumberWithSeperators(points, CommonConfig::LOYALTY_FORMAT);
  Part("ReachLevelText")->Get<RichText>()->text =
      isNextLevels ? Localized("LEVEL_NEXT_REWARD") : Localized("LEVEL_FARTHER_REWARD", teaser.level);
  // The points are part of the chip text, so they are hidden too when there are no chips to
  // advertise.
  const bool hasChips = teaser.level != 0 && teaser.advertisedChipAward != 0;
  for (const char* part : {"ChipAmountText", "ReachLevelText"}) Part(part)->SetActive(hasChips);
  // The centre icon then shows the level the teaser is about, which may be farther off than the
  // next one.
  if (teaser.level != 0) return Part("CenterVIPIcon")->Get<VIPIcon>()->SetLevel(teaser.level);
  // Awake set level to one above the player's, so this holds only for a player at the final level.
  if (level != PlayerProgressManager::GetInstance()->finalLevel + 1) return;

  // There is no next level to show, so the icons go back to the player's own: with a final level
  // of 100, from 101 to 100.
  SetNextLevelNumber(level - 1);
  titleText->text = Localized("LEVEL_MAX_TITLE");
  titleText->look = Look::Label;  // the titles' script is not for capitals
  titleText->size = CAPITALS_TITLE_SIZE;
  Part("XPToLevelText")->Get<RichText>()->text = Localized("LEVEL_MAX_MESSAGE");
  Part("Divider")->SetActive(false);
}

void BlackjackLevelUpEducationDialog::OnOk() {
  PlayMainSound(SoundList::SFX_message_click_vanish_generic);
  LevelDialog::OnOk();
}

void BlackjackLevelUpEducationDialog::OnViewRewardsButtonPressed() {
  // A press counts only while the dialog is open; otherwise there is neither a transition nor a
  // sound.
  if (!IsOpen()) return;
  EventManager::OnTransitionToMenu("Rewards", false);
  PlayMainSound(SoundList::SFX_card_click_generic);
}

}  // namespace Velmora
