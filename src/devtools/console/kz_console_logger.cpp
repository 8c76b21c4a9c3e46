/*
 * Turns the ring of log entries into events. Read first checks whether the entry it told of last
 * is still the same, then raises `added` for each newer one, preceded by `channelAdded` if its
 * channel is new.
 */
#include "devtools/console/kz_console_logger.h"

#include <algorithm>
#include <utility>

namespace vorn {

std::string_view KzConsoleLogger::GetChannel(const LogEntry& entry) {
  return entry.channel.empty() ? kDefaultChannelName : std::string_view(entry.channel);
}

void KzConsoleLogger::Read() {
  const LogRing& ring = Logger::Ring();
  const int64_t end = ring.GetLatestIndex() + 1;  // what comes while it is told waits
  CheckLatest();
  // Entries the ring has already dropped are skipped: with 40 told last and 100 the earliest, it
  // goes on at 100.
  for (int64_t index = std::max(latest_.logIndex + 1, ring.GetEarliestIndex()); index < end;
       ++index) {
    const std::optional<LogEntry> entry = ring.GetLogLine(index);
    if (!entry) continue;
    latest_ = {index};
    latestEntry_ = *entry;
    if (std::ranges::find(channels_, GetChannel(*entry)) == channels_.end()) {
      // Never an empty name, since " - " is in the list from the start.
      channels_.push_back(entry->channel);
      channelAdded.Raise();
    }
    added.Raise(latest_, *entry);
  }
}

// It may have come again; or it isn't there any more, because the log was cleared.
void KzConsoleLogger::CheckLatest() {
  if (latest_.logIndex < 0 || latest_.logIndex < Logger::Ring().GetEarliestIndex()) return;
  const std::optional<LogEntry> entry = latest_.Value();
  // After a clear the same index may hold another entry, so the content is compared too.
  if (!entry || !entry->IsDuplicateOf(latestEntry_)) return Forget();
  if (std::exchange(latestEntry_.repetitions, entry->repetitions) != entry->repetitions) {
    repeated.Raise(latest_);
  }
}

void KzConsoleLogger::Clear() {
  Logger::Clear();
  Forget();
}

void KzConsoleLogger::Forget() {
  latest_.Clear();
  // Keeps " * " and " - ".
  channels_.resize(2);
  cleared.Raise();
}

}  // namespace vorn
