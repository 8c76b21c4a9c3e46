// The dialog stack: one current dialog, and those that it covers. It notices in each late frame
// that the current one has closed or is gone, and brings back the one below. See RootUI.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"
#include "ui/dialogs/qv_base_dialog.h"

namespace vorn {

class ObjectTemplate;
class UiRoot;

// On a dialog or HUD that scene loads leave in place.
class QVUISceneLoadPersisted : public Component {};
// On a widget that catches touches and lets the world have them too.
class QVUITouchHitPassThough : public Component {};

class QVRootUI : public Component {
 public:
  // ---- Adding ----
  SceneObject& Add(const ObjectTemplate& element);  // a HUD, an overlay: not on the stack
  SceneObject& AddDialog(const ObjectTemplate& dialog);

  // ---- The stack ----
  QVBaseDialog* GetCurrentDialog() const { return current_; }  // it may be closed
  const QVBaseDialog* FindOpenDialog() const;  // the topmost that isn't closed; null for none
  // From the opening of the first until the last has faded out, or while a character speaks.
  bool HasDialog() const;
  bool HasBlockingDialog() const;
  bool HasQueuedDialogs() const { return !queued_.empty(); }
  bool HasOutsideDialog() const { return outsideDialogCount_ > 0; }
  template <class T>
  bool IsDialogQueued() const {
    for (const QVBaseDialog* dialog : queued_) {
      if (dialog && dialog->Object().Get<T>()) return true;
    }
    return false;
  }

  Event<> firstDialogOpened;  // before it is made
  Event<QVBaseDialog&> dialogOpened, dialogRevealed;
  Event<> dialogClosed;
  Event<> lastDialogCloseStarted;  // it may still be fading
  Event<> lastDialogClosed;

  void CloseCurrentDialog();
  void CloseAllDialogs();          // a screen may refuse
  void CloseAllButBottomDialog();  // of those that are covered
  void DestroyAllInactiveDialogs();

  // Off the stack and back on top of it, without closing.
  void StashDialog(QVBaseDialog& dialog);
  void RestoreDialog(QVBaseDialog& dialog);

  // ---- The screen ----
  UiRoot& Widgets() const { return *widgets_; }  // converts between pixels and units
  int32_t Width() const;                         // [units]
  int32_t Height() const;
  // Under the pointer.
  static bool IsTouchHittingUI(bool ignorePassThrough);
  static void SetTouchControlsEnabled(bool enabled);

 protected:
  void OnCreated() override;
  virtual void RemoveElementsForSceneLoad();
  virtual void OnFirstDialogQueue();
  virtual void OnLastDialogQueueClosed() { lastDialogClosed.Raise(); }
  bool HasRealDialog() const { return hasRealDialog_; }

  Handle<SceneObject> hudsHolder_;
  int32_t outsideDialogCount_ = 0;

 private:
  void OnLateFrame() override;
  void ProcessAddedDialog(QVBaseDialog& dialog);
  void ReplaceCurrentDialog();
  void PromoteQueuedDialog();
  void EndClosingLastDialogIfNeeded();

  Handle<UiRoot> widgets_;
  Handle<QVBaseDialog> current_;
  std::vector<Handle<QVBaseDialog>> queued_;  // the oldest first; some may be closed or gone
  bool hasRealDialog_ = false;
  bool isClosingLastDialog_ = false;
  Handle<SceneObject> closingDialog_;
};

}  // namespace vorn
