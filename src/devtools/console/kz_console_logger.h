// Follows the process's log from frame to frame, for whoever shows it. Any thread may log at any
// time, also while a widget is filled; what has come is told only by Read.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/logging/log_entry_reference.h"

namespace vorn {

class KzConsoleLogger {
 public:
  static constexpr std::string_view kAllChannelsName = " * ";
  static constexpr std::string_view kDefaultChannelName = " - ";  // of entries without one
  static std::string_view GetChannel(const LogEntry& entry);

  void Read();                                          // once a frame
  void Clear();                                         // the log itself
  LogEntryReference Latest() const { return latest_; }  // that it has told of

  // " * ", " - ", and then each as it first came.
  const std::vector<std::string>& Channels() const { return channels_; }

  Event<LogEntryReference, const LogEntry&> added;
  Event<LogEntryReference> repeated;  // the newest
  Event<> cleared;                    // here or elsewhere
  Event<> channelAdded;

 private:
  void Forget();
  void CheckLatest();

  std::vector<std::string> channels_{std::string(kAllChannelsName),
                                     std::string(kDefaultChannelName)};
  LogEntryReference latest_;
  LogEntry latestEntry_;
};

}  // namespace vorn
