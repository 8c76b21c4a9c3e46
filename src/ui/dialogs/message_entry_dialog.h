// Asks the player for one line of text, checks it, and tells its caller once, as it closes.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/math/color.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class TextInput;

class MessageEntryDialog : public BaseDialog {
 public:
  struct Question {
    std::string title, desc;
    std::string callToAction;  // "Continue" without
    bool standsOut = true;     // its button; off for what hurts
    // However it is closed; read Submitted() and the input.
    std::function<void(MessageEntryDialog&)> finished;
  };

  // Each null if there is no template.
  static MessageEntryDialog* Show(Question question);
  static MessageEntryDialog* ShareReplay(Question question);

  // For its text, limit and validator.
  TextInput& Input() const { return *input_; }
  void SetHint(std::string text);
  void TellLimits();  // while he types; set a limit too
  bool Submitted() const { return submitted_; }

  int32_t minLength = 1;                                    // [UTF-16 units]
  std::function<bool(const std::string&)> submitPredicate;  // decides in the place of minLength

  void Close() override;
  void Declare(Settings& settings) override;

 private:
  static MessageEntryDialog* Ask(MessageEntryDialog* dialog, Question question);
  void OnCreated() override;
  void OnFrame() override;
  bool MaySubmit() const;
  void Submit();
  void TextChange();

  Handle<Label> desc_, hint_;
  Handle<TextInput> input_;
  Handle<ButtonSymbol> submit_, plainSubmit_;
  Color limitColor_;
  std::function<void(MessageEntryDialog&)> finished_;
  bool submitted_ = false;
  bool tellsLimits_ = false;
};

}  // namespace vorn
