/*
 * Builds report text by reading a LogRing entry by entry and appending the lines that are wanted.
 * Collate and CollateLatestMessagesTo walk forwards through AppendLines, while
 * CollateCountedMessages walks back from the newest entry to share out its limits and then writes
 * its lines in reverse. The ring is locked only for each single read, so other threads may log
 * meanwhile and an entry may be gone by the time it is asked for.
 */
#include "foundation/logging/log_collation.h"

#include <strings.h>

#include <algorithm>
#include <array>
#include <vector>

namespace vorn {
namespace {

void AppendLine(std::string& text, const LogEntry& entry) {
  CharArray line;
  entry.WriteFull(line);
  text.append(line.View()).append("\n");
}

template <class Wanted>
void AppendLines(std::string& text, const LogRing& ring, int64_t first, int64_t last,
                 Wanted wanted) {
  for (int64_t index = std::max(first, ring.GetEarliestIndex()); index <= last; ++index) {
    const auto entry = ring.GetLogLine(index);
    // There is no entry if the ring dropped it after the loop began, or if the ring is empty and
    // the index is -1.
    if (entry && wanted(*entry)) AppendLine(text, *entry);
  }
}

}  // namespace

std::string Collate(const LogRing& ring, std::string_view message,
                    std::string_view calloutLogChannel) {
  std::string text;
  if (!message.empty()) text.append(message).append("\n\n");

  text += "FULL LOG:\n\n";
  CollateLatestMessagesTo(text, ring, 200);

  // Read once, so that the sections below all end at the same entry.
  const int64_t latest = ring.GetLatestIndex();
  text += "\n\nERRORS:\n\n";
  AppendLines(text, ring, 0, latest, [](const LogEntry& e) { return e.level == LogLevel::Error; });
  text += "\n\nWARNINGS:\n\n";
  AppendLines(text, ring, 0, latest, [](const LogEntry& e) { return e.level == LogLevel::Warn; });

  if (!calloutLogChannel.empty()) {
    // strcasecmp needs a NUL at the end, which a string_view does not promise.
    const std::string channel(calloutLogChannel);
    text.append("\n\n").append(channel).append(" TIMELINE:\n\n");
    AppendLines(text, ring, 0, latest, [&](const LogEntry& e) {
      return strcasecmp(e.channel.c_str(), channel.c_str()) == 0;
    });
  }
  return text;
}

void CollateLatestMessagesTo(std::string& text, const LogRing& ring, int64_t numToCollate) {
  const int64_t latest = ring.GetLatestIndex();
  // Both ends count: with latest index 500 and 200 to collate, entries 300 to 500 give 201 lines.
  AppendLines(text, ring, latest - numToCollate, latest, [](const LogEntry&) { return true; });
}

void CollateCountedMessages(std::string& text, const LogRing& ring, const CollaterConfig& maxes,
                            std::string_view gap) {
  // Indexed by the value of LogLevel, so the order here must match that enum.
  std::array<int, 5> room = {maxes.maxDebug, maxes.maxInfo, maxes.maxLog, maxes.maxWarning,
                             maxes.maxError};
  struct Line {
    int64_t index;
    std::string text;
  };
  std::vector<Line> lines;  // newest first
  // Going back from the newest gives the room to the latest entries; the loop ends at the first
  // index the ring does not hold.
  for (int64_t index = ring.GetLatestIndex(); const auto entry = ring.GetLogLine(index); --index) {
    int& left = room.at(static_cast<size_t>(entry->level));
    if (left <= 0) continue;
    --left;
    AppendLine(lines.emplace_back(Line{index, {}}).text, *entry);
  }
  for (size_t i = lines.size(); i-- > 0;) {
    // With 7, 5 and 4 kept, the text runs 4, 5, gap, 7. Entries left out before the first or after
    // the last line get no gap.
    if (i + 1 < lines.size() && lines[i].index != lines[i + 1].index + 1) {
      text.append(gap).append("\n");
    }
    text += lines[i].text;
  }
}

}  // namespace vorn
