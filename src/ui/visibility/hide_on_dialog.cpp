#include "ui/visibility/hide_on_dialog.h"

#include <utility>

#include "engine/templates/component_class.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

void HideOnDialog::OnCreated() {
  RootUI& root = RootUI::Instance();
  Listen(root.firstDialogOpened, [this] { Hide(); });
  Listen(root.lastDialogClosed, [this] { ShowAgain(); });
}

// The root says it again when a dialog opens during a speech.
void HideOnDialog::Hide() {
  if (std::exchange(hidden_, true)) return;
  if (customHandler) return customHandler(true);
  shouldShow_ = Object().IsActive();
  Object().SetActive(false);
}

void HideOnDialog::ShowAgain() {
  // Another handler may have opened the next one.
  const RootUI& root = RootUI::Instance();
  if (IsDestroyed() || root.HasDialog() || root.HasOutsideDialog()) return;
  const bool wasHidden = std::exchange(hidden_, false);
  if (customHandler) return customHandler(false);
  if (wasHidden && shouldShow_) Object().SetActive(true);
}

REGISTER_COMPONENT(HideOnDialog);

}  // namespace vorn
