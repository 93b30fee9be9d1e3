#pragma once
#include <memory>
#include <vector>

#include "engine/tasks/CountedLock.h"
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

  /// The first of its kind that is for this player; none when none is.
  using Experience = std::shared_ptr<BlackjackAdExperience>;
  Experience GetCurrentExperience(AdType type) const { return kinds[int(type)].current; }

 private:
  struct Visit;

  void ReadConfiguration();
  void ReevaluateCurrentAdExperiences();
  Experience GetAdExperienceForLocation(std::string_view location) const;
  /// Why no ad can come there now; empty when one can.
  std::string_view ObstacleAt(const std::string& location) const;
  void SetDefaultRewardedVideoAdBonusDate(DateTime date);
  FrameTask coTellWhenDue(DateTime date);

  FrameTask coVisit(std::string location);
  FrameTask coShowAd(Visit visit);
  static Task<bool> coOfferVideoBonus(Visit visit);
  static Task<bool> coOfferUpgrade();
  FrameTask coReward(Visit visit);
  static FrameTask coTellOfEarlyClose(Visit visit);

  Ref<MediationAdInterface> AdInterface;
  /// By `AdType`.
  struct {
    std::vector<Experience> all;
    Experience current;
  } kinds[2];
  /// From an ad's start until a moment after all that follows it.
  LockCount cycle;

  bool defaultRewardedVideoFaucetAvailable = false;
  DateTime nextDefaultRewardedVideoAvailableDate;
  TaskHandle awaitingFaucet;
};

}  // namespace Velmora
