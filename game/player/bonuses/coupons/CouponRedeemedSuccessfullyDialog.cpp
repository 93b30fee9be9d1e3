/*
 * Shows the chips or loyalty points on a counter and, on closing, lets them fly to their meter.
 * One of the two setters comes first: through Show it keeps the kind of gift, the amount and a
 * claim on the meter. OnOk takes the dialog off the manager's list; coAnimateOut starts the flight
 * and hands the claim over to it. OnDestroy settles a claim that hasn't flown.
 */
#include "game/player/bonuses/coupons/CouponRedeemedSuccessfullyDialog.h"

#include "engine/text/RichText.h"
#include "game/audio/SoundManager.h"
#include "game/dialogs/DialogManager.h"
#include "game/framework/text/Util.h"
#include "game/framework/time/TimeManager.h"
#include "game/fx/celebrations/flights/ParticleFlow.h"
#include "game/ui/GuiWidgetManager.h"
#include "game/ui/text/RollUpRichTextField.h"

namespace Velmora {
namespace {

constexpr float FLYING_SECONDS = 2.5f;

}  // namespace

struct CouponRedeemedSuccessfullyDialog::Gift {
  DooberHitTarget meter;
  /// The text in the body, switched off until it is needed, and the icon in it.
  std::string_view text, icon, format;
};

void CouponRedeemedSuccessfullyDialog::SetNumberChips(Decimal chips) {
  static constexpr Gift CHIPS{DooberHitTarget::Chip, "ChipText", "chip", CommonConfig::CHIP_FORMAT};
  Show(CHIPS, chips);
}

void CouponRedeemedSuccessfullyDialog::SetNumberLoyalty(Decimal points) {
  static constexpr Gift POINTS{DooberHitTarget::Loyalty, "LoyaltyText", "lp", CommonConfig::LOYALTY_FORMAT};
  Show(POINTS, points);
}

void CouponRedeemedSuccessfullyDialog::Show(const Gift& shown, Decimal shownAmount) {
  // Keeps just the address, which stays valid because both callers pass a static constant.
  gift = &shown;
  amount = shownAmount.ToInt64();
  claim = MeterClaim::Add(gift->meter, amount);
  const auto counter = bodyTransform->Find<RollUpDownRichTextField>(gift->text);
  counter->Object()->SetActive(true);
  counter->textFormat = gift->format;
  counter->ForceJumpToValue(amount);
}

void CouponRedeemedSuccessfullyDialog::Start() {
  Dialog::Start();
  PlayMainSound(SoundList::SFX_challenge_window_appear, 0.5f);
}

void CouponRedeemedSuccessfullyDialog::OnOk() {
  if (!GuiWidgetManager::GetInstance()->IsInputEnabled()) return;
  Dialog::OnOk();
  GetManager()->RemoveDialogFromList(this);
}

FrameTask CouponRedeemedSuccessfullyDialog::coAnimateOut() {
  TimeManager::PauseGameTime(false);
  // Without a positive amount nothing flies. This also keeps FlyOff from reading `gift` while it
  // is still null, since `amount` starts at 0.
  if (amount > 0) FlyOff();
  // The base class's closing animation waits for this, so the text that the flight leaves from
  // stays in place meanwhile.
  co_await RealSeconds(FLYING_SECONDS);
  co_await Dialog::coAnimateOut();
}

void CouponRedeemedSuccessfullyDialog::FlyOff() {
  const Ref<RichText> text = bodyTransform->Find<RichText>(gift->text);
  const Callback<> rollDown(
      *this, [text] { text->Object()->Get<RollUpDownRichTextField>()->SetRollUpTarget(0, false); });
  FlyFromIcon(text, gift->icon, gift->meter, std::move(claim), rollDown);
}

void CouponRedeemedSuccessfullyDialog::OnDestroy() {
  claim.Settle();
  Dialog::OnDestroy();
}

}  // namespace Velmora
