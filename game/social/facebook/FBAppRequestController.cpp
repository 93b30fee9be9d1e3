#include "game/social/facebook/FBAppRequestController.h"

#include <fmt/format.h>

#include "engine/value/json/ModelTable.h"
#include "game/framework/KQLog.h"
#include "game/net/models/Store.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/social/facebook/Graph.h"

namespace Velmora {
namespace {

/// What can't be read is logged.
template <class T>
T ReadOrDefault(const Json& json, T fallback = {}) {
  try {
    return As<T>(json, fallback);
  } catch (const JsonError& error) {
    KQLog::LogError(std::string("[FBAppRequestManager] - A request can't be read: ") + error.what());
    return fallback;
  }
}

FBAppRequest ReadRequest(const Json& json) {
  return {.requestId = std::string(json["id"].Text()),
          .message = std::string(json["message"].Text()),
          .fromName = std::string(json["from"]["name"].Text()),
          .toName = std::string(json["to"]["name"].Text()),
          .fromId = ReadOrDefault<std::int64_t>(json["from"]["id"]),
          .toId = ReadOrDefault<std::int64_t>(json["to"]["id"]),
          .requestDateTime = ReadOrDefault<DateTime>(json["created_time"]),
          .requestData = ReadOrDefault<FBRequestData>(Json::ParseOrNone(json["data"].Text()))};
}

std::int64_t DayOf(const FBAppRequest& request) { return request.requestDateTime.Date().Ticks(); }

}  // namespace

void FBRequestData::Describe(ModelTable& table) { MODEL_FIELDS(table, platformType, requestType, dataJson); }

void FBAppRequest::UpdateRequestDataObject(std::string_view json) {
  if (json.empty())
    return KQLog::LogError("FBRequestData json string is null or empty, can't update object!");
  requestData = ReadOrDefault(Json::ParseOrNone(json), requestData);
}

FrameTask FBAppRequestController::RetrieveFBAppRequests() {
  const auto answer = co_await AskGraph({.path = "me/apprequests"});
  if (!*answer) {
    KQLog::LogError(
        fmt::format("[FBAppRequestManager] - Error in RetrieveFBAppRequests: error[{}]", answer->error));
    co_return;
  }
  for (const Json& entry : answer->json["data"].Items()) {
    FBAppRequest request = ReadRequest(entry);
    if (request.requestData.requestType != FBAppRequestType::Gift) continue;
    const auto place = std::ranges::upper_bound(giftRequests, DayOf(request), {}, DayOf);
    giftRequests.insert(place, std::move(request));
  }
  co_await ResolveRequests(PruneGiftRequests());
}

std::vector<FBAppRequest> FBAppRequestController::PruneGiftRequests() {
  const DateTime oldest = UtcNow() - TimeSpan::FromDays(DAYS_TO_EXPIRE_REQUEST);
  std::vector<FBAppRequest> pruned;
  for (FBAppRequest& gift : std::exchange(giftRequests, {})) {
    const bool stays = gift.requestDateTime > oldest && giftRequests.size() <= FRIEND_GIFT_QUANTITY &&
                       !std::ranges::count(giftRequests, gift.fromId, &FBAppRequest::fromId);
    (stays ? giftRequests : pruned).push_back(std::move(gift));
  }
  return pruned;
}

FrameTask FBAppRequestController::ResolveRequests(std::vector<FBAppRequest> requests) {
  if (requests.empty()) co_return;
  if (!FacebookManager::GetInstance()->IsLoggedIn()) {
    KQLog::LogError(
        "DeleteUserFacebookRequests: Attempt to user Facebook requests when not logged in to Facebook.");
    co_return;
  }
  std::vector<std::string> ids;
  for (const FBAppRequest& request : requests) ids.push_back(request.requestId);
  co_await AskGraph({.method = "POST", .path = "me", .form = {{"batch", GraphBatch("DELETE", ids)}}});
  std::erase_if(giftRequests,
                [&](const FBAppRequest& gift) { return std::ranges::count(ids, gift.requestId); });
}

void FBAppRequestController::SendGift(const GiftingDataInfo& gift, std::int64_t friendId) {
  const FBRequestData data{FBAppRequestPlatform::Mobile, FBAppRequestType::Gift, ToJson(gift).Write()};
  const std::string sender =
      FacebookManager::GetInstance()->CurrentUser().value_or(FacebookUserInfo::Guest()).name;
  PostUserFacebookRequests(
      {.title = "You were just gifted!",
       .message = fmt::format("{} sent you a gift of {}!", sender, gift.creditsValue.ToInt64()),
       .data = ToJson(data).Write(),
       .to = {std::to_string(friendId)}},
      [](const FacebookSdk::Result& result) {
        if (!result.error.empty()) KQLog::LogError("The gift was not sent: " + result.error);
      });
}

void FBAppRequestController::PostUserFacebookRequests(const FacebookSdk::AppRequest& request,
                                                      FacebookSdk::Done done) {
  if (FacebookManager::GetInstance()->IsLoggedIn())
    return The<FacebookSdk>().SendAppRequest(request, std::move(done));
  done({.error = "tried to post user Facebook requests when not logged in."});
}

}  // namespace Velmora
