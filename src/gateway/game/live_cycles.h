// The live config comes round: when its last event is over all of them begin anew, and so do the
// offers after the last of these, each under another id. So there is always something on, however
// long the server has been running.
#pragma once

#include <string_view>

#include "foundation/time/date_time.h"
#include "records/config/live.h"

namespace vorn {

struct LiveCycle {
  liveconfig::LiveConfig config;
  DateTime until;  // then another is due
};
// As it is published now. It was written once, and first published at `first`.
LiveCycle MakeLiveCycle(const liveconfig::LiveConfig& written, DateTime first, DateTime now);

// The same in every cycle: "ember-hunt" for "ember-hunt@2".
std::string_view NameOfEvent(std::string_view eventId);

}  // namespace vorn
