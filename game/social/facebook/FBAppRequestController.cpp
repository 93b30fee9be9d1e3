/*
 * Collects the gifts that friends have sent through Facebook app requests, and sends gifts to
 * friends. `RetrieveFBAppRequests` reads the requests, keeps the gifts in `giftRequests`, sorts
 * them by day and prunes them; what is pruned is deleted at Facebook by a task of its own. A gift
 * that is sent travels as JSON inside an `FBRequestData`, the same form that `ReadRequest`
 * unpacks. Deleting and sending need a Facebook log-in, and without one they log an error and send
 * nothing.
 */
#include "game/social/facebook/FBAppRequestController.h"

#include <fmt/format.h>

#include "engine/value/json/ModelTable.h"
#include "game/framework/KQLog.h"
#include "game/localization/Language.h"
#include "game/net/models/Store.h"
#include "game/social/facebook/FacebookManager.h"
#include "game/social/facebook/Graph.h"

namespace Velmora {
namespace {

constexpr std::string_view BAD_ID =
    "[FBAppRequestManager] - Error parsing response data in RetrieveFBAppRequests(): ";
constexpr std::string_view BAD_TIME = "Caught exception while parsing timestamp, exception message is: ";
constexpr std::string_view BAD_DATA =
    "Caught exception while trying to create RequestData object, error message is: ";

// Each field is read under its own guard, so a bad one costs only itself: it is logged and takes
// the fallback, and the rest of the request survives.
template <class T>
T ReadOrDefault(const Json& json, std::string_view complaint, T fallback = {}) {
  try {
    return As<T>(json, fallback);
  } catch (const JsonError& error) {
    KQLog::LogError(std::string(complaint) + error.what());
    return fallback;
  }
}

// `data` is JSON written as text inside the JSON, so it has to be parsed a second time.
FBAppRequest ReadRequest(const Json& json) {
  return {.requestId = std::string(json["id"].Text()),
          .message = std::string(json["message"].Text()),
          .fromName = std::string(json["from"]["name"].Text()),
          .toName = std::string(json["to"]["name"].Text()),
          .fromId = ReadOrDefault<std::int64_t>(json["from"]["id"], BAD_ID),
          .toId = ReadOrDefault<std::int64_t>(json["to"]["id"], BAD_ID),
          .requestDateTime = ReadOrDefault<DateTime>(json["created_time"], BAD_TIME),
          .requestData = ReadOrDefault<FBRequestData>(Json::ParseOrNone(json["data"].Text()), BAD_DATA)};
}

// The time of day is dropped, so requests of the same day compare as equal.
std::int64_t DayOf(const FBAppRequest& request) { return request.requestDateTime.Date().Ticks(); }

}  // namespace

void FBRequestData::Describe(ModelTable& table) { MODEL_FIELDS(table, platformType, requestType, dataJson); }

void FBAppRequest::UpdateRequestDataObject(std::string_view json) {
  if (json.empty())
    return KQLog::LogError("FBRequestData json string is null or empty, can't update object!");
  // The present data is the fallback, so JSON that can't be read as request data leaves it
  // unchanged.
  requestData = ReadOrDefault(Json::ParseOrNone(json), BAD_DATA, requestData);
}

FrameTask FBAppRequestController::RetrieveFBAppRequests() {
  const auto answer = co_await AskGraph({.path = "me/apprequests"});
  if (!*answer) {
    KQLog::LogError(
        fmt::format("[FBAppRequestManager] - Error in RetrieveFBAppRequests: error[{}]", answer->error));
    co_return;
  }
  if (!answer->json["data"].HasValue())
    co_return KQLog::LogError("[FBAppRequestManager] - List<object> of requestNodes came out null");
  int bad = 0;
  for (const Json& entry : answer->json["data"].Items()) {
    FBAppRequest request = ReadRequest(entry);
    // Unknown types are counted for the log only. Just the gifts are kept; other requests are
    // passed over and not deleted at Facebook.
    bad += request.requestData.requestType == FBAppRequestType::Unknown;
    if (request.requestData.requestType == FBAppRequestType::Gift) giftRequests.push_back(std::move(request));
  }
  SortRequestsByTimeStamp();
  // The two are initialized from left to right, so `before` is the size before pruning.
  const std::size_t before = giftRequests.size(), pruned = PruneGiftRequests(FRIEND_GIFT_QUANTITY);
  if (bad)
    KQLog::Log(fmt::format("[FBAppRequestManager] -RetrieveFBAppRequests - {} Bad requests found", bad));
  KQLog::Log(
      fmt::format("[FBAppRequestManager] -RetrieveFBAppRequests finished - gift Requests Pruned: {} of {}",
                  pruned, before));
}

void FBAppRequestController::SortRequestsByTimeStamp() {
  // Takes the list out and builds it again, which keeps it sorted at each step, as the binary
  // search needs. `upper_bound` puts a gift behind those of its own day, so equal days keep their
  // order: days 5, 3, 5 become 3, 5, 5, with the first 5 still in front.
  for (FBAppRequest& gift : std::exchange(giftRequests, {})) {
    const auto place = std::ranges::upper_bound(giftRequests, DayOf(gift), {}, DayOf);
    giftRequests.insert(place, std::move(gift));
  }
}

std::size_t FBAppRequestController::PruneGiftRequests(int finalCount) {
  const DateTime oldest = UtcNow() - TimeSpan::FromDays(DAYS_TO_EXPIRE_REQUEST);
  std::vector<FBAppRequest> pruned;
  for (FBAppRequest& gift : std::exchange(giftRequests, {})) {
    // A gift must be younger than the limit and the first kept from its sender; a negative
    // `finalCount` means no cap. The list runs from the oldest day on, so the earlier gift wins:
    // from senders 7, 8, 7 the third is pruned. `giftRequests` is being refilled in this loop, so
    // the checks see only what has been kept so far.
    const bool stays = gift.requestDateTime > oldest &&
                       (finalCount < 0 || std::ssize(giftRequests) <= finalCount) &&
                       !std::ranges::count(giftRequests, gift.fromId, &FBAppRequest::fromId);
    (stays ? giftRequests : pruned).push_back(std::move(gift));
  }
  // The task takes its list by value, because it may still be running when `pruned` is gone. The
  // count returned doesn't wait for the deletion.
  StartTask(ResolveRequests(pruned));
  return pruned.size();
}

FrameTask FBAppRequestController::ResolveRequests(std::vector<FBAppRequest> requests) {
  std::vector<std::string> ids;
  for (const FBAppRequest& request : requests) ids.push_back(request.requestId);
  // This is false for an empty list too, so a pruning that removed nothing ends here without a
  // request.
  if (!co_await DeleteUserFacebookRequests(ids)) co_return;
  KQLog::Log(fmt::format("[FBAppRequestManager]- ResolveRequests() - number of requests:{}", ids.size()));
  // Matched by id and not by position, as the list may have changed while the deletion was
  // awaited.
  std::erase_if(giftRequests,
                [&](const FBAppRequest& gift) { return std::ranges::count(ids, gift.requestId); });
}

Task<bool> FBAppRequestController::DeleteUserFacebookRequests(std::vector<std::string> ids) {
  if (ids.empty()) co_return false;
  if (!FacebookManager::GetInstance()->IsLoggedIn()) {
    KQLog::LogError(
        "DeleteUserFacebookRequests: Attempt to user Facebook requests when not logged in to Facebook.");
    co_return false;
  }
  // One batch carries all the deletions in a single request. True means that it has been sent; its
  // answer isn't looked at.
  const std::string batch = GraphBatch("DELETE", ids);
  KQLog::Log("DeleteUserFacebookRequests: batchString=" + batch);
  co_await AskGraph({.method = "POST", .path = "me", .form = {{"batch", batch}}});
  co_return true;
}

void FBAppRequestController::SendGiftEventCallback(const GiftingDataInfo& gift, std::int64_t friendId) {
  // JSON is nested here: the gift becomes the text `dataJson`, and the object around it becomes
  // the text `data` of the request.
  const FBRequestData data{FBAppRequestPlatform::Mobile, FBAppRequestType::Gift, ToJson(gift).Write()};
  // If the current user isn't known, the guest's name stands in the message.
  const std::string sender =
      FacebookManager::GetInstance()->CurrentUser().value_or(FacebookUserInfo::Guest()).name;
  PostUserFacebookRequests({.title = Localized("SOCIAL_GIFT_TITLE"),
                            .message = Localized("SOCIAL_GIFT_MESSAGE", sender, gift.creditsValue.ToInt64()),
                            .data = ToJson(data).Write(),
                            .to = {std::to_string(friendId)}},
                           [](const FacebookSdk::Result& result) {
                             result.error.empty() ? KQLog::Log("Received successfull send gift callback")
                                                  : KQLog::LogError(result.error);
                           });
}

// `done` is called by the SDK only; when nobody is logged in it is dropped without a call, so a
// caller can't count on it.
void FBAppRequestController::PostUserFacebookRequests(const FacebookSdk::AppRequest& request,
                                                      FacebookSdk::Done done) {
  if (FacebookManager::GetInstance()->IsLoggedIn())
    return The<FacebookSdk>().SendAppRequest(request, std::move(done));
  KQLog::LogError(
      "[SocialManager:PostUserFacebookRequests] - tried to post user Facebook requests when not logged in.");
}

}  // namespace Velmora
