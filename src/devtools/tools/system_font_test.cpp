/*
 * Shows sample texts in the fonts of the machine, to see which scripts each can draw. The chosen
 * font and text are those at the front of two lists; the buttons rotate a list and Draw() then
 * shows what has come to the front. A font is looked up by name among the system's files at each
 * draw, and the label's own font stands in if there is none. The lists are filled in the first
 * frame, which has to come before any rotation or draw.
 */
#include "devtools/tools/system_font_test.h"

#include <algorithm>
#include <cctype>
#include <filesystem>

#include "engine/assets/assets.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "system/files/folder.h"

namespace vorn {
namespace {

constexpr char kSystemFonts[] = "/usr/share/fonts";

// The names in their first order. The dialog rotates a copy, so each new one begins with "Arial".
const std::deque<std::string> kFonts{"Arial",
                                     "AppleGothic",
                                     "Hiragino Kaku Gothic ProN",
                                     "Arial Unicode MS",
                                     "Heiti K",
                                     "DB LCD Temp",
                                     "Helvetica",
                                     "Marker Felt",
                                     "Times New Roman",
                                     "Verdana",
                                     "Georgia",
                                     "Arial Rounded MT Bold",
                                     "Trebuchet MS",
                                     "Heiti TC",
                                     "Geeza Pro",
                                     "Courier",
                                     "ArialMT",
                                     "Heiti J",
                                     "Arial Hebrew",
                                     "Courier New",
                                     "Zapfino",
                                     "American Typewriter",
                                     "Heiti SC",
                                     "Helvetica Neue",
                                     "Thonburi"};

// One life in five parts, each in English, Japanese, Russian and Korean.
const std::deque<std::string> kSamples{"Halden was built to carry stones.",
                                       "ハルデンは石を運ぶために作られた。",
                                       "Халден был построен, чтобы носить камни.",
                                       "할덴은 돌을 나르기 위해 만들어졌다.",
                                       "One winter the great lamp went out.",
                                       "ある冬、大きな灯りが消えた。",
                                       "Однажды зимой погасла большая лампа.",
                                       "어느 겨울 큰 등불이 꺼졌다.",
                                       "He climbed the tower and held up a mirror.",
                                       "彼は塔に登り、鏡を掲げた。",
                                       "Он поднялся на башню и поднял зеркало.",
                                       "그는 탑에 올라 거울을 들었다.",
                                       "Nine ships found their way home that night.",
                                       "その夜、九隻の船が帰り着いた。",
                                       "Той ночью девять кораблей нашли дорогу домой.",
                                       "그날 밤 아홉 척의 배가 집을 찾았다.",
                                       "Since then he has kept the light.",
                                       "それ以来、彼は灯りを守っている。",
                                       "С тех пор он хранит свет.",
                                       "그 뒤로 그는 빛을 지킨다."};

// "Courier New" and "Courier_New.ttf" are the same.
std::string Letters(std::string_view name) {
  // Only letters and digits are kept, in lower case, so "Arial Unicode MS" becomes
  // "arialunicodems". The loop takes unsigned characters because isalnum and tolower aren't
  // defined for negative values, which the bytes of UTF-8 text can have as plain char.
  std::string letters;
  for (const unsigned char letter : name) {
    if (std::isalnum(letter)) letters += static_cast<char>(std::tolower(letter));
  }
  return letters;
}

std::unique_ptr<Font> FindSystemFont(const std::string& name) {
  // With an error code, a missing font folder gives an empty walk and not an exception, and the
  // result is then null.
  std::error_code unreadable;
  for (const auto& entry :
       std::filesystem::recursive_directory_iterator(kSystemFonts, unreadable)) {
    const std::filesystem::path& file = entry.path();
    // The extension is compared as it is written, so a file ending in ".TTF" is passed over.
    const bool isFont = file.extension() == ".ttf" || file.extension() == ".otf";
    // The whole stem has to agree, not just its beginning: "Helvetica" doesn't find
    // "Helvetica-Bold.ttf", whose letters are "helveticabold". The first file that fits is taken,
    // and the order of the walk isn't specified.
    if (!isFont || Letters(file.stem().string()) != Letters(name)) continue;
    auto font = std::make_unique<Font>();
    font->ReadBytes(Folder(file.parent_path()).ReadRequired(file.filename().string()));
    return font;
  }
  return nullptr;
}

template <class List>
void RotateForwards(List& list) {
  // The second entry becomes the first and the first goes to the end: A B C turns into B C A. The
  // list must not be empty, since begin() + 1 would then lie past its end.
  std::rotate(list.begin(), list.begin() + 1, list.end());
}
template <class List>
void RotateBackwards(List& list) {
  // The last entry comes to the front: A B C turns into C A B. This undoes one step forwards, and
  // it too needs at least one entry.
  std::rotate(list.begin(), list.end() - 1, list.end());
}

}  // namespace

SystemFontTest* SystemFontTest::Show() {
  return RootUI::AddDialogPrefab<SystemFontTest>(
      &Service<Assets>().Load<ObjectTemplate>("ui/devtools/font_test"));
}

void SystemFontTest::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("fontLbl", fontLbl_);
  settings.Require("label", label_);
  settings.Action("NextFont", this, &SystemFontTest::NextFont);
  settings.Action("PrevFont", this, &SystemFontTest::PrevFont);
  settings.Action("NextText", this, &SystemFontTest::NextText);
  settings.Action("PrevText", this, &SystemFontTest::PrevText);
  settings.Action("NextSize", this, &SystemFontTest::NextSize);
  settings.Action("PrevSize", this, &SystemFontTest::PrevSize);
}

void SystemFontTest::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  fonts_ = kFonts;
  sampleStrings_ = kSamples;
  // Has to be read before the first Draw(), which may give the label another font. It is what the
  // label returns to when a font isn't found.
  ownFont_ = label_->GetFont();
  Draw();
}

void SystemFontTest::NextFont() {
  RotateForwards(fonts_);
  Draw();
}

void SystemFontTest::PrevFont() {
  RotateBackwards(fonts_);
  Draw();
}

void SystemFontTest::NextText() {
  // The samples stand in groups of four languages, so one step gives the same sentence in the next
  // language, and four steps the next sentence in the same one.
  RotateForwards(sampleStrings_);
  Draw();
}

void SystemFontTest::PrevText() {
  RotateBackwards(sampleStrings_);
  Draw();
}

void SystemFontTest::ChangeSize(int32_t by) {
  // The size stops at 1: from 1, a step of -1 gives max(0, 1) = 1.
  label_->SetFontSize(std::max(label_->FontSize() + by, 1));
  Draw();
}

void SystemFontTest::Draw() {
  auto font = FindSystemFont(fonts_.front());
  // The name is shown even if the font wasn't found, with a remark, so that text in the label's
  // own font isn't taken for the font being tested.
  fontLbl_->SetText(fonts_.front() + (font ? "" : " (not on this machine)"));
  // The label gets its new font before font_ is replaced, since that assignment lets go of the
  // font shown so far. If none was found, font_ ends up empty and the label uses its own.
  label_->SetFont(font ? font.get() : ownFont_.Get());
  font_ = std::move(font);  // the last one was in use until now
  label_->SetText(sampleStrings_.front());
}

REGISTER_COMPONENT(SystemFontTest);

}  // namespace vorn
