#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/device/RecordService.h"
#include "engine/tasks/FrameTask.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

/// The lines that wait for one stream. They lie in the device's storage, the newest first, until the stream
/// has said that it has them: what a run leaves there, the next one sends.
class MessageQueue : public Owner {
 public:
  /// A queue of more characters is sent without waiting for its turn.
  static constexpr std::size_t BATCH_SIZE = 65536;
  static constexpr std::size_t CAPACITY = 8 * BATCH_SIZE;

  MessageQueue(RecordService::Stream stream, std::string storageKey,
               std::function<std::string()> partitionKey);

  bool HasRoomFor(const std::string& line) const;
  void Add(const std::string& line);
  /// All that waits, unless that is under way or the stream rests after a failure.
  void Send();

 private:
  FrameTask coSend();
  /// None when the stream took none, however often it was tried.
  Task<std::optional<RecordService::Outcome>> coPut(std::vector<std::string> lines);
  void Store(const std::string& lines);

  const RecordService::Stream stream;
  const std::string storageKey;
  const std::function<std::string()> partitionKey;
  TaskHandle sending, saving;
  /// Since the last put that worked.
  int restarts = 0;
};

}  // namespace Velmora
