#pragma once
#include <memory>
#include <vector>

#include "engine/tasks/CountedLock.h"
#include "engine/value/Decimal.h"
#include "game/ads/BlackjackAdExperience.h"
#include "game/ads/MediationAdInterface.h"
#include "game/framework/Manager.h"

namespace Velmora {

/// Decides whether an ad comes at a trigger location, and leads through it: the offer of a video, the ad, its
/// reward. However that ends, whoever waits for the location goes on, and nothing is paid twice.
class BlackjackAdManager : public Manager {
 public:
  static void Describe(ClassTable& table) { Manager::Describe(table); }
  static Ref<BlackjackAdManager> GetInstance() { return Manager::GetInstance<BlackjackAdManager>(); }
  void Awake() override;

  /// One visit. It goes on by itself, whether one waits or not.
  TaskHandle TriggerLocationForAds(std::string location);

  // These two count no visit. Their answers may have changed with `AdStateChanged`.
  bool IsAdTriggerLocationAvailable(const std::string& location) const;
  bool IsAdTriggerLocationPrimedToTriggerNextVisit(const std::string& location) const;
  Event<> AdStateChanged;
  /// No ad, and nothing that follows one, is under way.
  bool IsAdInterfaceReady() const { return !cycle.IsLocked(); }

  /// By the server's clock; negative when the video bonus is due.
  double SecondsToUntilNextRewardedVideoAdBonus() const;
  // What the offer of a video there promises.
  Decimal GetRewardChipValueForAdLocation(const std::string& location) const;
  Decimal GetRewardLoyaltyValueForAdLocation(const std::string& location) const;

  using Experience = std::shared_ptr<BlackjackAdExperience>;
  const std::vector<Experience>& GetExperiences(AdType type) const { return kinds[int(type)].all; }
  /// The first of its kind that is for this player; none when none is.
  Experience GetCurrentExperience(AdType type) const { return kinds[int(type)].current; }
  /// The current one that serves it, an interstitial before a video; none when none does.
  Experience GetAdExperienceForLocation(const std::string& location, bool reevaluate);
  /// The area "VideoAd", in place of all that it had.
  void processConfigData(const Json& area);

  // For testers: the current experience shows at its next visit, or forgets what it has shown.
  void CHEAT_ForceInterstitial() { Force(AdType::Interstitial); }
  void CHEAT_ResetInterstitials() { Reset(AdType::Interstitial); }
  void CHEAT_ForceRewarded() { Force(AdType::RewardedVideo); }
  void CHEAT_ResetRewarded() { Reset(AdType::RewardedVideo); }

 private:
  struct Visit;

  void resetConfigData();
  void reevaluateCurrentAdExperiences();
  void Force(AdType type);
  void Reset(AdType type);

  /// Without an experience when none serves the location.
  Visit VisitTo(const std::string& location) const;
  /// Logs why not.
  bool IsAvailable(const Visit& visit) const;
  bool isDefaultRewardedVideoAdFaucetAvailable() const;
  void SetDefaultRewardedVideoAdBonusDate(DateTime date);
  FrameTask coTellWhenDue();
  void ListenToInterface();
  void handleAdSeenError(AdType type, const std::string& reason) const;

  FrameTask coVisit(std::string location);
  FrameTask coShowAd(Visit visit);
  Task<bool> coOfferVideoBonus(Visit visit);
  static Task<bool> coOfferUpgrade();
  FrameTask coReward(Visit visit);
  FrameTask UseDefaultRewardedVideoFaucet(Visit visit);
  static FrameTask coTellOfEarlyClose(Visit visit);

  Ref<MediationAdInterface> AdInterface;
  /// By `AdType`.
  struct {
    std::vector<Experience> all;
    Experience current;
  } kinds[2];
  /// From an ad's start until a moment after all that follows it.
  LockCount cycle;
  std::string activeAdLocation;

  bool defaultRewardedVideoFaucetAvailable = false;
  DateTime nextDefaultRewardedVideoAvailableDate;
  TaskHandle awaitingFaucet;
};

}  // namespace Velmora
