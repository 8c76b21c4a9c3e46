/*
 * Builds menus from slash-separated paths and compares what the menu offers with one line of text.
 * Buttons append their path to a shared string, so a test can tell which action ran. Clicks go by
 * position in the current list, which shifts by one inside a folder because the way back comes
 * first.
 */
#include "devtools/console/kz_custom_menu.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

class Menu : public testing::Test {
 protected:
  void Add(const std::string& path) {
    menu.AddButton(path, [this, path] { pressed += path + " "; });
  }
  std::string Shown() const {
    std::string links;
    for (const auto& link : menu.Links()) {
      links += link.text + link.value + (link.isOn ? "* " : " ");
    }
    return links;
  }

  KzCustomMenu menu;
  std::string pressed;
};

TEST_F(Menu, FoldersComeAndGoWithTheirEntries) {
  for (const char* path : {"a / b", "a/c", "x", "a/d/e"}) Add(path);
  EXPECT_EQ(Shown(), "a / x ");
  menu.OnCurrentLinkClicked(0);
  EXPECT_EQ(Shown(), "<< b c d / ");
  menu.OnCurrentLinkClicked(3);
  // An unknown path must change nothing. Removing the last entry of the open folder drops that
  // folder and leads back to its parent.
  menu.Remove("a/nothing");
  menu.Remove("a/d/e");  // while it is open
  EXPECT_EQ(Shown(), "<< b c ");
  menu.OnCurrentLinkClicked(2);
  EXPECT_EQ(pressed, "a/c ");
  menu.OnCurrentLinkClicked(0);
  menu.Remove("a");
  EXPECT_EQ(Shown(), "x ");
}

TEST_F(Menu, APathLeadsToTheNearestAction) {
  for (const char* path : {"a/b", "x", "x", "x/y", ""}) Add(path);
  const std::tuple<const char*, bool, const char*> cases[] = {
      {"a", true, ""},       {"a/b", true, "a/b "}, {"a/b/c", true, "a/b "},
      {"a/q", false, ""},    {"q", false, ""},      {"x", true, ""},  // a folder since it has one
      {"x/y", true, "x/y "}, {"", false, ""}};
  for (const auto& [path, found, heard] : cases) {
    EXPECT_EQ(menu.Activate(path), found) << path;
    EXPECT_EQ(std::exchange(pressed, ""), heard) << path;
  }
}

TEST_F(Menu, SwitchesAndChoicesTellWhereTheyStand) {
  bool shadows = false;
  // Not one of the choices, so the first click has to land on Low; the third wraps round from
  // High.
  std::string quality = "none of these";
  menu.AddToggle(
      "Shadows", [&] { shadows = !shadows; }, [&] { return shadows; });
  menu.AddArray<std::string>(
      "Quality", {"Low", "High"}, [&](const std::string& next) { quality = next; },
      [&] { return quality; });
  for (const char* expected :
       {"Shadows* Quality> Low ", "Shadows Quality> High ", "Shadows* Quality> Low "}) {
    menu.OnCurrentLinkClicked(0);
    menu.OnCurrentLinkClicked(1);
    EXPECT_EQ(Shown(), expected);
  }
}

TEST_F(Menu, AnActionMayRemoveItself) {
  // The text is captured by the very function that gets removed and is read after the removal, so
  // the menu has to keep the function alive until it returns.
  menu.AddButton("once/now", [this, text = std::string(100, 'x')] {
    menu.Remove("once");
    pressed = text;
  });
  menu.OnCurrentLinkClicked(0);
  menu.OnCurrentLinkClicked(1);
  EXPECT_EQ(pressed.size(), 100u);
  EXPECT_EQ(Shown(), "");
}

}  // namespace
}  // namespace vorn
