/*
 * Edits a string by way of two byte offsets, the caret and the anchor, which are equal when
 * nothing is selected. Apply translates keys into caret movements and calls to Insert, through
 * which each change of the text passes, deletions included.
 */
#include "engine/widgets/controls/text_editor.h"

#include <algorithm>

#include "foundation/text/utf8.h"

namespace vorn {
namespace {

bool ContinuesCharacter(char byte) {
  return (byte & 0xC0) == 0x80;
}

}  // namespace

void TextEditor::SetText(std::string_view text) {
  SelectAll();
  Insert(text);
}

size_t TextEditor::SelectionStart() const {
  return std::min(caret_, anchor_);
}

size_t TextEditor::SelectionEnd() const {
  return std::max(caret_, anchor_);
}

void TextEditor::MoveCaret(size_t offset, bool selecting) {
  caret_ = std::min(offset, text_.size());
  if (!selecting) anchor_ = caret_;
}

void TextEditor::SelectAll() {
  anchor_ = 0;
  caret_ = text_.size();
}

void TextEditor::Insert(std::string_view typed) {
  const std::string plain = WithoutControlCharacters(RepairUtf8(typed));
  text_.erase(SelectionStart(), SelectionEnd() - SelectionStart());
  MoveCaret(SelectionStart(), false);
  // Measured after the selection is gone, so that the text replaced makes room for the new.
  int32_t length = Utf16Length(text_);
  for (size_t position = 0; position < plain.size();) {
    char32_t character = NextCodePoint(plain, position);
    // The validator sees the characters already inserted by this call.
    if (validator) character = validator(text_, caret_, character);
    if (character == 0 || (canShow && !canShow(character))) continue;
    std::string bytes;
    AppendUtf8(bytes, character);
    length += Utf16Length(bytes);
    // The first character that doesn't fit ends the insertion. With a limit of 3 and "ab" written,
    // an emoji of two units stops it, and a "c" after it isn't tried.
    if (limit > 0 && length > limit) return;
    text_.insert(caret_, bytes);
    MoveCaret(caret_ + bytes.size(), false);
  }
}

size_t TextEditor::Step(bool forwards, bool byWord) const {
  const auto isStop = [&](size_t offset) {
    // A word starts after a blank: from 0 in "ab  cd" the caret goes to 4. The loop doesn't ask at
    // either end of its way, so both indices are valid.
    return byWord ? text_[offset - 1] == ' ' && text_[offset] != ' '
                  : !ContinuesCharacter(text_[offset]);
  };
  const size_t end = forwards ? text_.size() : 0;
  size_t offset = caret_;
  while (offset != end) {
    offset += forwards ? 1 : -1;
    if (offset != end && isStop(offset)) break;
  }
  return offset;
}

void TextEditor::Apply(const KeyStroke& stroke, const Input::Clipboard& clipboard) {
  const auto& [key, typed, shift, control] = stroke;
  if (!typed.empty()) {
    Insert(typed);
  } else if (key == "Left" || key == "Right") {
    const bool forwards = key == "Right";
    const size_t selectionEdge = forwards ? SelectionEnd() : SelectionStart();
    MoveCaret(HasSelection() && !shift ? selectionEdge : Step(forwards, control), shift);
  } else if (key == "Home" || key == "End") {
    MoveCaret(key == "End" ? text_.size() : 0, shift);
  } else if (key == "Backspace" || key == "Delete") {
    // Without a selection, the character or word to delete is selected first. At the end of the
    // text that selection is empty and nothing goes.
    if (!HasSelection()) MoveCaret(Step(key == "Delete", control), true);
    Insert("");
  } else if (control && key == "A") {
    SelectAll();
  } else if ((control && key == "V") || (shift && key == "Insert")) {
    // What was copied may be no text.
    if (const std::string copied = clipboard.read(); !copied.empty()) Insert(copied);
  } else if (control && (key == "C" || key == "X") && HasSelection()) {
    clipboard.write(text_.substr(SelectionStart(), SelectionEnd() - SelectionStart()));
    if (key == "X") Insert("");
  }
}

}  // namespace vorn
