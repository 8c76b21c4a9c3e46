/*
 * Shows small trees of widgets and compares the complete list of flaws found in each with the one
 * expected. Harmless neighbours of the broken cases expect an empty list, so a check that reports
 * too much fails as well as one that misses something. Paths in the messages start at the object
 * that the scene shows things under.
 */
#include "engine/widgets/flaws.h"

#include <gtest/gtest.h>

#include "engine/support/widget_scene.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"

namespace vorn {
namespace {

class FlawsTest : public testing::Test, public WidgetScene {
 protected:
  FlawsTest() {
    // Returns each key as its own translation except "unknown", so the texts in the cases can be
    // read as they stand. It is set for labels as a whole, before any is shown.
    Label::SetTranslator([](std::string_view key) {
      return key == "unknown" ? std::nullopt : std::optional(std::string(key));
    });
  }
};

TEST_F(FlawsTest, NamesWhatIsBrokenAndNothingElse) {
  const std::string button = "<widget id='b' width='50' height='50'><Button/></widget>";
  // An empty second string expects no flaw. The screen is 1280 by 720 around the origin: a button
  // 50 high at 350 reaches up to 375, past the edge at 360, and is reported even though part of it
  // still shows. The same button within a clipping panel isn't, nor is it reported as covered
  // there. A label with alpha 0 isn't blamed for its missing translation.
  const std::pair<std::string, std::string> cases[] = {
      {"<label text='unknown'/>", "label: \"unknown\" has no translation"},
      {"<label text='unknown' alpha='0'/>", ""},
      {"<label text='00' size='12'/>", "label: \"00\" has the size 12"},
      {"<label text='a b' width='12' lines='1' overflow='clamp'/>", "label: \"a b\" is cut off"},
      {"<label text='a name' width='40' lines='1' markup='false'/>", ""},
      {"<label text='far' position='635 0 0'/>", "label: \"far\" is cut off"},
      {"<label text='龍'/>", "label: \"龍\" has a character that its font lacks"},
      {"<label text='a'/><label text='b'/>", "label: \"b\" overlaps \"a\""},
      {"<label text='a'/><stack style='card'><label text='b'/></stack>", ""},
      {"<column gap='0'><label text='a'/><label text='b'/></column>", ""},
      {"<object position='0 350 0'>" + button + "</object>",
       "object/b: the control is off the screen"},
      {"<panel clipping='hard' clip='0 0 9 9' position='0 350 0'>" + button + "</panel>", ""},
      {"<panel clipping='hard' clip='0 0 9 9'>" + button +
           "</panel><widget width='9' height='9'><TouchArea/></widget>",
       ""},
      {button + "<widget width='9' height='9'><TouchArea/></widget>",
       "b: the control is covered by test1/it/widget"},
      {button + "<use template='ui/parts/veil'/>", ""},
      {"<widget width='9' height='730'><TouchArea/></widget>", "widget: reaches beyond the screen"},
  };
  for (const auto& [xml, flaw] : cases) {
    // The name is part of the expected path, which the comparison puts before the flaw.
    SceneObject& tree = Show("<object name='it'>" + xml + "</object>");
    EXPECT_EQ(FindFlaws(tree),
              flaw.empty() ? std::vector<std::string>() : std::vector{"test1/it/" + flaw})
        << xml;
    tree.DestroyNow();
  }
  SceneObject& icon = Show("<sprite name='icon'/>");
  // The missing sprite is given from code here, after the object has been shown.
  icon.Get<Sprite>()->SetSprite("nothing");
  EXPECT_EQ(FindFlaws(icon), std::vector<std::string>{"test1/icon: no sprite \"nothing\""});
}

}  // namespace
}  // namespace vorn
