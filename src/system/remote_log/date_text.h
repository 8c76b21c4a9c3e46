// Dates in the long form of remote log records.
#pragma once

#include <string>

#include "foundation/time/date_time.h"

namespace vorn {

std::string UtcDateText(DateTime date);    // "2024-03-01T12:34:56.0070000Z"
std::string LocalDateText(DateTime date);  // "2024-03-01T14:34:56.0070000+02:00"

}  // namespace vorn
