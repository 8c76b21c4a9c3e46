// The zones in which opponents are looked for, ui/battle_select/zones: what each costs and pays,
// and how hard it is for the player's squad.
#pragma once

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class QVPooledUITable;

class BattleZonesDialog : public BaseDialog {
 public:
  static BattleZonesDialog* Show(const ObjectTemplate* look);

  void MovedDialogToTop() override;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void Populate();

  Handle<QVPooledUITable> grid_;
  Handle<Label> powerLabel_, powerValue_;
};

}  // namespace vorn
