/*
 * Brings the ways out of a dialog together: template actions, the frame's buttons and the escape
 * key end in Close() unless a screen overrides them. Close() happens once, and covering a dialog
 * shares its way out through TransitionDialogOut().
 */
#include "ui/dialogs/qv_base_dialog.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/touch/touch_router.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/dialogs/escape_key.h"

namespace vorn {

void QVBaseDialog::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Action("Close", this, &QVBaseDialog::Close);
  settings.Action("CloseClicked", this, &QVBaseDialog::CloseClicked);
  settings.Action("BackClicked", this, &QVBaseDialog::BackClicked);
}

DialogSymbol* QVBaseDialog::Frame() const {
  return Object().GetInChildren<DialogSymbol>(Inactive::kInclude);
}

void QVBaseDialog::OnFirstFrame() {
  DialogSymbol* frame = Frame();
  if (!frame) return;
  // Fills only an empty handler, so one set before the first frame stays in force.
  if (!frame->closeClicked) frame->closeClicked = [this] { CloseClicked(); };
  if (!frame->backClicked) frame->backClicked = [this] { BackClicked(); };
}

void QVBaseDialog::OnFrame() {
  AwaitEscape(*this, [this] {
    if (!isClosed_) CloseFromEscKey();
  });
}

void QVBaseDialog::Close() {
  // Set before all else: a handler of `closed` that calls Close() again returns here, and
  // TransitionDialogOut() can tell closing from being covered.
  if (std::exchange(isClosed_, true)) return;
  Service<TouchRouter>().EndClicksOn(Object());  // while it fades
  TransitionDialogOut();
  closed.Raise();
}

void QVBaseDialog::TransitionDialogOut() {
  if (isClosed_) Object().Destroy();
}

REGISTER_COMPONENT(QVBaseDialog);

}  // namespace vorn
