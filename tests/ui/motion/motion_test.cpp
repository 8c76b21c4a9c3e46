#include <gtest/gtest.h>

#include "engine/motion/clip_player.h"
#include "engine/support/test_hand.h"
#include "engine/support/widget_scene.h"
#include "ui/dialogs/ui_action_handler.h"

namespace vorn {
namespace {

constexpr char kSlowClip[] = "<clip name='slow' length='100'/>";

TEST(UiActionAnimation, GoesWhenItsWayOutHasEnded) {
  const std::string tweener = "<TweenScale to='0' seconds='0.5' enabled='false'/>";
  const std::pair<std::string, int> cases[] = {
      {"><UiActionAnimation/>", 1},
      {"><UiActionAnimation closeTweener='it'/>" + tweener, 5},
      {"active='false'><UiActionAnimation closeTweener='it'/>" + tweener, 1},
      {std::string("><UiActionAnimation closeClip='slow'/><ClipPlayer>") + kSlowClip +
           "</ClipPlayer>",
       20}};
  for (const auto& [inside, frames] : cases) {
    WidgetScene scene;
    const Handle<SceneObject> object = &scene.Show("<object id='it' " + inside + "</object>");
    scene.RunFrames();
    object->Get<IUIActionHandler>()->Close();
    int lived = 0;
    for (; object && lived < 20; ++lived) scene.RunFrames();
    EXPECT_EQ(lived, frames) << inside;
  }
}

TEST(SkipAnimationOnTouch, RushesTheClip) {
  WidgetScene scene;
  const SceneObject& object =
      scene.Show(std::string("<object><SkipAnimationOnTouch/><ClipPlayer play='slow'>") +
                 kSlowClip + "</ClipPlayer></object>");
  scene.RunSeconds(1);
  EXPECT_TRUE(object.Get<ClipPlayer>()->IsPlaying());
  TestHand(scene).Tap(object);
  EXPECT_FALSE(object.Get<ClipPlayer>()->IsPlaying());
}

}  // namespace
}  // namespace vorn
