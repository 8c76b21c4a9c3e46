/*
 * Fills one label with numbers, times and translated texts, and checks what becomes of empty
 * values and of a label that doesn't exist.
 */
#include "ui/labels/populate_util.h"

#include <gtest/gtest.h>

#include "engine/widgets/text/label.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(PopulateUtil, FillsALabelThatIsThere) {
  UiScene scene;
  const Handle<Label> label = scene.Show("<label/>").Get<Label>(), leftOut;
  PopulateUtil::Populate(label, 1234567);
  EXPECT_EQ(label->Text(), "1,234,567");
  PopulateUtil::Populate(label, std::chrono::seconds(65));
  EXPECT_EQ(label->Text(), "1m 5s");
  // A negative time leaves the label blank.
  PopulateUtil::Populate(label, std::chrono::seconds(-1));
  EXPECT_EQ(label->Text(), "");
  PopulateUtil::PopulateAlliance(label, "scout", 7);
  EXPECT_EQ(label->Text(), "Level 7, scout");

  PopulateUtil::Tran(label, "no-such-key", "fallback");
  // An empty text hides the object and leaves the old text in place.
  PopulateUtil::Activate(label, "");
  EXPECT_EQ(label->Text(), "fallback");
  EXPECT_FALSE(label->Object().IsActive());
  PopulateUtil::Activate(label, "back");
  EXPECT_TRUE(label->Object().IsActive());

  int made = 0;
  // The function is called just for the label that exists, so no value is made for the null one.
  for (Label* target : {label, leftOut}) PopulateUtil::Populate(target, [&] { return ++made; });
  EXPECT_EQ(made, 1);
  EXPECT_EQ(label->Text(), "1");
}

}  // namespace
}  // namespace vorn
