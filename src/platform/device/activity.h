// What the game asks of the phone's own system: permissions, a dialog that needs nothing of the
// game's, the place of the expansion file, a relaunch. Answers come on a later frame.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "system/files/folder.h"

namespace vorn {

struct NativeDialog {
  std::string title;
  std::string message;
  std::string button1Text;
  std::string button2Text;
};

class Activity {
 public:
  virtual ~Activity() = default;

  virtual bool HasPermission(std::string_view permission) const = 0;
  virtual void RequestPermission(std::vector<std::string> permissions) = 0;
  Event<bool> permissionAnswered;  // whether all were granted

  virtual void ShowDialogPopup(NativeDialog dialog) = 0;  // in the place of an earlier one
  Event<int32_t> dialogAnswered;                          // 0 for the first button, 1 the second

  // For content that is too large for the package.
  virtual Folder ExpansionFolder() const = 0;
  virtual std::string MainExpansionFileName() const = 0;
  virtual void StartRestarter() = 0;  // launches the game anew

  // What the game was opened or brought back with, such as a reminder's id. Each is given once.
  virtual std::map<std::string, std::string> TakeStartParams() = 0;
};

}  // namespace vorn
