/*
 * Drives a template button through simulated taps and logs what is heard in one string, so that
 * both order and number are checked. The fixture shows one button for each test. The tests cover
 * how long click handlers live, how looking disabled differs from being disabled, and how a
 * cut-off price scrolls into view before it can be paid.
 */
#include "ui/buttons/button_symbol.h"

#include <gtest/gtest.h>

#include "engine/widgets/controls/scroll_view.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class Buttons : public testing::Test, public UiScene {
 protected:
  ButtonSymbol& button =
      *Show("<use template='ui/parts/button' name='button' text='Continue'/>").Get<ButtonSymbol>();
  std::string heard;
};

TEST_F(Buttons, HandlersGoWithAResetAndWithTheirOwner) {
  SceneObject& owner = SceneObject::Create("owner");
  const Subscription companion = button.clicked.Subscribe([&] { heard += "."; });
  button.AddOnClick(button, [&] {
    // The handler resets itself while it runs, yet still finishes and adds its "a"; the new one
    // waits for the next tap. The three taps give "a.", "b." and ".", since the subscriber of
    // clicked outlives both the reset and the owner.
    button.ResetOnClick(owner, [&] { heard += "b"; });
    heard += "a";
  });
  Tap("button");
  Tap("button");
  owner.DestroyNow();
  Tap("button");
  EXPECT_EQ(heard, "a.b..");
}

TEST_F(Buttons, LookingDisabledIsNotBeingDisabled) {
  const Subscription changes = button.enableChanged.Subscribe([&](bool on) { heard += "-+"[on]; });
  button.AddOnClick(button, [&] { heard += "click"; });
  const SceneObject& dimmed = Object("whenDisabled");

  button.Disable();
  button.Disable();
  Tap("button");
  EXPECT_TRUE(dimmed.IsActive());
  // Reports true and then false, the "+-" before the click, although taps count again from here
  // on. Calling it once more reports nothing.
  button.EnableUsingDisabledState();
  Tap("button");
  EXPECT_TRUE(dimmed.IsActive());
  button.EnableUsingDisabledState();
  EXPECT_EQ(heard, "-+-click");

  button.Enable();
  EXPECT_FALSE(dimmed.IsActive());
  EXPECT_EQ(heard, "-+-click+");
}

// Or he pays what he hasn't read.
TEST_F(Buttons, ATapOnAPriceThatAListCutsOffBringsItIntoView) {
  Show(R"(<widget width="360" height="60"><scroll direction="horizontal">
    <row place="leftEdge">
      <use template="ui/parts/button" name="first" width="200" text="Continue"/>
      <use template="ui/parts/button" name="free" width="200" text="Continue"/>
      <use template="ui/parts/button" name="priced" width="200">
        <use template="ui/parts/price" resource="alloy"/></use>
    </row></scroll></widget>)");
  Object("free").Get<ButtonSymbol>()->AddOnClick(button, [&] { heard += "free "; });
  Object("priced").Get<ButtonSymbol>()->AddOnClick(button, [&] { heard += "paid "; });
  auto& list = *Object("free").GetInParents<ScrollView>();
  Tap("free");
  EXPECT_EQ(heard, "free ");
  EXPECT_EQ(list.Offset().x, 0);

  // Shows the row from 165 to 525. The list later stops at 256, so the row must end at 616 (616 -
  // 360 = 256) and its last button is cut off. The first tap there just scrolls, and the second
  // one pays.
  list.SetOffset({-165, 0});
  RunSeconds(1);
  Tap("priced");
  EXPECT_EQ(heard, "free ");
  RunSeconds(2);
  EXPECT_NEAR(list.Offset().x, -256, 1);
  Tap("priced");
  EXPECT_EQ(heard, "free paid ");
}

}  // namespace
}  // namespace vorn
