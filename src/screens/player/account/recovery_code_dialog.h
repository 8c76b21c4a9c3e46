// Takes a recovery code. If the server knows it, the device becomes that account's, and the game
// starts anew.
#pragma once

#include <string>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class FadingNote;
class TextInput;

class RecoveryCodeDialog : public BaseDialog {
 public:
  static RecoveryCodeDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void ConfirmClicked();

  Handle<TextInput> input_;
  Handle<FadingNote> errorText_;
};

}  // namespace vorn
