/*
 * Takes the player from reading about a reward to owning it, as a small state machine over panels
 * in one slider. SetSelectedRewardDetails fills the panels and enters the overview; from then on
 * ChangeDialogState slides panels in and out, and UpdateButtons derives from the state, the forms,
 * the terms checkbox and the player's level which buttons are on offer. Next leads through the
 * forms, Purchase starts coPurchase, and its success fills and shows the last panel. The STATES
 * table holds where each state's panel leaves to and which state lies behind it.
 */
#include "game/rewards/dialogs/RewardPurchaseDialogShell.h"

#include <algorithm>

#include "engine/scene/ClassTable.h"
#include "engine/text/Markup.h"
#include "engine/value/Format.h"
#include "engine/value/json/ModelTable.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/AlertManager.h"
#include "game/dialogs/WaitingAlerts.h"
#include "game/localization/Language.h"
#include "game/net/GameServer.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/player/VIPIcon.h"
#include "game/rewards/RewardsManager.h"
#include "game/rewards/dialogs/RewardEntryContent.h"
#include "game/rewards/dialogs/RewardNotices.h"
#include "game/rewards/dialogs/ScrollableTextfield.h"
#include "game/social/AuthManager.h"
#include "game/social/LoginButtons.h"
#include "game/ui/buttons/CheckboxBase.h"
#include "game/ui/scrolling/Slider.h"
#include "game/ui/text/InputTextfield.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

using Shell = RewardPurchaseDialogShell;
using enum RewardPurchaseDialogStateEnum;

struct StateRow {
  Shell::State state;
  /// Where its panel goes when it leaves.
  float awayX;
  Shell::State back;
  std::optional<float> autoScrollWait;
};
// Opening FullDesc sends the overview to -1200 while the description enters from 1500; going back
// sends the description to 1500 again and brings the overview in from -1200. A missing wait means
// the panel doesn't scroll by itself.
constexpr StateRow STATES[] = {
    {DescAndTermsOverview, -1200, Undefined, 2},  {FullDesc, 1500, DescAndTermsOverview, 1},
    {RewardTerms, 1500, DescAndTermsOverview, 1}, {UserDataEntry, -1500, DescAndTermsOverview},
    {UserAddressDataEntry, -1500, UserDataEntry}, {PurchaseConfirmed, 1500, Undefined},
};
// Every state but Undefined has a row; callers rule that one out before they ask.
const StateRow& RowOf(Shell::State state) { return *std::ranges::find(STATES, state, &StateRow::state); }

constexpr float ENTRY_X = 1500, SLIDE_SECONDS = 0.5f;

std::string RedemptionText(const AvailableRewardDetails& details) {
  if (details.ShouldUseRedemptionDeadline())
    return Localized("DIALOG_REWARD_DETAILS_REDEEM_DEADLINE", details.redemptionEndDate.Text("MMMM d, yyyy"));
  return Localized("DIALOG_REWARD_DETAILS_REDEEM_DAYS", details.durationDays);
}

void Offer(Ref<ScalingButton> button, bool isShown, bool isEnabled = true) {
  button->Object()->SetActive(isShown);
  if (isShown) button->SetButtonEnabled(isEnabled);
}

}  // namespace

void Shell::Describe(ClassTable& table) {
  RewardDialog::Describe(table);
  table.Fields<&Shell::slider, &Shell::acceptTermsObj, &Shell::levelLockInfoObj, &Shell::acceptTermsCheckbox,
               &Shell::levelLockIcon, &Shell::nextButton, &Shell::purchaseButton, &Shell::soldOutButton,
               &Shell::gotoWalletButton, &Shell::backToPreviousButton, &Shell::termsUrl>();
}

template <class T>
Ref<T> Shell::Panel(State which) const {
  // The path is built from the enum's own name, for instance anchor/ui/FullDesc, so a state and
  // its scene object have to be renamed together.
  const Ref<SceneObject> panel = slider->Object()->Find("anchor/ui/" + NameOf(which));
  if constexpr (std::same_as<T, SceneObject>) {
    return panel;
  } else {
    return panel->Get<T>();
  }
}

