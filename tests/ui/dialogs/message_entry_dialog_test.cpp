/*
 * Enters texts that are too short, blank or too long and checks the remark, whether the dialog
 * stays, and that its end is told once although the handler itself closes all dialogs.
 */
#include "ui/dialogs/message_entry_dialog.h"

#include <gtest/gtest.h>

#include "engine/widgets/controls/text_input.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(MessageEntry, TakesOnlyATextThatWillDoAndTellsOnce) {
  UiScene scene;
  std::vector<std::string> told;
  const Handle dialog = MessageEntryDialog::Show({.finished = [&](MessageEntryDialog& closing) {
    told.push_back(closing.Submitted() ? closing.Input().Text() : "cancelled");
    scene.ui.CloseAllDialogs();
  }});
  dialog->minLength = 4;
  dialog->Input().SetLimit(6);
  dialog->TellLimits();
  scene.RunSeconds(1);

  // Characters are counted, not bytes: the three umlauts take six in UTF-8. Four blanks are long
  // enough but still refused.
  for (const auto& [text, remark] :
       {std::pair{"äöü", "At least 4 characters, please."}, {"    ", ""}}) {
    dialog->Input().SetText(text);
    scene.Tap("submit");
    EXPECT_EQ(scene.TextOf("question"), remark);
    EXPECT_FALSE(dialog->IsClosed());
  }
  // Seven characters are cut to the limit of six.
  dialog->Input().SetText("Ostvale");
  EXPECT_EQ(scene.TextOf("question"), "No more than 6 characters.");
  scene.Tap("submit");
  EXPECT_EQ(told, std::vector<std::string>{"Ostval"});
}

}  // namespace
}  // namespace vorn
