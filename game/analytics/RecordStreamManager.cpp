/*
 * Builds one JSON line from a record and the registered parameters, and adds it to up to two
 * MessageQueues. Initialize opens the queues and must come before Send, which drops records while
 * neither exists. Parameters are kept as getters and read when a record is sent, so a line holds
 * the values of that moment. The loop of SendRecords and a pause of the app have the queues sent.
 */
#include "game/analytics/RecordStreamManager.h"

#include <fmt/format.h>
#include <stdexcept>

#include "engine/value/Text.h"
#include "game/events/EventManager.h"
#include "game/framework/KQLog.h"

namespace Velmora {

void RecordStreamManager::Initialize(const std::string& identityPoolId, const std::string& deliveryStreamName,
                                     const std::string& recordStreamName) {
  // No queue is opened and the pause isn't listened for, so Send drops each record.
  if (identityPoolId.empty()) return;
  // An id such as "us-east-1:1234" begins with its region, "us-east-1".
  const std::string region = identityPoolId.substr(0, identityPoolId.find(':'));
  const auto open = [&](RecordService::Kind kind, const std::string& name, const char* storageKey) {
    if (name.empty()) return Owned<MessageQueue>();
    return MakeOwned<MessageQueue>(RecordService::Stream{kind, name, region, identityPoolId, region},
                                   storageKey, [this] { return PartitionKey(); });
  };
  deliveryQueue =
      open(RecordService::Kind::DeliveryStream, deliveryStreamName, "Velmora.Firehose.RecordQueue");
  recordQueue =
      open(RecordService::Kind::RecordStream, recordStreamName, "Velmora.KinesisStream.RecordQueue");
  EventManager::ApplicationPaused.Subscribe(*this, [this](bool isPaused) {
    if (isPaused) SendQueues();
  });
}

void RecordStreamManager::AddStaticParameter(const std::string& name, Json value) {
  Add(staticParameters, {name, [value = std::move(value)] { return value; }});
}

void RecordStreamManager::AddDynamicParameter(const std::string& name, std::function<Json()> getter) {
  Add(dynamicParameters, {name, std::move(getter)});
}

void RecordStreamManager::Add(std::vector<Parameter>& parameters, Parameter parameter) {
  // Both lists are checked whichever one it is meant for, as both write into the same record.
  for (const auto* known : {&dynamicParameters, &staticParameters}) {
    if (std::ranges::count(*known, parameter.name, &Parameter::name) == 0) continue;
    throw std::invalid_argument(fmt::format("The key {} has already been added as a {} parameter.",
                                            parameter.name,
                                            known == &dynamicParameters ? "dynamic" : "static"));
  }
  parameters.push_back(std::move(parameter));
}

void RecordStreamManager::RemoveParameter(const std::string& name) {
  for (auto* known : {&dynamicParameters, &staticParameters}) {
    std::erase_if(*known, [&](const Parameter& parameter) { return parameter.name == name; });
  }
}

std::string RecordStreamManager::PartitionKey() const {
  const auto found = std::ranges::find(dynamicParameters, SUPPORT_CODE, &Parameter::name);
  // Only dynamic parameters are searched; a static one of this name leaves the key empty.
  return found == dynamicParameters.end() ? "" : std::string(found->get().Text());
}

std::string RecordStreamManager::LineOf(Json record) const {
  if (!std::as_const(record)[std::string_view()].Is(Json::Kind::None))
    throw std::invalid_argument("Key cannot be null");
  for (const auto* parameters : {&dynamicParameters, &staticParameters}) {
    for (const auto& [name, get] : *parameters) {
      // Thrown outside the try below, so a clash reaches the caller of Send, while a getter that
      // throws is logged and costs only its own field.
      if (!std::as_const(record)[name].Is(Json::Kind::None)) {
        throw std::invalid_argument(fmt::format("The key {} already exists as static parameter", name));
      }
      try {
        const Json value = get();
        record.Set(name, value.HasValue() ? value : "");
      } catch (const std::exception& error) {
        KQLog::LogErrorWithoutStackTrace(
            fmt::format("Exception evaluating dynamic parameter for {}: {}", name, error.what()));
      }
    }
  }
  // An escaped slash means the same in JSON. The line feed is what MessageQueue splits by.
  return Replace(record.Write(), "/", "\\/") + '\n';
}

void RecordStreamManager::Send(Json record) {
  if (!recordQueue && !deliveryQueue) return;
  const std::string line = LineOf(std::move(record));
  // Not broadcast: a log that goes to analytics would come back here.
  if ((recordQueue && !recordQueue->HasRoomFor(line)) || (deliveryQueue && !deliveryQueue->HasRoomFor(line)))
    return KQLog::LogWarning("Exceeded storage space, ignoring log.", false);
  // Room was checked for both before either adds, so a full queue drops the record for the other
  // as well, even while its own flag is off.
  if (recordQueue && RecordStreamDeliveryEnabled) recordQueue->Add(line);
  if (deliveryQueue && DeliveryStreamEnabled) deliveryQueue->Add(line);
}

void RecordStreamManager::SendRecords(float intervalSeconds) {
  // Calling again swaps the running loop for one with the new interval.
  ReplaceTask(sending, coSendRecords(intervalSeconds));
}

FrameTask RecordStreamManager::coSendRecords(float intervalSeconds) {
  co_await NextFrame();
  while (true) {
    SendQueues();
    co_await GameSeconds(intervalSeconds);
  }
}

void RecordStreamManager::SendQueues() {
  if (deliveryQueue) deliveryQueue->Send();
  if (recordQueue) recordQueue->Send();
}

}  // namespace Velmora
