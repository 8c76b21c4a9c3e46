// What the dialog stack needs of a dialog. Screens derive from BaseDialog.
#pragma once

#include "engine/scene/handlers.h"
#include "engine/scene/scene_object.h"
#include "ui/dialogs/ui_action_handler.h"

namespace vorn {

class DialogSymbol;

class QVBaseDialog : public Component, public IUIActionHandler {
 public:
  // Does nothing the second time. A dialog that is destroyed without it never tells `closed`.
  void Close() override;
  bool IsClosed() const { return isClosed_; }
  Handlers<> closed;

  DialogSymbol* Frame() const;  // the first on or below its object; null for none

  // Whether queued news waits for it, also while it is covered. A menu says no.
  virtual bool IsBlocking() const { return true; }
  // What is bought arrives where it was bought: news comes over a shop whatever that covers.
  virtual bool IsShop() const { return false; }
  virtual bool HasBlurredBackground() const { return false; }

  // ---- The ways out; each closes it unless a screen decides otherwise ----
  virtual void CloseClicked() { Close(); }
  virtual void BackClicked() { Close(); }
  virtual void CloseFromBackground() { Close(); }
  virtual void CloseFromEscKey() { CloseFromBackground(); }

  // ---- The stack tells it ----
  virtual void DialogShown() { TransitionDialogIn(); }
  virtual void MovedToDialogQueue() { TransitionDialogOut(); }  // another covers it
  virtual void MovedDialogToTop() { TransitionDialogIn(); }

  // The actions "Close", "CloseClicked" and "BackClicked".
  void Declare(Settings& settings) override;

 protected:
  // Who overrides one calls it too.
  void OnFirstFrame() override;
  void OnFrame() override;

  virtual void TransitionDialogIn() { Object().SetActive(true); }
  virtual void TransitionDialogOut();  // when it is covered, and when it closes

 private:
  bool isClosed_ = false;
};

}  // namespace vorn
