/*
 * Shows how far a challenge and its goals have come, and sends its awards to their meters. The
 * star banner and the progress widget are plain views: they set up their children from the values
 * they are given and keep no record of the challenge. Collecting works on the player's balances
 * and the main view's meters instead. There each claim is made with the main view first, and the
 * effect that flies to the meter carries it.
 */
#include "game/challenges/dialog/ChallengeWidgets.h"

#include "engine/draw/sprites/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ClassTable.h"
#include "engine/text/RichText.h"
#include "engine/world/World.h"
#include "game/audio/SoundManager.h"
#include "game/challenges/ChallengeGoals.h"
#include "game/framework/KQLog.h"
#include "game/fx/celebrations/EffectsManager.h"
#include "game/fx/motion/PulseScale.h"
#include "game/player/BlackjackPlayerProgressManager.h"
#include "game/ui/ProgressBarController.h"
#include "game/ui/text/RollUpRichTextField.h"
#include "game/views/MainView.h"
#include "game/views/ViewManager.h"

namespace Velmora {
namespace {

/// After a restart the meter has shown the award from the beginning, and must not count it again.
std::int64_t UnshownOf(int award, Decimal balance, Ref<RollUpRichTextField> meter) {
  // Without a meter there is nothing left to count up.
  if (!meter) return 0;
  // With an award of 500 and a balance of 1500, a meter heading for 1000 still has 500 to show,
  // and one heading for 1500 has none. A larger gap is cut to the award, as the rest came from
  // elsewhere. A negative award counts as 0, since clamp needs its upper bound not to lie below
  // the lower.
  return std::clamp<std::int64_t>((balance - meter->GetRollupTarget()).ToInt64(), 0, std::max(award, 0));
}

}  // namespace

void ChallengeStarController::Describe(ClassTable& table) {
  Component::Describe(table);
  table.Fields<&ChallengeStarController::stars>();
}

void ChallengeStarController::SetStarNumber(const Challenge& challenge, bool justCollected) {
  const int earned = challenge.completedStars;
  for (int i = 0; i < std::ssize(stars); ++i) {
    const Ref<SceneObject> star = stars[i];
    // With one star earned, the second is the one worked on: it is filled as far as it has come,
    // and pulses. If that first star was just collected, it gets the effects instead and the
    // second stays empty. When all are earned, no star is worked on.
    const bool isWorkedOn = !justCollected && i == earned, isNew = justCollected && i == earned - 1;
    FillFromBottom(star->Find<Sprite>("Fill"), i < earned ? 1 : isWorkedOn ? ProgressOf(challenge) : 0);
    star->Find("Glitter")->SetActive(i < earned);
    star->Find("Pinwheels")->SetActive(isWorkedOn || isNew);
    star->Find("Collection")->SetActive(isNew);
    if (!isWorkedOn) continue;
    // An existing pulse is used again, so repeated calls don't pile up several on one star.
    const Ref<PulseScale> pulse = star->GetOrAdd<PulseScale>();
    pulse->pulseSpeed = 1;
    pulse->SetContinuous(true);
    pulse->Pulse();
  }
}

void ChallengeProgressController::Describe(ClassTable& table) {
  using Widget = ChallengeProgressController;
  Component::Describe(table);
  table.Fields<&Widget::percentageMesh, &Widget::progressBar, &Widget::completeCheck,
               &Widget::completeCheckFX, &Widget::showCheckMarkAt100>();
}

void ChallengeProgressController::SetProgressPercentage(Decimal percentage) {
  // Rounding down keeps 0.999 at 99, so the check mark waits for the whole goal. Values outside 0
  // to 1 count as the nearer end.
  const int percent = (std::clamp(percentage, Decimal(0), Decimal(1)) * 100).Floor().ToInt();
  percentageMesh->text = std::to_string(percent) + "%";
  progressBar->SetProgressMeter(float(percent) / 100);
  const bool isChecked = percent == 100 && showCheckMarkAt100;
  percentageMesh->Object()->SetActive(!isChecked);
  progressBar->Object()->SetActive(!isChecked);
  completeCheck->SetActive(isChecked);
}

// The mark must already be active. It stays at size 0 for half a second, then springs to double
// size and settles, 1.1 seconds in all and in real time.
FrameTask ChallengeProgressController::AnimateCheckMark() {
  completeCheck->SetLocalScale(0);
  co_await RealSeconds(0.5f);
  completeCheckFX->SetActive(true);
  co_await ScaleTo(completeCheck, 2, 0.4f, Ease::CubicOut).OnRealTime();
  co_await ScaleTo(completeCheck, 1, 0.2f, Ease::Linear).OnRealTime();
}

void CollectAwards(const Challenge& challenge, const AwardIcons& from) {
  const Ref<PlayerProgressManager> player = PlayerProgressManager::GetInstance();
  const Ref<MainView> view = ViewManager::GetInstance()->GetMainView();
  const Ref<EffectsManager> effects = EffectsManager::GetInstance();
  if (challenge.chipAward != 0 && from.chips) {
    // The claim covers only what the meter has yet to show, which can be less than the award or
    // even 0.
    const int claim =
        view->AddChipClaim(UnshownOf(challenge.chipAward, player->CreditsBalance(), view->chipsRollUp));
    effects->SpawnChipDoobersWithClaim(from.chips->WorldPosition(), claim);
  }
  if (challenge.loyaltyAward != 0 && from.loyalty) {
    const int claim = view->AddLoyaltyClaim(
        UnshownOf(challenge.loyaltyAward, player->LoyaltyBalance(), view->loyaltyRollUp));
    effects->CreateLoyaltyChipsWithClaim(from.loyalty->WorldPosition(), claim);
  }
  if (challenge.xpAward != 0 && from.experience) {
    KQLog::LogWithFilter(KQLog::LogFilter::PLAYER, "challengeAward: " + std::to_string(challenge.xpAward));
    // Experience is handed to the player here, so its claim is the whole award, without a
    // comparison with the meter. Without an icon for it this step is left out too.
    player->CollectExperience();
    effects->CreateXpIcons(from.experience->WorldPosition(), view->AddXpClaim(challenge.xpAward));
  }
  // The sound plays even when no award flies.
  PlayMainSound(SoundList::SFX_challenge_window_close_chipsrise, 0.5f);
}

}  // namespace Velmora
