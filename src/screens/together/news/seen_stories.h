// Which stories have popped up on this device and were closed. They don't pop up again.
#pragma once

#include "records/forward.h"

namespace vorn {

class DeviceSettings;

bool WasStorySeen(const DeviceSettings& settings, const newsconfig::NewsFeedStory& story);
void MarkStorySeen(DeviceSettings& settings, const newsconfig::NewsFeedStory& story);

}  // namespace vorn
