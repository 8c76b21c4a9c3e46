#include "screens/home/edit/touch_timer_ring.h"

#include <gtest/gtest.h>

#include "engine/widgets/sprites/sprite.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(TouchTimerRing, ATapNeverShowsItAndAHoldFillsIt) {
  UiScene scene;
  SceneObject& object = scene.Show("<use template='ui/home/touch_ring'/>");
  TouchTimerRing& ring = *object.Get<TouchTimerRing>();
  const Sprite& filler = scene.Get<Sprite>("fillerSprite");
  EXPECT_FALSE(object.IsActive());

  ring.StartFilling({}, 0.5f);
  scene.RunFrames();
  EXPECT_EQ(filler.FinalAlpha(), 0);
  ring.CancelFilling();
  EXPECT_FALSE(object.IsActive());

  ring.StartFilling({}, 0.5f);
  scene.RunFrames(8);
  EXPECT_EQ(filler.FinalAlpha(), 1);
  EXPECT_NEAR(filler.FillAmount(), 0.55f, 0.1f);
  scene.RunFrames(10);
  EXPECT_EQ(filler.FillAmount(), 1);

  ring.FinishedFilling();
  scene.RunFrames(15);
  EXPECT_NEAR(filler.FinalAlpha(), 0.5f, 0.1f);
  scene.RunFrames(20);
  EXPECT_FALSE(object.IsActive());
}

}  // namespace
}  // namespace vorn
