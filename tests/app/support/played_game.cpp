/*
 * Lets a test read and press what the player would see, by looking up the current dialog and the
 * texts in it.
 */
#include "app/support/played_game.h"

#include <algorithm>

#include "engine/support/test_hand.h"
#include "engine/widgets/flaws.h"
#include "engine/widgets/text/label.h"
#include "ui/buttons/button_symbol.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// A dialog that has been closed can still be the current one, hence the second check.
QVBaseDialog* OpenDialog() {
  QVBaseDialog* dialog = RootUI::Instance().GetCurrentDialog();
  return dialog && !dialog->IsClosed() ? dialog : nullptr;
}

}  // namespace

// The program ends first, so that problems logged while it shuts down count as well.
PlayedGame::~PlayedGame() {
  EndProgram();
  EXPECT_EQ(log.TakeProblems(), std::vector<std::string>());
}

std::string PlayedGame::AwaitDialog() {
  // Half a second more lets the dialog settle before its layout is checked.
  if (!RunUntil([] { return OpenDialog() && !Transition::Transitioning(); })) return {};
  RunSeconds(0.5f);
  EXPECT_EQ(FindFlaws(RootUI::Instance().Object()), std::vector<std::string>());
  for (const Label* label : OpenDialog()->Object().GetAllInChildren<Label>()) {
    if (label->Object().name == "body") return label->Text();
  }
  return {};
}

void PlayedGame::Tap(std::string_view button) {
  ASSERT_TRUE(OpenDialog());
  for (const ButtonSymbol* each : OpenDialog()->Object().GetAllInChildren<ButtonSymbol>()) {
    // Buttons without a label are passed over; the first with exactly this text is tapped.
    const Label* label = each->Object().GetInChildren<Label>();
    if (label && label->Text() == button) return TestHand(*this).Tap(each->Object());
  }
  FAIL() << "There is no button " << button;
}

void PlayedGame::PressKey(const std::string& key) {
  TestHand(*this).Key(key);
}

size_t PlayedGame::TakeDownloads(std::string_view part) {
  return std::ranges::count_if(gateway->Content().TakeRequested(), [&](const std::string& path) {
    return path.find(part) != std::string::npos;
  });
}

}  // namespace vorn
