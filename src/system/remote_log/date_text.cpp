#include "system/remote_log/date_text.h"

#include <fmt/chrono.h>

#include <cstdlib>
#include <ctime>

namespace vorn {
namespace {

std::string DateText(DateTime date, const std::tm& split) {
  const auto second = std::chrono::floor<std::chrono::seconds>(date);
  return fmt::format("{:%Y-%m-%dT%H:%M:%S}.{:03}0000", split, (date - second).count());
}

std::time_t WholeSeconds(DateTime date) {
  return std::chrono::floor<std::chrono::seconds>(date).time_since_epoch().count();
}

}  // namespace

std::string UtcDateText(DateTime date) {
  const std::time_t seconds = WholeSeconds(date);
  std::tm split{};
  gmtime_r(&seconds, &split);
  return DateText(date, split) + "Z";
}

std::string LocalDateText(DateTime date) {
  const std::time_t seconds = WholeSeconds(date);
  std::tm split{};
  localtime_r(&seconds, &split);
  const long minutes = std::labs(split.tm_gmtoff) / 60;
  return DateText(date, split) +
         fmt::format("{}{:02}:{:02}", split.tm_gmtoff < 0 ? '-' : '+', minutes / 60, minutes % 60);
}

}  // namespace vorn
