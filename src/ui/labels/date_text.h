// Days as the player reads them.
#pragma once

#include <string>

#include "foundation/time/date_time.h"

namespace vorn {

// "Sunday, December 27, 2026": the day of his own calendar, in his language.
std::string LongDateText(DateTime serverTime);

}  // namespace vorn
