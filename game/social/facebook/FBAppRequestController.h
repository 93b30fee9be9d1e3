#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/device/FacebookSdk.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"
#include "engine/value/DateTime.h"
#include "engine/value/NamedEnum.h"

namespace Velmora {

class ModelTable;
struct GiftingDataInfo;

NAMED_ENUM(FBAppRequestPlatform, Web, Mobile, Unknown);
NAMED_ENUM(FBAppRequestType, Gift, Help, Unknown);

/// What the game puts into a request.
struct FBRequestData {
  FBAppRequestPlatform platformType = FBAppRequestPlatform::Unknown;
  FBAppRequestType requestType = FBAppRequestType::Unknown;
  std::string dataJson;
  void Describe(ModelTable& table);
};

/// A message or gift from one Facebook user to another.
struct FBAppRequest {
  std::string requestId, message, fromName, toName;
  std::int64_t fromId = 0, toId = 0;
  DateTime requestDateTime;
  FBRequestData requestData;

  /// A text that can't be read changes nothing.
  void UpdateRequestDataObject(std::string_view json);
};

/// Gifts between friends, which travel as Facebook's app requests. The game doesn't use it yet.
class FBAppRequestController : public Owner {
 public:
  static constexpr int FRIEND_GIFT_QUANTITY = 5, DAYS_TO_EXPIRE_REQUEST = 30;

  /// The oldest first, and one of each friend.
  std::vector<FBAppRequest> giftRequests;

  /// Adds those that wait at Facebook, and has it delete the gifts that aren't kept.
  FrameTask RetrieveFBAppRequests();
  void SortRequestsByTimeStamp();
  /// Keeps the first, and so many more; any number when that is negative. Answers how many it resolves.
  std::size_t PruneGiftRequests(int finalCount);
  /// They leave the list when Facebook has answered.
  FrameTask ResolveRequests(std::vector<FBAppRequest> requests);
  /// Answers whether Facebook was asked.
  static Task<bool> DeleteUserFacebookRequests(std::vector<std::string> ids);
  void ClearData() { giftRequests.clear(); }
  void SendGiftEventCallback(const GiftingDataInfo& gift, std::int64_t friendId);
  static void PostUserFacebookRequests(const FacebookSdk::AppRequest& request, FacebookSdk::Done done);
};

}  // namespace Velmora
