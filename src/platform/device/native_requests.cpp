/*
 * Wraps requests whose answers come as events into routines: subscribe, ask, wait frame by frame,
 * write the result. The results and the activity are references, so the caller must keep them
 * alive until the routine ends. A result is written at the end and is untouched before.
 */
#include "platform/device/native_requests.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <optional>

#include "config/access/config.h"
#include "foundation/logging/logger.h"

namespace vorn {

std::vector<std::string> AndroidPermissionsChecker::GetStoragePermissions() {
  return {"android.permission.READ_EXTERNAL_STORAGE", "android.permission.WRITE_EXTERNAL_STORAGE"};
}

std::vector<std::string> AndroidPermissionsChecker::GetPermissions() {
  const std::vector<std::string>& listed = Config::SharedBaked().Globals().androidPermissions;
  // An empty list in the config counts as none given.
  return listed.empty() ? GetStoragePermissions() : listed;
}

bool AndroidPermissionsChecker::HasPermissions(const Activity& activity) {
  // One missing permission is enough for false.
  return std::ranges::all_of(GetStoragePermissions(), [&](const std::string& permission) {
    return activity.HasPermission(permission);
  });
}

FrameRoutine AndroidPermissionsChecker::RequestPermissions(Activity& activity,
                                                           std::vector<std::string> permissions,
                                                           bool& permitted) {
  Logger::InfoCh(LogChannels::Plugins, "RequestPermissions",
                 fmt::to_string(fmt::join(permissions, " ")));
  std::optional<bool> answer;
  // Subscribed before the request, so that the answer can't be missed. The subscription lasts as
  // long as the routine, as does the answer that it writes to.
  const Subscription onAnswer =
      activity.permissionAnswered.Subscribe([&answer](bool granted) { answer = granted; });
  activity.RequestPermission(std::move(permissions));
  while (!answer) co_await NextFrame();
  permitted = *answer;
  Logger::InfoCh(LogChannels::Plugins, "Permissions", permitted ? "permitted" : "not permitted");
}

FrameRoutine AndroidDialogPopup::ShowTwoButtonDialog(Activity& activity, NativeDialog dialog,
                                                     Button& pressed) {
  std::optional<Button> answer;
  const Subscription onAnswer = activity.dialogAnswered.Subscribe([&answer](int32_t index) {
    // The first index of 0 or 1 counts. Another index is ignored and the wait goes on.
    if (!answer && (index == 0 || index == 1)) answer = static_cast<Button>(index);
  });
  activity.ShowDialogPopup(std::move(dialog));
  while (!answer) co_await NextFrame();
  pressed = *answer;
}

}  // namespace vorn
