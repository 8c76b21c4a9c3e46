/*
 * Checks two helpers of the tutorial slides: the replacement of text between asterisks, and a
 * component that shows or hides its widget by a switch of the user, with or without a fade.
 */
#include <gtest/gtest.h>

#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "screens/shared/slides/tutorial_slide_panel.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(TutorialSlide, EmphasisesWhatStandsBetweenAsterisks) {
  const struct {
    const char *text, *shown;
  } cases[] = {{"", ""},
               {"one * alone", "one * alone"},
               {"*two* and *three*", "<two> and <three>"},
               {"none: **", "none: <>"},
               {"*odd* one*", "<odd> one*"}};
  for (const auto& c : cases) EXPECT_EQ(ReplaceEmphasis(c.text, "<$1>"), c.shown) << c.text;
}

TEST(TutorialSwitchActive, FollowsItsSwitchAndTurnsAFadeRound) {
  UiScene scene;
  scene.Show(R"(
    <row>
      <widget id="later">
        <TutorialSwitchActive switchId="tutorialfinished" inverted="true" alphaTweenTime="1"/>
      </widget>
      <widget id="reward"><TutorialSwitchActive switchId="tutorialfinished"/></widget>
    </row>)");
  scene.RunFrames(2);
  EXPECT_TRUE(scene.Object("later").IsActive());
  EXPECT_FALSE(scene.Object("reward").IsActive());

  const auto finish = [](bool finished) {
    // The switch is changed only locally, since this is about the widgets.
    User().Info().SetSwitch("tutorialfinished", finished, /*sendToServer=*/false);
  };
  finish(true);
  scene.RunSeconds(0.5f);
  EXPECT_TRUE(scene.Object("reward").IsActive());
  // Half of the one-second fade is over here. The switch turns back, and two seconds are ample for
  // the old fade to have ended.
  finish(false);
  scene.RunSeconds(2);
  EXPECT_TRUE(scene.Object("later").IsActive()) << "the fade-out under way must not hide it";
  EXPECT_FALSE(scene.Object("reward").IsActive());
}

}  // namespace
}  // namespace vorn