void Shell::Awake() {
  RewardDialog::Awake();
  acceptTermsCheckbox->OnCheckboxModifiedEvent.Subscribe(*this, &Shell::OnTermsAcceptCheckboxModified);
  nextButton->ButtonPressedEvent.Subscribe(*this, &Shell::OnNextButtonPressed);
  purchaseButton->ButtonPressedEvent.Subscribe(*this, &Shell::OnPurchasePressed);
  gotoWalletButton->ButtonPressedEvent.Subscribe(*this, [] { RewardsManager::GetInstance()->OpenWallet(); });
  backToPreviousButton->ButtonPressedEvent.Subscribe(*this, [this] { ChangeDialogState(RowOf(state).back); });
  // Edits in either form must reach UpdateButtons, since Next and Purchase are enabled by whether
  // the form shown is valid.
  for (const State form : {UserDataEntry, UserAddressDataEntry}) {
    Panel<RewardEntryContent>(form)->Changed.Subscribe(*this, &Shell::UpdateButtons);
  }
}

// Call it once per dialog. The columns can only grow, and ChangeDialogState ignores the state it
// is already in, so a second call on the overview would double the texts and leave every panel
// switched off.
void Shell::SetSelectedRewardDetails(AvailableRewardDetails availableRewardDetails) {
  details = std::move(availableRewardDetails);
  ShowHeader(details);
  FillOverview();
  FillFullDescription();
  FillTerms();
  const BuyerDetails known = BuyerDetails::Stored();
  const auto form = Panel<RewardEntryContent>(UserDataEntry);
  form->Field("FirstName")->SetText(known.firstName);
  form->Field("LastName")->SetText(known.lastName);
  form->Field("Email")->SetText(known.email);
  purchaseButton->SetButtonText(
      Localized("DIALOG_REWARD_PURCHASE_CONFIRM_COST", NumberText(details.value, "#,##0")));
  levelLockIcon->SetLevel(details.unlockLevel.value_or(0));
  for (const StateRow& row : STATES) Panel(row.state)->SetActive(false);
  ChangeDialogState(DescAndTermsOverview);
}

void Shell::FillOverview() {
  const auto column = Panel<ScrollableTextfield>(DescAndTermsOverview);
  column->AddBlock(Localized("REWARD_DESCRIPTION_TITLE"), details.description);
  column->AddLink(Localized("REWARD_FULL_DESCRIPTION_LINK"), [this] { ChangeDialogState(FullDesc); });
  column->AddBlock(Localized("DIALOG_REWARD_DETAILS_REDEEM_PERIOD"), RedemptionText(details));
  column->AddLink(Localized("REWARD_TERMS_LINK"), [this] { ChangeDialogState(RewardTerms); });
}

void Shell::FillFullDescription() {
  const auto column = Panel<ScrollableTextfield>(FullDesc);
  column->AddBlock(details.nameShort, details.details);
  column->AddBlock(Localized("DIALOG_REWARD_DETAILS_REDEEM_PERIOD"), RedemptionText(details));
  column->AddBlock(Localized("DIALOG_REWARD_DETAILS_REDEEM_INSTRUCT_TITLE"),
                   details.redemptionInstructionsSummary);
  if (!details.IsShowingMoreInfoSectionOfPurchaseDialog()) return;
  column->AddHeading(Localized("DIALOG_REWARD_DETAILS_MORE_INFO"));
  column->AddLink(details.linkLabel, details.linkUrl);
  column->AddText(details.linkDescription);
}

void Shell::FillTerms() {
  const auto column = Panel<ScrollableTextfield>(RewardTerms);
  const RewardRestriction* restriction = Restriction();
  column->AddHeading(Localized("DIALOG_REWARD_DETAILS_LIMITATIONS"));
  if (restriction) column->AddText(restriction->GetPartnerPurchaseLimitationText());
  if (details.HasPlayerPurchaseLimitations()) column->AddText(details.GetPlayerPurchaseLimitationsText());
  column->AddText(Localized("DIALOG_REWARD_DETAILS_WARN_SINGLE_ACCOUNT"));
  column->AddBlock(Localized("DIALOG_REWARD_DETAILS_REWARD_TERMS_TITLE"), details.termsAndConditionsExtended);
  column->AddBlock(Localized("DIALOG_REWARD_DETAILS_REFUND_POLICY"), details.GetRefundText());
  column->AddHeading(Localized("DIALOG_REWARD_DETAILS_SOLVANTA_TERMS_TITLE"));
  column->AddLink(Localized("REWARD_GAME_TERMS_LINK"), termsUrl);
}

