// The combiner on the lab's stage from all sides, ui/army/combiners/view. A tap takes it apart, and
// puts it together again.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Combiner;
class PortraitPanelSymbol;
class ViewRotater;

class CombinerDetailDialog : public BaseDialog {
 public:
  static void Show(const Combiner& combiner);

  void Close() override;
  bool HasBlurredBackground() const override { return false; }

  void Declare(Settings& settings) override;

 private:
  void Setup(const Combiner& combiner);
  void TroopViewTapped();

  Handle<PortraitPanelSymbol> portrait_;
  Handle<ViewRotater> viewRotater_;
};

}  // namespace vorn
