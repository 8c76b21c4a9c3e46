// When the thing happened that a notification tells of.
#pragma once

#include <cstdint>

namespace vorn {

enum class NotificationPeriod : uint8_t {
  Live,      // just now, while the player is online
  AtSync,    // while the player was away; it is news to him
  Historic,  // earlier; every sync brings it again, to rebuild the chat and the records
};

}  // namespace vorn
