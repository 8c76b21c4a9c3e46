/*
 * Types strings of keys into a text editor and compares the text and caret that result. Each case
 * starts from the same text with an empty clipboard, so none depends on another.
 */
#include "engine/widgets/controls/text_input.h"

#include <gtest/gtest.h>

#include "engine/support/test_hand.h"
#include "engine/templates/setting_text.h"

namespace vorn {
namespace {

TEST(TextEditor, KeysEditByCharactersAndWords) {
  // "+" holds Shift, "^" Control, and "'" types the rest. The result shows the caret.
  const std::pair<const char*, const char*> cases[] = {
      {"Backspace Backspace", "grü gr|"},
      {"Left Left 'x", "grü grx|ün"},
      {"Home Delete Left End Right", "rü grün|"},
      {"^Left +Home Right 'a", "grü a|grün"},
      {"^Backspace", "grü |"},
      {"+Left ^X Home ^V ^V", "nn|grü grü"},
      {"+Left ^X Home +Insert", "n|grü grü"},
      {"^A ^V +Insert", "grü grün|"},  // nothing was copied
      {"^A 'a\1b", "a b|"},
      {"'1😀23456", "grü grün1😀2|"},
      {"'123😀", "grü grün123|"},
      {"'a#b", "grü grünab|"},
  };
  for (const auto& [keys, result] : cases) {
    std::string copied;
    const Input::Clipboard clipboard{[&] { return copied; }, [&](auto& text) { copied = text; }};
    TextEditor editor;
    // Counted in UTF-16 units: the 8 characters of the text leave 4, which "1😀2" fills as the
    // emoji takes two. After "123" one is left, so the emoji is dropped whole.
    editor.limit = 12;
    // A zero character refuses what was typed.
    editor.validator = [](auto, size_t, char32_t typed) { return typed == '#' ? U'\0' : typed; };
    editor.SetText("grü grün");
    for (std::string_view key : Words(keys)) {
      // The initialisers run in this order, so a key with both marks would need "+" before "^".
      KeyStroke stroke{.shift = TakeWord(key, "+"), .control = TakeWord(key, "^")};
      // The mark must be taken off before the key is copied on the next line.
      std::string& meant = TakeWord(key, "'") ? stroke.text : stroke.key;
      meant = key;
      editor.Apply(stroke, clipboard);
    }
    // The caret is an offset in bytes, as insert needs it; ü takes two.
    EXPECT_EQ(std::string(editor.Text()).insert(editor.Caret(), "|"), result) << keys;
  }
}

}  // namespace
}  // namespace vorn
