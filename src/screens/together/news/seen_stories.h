// Which stories a player has closed after they had popped up. They don't pop up again for him.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class DeviceSettings;

bool WasStorySeen(const DeviceSettings& settings, const newsconfig::NewsFeedStory& story,
                  const std::string& clide);
// Without an id it counts for all players of this device.
void MarkStorySeen(DeviceSettings& settings, const newsconfig::NewsFeedStory& story,
                   const std::string& clide = {});

}  // namespace vorn
