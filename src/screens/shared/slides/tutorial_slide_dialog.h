// Explains a feature on a few illustrated panels: ui/shared/slides/slide.
#pragma once

#include <string_view>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class QVPooledUITable;

class TutorialSlideDialog : public BaseDialog {
 public:
  static TutorialSlideDialog* ShowDialog(const config::TutorialSlide& slide);
  static void ShowDialog(std::string_view slideId);  // nothing for one that the config lacks

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void Setup(const config::TutorialSlide& slide);

  Handle<ButtonSymbol> button_;
  Handle<QVPooledUITable> panels_;
};

}  // namespace vorn
