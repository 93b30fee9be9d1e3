/*
 * Covers two helpers of the network layer that need no world: RequestBuilder, which turns one
 * request into the forms that different transports accept, and JsonPathQueryable, which finds a
 * value in an answer by a path.
 */
#include <gtest/gtest.h>

#include "game/net/requests/JsonPathQueryable.h"
#include "game/net/requests/Transaction.h"

namespace Velmora {
namespace {

TEST(RequestBuilderTest, WhatIsIdempotentTravelsAsAPostThatNamesItsMethod) {
  using enum HttpMethod;
  for (const HttpMethod method : {Delete, Get, Put, Post}) {
    const RequestBuilder request{method, "area", RequestBuilder::NoCacheJsonTypeHeaders};
    const RequestBuilder sent = request.ToEngineCompliant();
    EXPECT_EQ(sent.method, Post);
    // The body is a single space, never empty, even for a Get.
    EXPECT_EQ(sent.postData, " ");
    EXPECT_EQ(sent.headers.Has("X-HTTP-Method-Override"), IsIdempotent(method));
    EXPECT_TRUE(sent.headers.Has("Cache-Control") && sent.headers.Has("Accept-Type"));
    // With false a Get stays a Get, while the other methods still become a Post.
    EXPECT_EQ(request.ToOverloadedPost(false).method, method == Get ? Get : Post);
    EXPECT_EQ(request.ToUniWebCompliant().postData, method == Post ? " " : "");
  }
}

// A number in brackets is a position, one after a dot is a key: "Hands[1].1[0]" takes the second
// hand, its key "1", then the first entry, 5. The leading "$." may be left out. A path that leads
// nowhere gives 0 instead of throwing.
TEST(JsonPathQueryableTest, APathLeadsThroughKeysAndPositions) {
  const JsonPathQueryable answer{Json::Parse(R"({"Hands": [{"Id": 4}, {"Id": 9, "1": [5]}]})")};
  const std::pair<const char*, int> cases[] = {{"$.Hands[1].Id", 9}, {"Hands[0].Id", 4}, {"Hands[1].1[0]", 5},
                                               {"Hands[2].Id", 0},   {"Hands[x].Id", 0}, {"Seats", 0}};
  for (const auto& [path, expected] : cases) EXPECT_EQ(answer.Query<int>(path), expected) << path;
  EXPECT_EQ(answer.Query("Hands[1]")->Query<int>("Id"), 9);
}

}  // namespace
}  // namespace Velmora
