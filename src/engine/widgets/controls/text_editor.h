// A text with a caret and a selection, and what keys do to it. Offsets count bytes of UTF-8.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/input/input.h"

namespace vorn {

class TextEditor {
 public:
  int32_t limit = 0;  // [UTF-16 units]; 0 for none
  // Gives the character to put at that offset of the text, or 0 for none.
  std::function<char32_t(std::string_view text, size_t offset, char32_t typed)> validator;
  std::function<bool(char32_t)> canShow;  // others are left out; without it all can be shown

  const std::string& Text() const { return text_; }
  void SetText(std::string_view text);  // as if it were typed

  size_t Caret() const { return caret_; }
  size_t SelectionStart() const;
  size_t SelectionEnd() const;
  void MoveCaret(size_t offset, bool selecting);
  void SelectAll();

  // In the place of the selection. A control character becomes a blank; what exceeds the limit is
  // left out.
  void Insert(std::string_view typed);
  // Typing, the arrows, Home, End, Backspace, Delete; with Control A, C, X, V, and by words; with
  // Shift Insert.
  void Apply(const KeyStroke& stroke, const Input::Clipboard& clipboard);

 private:
  size_t Step(bool forwards, bool byWord) const;
  bool HasSelection() const { return caret_ != anchor_; }

  std::string text_;
  size_t caret_ = 0;
  size_t anchor_ = 0;  // the other end of the selection
};

}  // namespace vorn
