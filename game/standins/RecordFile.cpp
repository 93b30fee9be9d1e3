/*
 * Keeps records as lines in a local file of limited size, which is read, extended, trimmed and
 * written back whole.
 */
#include "game/standins/RecordFile.h"

#include "engine/storage/DataFolder.h"
#include "engine/tasks/FrameTask.h"
#include "engine/world/World.h"

namespace Velmora {

bool AppendToOwnFile(std::string_view name, std::string_view lines) {
  constexpr std::size_t MOST_BYTES = 1 << 20;
  const DataFolder& folder = The<DataFolders>().own;
  std::string text = folder.Read(name, MOST_BYTES).value_or("").append(lines);
  if (text.size() > MOST_BYTES) {
    // With 100 bytes too many, the search starts at byte 100 and the cut falls after the next line
    // end, so no half line stays in front.
    const std::size_t lineEnd = text.find('\n', text.size() - MOST_BYTES);
    text.erase(0, lineEnd == std::string::npos ? lineEnd : lineEnd + 1);
  }
  return folder.Write(name, text);
}

void RecordFile::Put(const Stream& stream, const std::vector<std::string>& records, const std::string&,
                     std::function<void(Outcome)> answer) {
  std::string lines;
  for (const std::string& record : records) lines += record + (record.ends_with('\n') ? "" : "\n");
  const Outcome outcome{.error =
                            AppendToOwnFile("records.jsonl", lines) ? "" : "records.jsonl can't be written"};
  // Answered a frame later, so the caller has returned from Put first.
  answering->StartTask(After(NextFrame(), [answer, outcome] { answer(outcome); }));
}

}  // namespace Velmora
