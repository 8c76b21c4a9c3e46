// The achievements of a local account, as the stand-in for the sign-in shows them: one for each
// quest that has one.
#pragma once

#include <set>
#include <string>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class QVUIGrid;

class AchievementsDialog : public BaseDialog {
 public:
  static void Show(const std::string& account, const std::set<std::string>& earned);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> summary_;
  Handle<QVUIGrid> achievements_;
};

}  // namespace vorn
