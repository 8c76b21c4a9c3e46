#include "ui/buttons/button_symbol.h"

#include <gtest/gtest.h>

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
  button.EnableUsingDisabledState();
  Tap("button");
  EXPECT_TRUE(dimmed.IsActive());
  button.EnableUsingDisabledState();
  EXPECT_EQ(heard, "-+-click");

  button.Enable();
  EXPECT_FALSE(dimmed.IsActive());
  EXPECT_EQ(heard, "-+-click+");
}

}  // namespace
}  // namespace vorn
