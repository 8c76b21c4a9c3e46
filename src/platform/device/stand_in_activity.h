// A stand-in for the phone's system. A desktop asks nobody's leave to write a file, so it grants
// every permission and presses a dialog's first button, unless a test tells it otherwise.
#pragma once

#include <optional>
#include <set>

#include "platform/device/activity.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class StandInActivity : public Activity {
 public:
  // The expansion file is kept below `data`.
  StandInActivity(const Folder& data, std::string appVersion, RoutineScheduler& scheduler);

  bool HasPermission(std::string_view permission) const override;
  void RequestPermission(std::vector<std::string> permissions) override;
  void ShowDialogPopup(NativeDialog dialog) override;
  Folder ExpansionFolder() const override { return expansionFolder_; }
  std::string MainExpansionFileName() const override;
  void StartRestarter() override;
  std::map<std::string, std::string> TakeStartParams() override;

  // ---- For tests ----
  std::set<std::string, std::less<>> withheld;  // until a request for them is granted
  int32_t refusals = 0;                         // of the next requests
  std::optional<int32_t> buttonToPress = 0;     // none: a dialog waits until there is one
  std::optional<NativeDialog> shownDialog;
  std::map<std::string, std::string> startParams;

 private:
  FrameRoutine AnswerRequest(std::vector<std::string> permissions);
  FrameRoutine AnswerDialog();

  const Folder expansionFolder_;
  const std::string appVersion_;
  RoutineHandle answeringDialog_;
  RoutineOwner routines_;
};

}  // namespace vorn
