/*
 * Connects a TextEditor, which holds the text and the caret, with the widgets that show them.
 * Touches and keys change the editor, and ShowText then updates the label and tells the listeners
 * if the text differs from what they know. OnLateFrame places the caret and the selection each
 * frame, adds text still being composed and slides the label so that the caret stays visible.
 */
#include "engine/widgets/controls/text_input.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/text/font.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"

namespace vorn {

void TextInput::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Require("written", written_);
  settings.Require("caret", caret_);
  settings.Require("selection", selection_);
  settings.Add("hint", hint_);
  settings.Add("limit", editor_.limit);
  settings.Add("takesFocus", takesFocus_);
  settings.Add("masked", masked_);
  settings.Add("onChange", onChange_);
  settings.Add("onSubmit", onSubmit_);
}

void TextInput::OnCreated() {
  Control::OnCreated();
  written_->SetMarkup(false);
  editor_.canShow = [this](char32_t character) {
    const Font* font = written_ ? written_->GetFont() : nullptr;
    // Glyph 0 is what a font gives for a character it lacks. Without a font, everything is let
    // through.
    return !font || font->GlyphFor(character).shape.index != 0;
  };
  written_->SetText(Written());
}

void TextInput::OnFirstFrame() {
  if (takesFocus_) SetFocus(true);
}

void TextInput::OnEnabled() {
  // It may have been selected while it was hidden, as by the dialog above it that closes.
  if (Service<TouchRouter>().Selected() == &Object()) OnSelect(true);
}

void TextInput::OnDisabled() {
  SetFocus(false);
  // Ends the editing here even if the router hasn't reported the change; `hasFocus_` keeps `ended`
  // from being raised twice.
  OnSelect(false);
}

void TextInput::SetText(std::string_view text) {
  editor_.SetText(text);
  ShowText();
}

std::string TextInput::Written() const {
  std::string written = masked_ ? std::string(Text().size(), '*') : Text();
  return written.insert(std::min(editor_.Caret(), written.size()), composition_);
}

void TextInput::ShowText() {
  steadySince_ = SceneClock().UnscaledTime();
  // Records the text before anyone is told, so a listener that sets the same text again stops
  // here.
  if (std::exchange(told_, Text()) == Text()) return;
  written_->SetText(Written());
  changed.Raise();
  onChange_();
}

void TextInput::SetFocus(bool focus) {
  TouchRouter& router = Service<TouchRouter>();
  // Giving up the focus clears the selection only if it is this field, so another one that has it
  // keeps it.
  if (focus || router.Selected() == &Object()) router.Select(focus ? &Object() : nullptr);
}

void TextInput::OnSelect(bool selected) {
  steadySince_ = SceneClock().UnscaledTime();
  if (std::exchange(hasFocus_, selected) && !selected) ended.Raise();
}

void TextInput::OnPress(bool down) {
  if (down) CaretToTouch(false);
}

bool TextInput::KeepsDrag(Vector2 movement) const {
  return std::fabs(movement.x) > std::fabs(movement.y);
}

void TextInput::CaretToTouch(bool selecting) {
  const auto point = TouchIn(written_->Object());
  if (point) editor_.MoveCaret(written_->OffsetAt(*point), selecting);
  ShowText();
}

void TextInput::OnKey(const KeyStroke& stroke) {
  if (stroke.key == "Return" || stroke.key == "Keypad Enter") {
    submitted.Raise();
    onSubmit_();
    SetFocus(false);
  } else {
    editor_.Apply(stroke, Service<Input>().clipboard);
    ShowText();
  }
}

void TextInput::OnLateFrame() {
  const bool composes = hasFocus_ && !masked_;
  const std::string composition = composes ? Service<Input>().Composition() : "";
  if (std::exchange(composition_, composition) != composition) written_->SetText(Written());
  // While something is composed the label holds more than the editor's text, and the selection's
  // offsets wouldn't match it.
  const bool selects =
      hasFocus_ && composition_.empty() && editor_.SelectionStart() != editor_.SelectionEnd();
  // On in the first half of each second since the last change: 1.7 s gives 0.7, so it is off.
  const bool blinksOn = std::fmod(SceneClock().UnscaledTime() - steadySince_, 1) < 0.5;
  if (hint_) hint_->SetActive(Written().empty());
  caret_->Object().SetActive(hasFocus_);
  caret_->SetAlpha(blinksOn);
  selection_->Object().SetActive(selects);

  // The caret stands behind the composed text. Without focus, offset 0 slides the label back to
  // its beginning.
  const Rect caret = written_->CaretAt(hasFocus_ ? editor_.Caret() + composition_.size() : 0);
  PlaceOver(*caret_, {caret.x, caret.y, caret_->Size().x, caret.height});
  if (selects) {
    PlaceOver(*selection_, Rect::Between(written_->CaretAt(editor_.SelectionStart()).Min(),
                                         written_->CaretAt(editor_.SelectionEnd()).Max()));
  }
  SlideToCaret(caret);
}

void TextInput::SlideToCaret(const Rect& caret) {
  const Panel* window = written_->GetPanel();
  // Only a clipping panel inside this field counts. One further out clips more than the text.
  if (!window || !window->Clips() || !window->Object().IsWithin(Object())) return;
  SceneObject& label = written_->Object();
  const Rect shown = Transformed(window->ClipRect(), SpaceBetween(window->Object(), &label));
  const float room = shown.width - caret_->Size().x;
  const float start = written_->CaretAt(0).x, end = written_->CaretAt(Written().size()).x;
  const float at = caret.x - start;
  // Moves no more than needed to keep the caret in the window, and leaves no gap behind the text's
  // end. With a room of 100, a text of 250 and the caret at 180, a slide of 0 becomes 80. If the
  // text then shrinks to 120 with the caret at its end, it becomes 20.
  const float slide = std::min(std::clamp(slide_, at - std::max(room, 0.0f), at),
                               std::max(end - start - room, 0.0f));
  label.SetLocalPosition(label.LocalPosition() + Vector3{std::exchange(slide_, slide) - slide});
}

REGISTER_COMPONENT(TextInput);

}  // namespace vorn
