// Tries the fonts of the system on texts in several scripts: ui/devtools/font_test. A font that the
// machine lacks is shown in the game's own.
#pragma once

#include <deque>
#include <memory>
#include <string>

#include "engine/widgets/text/font.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;

class SystemFontTest : public BaseDialog {
 public:
  static SystemFontTest* Show();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void NextFont();
  void PrevFont();
  void NextText();
  void PrevText();
  void NextSize() { ChangeSize(1); }
  void PrevSize() { ChangeSize(-1); }
  void ChangeSize(int32_t by);
  void Draw();

  Handle<Label> fontLbl_, label_;
  std::deque<std::string> fonts_, sampleStrings_;  // the first is the present one
  std::unique_ptr<Font> font_;
  Handle<Font> ownFont_;
};

}  // namespace vorn
