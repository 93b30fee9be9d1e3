#pragma once
#include <gmock/gmock.h>
#include <string>
#include <vector>

#include "engine/tasks/Owner.h"
#include "engine/value/Text.h"
#include "game/analytics/UniversalAnalyticsManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {

/// What the analysts are told from now on, an event a line: "Analytics Event: id[Hit] ... st3: HC v: 14".
class AnalyticsLines {
 public:
  explicit AnalyticsLines(Owner& listener)
      : listening(KQLog::Broadcaster.Subscribe(listener, [this](std::string_view, std::string_view line) {
          lines.push_back(Replace(line, "\n", " "));
        })) {
    KQLog::ActivateFilter(KQLog::LogFilter::ANALYTICS);
    UniversalAnalyticsManager::GetInstance()->analytic_debug_verbose = true;
  }
  ~AnalyticsLines() { KQLog::ClearFilters(); }

  /// Each is an event's id and a regular expression for its parameters.
  using Events = std::vector<std::pair<std::string, std::string>>;
  void ExpectOnce(const Events& events) const { Expect(events, 1); }
  void ExpectNever(const Events& events) const { Expect(events, 0); }

 private:
  void Expect(const Events& events, int times) const {
    for (const auto& [id, parameters] : events)
      EXPECT_THAT(lines,
                  testing::Contains(testing::ContainsRegex("id." + id + "].*" + parameters)).Times(times));
  }

  std::vector<std::string> lines;
  ScopedSubscription listening;
};

}  // namespace Velmora
