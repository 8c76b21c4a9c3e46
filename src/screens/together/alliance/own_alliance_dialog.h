// The base of what is for members only: it closes when the user is in no alliance any more.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class OwnAllianceDialog : public BaseDialog {
 protected:
  void OnFrame() override;
};

}  // namespace vorn
