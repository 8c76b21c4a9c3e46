// A field in which the player writes one line. It has the focus while it is the selected object.
// `caret` and `selection` are widgets with place="free" inside the label `written`, which slides
// behind the clipping panel that it is in; `hint` is shown while there is no text.
#pragma once

#include <string>
#include <string_view>

#include "engine/templates/action_call.h"
#include "engine/widgets/controls/text_editor.h"
#include "engine/widgets/touch/control.h"

namespace vorn {

class Label;

class TextInput : public Control {
 public:
  const std::string& Text() const { return editor_.Text(); }
  void SetText(std::string_view text);
  int32_t Limit() const { return editor_.limit; }
  void SetLimit(int32_t utf16Units) { editor_.limit = utf16Units; }
  void SetValidator(decltype(TextEditor::validator) validator) {
    editor_.validator = std::move(validator);
  }

  void SetFocus(bool focus);
  void SelectAll() { editor_.SelectAll(); }  // so that typing replaces it

  Event<> changed;    // by the player or by SetText
  Event<> submitted;  // by Return, which then ends the editing
  Event<> ended;      // it has lost the focus

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnSelect(bool selected) override;
  void OnPress(bool down) override;
  void OnDrag(Vector2 /*movement*/) override { CaretToTouch(true); }
  bool KeepsDrag(Vector2 movement) const override;
  void OnDoubleClick() override { editor_.SelectAll(); }
  void OnKey(const KeyStroke& stroke) override;

  void CaretToTouch(bool selecting);
  void ShowText();
  std::string Written() const;
  void SlideToCaret(const Rect& caret);

  TextEditor editor_;
  std::string told_;         // what the label and the listeners know of
  std::string composition_;  // shown at the caret, and no part of the text yet
  Handle<Label> written_;
  Handle<SceneObject> hint_;
  Handle<Widget> caret_, selection_;
  ActionCall onChange_, onSubmit_;
  bool takesFocus_ = false;  // as it appears: for the one field of a dialog
  bool masked_ = false;      // shows a star for each byte, so that the caret's offsets hold
  bool hasFocus_ = false;
  double steadySince_ = 0;  // [s] the caret doesn't blink while it moves
  float slide_ = 0;         // [units] of the label, to the left
};

}  // namespace vorn
