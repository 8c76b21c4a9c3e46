/*
 * Checks a button that changes its whole face with its use and its costs. A setup picks what is
 * shown, and the tests read it back as a string or tap it and see which use the click handlers
 * find. The later tests deal with time and money: a price beyond the player's means changes the
 * look but not the click, and a tap that comes too soon after the offer has changed buys nothing.
 */
#include "ui/costs/multi_cost_button.h"

#include <gtest/gtest.h>

#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "ui/buttons/button_symbol.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::ResourceType;
using Use = MultiCostButton::ButtonUse;

class MultiCostButtonTest : public testing::Test {
 protected:
  // The scene member is built before this body runs, so there is a user to give resources to. With
  // 10,000 of each type, no price in the fixture's tests is too dear.
  MultiCostButtonTest() {
    for (const auto type : {ResourceType::Gold, ResourceType::Alloy, ResourceType::Premium}) {
      User().resources.Set(type, 10000);
    }
  }

  // Its texts and icons from left to right.
  std::string Face() const {
    // Text and icons are gathered in one walk over the children, so their order counts as well.
    // The cast to Sprite is unchecked: whatever is named icon or skipIcon in the template has to
    // be one.
    std::string face;
    for (const Widget* widget : button.Object().GetAllInChildren<Widget>()) {
      const std::string& name = widget->Object().name;
      if (const auto* label = dynamic_cast<const Label*>(widget)) face += label->Text() + " ";
      if (name == "icon" || name == "skipIcon") {
        face += "<" + static_cast<const Sprite*>(widget)->SpriteName() + ">";
      }
    }
    return face;
  }

  UiScene scene;
  MultiCostButton& button = *scene.Show(R"(<use template="ui/parts/cost_button" place="center"/>)")
                                 .Get<MultiCostButton>();
  const config::Resource gold{ResourceType::Gold, 1500}, alloy{ResourceType::Alloy, 7};
};

TEST_F(MultiCostButtonTest, EachSetupLeavesNothingOfTheLast) {
  // With Cap, two costs become one text, the first over the second, beside the second's icon:
  // alloy 7 and gold 1,500 give "7/1,500" with gold. A gold cost that is repeated is neither shown
  // again nor added to the first. Free drops the cost that it is given.
  const struct {
    std::vector<config::Resource> costs;
    Use use;
    const char* face;
  } kCases[] = {
      {{alloy, gold}, Use::Cap, "<gold>7/1,500 "},
      {{gold}, Use::Regular, "<gold>1,500 "},
      {{gold, alloy, gold}, Use::Regular, "<gold>1,500 <alloy>7 "},
      {{{ResourceType::Premium, 1500}}, Use::Skip, "Finish now <premium>1,500 "},
      {{}, Use::Regular, ""},
      {{gold}, Use::Free, "Free "},
      {{}, Use::Claim, "Claim "},
  };
  for (const auto& before : kCases) {
    for (const auto& each : kCases) {
      // A sale, with its struck-out old price, comes before each of the 49 pairs, so that its
      // leftovers would show up too.
      button.SetupSale({ResourceType::Gold, 900}, gold);
      EXPECT_EQ(Face(), "[s]1,500[/s] <gold>900 ");
      button.SetupCosts(before.costs, before.use);
      button.SetupCosts(each.costs, each.use);
      EXPECT_EQ(Face(), each.face) << "after " << before.face;
    }
  }
}

TEST_F(MultiCostButtonTest, OneHandlerHearsWhicheverButtonIsShown) {
  std::vector<Use> heard;
  button.AddOnClick(button, [] { ADD_FAILURE() << "it was reset"; });
  button.ResetOnClick(button, [&] { heard.push_back(button.Use()); });
  // Switched off before Free is first set up, so the setting has to be kept per use and outlast
  // the setups. The tap on Free is therefore the one that goes unheard.
  button.SetButtonEnabled(Use::Free, false);
  for (const Use use : {Use::Regular, Use::Free, Use::Claim}) {
    button.SetupCost(gold, use);
    scene.RunFrames();
    scene.hand.Tap(button.Object());
  }
  EXPECT_EQ(heard, (std::vector{Use::Regular, Use::Claim}));
}

