// A troop has come back from the workshop: ui/army/workshop/upgraded, in a game without the
// research lab.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class StatList;
class TroopDetailPanel;

class UpgradedTroopDialog : public BaseDialog {
 public:
  static UpgradedTroopDialog* ShowForTroop(const config::TroopTemplate& reached);

  void Declare(Settings& settings) override;

 private:
  Handle<Label> headline_;
  Handle<TroopDetailPanel> details_;
  Handle<StatList> stats_;  // those that it has bettered
};

}  // namespace vorn
