#pragma once
#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "engine/value/DateTime.h"

namespace Velmora {

/// The cloud streams that take analytics records. In this form there are none, and every put fails.
class RecordService {
 public:
  static constexpr std::size_t MOST_RECORDS_A_PUT = 500;

  enum class Kind { RecordStream, DeliveryStream };
  struct Stream {
    Kind kind;
    std::string name, region;
    /// From where the device gets its temporary credentials.
    std::string identityPoolId, identityRegion;
  };
  struct Outcome {
    /// Not empty: none of the records was taken.
    std::string error;
    /// The places of those that were not taken while others were.
    std::vector<std::size_t> failed;
  };

  virtual ~RecordService() = default;

  virtual void Put(const Stream& stream, const std::vector<std::string>& records,
                   const std::string& partitionKey, std::function<void(Outcome)> answer) {
    answer({.error = "unavailable"});
  }
  /// The next put begins with new credentials, and on a new connection if so wanted.
  virtual void Renew(Kind kind, bool reconnect) {}
  /// Added to the device's clock when requests are signed.
  virtual void CorrectClock(TimeSpan correction) {}
};

}  // namespace Velmora