void Shell::ChangeDialogState(State newState) {
  if (newState == state || newState == Undefined) return;
  const State before = std::exchange(state, newState);
  // The earlier slide has to end before the new panel is switched on: its last step switches off
  // the panel that left, which may be the one now coming back.
  sliding.Complete();
  const Ref<SceneObject> coming = Panel(state);
  coming->SetActive(true);
  if (before != Undefined) {
    const Ref<SceneObject> leaving = Panel(before);
    // The slider's scroll offset passes to the leaving panel, because the slider itself goes back
    // to zero further down. Without this a text scrolled by 200 would jump to its top as it slides
    // out.
    leaving->SetLocalY(slider->GetUIPos().y);
    coming->SetLocalPosition({state == DescAndTermsOverview ? RowOf(state).awayX : ENTRY_X, 0, 0});
    const Vector3 away{RowOf(before).awayX, slider->GetUIPos().y, 0};
    sliding = Together({MoveTo(leaving, away, SLIDE_SECONDS, Ease::BackIn),
                        MoveTo(coming, {}, SLIDE_SECONDS, Ease::BackIn)})
                  .OnRealTime()
                  .Then([leaving] { leaving->SetActive(false); });
  }
  if (const auto column = coming->Get<ScrollableTextfield>()) {
    column->TakeSlider(RowOf(state).autoScrollWait);
  } else {
    slider->stopAutoScroll();
    slider->SetUIPos({});
    slider->SetSlideable(false);
  }
  UpdateButtons();
}

void Shell::UpdateButtons() {
  if (state == Undefined) return;
  // On the description and terms panels neither isOffered nor form holds, so Next and Purchase are
  // both hidden there.
  const bool isOverview = state == DescAndTermsOverview, isOffered = isOverview && !details.IsSoldOut();
  const bool isLocked = PlayerProgressManager::GetInstance()->currentLevel < details.unlockLevel.value_or(0);
  // Null on panels that aren't forms. There the terms checkbox and the level decide whether the
  // player may go on.
  const Ref<RewardEntryContent> form = Panel<RewardEntryContent>(state);
  const bool mayGoOn = form ? form->IsValid() : acceptTermsCheckbox->IsChecked() && !isLocked;
  const bool knowsBuyer = form || BuyerDetails::Stored().IsComplete();
  // With an address to collect, the address form is the last step. Without one it is the buyer
  // form, or already the overview if complete buyer details are stored; Purchase then takes the
  // place of Next there.
  const bool isLastStep = details.requiredAddressToCollect ? state == UserAddressDataEntry : knowsBuyer;

  acceptTermsObj->SetActive(isOffered && !isLocked);
  levelLockInfoObj->SetActive(isOffered && isLocked);
  Offer(nextButton, (isOffered || form) && !isLastStep, mayGoOn);
  // An edit during a purchase also comes through here, so the running task is checked too;
  // otherwise typing would enable the button again.
  Offer(purchaseButton, (isOffered || form) && isLastStep, mayGoOn && !purchasing.IsRunning());
  Offer(soldOutButton, isOverview && !isOffered, false);
  Offer(gotoWalletButton, state == PurchaseConfirmed);
  Offer(backToPreviousButton, RowOf(state).back != Undefined);
}

void Shell::OnTermsAcceptCheckboxModified() {
  acceptTermsCheckbox->IsChecked() ? PlayMainSound("Audio/SFX_ui_button_click")
                                   : PlayMainSound(SoundList::SFX_ui_clickthru_generic2, 0.5f);
  UpdateButtons();
}

void Shell::OnNextButtonPressed() {
  PlayMainSound(SoundList::SFX_ui_clickthru_generic2);
  // Login, balance and restriction were checked on the way from the overview to this form, so here
  // it only moves on; OnPurchasePressed asks MayBuy once more.
  if (state == UserDataEntry) return ChangeDialogState(UserAddressDataEntry);
  if (!AuthManager::GetInstance()->IsAnyAuthLoggedIn()) return AskToLogIn("Rewards");
  if (MayBuy()) ChangeDialogState(UserDataEntry);
}

void Shell::ContinueAfterLogin() {
  acceptTermsCheckbox->SetIsChecked(true);
  UpdateButtons();
  // UpdateButtons has just set this object by stock and level, so it says whether the reward can
  // still be had. With level 5 and an unlock level of 10 it is off, and the dialog stays where it
  // is.
  if (acceptTermsObj->IsActive()) OnNextButtonPressed();
}

