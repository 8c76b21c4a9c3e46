/*
 * Checks a strip of tabs that shows one content at a time, and a pager that steps through a list
 * and wraps at its ends. The fixture's three tabs share two contents, a belonging to both tab 0
 * and tab 2. Taps and direct calls change the choice, heard collects the reported indices, and
 * Shown turns the visible state into one string to compare.
 */
#include <gtest/gtest.h>

#include "ui/buttons/button_symbol.h"
#include "ui/support/ui_scene.h"
#include "ui/tabs/panel_selector.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {
namespace {

struct Tabs : testing::Test {
  QVTabbedUI& Make(const std::string& settings) {
    scene.Show("<column><use id='strip' template='ui/parts/tabs' tabContents='a, b, a' " +
               settings +
               R"(><use id='0' template='ui/parts/tab'/><use id='1' template='ui/parts/tab'/>
                  <use id='2' template='ui/parts/tab'/></use>
                  <widget id='a'/><widget id='b'/><widget id='other'><ButtonSymbol/></widget></column>)");
    auto& tabs = scene.Get<QVTabbedUI>("strip");
    onChange = tabs.tabChanged.Subscribe([this](int index) { heard.push_back(index); });
    scene.RunFrames();
    return tabs;
  }
  // A chosen tab is in brackets.
  std::string Shown() const {
    std::string shown;
    for (const std::string name : {"0", "1", "2", "a", "b"}) {
      const SceneObject* mark = scene.Object(name).FindChild("whenPressed");
      // Inactive objects are left out. "0[1]2b" means that all three tabs are visible, tab 1 is
      // chosen, and of the contents only b is shown.
      if (scene.Object(name).IsActive())
        shown += mark && mark->IsActive() ? '[' + name + ']' : name;
    }
    return shown;
  }

  UiScene scene;
  std::vector<int> heard;
  Subscription onChange;
};

TEST_F(Tabs, ShowTheContentOfTheChosenOne) {
  QVTabbedUI& tabs = Make("defaultTabIndex='1'");
  EXPECT_EQ(Shown(), "0[1]2b");
  // The default tab looks chosen and shows its content, but it is not the active index, and heard
  // has no entry for it.
  EXPECT_EQ(tabs.ActiveTabIndex(), -1);

  scene.Tap("0");
  // Neither a second tap on the chosen tab nor an index out of range changes or reports anything,
  // so heard has a single 0.
  scene.Tap("0");
  tabs.SetActiveTab(7);
  EXPECT_EQ(Shown(), "[0]12a");
  scene.Tap("1");
  // This button belongs to no tab, which leaves nothing chosen, hides both contents and is
  // reported as -1.
  tabs.SetActiveTab(scene.Get<ButtonSymbol>("other"));
  EXPECT_EQ(Shown(), "012");
  EXPECT_EQ(heard, (std::vector{0, 1, -1}));
}

TEST_F(Tabs, MayHideTheChosenOneAndLeaveClicksToTheScreen) {
  QVTabbedUI& tabs = Make("hideActive='true' autoRegister='false'");
  tabs.SetActiveTab(0);
  // With autoRegister off the tap does nothing: tab 0 stays the chosen and therefore hidden one
  // until SetActiveTab is called.
  scene.Tap("1");
  EXPECT_EQ(Shown(), "12a");
  tabs.SetActiveTab(1);
  EXPECT_EQ(Shown(), "02b");
}

TEST(PanelSelector, PagesRoundAndRound) {
  // Both taps start from the same shown item, since the callback returns a constant. From a,
  // previous wraps to "4e" and next gives "1b". An item that is not in the list steps as the last
  // one would.
  struct Case {
    std::vector<char> items;
    std::optional<char> shown;
    std::string previousAndNext;
  };
  const std::vector<char> five{'a', 'b', 'c', 'd', 'e'};
  UiScene scene;
  auto& pager = *scene.Show("<use template='ui/parts/pager'/>").Get<PanelSelector>();
  for (const Case& one : {Case{five, 'a', "4e1b"},
                          {five, 'e', "3d0a"},
                          {five, 'x', "3d0a"},
                          {{'a'}, 'a', "0a0a"},
                          {{'a'}, 'x', "0a0a"},
                          {five, {}, ""},
                          {{}, 'a', ""}}) {
    std::string heard;
    // The pager is shared by all cases, so each Setup has to replace callbacks that refer to the
    // round before.
    pager.Setup(
        one.items, [&] { return one.shown; },
        [&](int index, char item) { heard += std::to_string(index) + item; });
    scene.Tap("prevButton");
    scene.Tap("nextButton");
    EXPECT_EQ(heard, one.previousAndNext);
    // Only an empty list hides the button. With items but no shown one it stays, and its taps
    // report nothing.
    EXPECT_EQ(scene.Object("nextButton").IsActive(), !one.items.empty());
  }
}

}  // namespace
}  // namespace vorn
