/*
 * Checks in which order a priority queue of strings hands out, finds and removes its items. The
 * tests share a fixture with an empty queue and a helper that drains it into one string, so that a
 * whole order is compared at once. Draining leaves the queue empty, which is why it comes last in
 * a test.
 */
#include <gtest/gtest.h>
#include <string>

#include "game/choreography/PriorityQueue.h"

namespace Velmora {
namespace {

struct PriorityQueueTest : testing::Test {
  PriorityQueue<std::string> queue;

  std::string Rest() {
    std::string all;
    while (!queue.Empty()) all += queue.Dequeue();
    return all;
  }
};

TEST_F(PriorityQueueTest, HandsOutTheOldestOfTheHighestPriority) {
  EXPECT_EQ(queue.Dequeue(), "");
  queue.Enqueue("a");
  queue.Enqueue("b", 5);
  queue.Enqueue("c", 5);
  queue.PushAtPriority(5, "d");
  queue.PushAtPriority(3, "e");
  EXPECT_EQ(queue.Count(), 5);
  // "d" came after "b" and "c" at priority 5 but leaves before them: PushAtPriority puts an item
  // at the head of its priority, Enqueue at the end.
  EXPECT_EQ(Rest(), "dbcea");
}

TEST_F(PriorityQueueTest, KeepsWhatIsNotAboveAPriority) {
  queue.Enqueue("a", 5);
  EXPECT_FALSE(queue.ItemsExistWithHigherPriority(5));
  EXPECT_EQ(queue.DequeueIfAbovePriority(5), "");
  EXPECT_TRUE(queue.ItemsExistWithHigherPriority(4));
  EXPECT_EQ(queue.DequeueIfAbovePriority(4), "a");
  EXPECT_FALSE(queue.ItemsExistWithHigherPriority(-1));
}

TEST_F(PriorityQueueTest, RemovesByPriorityValueAndCondition) {
  for (const auto& [value, priority] : {std::pair("a", 2), {"b", 7}, {"c", 7}, {"a", 7}, {"d", 9}, {"e", 9}})
    queue.Enqueue(value, priority);
  EXPECT_TRUE(queue.Remove("a")) << "The one at the lower priority";
  EXPECT_FALSE(queue.Remove("x"));
  EXPECT_EQ(queue.GetItem(0), "b");
  // One match is at 7 and one at 9, so the condition is tried across priorities. "b" and the
  // second "a" then remain at 7, which gives the 2 below.
  EXPECT_EQ(queue.RemoveIf([](const std::string& value) { return value == "d" || value == "c"; }), 2);
  EXPECT_EQ(queue.DequeueWithPriority(7), 2);
  EXPECT_EQ(queue.DequeueWithPriority(7), 0);
  EXPECT_EQ(Rest(), "e");
}

TEST_F(PriorityQueueTest, ShowsWhatItHoldsFromTheLowestPriorityOn) {
  EXPECT_EQ(queue.GetItem(0, false), "");
  queue.Enqueue("c", 7);
  queue.Enqueue("a", 2);
  queue.Enqueue("d", 7);
  // The queue holds "a" at 2, then "c" and "d" at 7. A strict lookup gives the empty string
  // outside the range, a nearest one moves to the closest end: position 3 becomes "d".
  const struct {
    int position;
    const char *strict, *nearest, *strictAt7, *nearestAt7;
  } cases[] = {{-1, "", "a", "", "c"},
               {0, "a", "a", "c", "c"},
               {1, "c", "c", "d", "d"},
               {2, "d", "d", "", "d"},
               {3, "", "d", "", "d"}};
  for (const auto& [position, strict, nearest, strictAt7, nearestAt7] : cases) {
    EXPECT_EQ(queue.GetItem(position), strict) << position;
    EXPECT_EQ(queue.GetItem(position, false), nearest) << position;
    EXPECT_EQ(queue.GetItemWithPriority(position, 7), strictAt7) << position;
    EXPECT_EQ(queue.GetItemWithPriority(position, 7, false), nearestAt7) << position;
    // Nearest concerns the position, not the priority: with nothing at 5, neither "a" at 2 nor "c"
    // at 7 steps in.
    EXPECT_EQ(queue.GetItemWithPriority(position, 5, false), "") << position;
  }
}

}  // namespace
}  // namespace Velmora
