// The armoury's categories of power cores, ui/army/power_cores/categories: one leads to its cores.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class PowerCoreCategoryItem;
class QVUIGrid;

class PowerCoreCategorySelectorDialog : public BaseDialog {
 public:
  // Null if the config names no dialog.
  static PowerCoreCategorySelectorDialog* Show(bool isTroop);

  bool IsBlocking() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void Setup(bool isTroop);

  Handle<QVUIGrid> grid_;
  Handle<PowerCoreCategoryItem> heroPanel_;  // for the one of cores that are made to measure
};

}  // namespace vorn
