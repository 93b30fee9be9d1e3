#pragma once
#include "game/dialogs/DialogManager.h"
#include "game/rewards/RewardCatalogue.h"

namespace Velmora {

class ScrollableTextfield;
class Sprite;

/// Base of the two dialogs that show one reward: its name, place and picture beside a scrolling text.
class RewardDialog : public Dialog {
 public:
  static void Describe(ClassTable& table);

  Ref<RichText> locationText;
  Ref<Sprite> rewardImagePlane;

 protected:
  template <class Reward>
  void ShowHeader(const Reward& reward) {
    ShowHeader(reward.nameShort,
               GetDisplayLocation(reward.outletName, reward.propertyName, reward.locationName,
                                  CategoryIntToEnum(reward.typeId)),
               reward.imageThumbUrl);
  }
  /// For the log.
  virtual std::string_view Subject() const { return "reward"; }
  /// The code to show, and the day until which it holds.
  static void AddVoucher(Ref<ScrollableTextfield> column, const PurchasedReward& reward, bool withExpiry);

 private:
  void ShowHeader(const std::string& name, const std::string& location, const std::string& imageUrl);
  FrameTask coLoadRewardImage(std::string url);
};

}  // namespace Velmora
