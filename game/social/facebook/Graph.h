#pragma once
#include <string>
#include <vector>

#include "engine/device/FacebookSdk.h"
#include "engine/tasks/FrameTask.h"
#include "engine/value/json/Json.h"

namespace Velmora {

/// Tests as true when Facebook has told what it was asked.
struct GraphAnswer {
  Json json;
  std::string error = "No answer";
  explicit operator bool() const { return error.empty(); }
};

/// Asks Facebook with the player's token. Answers hold names and addresses, so the log only tells the
/// outcome.
Task<std::shared_ptr<GraphAnswer>> AskGraph(FacebookSdk::GraphRequest request);

/// One request for each id, as the form field "batch".
std::string GraphBatch(const std::string& method, const std::vector<std::string>& ids,
                       const std::vector<std::string>& fields = {});

}  // namespace Velmora
