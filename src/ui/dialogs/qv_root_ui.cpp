/*
 * Keeps the dialogs as a stack, with the top one in current_ and the covered ones in queued_,
 * whose back is the next to return. Adding a dialog covers the current one at once, but a close is
 * noticed later, in OnLateFrame(), which brings back a covered dialog or winds the stack down.
 * hasRealDialog_ holds through that winding down, and isClosingLastDialog_ marks the time in which
 * the last dialog may still be fading. Events are raised in the middle of these steps, so state is
 * set before them and read again after.
 */
#include "ui/dialogs/qv_root_ui.h"

#include <algorithm>
#include <utility>

#include "config/access/config.h"
#include "engine/drawing/screen.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/logging/logger.h"

namespace vorn {

void QVRootUI::OnCreated() {
  widgets_ = Object().Get<UiRoot>();
  hudsHolder_ = &SceneObject::Create("HUD", &Object());
  Object().survivesSceneLoads = true;
  Listen(Scene::Current().loaded, [this] {
    Logger::LogCh(LogChannels::UI, "Scene was loaded, removing all UI elements.");
    RemoveElementsForSceneLoad();
  });
}

void QVRootUI::RemoveElementsForSceneLoad() {
  // The holder outlasts the load together with the root, so its elements must be removed by hand.
  // They are destroyed without Close(), and `closed` isn't raised for them.
  for (const auto& element : hudsHolder_->Children()) {
    if (!element->Get<QVUISceneLoadPersisted>()) element->Destroy();
  }
}

// ---- Adding ----

SceneObject& QVRootUI::Add(const ObjectTemplate& element) {
  return UIUtils::AddChild(*hudsHolder_, element);
}

SceneObject& QVRootUI::AddDialog(const ObjectTemplate& dialog) {
  // There is also no current dialog while the last one fades, so opening one then counts as a
  // first opening again.
  if (!current_) OnFirstDialogQueue();
  SceneObject& object = Add(dialog);
  if (!object.Get<QVBaseDialog>()) {
    Logger::WarnCh(LogChannels::UI,
                   "Dialog does not have QVBaseDialog component. It will work, but better to have "
                   "that component or extend from it.");
  }
  // A template without the component gets a plain one, as the stack can track nothing else.
  ProcessAddedDialog(object.GetOrAdd<QVBaseDialog>());
  return object;
}

void QVRootUI::OnFirstDialogQueue() {
  EndClosingLastDialogIfNeeded();
  firstDialogOpened.Raise();
}

// If a dialog opens while the last one still fades, this raises the outstanding lastDialogClosed
// ahead of firstDialogOpened. It raises the event directly and not through
// OnLastDialogQueueClosed(), whose override in RootUI would fade out the veil that has just begun
// to fade in.
void QVRootUI::EndClosingLastDialogIfNeeded() {
  if (!std::exchange(isClosingLastDialog_, false)) return;
  hasRealDialog_ = false;
  lastDialogClosed.Raise();
}

void QVRootUI::ProcessAddedDialog(QVBaseDialog& dialog) {
  hasRealDialog_ = true;
  isClosingLastDialog_ = false;
  // Opening A, B and C in turn leaves C current and queued_ as {A, B}. A covered dialog that has
  // already closed is queued too, but not told to move; PromoteQueuedDialog() clears it away.
  if (QVBaseDialog* covered = std::exchange(current_, &dialog)) {
    queued_.push_back(covered);
    if (!covered->IsClosed()) covered->MovedToDialogQueue();
  }
  if (!dialog.IsClosed()) dialog.DialogShown();
  dialogOpened.Raise(dialog);
}

// ---- Winding down ----

void QVRootUI::OnLateFrame() {
  if (hasRealDialog_ && !isClosingLastDialog_ && (!current_ || current_->IsClosed())) {
    ReplaceCurrentDialog();
  }
  // This can follow in the same frame as the replacement, if the closed dialog is already gone or
  // inactive. The flags are cleared before the call, so a handler that opens a dialog sets them
  // anew and they aren't overwritten.
  if (isClosingLastDialog_ && (!closingDialog_ || !closingDialog_->IsActiveInHierarchy())) {
    isClosingLastDialog_ = hasRealDialog_ = false;
    OnLastDialogQueueClosed();
  }
}

// A handler of any of these events may open another dialog, which then is the current one.
void QVRootUI::ReplaceCurrentDialog() {
  // current_ must be empty before dialogClosed is raised: a dialog opened by a handler then
  // becomes the current one, and the check after the event leaves it there with the queue
  // untouched.
  closingDialog_ = current_ ? &current_->Object() : nullptr;
  current_ = nullptr;
  dialogClosed.Raise();
  if (current_) return;

  PromoteQueuedDialog();
  if (current_) return dialogRevealed.Raise(*current_);
  isClosingLastDialog_ = true;
  lastDialogCloseStarted.Raise();
}

// Goes from the newest down to the first that is still open. With queued_ as {A, B, C}, C gone and
// B closed, C is skipped, B destroyed, and A becomes current.
void QVRootUI::PromoteQueuedDialog() {
  while (!current_ && !queued_.empty()) {
    QVBaseDialog* dialog = queued_.back();
    queued_.pop_back();
    if (!dialog) continue;
    if (dialog->IsClosed()) {
      dialog->Object().Destroy();
    } else {
      current_ = dialog;
      dialog->MovedDialogToTop();
    }
  }
}

// ---- The stack ----

const QVBaseDialog* QVRootUI::FindOpenDialog() const {
  // Between its Close() and the next late frame current_ is still the closed dialog, so the search
  // may have to go on below it.
  if (current_ && !current_->IsClosed()) return current_;
  const auto isOpen = [](const QVBaseDialog* dialog) { return dialog && !dialog->IsClosed(); };
  const auto top = std::find_if(queued_.rbegin(), queued_.rend(), isOpen);
  return top == queued_.rend() ? nullptr : *top;
}

bool QVRootUI::HasDialog() const {
  return hasRealDialog_ ||
         (HasOutsideDialog() &&
          Config::IsFeatureEnabled(ClientFeatureType::SpeechDialogAndUIDialogFixes));
}

// Covered dialogs count from the top down to the nearest open shop, which isn't asked itself. With
// queued_ as {A, shop, B} under a menu, B decides and A is left out; without a shop all are asked.
// The current dialog's IsBlocking() comes before IsShop(), so a shop on top that blocks gives
// true.
bool QVRootUI::HasBlockingDialog() const {
  const auto blocks = [](const QVBaseDialog* dialog) { return dialog && dialog->IsBlocking(); };
  const auto sells = [](const QVBaseDialog* dialog) {
    return dialog && dialog->IsShop() && !dialog->IsClosed();
  };
  if (blocks(current_)) return true;
  if (sells(current_)) return false;
  return std::any_of(queued_.rbegin(), std::find_if(queued_.rbegin(), queued_.rend(), sells),
                     blocks);
}

void QVRootUI::CloseCurrentDialog() {
  if (current_) current_->Close();
}

void QVRootUI::CloseAllDialogs() {
  // Works on its own copy of the queue, from the top down, so a dialog that a `closed` handler
  // opens meanwhile can't disturb the loop.
  const auto covered = std::exchange(queued_, {});
  if (current_ && !current_->IsClosed()) current_->Close();
  for (auto dialog = covered.rbegin(); dialog != covered.rend(); ++dialog) {
    if (*dialog && !(*dialog)->IsClosed()) (*dialog)->Close();
  }
}

// Leaves the current dialog alone and keeps the oldest covered one: {A, B, C} becomes {A}. The
// others are destroyed without Close(), so their `closed` isn't raised.
void QVRootUI::CloseAllButBottomDialog() {
  for (; queued_.size() > 1; queued_.pop_back()) {
    if (queued_.back()) queued_.back()->Object().Destroy();
  }
}

void QVRootUI::DestroyAllInactiveDialogs() {
  for (QVBaseDialog* dialog : Object().GetAllInChildren<QVBaseDialog>(Inactive::kInclude)) {
    if (dialog->Object().IsActiveInHierarchy()) continue;
    // Taken off the queue before it is destroyed. An inactive current dialog needs no such step,
    // as the next late frame finds it gone.
    std::erase(queued_, dialog);
    dialog->Object().Destroy();
  }
}

void QVRootUI::StashDialog(QVBaseDialog& dialog) {
  dialog.Object().SetActive(false);
  // The next late frame treats this like a close: dialogClosed is raised and the dialog below
  // comes back, though the stashed one is merely hidden.
  if (current_ == &dialog) current_ = nullptr;
  std::erase(queued_, &dialog);
}

void QVRootUI::RestoreDialog(QVBaseDialog& dialog) {
  dialog.Object().SetActive(true);
  ProcessAddedDialog(dialog);
}

// ---- The screen ----

int32_t QVRootUI::Height() const {
  return widgets_->ActiveHeight();
}

int32_t QVRootUI::Width() const {
  const Screen& screen = Service<Screen>();
  // Scales the height by the screen's aspect: 640 units on 1920 by 1080 pixels give 1137, with the
  // fraction cut off.
  return Height() * screen.Width() / screen.Height();
}

bool QVRootUI::IsTouchHittingUI(bool ignorePassThrough) {
  const SceneObject* hit = Service<TouchRouter>().Raycast(Service<Input>().PointerPosition());
  return hit && !(ignorePassThrough && hit->Get<QVUITouchHitPassThough>());
}

void QVRootUI::SetTouchControlsEnabled(bool enabled) {
  Service<TouchRouter>().enabled = enabled;
}

REGISTER_COMPONENT(QVUISceneLoadPersisted);
REGISTER_COMPONENT(QVUITouchHitPassThough);

}  // namespace vorn
