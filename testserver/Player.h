#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/value/DateTime.h"
#include "engine/value/Decimal.h"
#include "engine/value/json/ModelTable.h"

namespace Velmora::ServerSide {

/// What the server keeps of a player: his balances and level, and a record for each area that has one.
class Player {
 public:
  Decimal credits, experience, loyalty;
  int level = 1;

  Player() = default;
  explicit Player(const Json& kept);
  Player(Player&&) = default;
  Player& operator=(Player&&) = default;
  Json ToKeep() const;

  /// An area's own record, which has a `NAME` and a `Describe`: `player.State<BoldMeter>().level += 25`.
  template <class T>
  T& State() {
    Opened& record = opened[T::NAME];
    if (!record.value) {
      const Json& kept = records[T::NAME];
      record = {std::make_shared<T>(kept.HasValue() ? As<T>(kept) : T()),
                [](const void* value) { return ToJson(*static_cast<const T*>(value)); }};
    }
    return *static_cast<T*>(record.value.get());
  }

 private:
  struct Opened {
    std::shared_ptr<void> value;
    Json (*write)(const void* value);
  };
  Json records = Json::Object();
  std::map<std::string, Opened> opened;
};

}  // namespace Velmora::ServerSide
