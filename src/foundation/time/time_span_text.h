// Spans of time as the player reads them, in the player's language; the examples are the English
// texts that serve while there is no translation. A negative span gives the fallback if there is
// one, and an empty text is one.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"

namespace vorn {

// Every unit down to the seconds: "1d 2h 3m 4s", "1h 0m 0s".
std::string CreateFullTimeSpanString(TimeSpan timespan,
                                     std::optional<std::string_view> fallbackString = {});

// At most two units: "1d 2h", "1h", "1m 5s". `cutoffSeconds` leaves the seconds out: "1m", "0m".
std::string CreateFriendlyTimeSpanString(TimeSpan timespan,
                                         std::optional<std::string_view> fallbackString = {},
                                         bool cutoffSeconds = false);

// How long something takes or took. A countdown passes by "5m 0s", but this is "5m".
std::string CreateDurationString(TimeSpan duration);

// The largest unit alone, never rounded up: "1d", "59m".
std::string CreateShortTimeSpanString(TimeSpan timespan,
                                      std::optional<std::string_view> fallbackString = {});

}  // namespace vorn
