// Asks for the player's e-mail address, once on a device and before he plays online. The address
// goes to the session's analytics, and isn't kept.
#pragma once

#include <functional>
#include <string_view>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class TextInput;

class EmailAccessDialog : public BaseDialog {
 public:
  static bool EnteredBefore();
  static EmailAccessDialog* Show(std::function<void()> successCallback);

  void CloseFromEscKey() override {}
  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;
  void ConfirmClicked();

  Handle<TextInput> input_;
  Handle<ButtonSymbol> submitButton_;
  std::function<void()> successCallback_;
};

// As "ada@mail.example.org". Each piece has two characters or more, the last up to five letters.
bool IsEmailAddress(std::string_view text);

}  // namespace vorn