TEST(PriceThatMayBeTooDear, LooksSoWhileThePlayerCantPayIt) {
  UiScene scene;
  auto& button =
      *scene.Show(R"(<use template="ui/parts/cost_button" text="button-ok" place="center"/>)")
           .Get<MultiCostButton>();
  // Both buttons are checked, for exactly one may show. The frames give the button time to notice
  // the new amount; no setup is repeated for it.
  const auto isTooDear = [&](int32_t owned) {
    User().resources.Set(ResourceType::Gold, owned);
    scene.RunFrames(2);
    return button.Object().FindChild("tooDearButton")->IsActive() &&
           !button.Object().FindChild("normalButton")->IsActive();
  };
  int clicks = 0;
  button.AddOnClick(button, [&] { ++clicks; });
  button.SetupCost({ResourceType::Gold, 500});
  EXPECT_TRUE(isTooDear(499));
  scene.hand.Tap(button.Object());
  EXPECT_EQ(clicks, 1) << "it leads to the remedy";
  button.SetButtonEnabled(Use::Regular, false);
  scene.hand.Tap(button.Object());
  EXPECT_EQ(clicks, 1) << "it is disabled";
  // Owning exactly the price is enough: 499 of 500 is too dear, 500 is not.
  EXPECT_FALSE(isTooDear(500));
  button.SetupCost({ResourceType::Gold, 500}, Use::Skip);
  EXPECT_TRUE(isTooDear(0));
  EXPECT_EQ(button.Object().FindChild("tooDearButton")->GetInChildren<Label>()->Text(),
            "Finish now");
  // Without a cost there is nothing to be too dear, even for a player who owns 0.
  button.SetupCosts({}, Use::Claim);
  EXPECT_FALSE(isTooDear(0));
}

TEST_F(MultiCostButtonTest, ADoubleClickOnAnotherButtonBuysNoSkip) {
  int skips = 0;
  button.SetupCost(gold);
  button.AddOnClick(button, [&] {
    // The use is read before the setup below changes it, so the first tap counts as Regular and
    // adds 0.
    skips += button.Use() == Use::Skip;
    button.SetupCost({ResourceType::Premium, 3}, Use::Skip);
  });
  scene.RunFrames();
  for (int i = 0; i < 6; ++i) {  // nor does who goes on hammering
    scene.hand.Tap(button.Object());
    scene.RunSeconds(0.3f);
  }
  EXPECT_EQ(skips, 0);
  // The last of the six taps came 1.5 seconds after the change and was still ignored. After 1.3
  // seconds without a tap, the next one counts.
  scene.RunSeconds(1);
  scene.hand.Tap(button.Object());
  EXPECT_EQ(skips, 1);
}

TEST_F(MultiCostButtonTest, ADoubleClickBuysNoSecondLevel) {
  int32_t level = 1, price = 100;
  button.SetupCost({ResourceType::Gold, price});
  button.AddOnClick(button, [&] {
    ++level;
    // The price stays at 100 for levels 2 and 3, and these taps follow each other freely. Reaching
    // level 4 makes it 400, so the fourth tap is dropped until half a second has passed.
    if (level > 3) price *= 4;
    button.SetupCost({ResourceType::Gold, price});
  });
  scene.RunFrames();
  scene.hand.MoveTo(button.Object());
  for (const int32_t expected : {2, 3, 4, 4}) {  // at the same price one may go on at once
    scene.hand.Press();
    scene.hand.Release();
    EXPECT_EQ(level, expected);
  }
  scene.RunSeconds(0.5f);
  scene.hand.Tap(button.Object());
  EXPECT_EQ(level, 5);
}

}  // namespace
}  // namespace vorn
