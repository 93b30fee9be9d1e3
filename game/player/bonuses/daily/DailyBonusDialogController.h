#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tasks/CountedLock.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/NamedEnum.h"
#include "game/fx/celebrations/flights/MeterClaim.h"
#include "game/player/DailyBonusState.h"

namespace Velmora {

class BaseButton;
class DailyBonusSummary;
class ProgressBarController;
class RichText;

/// Leads through one day's bonus: the streak, the quest, the pick of a box, the offer of an upgrade, the sum.
/// It lies under all dialogs and is none of them; its animator shows the pages. It can be sent away at any
/// moment: a pick that isn't paid stays due, and what is paid reaches the meters.
class DailyBonusDialogController : public Component {
 public:
  static void Describe(ClassTable& table);

  float BOX_OPEN_DELAY = 0.75f, BOX_OPEN_REVEAL_GIFT = 0.75f;

  Ref<RichText> initChipPotentialText, initStreakText, initStreakLevelText;
  Ref<RichText> questNumberOfHandsText, questMinBetText, questNumberOfHandsCompletedText;
  Ref<ProgressBarController> questProgress;
  /// Each has the animator "Box/Transform/GiftBox", "Picked", "Reward/PrizeText", and in "Reward" a sprite
  /// named by each prize level.
  std::vector<Ref<BaseButton>> pickPrizeButtons;
  Ref<RichText> adsUpgradeBasePrizeText, adsUpgradeUpgradedPrizeText;
  Ref<DailyBonusSummary> summary;
  Ref<BaseButton> sumaryCollectButton;

  // For its buttons.
  void CheckOutPrize();
  void HeedWarning();
  void IgnoreWarning();
  void WatchAds();
  void IgnoreAds();
  void PrizeNext();
  void SummaryCollect();
  void Close();
  /// For its animation.
  void OnOutro() { Destroy(Object()); }

  void Awake() override;
  void Start() override;

  NAMED_MEMBER_ENUM(DailyBonusDialogStage, Init, Quest, Pick, Prize, AdsUpgrade, Sumary, Gone);

 private:
  void FillFirstPages();
  void TransitionToNextDialog(DailyBonusDialogStage next);
  void Outro();

  void OfferBoxes();
  void PickPrize(Ref<BaseButton> box);
  FrameTask coPickPrize(Ref<BaseButton> picked);
  FrameTask coOpenBox(Ref<SceneObject> box, OtherDailyBonusPrize prize);
  FrameTask coAdsUpgradeOffer();

  void Finish(bool withUpgrade);
  void SummarizePrize();

  /// The day that it shows; the client goes on to the next when this one is paid.
  std::shared_ptr<DailyBonusState> state;
  DailyBonusDialogStage stage = DailyBonusDialogStage::Init;
  /// He has asked for the next video before it was offered.
  bool watchesNext = false;
  CountedLock showing, cover;
  MeterClaim chipClaim, lpClaim;
};

}  // namespace Velmora
