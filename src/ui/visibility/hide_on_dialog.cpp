#include "ui/visibility/hide_on_dialog.h"

#include <algorithm>
#include <utility>

#include "config/access/config.h"
#include "engine/templates/component_class.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {

void HideOnDialog::OnCreated() {
  RootUI& root = RootUI::Instance();
  Listen(root.firstDialogOpened, [this] { FirstDialogOpened(); });
  if (!unhidesEarly_) ShowAgainAt(root.lastDialogClosed);
}

void HideOnDialog::UnhideEarly() {
  unhidesEarly_ = true;
  ShowAgainAt(RootUI::Instance().lastDialogCloseStarted);
}

void HideOnDialog::ShowAgainAt(Event<>& event) {
  onLastClosed_ = event.Subscribe([this] { LastDialogClosed(); });
}

void HideOnDialog::FirstDialogOpened() {
  ++hiddenForDialogCount_;
  if (std::exchange(hidden_, true)) return;
  if (customHandler) return customHandler(true);
  shouldShow_ = Object().IsActive();
  Object().SetActive(false);
}

void HideOnDialog::LastDialogClosed() {
  if (IsDestroyed()) return;
  hiddenForDialogCount_ = std::max(hiddenForDialogCount_ - 1, 0);
  if (hiddenForDialogCount_ > 0) return;
  if (Config::IsFeatureEnabled(ClientFeatureType::SpeechDialogAndUIDialogFixes) &&
      RootUI::Instance().HasOutsideDialog()) {
    return;
  }
  const bool wasHidden = std::exchange(hidden_, false);
  if (customHandler) return customHandler(false);
  if (wasHidden && shouldShow_) Object().SetActive(true);
}

REGISTER_COMPONENT(HideOnDialog);

}  // namespace vorn
