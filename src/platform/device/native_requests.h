// The phone's questions to the player, as routines that end with his answer.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/device/activity.h"
#include "system/routines/frame_routine.h"

namespace vorn {

namespace AndroidPermissionsChecker {
std::vector<std::string> GetStoragePermissions();
// Those that start-up asks for: the packaged config's, or else those for the storage.
std::vector<std::string> GetPermissions();
bool HasPermissions(const Activity& activity);  // for the storage, whatever was asked for

FrameRoutine RequestPermissions(Activity& activity, std::vector<std::string> permissions,
                                bool& permitted);
}  // namespace AndroidPermissionsChecker

namespace AndroidDialogPopup {
enum class Button : uint8_t { First, Second };
FrameRoutine ShowTwoButtonDialog(Activity& activity, NativeDialog dialog, Button& pressed);
}  // namespace AndroidDialogPopup

}  // namespace vorn
