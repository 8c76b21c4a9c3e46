/*
 * Turns time spans into translated texts. A negative span with a fallback gives just that; any
 * other is split into Units, and the largest unit of 1 or more selects a translation key with its
 * English pattern. Tran hands all four units to Lang, whichever of them the pattern names.
 */
#include "foundation/time/time_span_text.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/text/lang.h"

namespace vorn {
namespace {

// The units of a span, cut off toward zero.
struct Units {
  // 93784 seconds become 1 day, 2 hours, 3 minutes and 4 seconds. A negative span gives units that
  // are negative or zero.
  explicit Units(TimeSpan span) {
    const int64_t total = std::chrono::duration_cast<std::chrono::seconds>(span).count();
    day = total / 86400;
    hour = total / 3600 % 24;
    minute = total / 60 % 60;
    second = total % 60;
  }
  int64_t day, hour, minute, second;
};

bool UseFallback(TimeSpan span, std::optional<std::string_view> fallback) {
  return fallback && span < TimeSpan(0);
}

// The units that a text does not mention are not looked at.
std::string Tran(std::string_view key, const Units& units, std::string_view fallback) {
  // These own the digits that the views point into, so they must live until Lang::Tran returns.
  const fmt::format_int day(units.day), hour(units.hour), minute(units.minute),
      second(units.second);
  const auto view = [](const fmt::format_int& number) {
    return std::string_view(number.data(), number.size());
  };
  return Lang::Tran(key,
                    {{"day", view(day)},
                     {"hour", view(hour)},
                     {"minute", view(minute)},
                     {"second", view(second)}},
                    fallback);
}

}  // namespace

std::string CreateFullTimeSpanString(TimeSpan timespan,
                                     std::optional<std::string_view> fallbackString) {
  if (UseFallback(timespan, fallbackString)) return std::string(*fallbackString);
  const Units units(timespan);
  if (units.day >= 1) {
    return Tran("day-hour-minute-second", units, "[day]d [hour]h [minute]m [second]s");
  }
  if (units.hour >= 1) return Tran("hour-minute-second", units, "[hour]h [minute]m [second]s");
  if (units.minute >= 1) return Tran("minute-second", units, "[minute]m [second]s");
  return Tran("second", units, "[second]s");
}

std::string CreateFriendlyTimeSpanString(TimeSpan timespan,
                                         std::optional<std::string_view> fallbackString,
                                         bool cutoffSeconds) {
  if (UseFallback(timespan, fallbackString)) return std::string(*fallbackString);
  Units units(timespan);
  if (units.day >= 1) {
    // Anything below the hours is dropped: a day and 30 minutes is "1d".
    return units.hour >= 1 ? Tran("day-hour", units, "[day]d [hour]h")
                           : Tran("day", units, "[day]d");
  }
  if (units.hour >= 1) {
    return units.minute >= 1 ? Tran("hour-minute", units, "[hour]h [minute]m")
                             : Tran("hour", units, "[hour]h");
  }
  // Comes before the minute test, so that 30 seconds give "0m" here instead of "30s".
  if (cutoffSeconds) return Tran("minute", units, "[minute]m");
  if (units.minute >= 1) return Tran("minute-second", units, "[minute]m [second]s");
  // A negative span without a fallback has no unit above zero and ends up here; it shows as 0
  // seconds.
  units.second = std::max<int64_t>(units.second, 0);
  return Tran("second", units, "[second]s");
}

std::string CreateDurationString(TimeSpan duration) {
  const Units units(duration);
  // The empty fallback makes a negative duration an empty text. Seconds are cut off only from
  // whole minutes: 300 s is "5m", 65 s is "1m 5s", and 0 s stays "0s".
  return CreateFriendlyTimeSpanString(duration, "",
                                      /*cutoffSeconds=*/units.minute > 0 && units.second == 0);
}

std::string CreateShortTimeSpanString(TimeSpan timespan,
                                      std::optional<std::string_view> fallbackString) {
  if (UseFallback(timespan, fallbackString)) return std::string(*fallbackString);
  Units units(timespan);
  if (units.day >= 1) return Tran("day", units, "[day]d");
  if (units.hour >= 1) return Tran("hour", units, "[hour]h");
  if (units.minute >= 1) return Tran("minute", units, "[minute]m");
  // As in the friendly text, -5 s without a fallback shows "0s".
  units.second = std::max<int64_t>(units.second, 0);
  return Tran("second", units, "[second]s");
}

}  // namespace vorn
