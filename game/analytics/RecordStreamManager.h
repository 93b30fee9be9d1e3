#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/value/json/Json.h"
#include "game/analytics/MessageQueue.h"

namespace Velmora {

/// Turns records into lines of JSON and has them sent to the two cloud streams: `The<RecordStreamManager>()`.
class RecordStreamManager : public Owner {
 public:
  /// A stream without a name is off, and both are without an identity pool.
  void Initialize(const std::string& identityPoolId, const std::string& deliveryStreamName,
                  const std::string& recordStreamName);

  // Written into every record behind its own fields, first the dynamic ones. A name twice throws.
  void AddStaticParameter(const std::string& name, Json value);
  void AddDynamicParameter(const std::string& name, std::function<Json()> getter);
  void RemoveParameter(const std::string& name);
  /// The dynamic one by which the record stream keeps a player's records together.
  static constexpr const char* SUPPORT_CODE = "SC";

  /// Whether new records are queued for these.
  bool DeliveryStreamEnabled = false, RecordStreamDeliveryEnabled = true;

  /// Takes an object. Throws when a key is empty or a parameter's name; dropped when either queue is full.
  void Send(Json record);
  /// From now on, and every so often; before, only a queue that has become long is sent.
  void SendRecords(float intervalSeconds);

 private:
  struct Parameter {
    std::string name;
    std::function<Json()> get;
  };

  void Add(std::vector<Parameter>& parameters, Parameter parameter);
  std::string PartitionKey() const;
  std::string LineOf(Json record) const;
  FrameTask coSendRecords(float intervalSeconds);
  void SendQueues();

  std::vector<Parameter> dynamicParameters, staticParameters;
  /// None for a stream that is off.
  Owned<MessageQueue> deliveryQueue, recordQueue;
  TaskHandle sending;
};

}  // namespace Velmora
