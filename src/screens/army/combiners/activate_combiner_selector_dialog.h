// Which combiner goes into the next battles, ui/army/combiners/selector. The first that can is
// chosen already.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Combiner;
class MultiCostButton;
class QVPooledUITable;

class ActivateCombinerSelectorDialog : public BaseDialog {
 public:
  static void Show(const config::CombinerActivationTemplate& activation);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void TrySelectCombiner(const Combiner& combiner);
  void UpdateButtonState();
  void TryActivateCombiner();

  Handle<QVPooledUITable> grid_;
  Handle<MultiCostButton> activateButton_;

  const config::CombinerActivationTemplate* activation_ = nullptr;
  const Combiner* selected_ = nullptr;
  bool isRecharging_ = false;  // the price that is shown is the one for that
};

}  // namespace vorn
