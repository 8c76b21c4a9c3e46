/*
 * Plays the phone's part in permission requests and dialogs: each starts a routine that answers on
 * a later frame by raising `permissionAnswered` or `dialogAnswered`. The public fields steer the
 * answers and are read when the routine resumes, so a test can still change them after the
 * request.
 */
#include "platform/device/stand_in_activity.h"

#include <utility>

#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"
#include "platform/application.h"

namespace vorn {

StandInActivity::StandInActivity(const Folder& data, std::string appVersion,
                                 RoutineScheduler& scheduler)
    : expansionFolder_(data.Below("obb")),
      appVersion_(std::move(appVersion)),
      routines_(scheduler) {}

bool StandInActivity::HasPermission(std::string_view permission) const {
  return !withheld.contains(permission);
}

void StandInActivity::RequestPermission(std::vector<std::string> permissions) {
  routines_.Start(AnswerRequest(std::move(permissions)));
}

FrameRoutine StandInActivity::AnswerRequest(std::vector<std::string> permissions) {
  co_await NextFrame();
  // With `refusals` at 2, two requests are refused while it counts down to 0, and the third is
  // granted.
  const bool granted = refusals == 0;
  Logger::InfoCh(LogChannels::Plugins, "The stand-in for the phone", granted ? "grants" : "refuses",
                 "the permissions");
  if (granted) {
    for (const std::string& permission : permissions) withheld.erase(permission);
  } else {
    --refusals;
  }
  permissionAnswered.Raise(granted);
}

void StandInActivity::ShowDialogPopup(NativeDialog dialog) {
  Logger::InfoCh(LogChannels::Plugins, "The stand-in for the phone shows:", dialog.message);
  shownDialog = std::move(dialog);
  // A dialog that replaces another also ends the wait of the first, so that one press doesn't
  // raise two answers.
  answeringDialog_.Stop();
  answeringDialog_ = routines_.Start(AnswerDialog());
}

FrameRoutine StandInActivity::AnswerDialog() {
  do {
    co_await NextFrame();
  } while (!buttonToPress);
  // Cleared before the event is raised, so a listener that shows a new dialog at once doesn't find
  // it wiped afterwards.
  shownDialog.reset();
  dialogAnswered.Raise(*buttonToPress);
}

std::string StandInActivity::MainExpansionFileName() const {
  return "main." + appVersion_ + ".ostvale.obb";
}

void StandInActivity::StartRestarter() {
  Logger::InfoCh(LogChannels::Plugins, "The stand-in for the phone restarts within the process");
  Service<Application>().restart();
}

std::map<std::string, std::string> StandInActivity::TakeStartParams() {
  // The exchange leaves the map empty, so the same parameters aren't handed out twice.
  return std::exchange(startParams, {});
}

}  // namespace vorn
