/*
 * Keeps unsent lines in the key-value store and puts them to a stream in batches, oldest first.
 * Add writes a line to the front of the stored text; Send starts coSend, which takes batches from
 * the end and removes one only after coPut has brought an outcome. Adding and sending share the
 * stored text, so coSend reads it again after each put. coPut does the retrying and has the
 * service renewed between tries.
 */
#include "game/analytics/MessageQueue.h"

#include <fmt/format.h>
#include <ranges>

#include "engine/storage/KeyValueStore.h"
#include "engine/tasks/Answer.h"
#include "engine/value/Text.h"
#include "game/framework/KQLog.h"

namespace Velmora {
namespace {

constexpr int MOST_RESTARTS = 3;
constexpr float REST_SECONDS = 30;
/// Records come in bursts; the disk is asked once for each.
constexpr float SAVE_SECONDS = 1;

/// The last so many, each with its line feed.
std::vector<std::string> LastLines(std::string_view text, std::size_t most) {
  std::vector<std::string> lines;
  while (!text.empty()) {
    // A last line without a feed is taken whole: for "b" find gives npos, the size less 1 wins,
    // and the piece is 1 character long.
    lines.emplace_back(text.substr(0, std::min(text.find('\n'), text.size() - 1) + 1));
    text.remove_prefix(lines.back().size());
  }
  if (lines.size() > most) lines.erase(lines.begin(), lines.end() - most);
  return lines;
}

/// Credentials last an hour. When new ones have expired already, it is the device's clock that is wrong.
void evaluateErrorForClockCorrection(std::string_view error) {
  constexpr std::string_view EXPIRATION = "Credentials expiration = ";
  const std::size_t at = error.find(EXPIRATION);
  if (at == error.npos || !Contains(error, "The retrieved credentials have already expired")) return;
  // Two words: the date and the time.
  const std::string_view rest = error.substr(at + EXPIRATION.size());
  const auto expiration = DateTime::Parse(rest.substr(0, rest.find(' ', rest.find(' ') + 1)));
  if (!expiration) return;
  // An expiration of 13:00 puts the server at 12:00; a device that shows 14:30 is then corrected
  // by minus 2:30.
  const DateTime serverTime = *expiration - TimeSpan::FromHours(1);
  const TimeSpan correction = serverTime - UtcNow();
  The<RecordService>().CorrectClock(correction);
  KQLog::LogError(fmt::format(
      "Error seen caused by time shifted Phone, server time thought to be {}, adjusting SDK by timespan: {}",
      serverTime.Text(), correction.Text()));
}

}  // namespace

MessageQueue::MessageQueue(RecordService::Stream stream, std::string storageKey,
                           std::function<std::string()> partitionKey)
    : stream(std::move(stream)), storageKey(std::move(storageKey)), partitionKey(std::move(partitionKey)) {
  KQLog::LogWithFilter(
      KQLog::LogFilter::ANALYTICS,
      fmt::format("Initializing Storage for {}, which currently has this for data: {} characters.",
                  this->storageKey, The<KeyValueStore>().GetText(this->storageKey).size()),
      false);
}

bool MessageQueue::HasRoomFor(const std::string& line) const {
  return line.size() + The<KeyValueStore>().GetText(storageKey).size() <= CAPACITY;
}

void MessageQueue::Add(const std::string& line) {
  // In front, since the oldest lines are sent from the end.
  const std::string lines = line + The<KeyValueStore>().GetText(storageKey);
  Store(lines);
  if (lines.size() > BATCH_SIZE) Send();
}

void MessageQueue::Store(const std::string& lines) {
  The<KeyValueStore>().SetText(storageKey, lines);
  // A save that is already waiting writes this text too, so no second one is started.
  if (!saving.IsRunning())
    saving = StartTask(After(RealSeconds(SAVE_SECONDS), [] { The<KeyValueStore>().Save(); }));
}

void MessageQueue::Send() {
  if (!sending.IsRunning()) sending = StartTask(coSend());
}

FrameTask MessageQueue::coSend() {
  // What comes while this goes on finds it running.
  co_await NextFrame();
  KeyValueStore& store = The<KeyValueStore>();
  while (true) {
    const std::vector<std::string> batch =
        LastLines(store.GetText(storageKey), RecordService::MOST_RECORDS_A_PUT);
    if (batch.empty()) co_return;
    const std::optional<RecordService::Outcome> outcome = co_await coPut(batch);
    if (!outcome) break;

    std::string lines = store.GetText(storageKey);
    // Lines added during the put stand in front, so the batch is still at the end. It is taken off
    // last line first, each only if it is really there.
    for (const std::string& line : batch | std::views::reverse) {
      if (lines.ends_with(line)) lines.resize(lines.size() - line.size());
    }
    // Back at the end, so that the next send takes them up again.
    for (const std::size_t place : outcome->failed) {
      if (place < batch.size()) lines += batch[place];
    }
    Store(lines);
    if (!outcome->failed.empty() || batch.size() < RecordService::MOST_RECORDS_A_PUT) co_return;
  }
  // The sending task still runs during this rest, so Send does nothing until it is over.
  co_await GameSeconds(REST_SECONDS);
  The<RecordService>().Renew(stream.kind, true);
}

Task<std::optional<RecordService::Outcome>> MessageQueue::coPut(std::vector<std::string> lines) {
  const bool isRecordStream = stream.kind == RecordService::Kind::RecordStream;
  for (std::string& line : lines) {
    if (isRecordStream && line.ends_with('\n')) line.pop_back();
  }
  while (true) {
    Answer<std::optional<RecordService::Outcome>> answer;
    The<RecordService>().Put(stream, lines, isRecordStream ? partitionKey() : "", answer.Callback());
    const std::optional<RecordService::Outcome> outcome = co_await answer;
    if (outcome && outcome->error.empty()) {
      KQLog::LogWithFilter(KQLog::LogFilter::ANALYTICS,
                           fmt::format("{} records sent, {} failed", lines.size(), outcome->failed.size()),
                           false);
      restarts = 0;
      co_return outcome;
    }
    const std::string error = outcome ? outcome->error : "no answer";
    KQLog::LogWarning(fmt::format("Restarting the stream {}: {}", stream.name, error), false);
    evaluateErrorForClockCorrection(error);
    // Starting from 0, three failures raise restarts to 3; the first two have the service renewed,
    // the second with true, and the fourth failure gives up. The count then stays at 3, so after
    // the rest a single failure gives up again, until a put works.
    if (restarts == MOST_RESTARTS) co_return std::nullopt;
    if (++restarts < MOST_RESTARTS) The<RecordService>().Renew(stream.kind, restarts == 2);
  }
}

}  // namespace Velmora
