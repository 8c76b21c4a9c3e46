// How likely each thing in a crystal is.
#pragma once

#include <string>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;

class CrystalDetailsDialog : public BaseDialog {
 public:
  static CrystalDetailsDialog* Show(const config::ClientChestTemplate& chest, std::string title);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> details_;
};

}  // namespace vorn