const RewardRestriction* Shell::Restriction() const {
  return RewardsManager::GetInstance()->Catalogue().GetPurchaseRestrictionsForPartner(details.partnerName);
}

bool Shell::MayBuy() const {
  // A balance equal to the price is enough: 500 points buy a reward of 500.
  if (details.value > PlayerProgressManager::GetInstance()->LoyaltyBalance()) {
    InsufficientLoyaltyDialog::Open();
    return false;
  }
  const RewardRestriction* restriction = Restriction();
  if (!restriction || restriction->IsRewardSlotAvaliable()) return true;
  // This press is refused whatever the renewal brings; the next one asks Restriction again.
  RewardsManager::GetInstance()->RenewRestrictions();  // he may have room again
  DialogManager::GetInstance()->ShowDialog(
      {.title = Localized("REWARD_RESTRICTION_TITLE"),
       .message = EscapeMarkup(restriction->GetPartnerRestrictionWarningText()),
       .useUILayer = true,
       .type = DialogType::Information});
  return false;
}

void Shell::OnPurchasePressed() {
  if (purchasing.IsRunning() || !MayBuy()) return;
  purchaseButton->SetButtonEnabled(false);
  purchasing = RewardsManager::GetInstance()->StartTask(coPurchase(this));
}

/// The form begins with what is stored, so it holds the buyer also when it was never shown.
BuyerDetails Shell::Buyer() const {
  const auto form = Panel<RewardEntryContent>(UserDataEntry);
  return {form->Field("FirstName")->Text(), form->Field("LastName")->Text(), form->Field("Email")->Text()};
}

ServerCall<PurchasedReward> Shell::PurchaseRequest() const {
  // BuyerDetails begins with the first name, the requests with the email. The values go in by
  // position and all three are text, so a swapped order would still compile.
  const auto [firstName, lastName, email] = Buyer();
  const Ref<GameServer> server = GameServer::GetInstance();
  if (!details.requiredAddressToCollect)
    return server->Rewards_PurchaseReward({email, firstName, lastName, details.id});
  const auto text = [form = Panel<RewardEntryContent>(UserAddressDataEntry)](std::string_view name) {
    return form->Field(name)->Text();
  };
  return server->Rewards_PurchaseRewardWithAddress({email, firstName, lastName, text("Address1"),
                                                    text("Address2"), text("City"), text("State"),
                                                    text("Country"), text("Phone"), text("Zip"), details.id});
}

/// It may outlast the dialog.
FrameTask Shell::coPurchase(Ref<Shell> dialog) {
  // Buyer and request are taken from the dialog before the first wait, as it may be closed by the
  // time the server answers.
  const BuyerDetails buyer = dialog->Buyer();
  const ServerCall<PurchasedReward> request = dialog->PurchaseRequest();
  co_await coShowWaitingAlert(Localized("REWARDS_BUYING"));
  const ServerAnswer<PurchasedReward> bought = co_await RewardsManager::GetInstance()->Purchase(request);
  co_await coHideWaitingAlert();
  if (!bought) {
    UniversalAnalyticsManager::LogEvent(TrackingCommon::ErrorView, {{"st3", "Failed to purchase reward"}});
    if (dialog) co_await coExplainRefusal(bought.WhyNot());
    co_return;
  }

  UniversalAnalyticsManager::LogEvent(TrackingCommon::RewardPurchase,
                                      {{"st2", bought->name},
                                       {"property_name", bought->propertyName},
                                       {"location_name", bought->locationName}});
  // Stored only after a purchase that went through. The forms begin with these details next time,
  // and a reward without an address can then be bought from the overview if they are complete.
  buyer.Store();
  // The purchase stands whether or not the dialog still exists, so the meters come before that
  // check.
  ViewManager::GetInstance()->GetMainView()->ResetMeters();
  if (!dialog) co_return;
  // The column has to be full before the state changes, because the slider takes its length from
  // it at that moment.
  const auto column = dialog->Panel<ScrollableTextfield>(PurchaseConfirmed);
  column->AddBlock(Localized("REWARD_BOUGHT_TITLE"), Localized("REWARD_BOUGHT_TEXT"));
  AddVoucher(column, *bought, true);
  dialog->ChangeDialogState(PurchaseConfirmed);
}

}  // namespace Velmora
