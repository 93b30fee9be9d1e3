#pragma once
#include <string_view>

#include "engine/device/RecordService.h"
#include "engine/tasks/Owner.h"

namespace Velmora {

/// Adds lines to a file of the data folder; the oldest make room when it would pass a megabyte.
bool AppendToOwnFile(std::string_view name, std::string_view lines);

/// Analytics records go to "records.jsonl" and never leave the machine.
class RecordFile : public RecordService {
 public:
  void Put(const Stream& stream, const std::vector<std::string>& records, const std::string& partitionKey,
           std::function<void(Outcome)> answer) override;

 private:
  struct Answering : Owner {};
  Owned<Answering> answering = MakeOwned<Answering>();
};

}  // namespace Velmora
