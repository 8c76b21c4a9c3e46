/*
 * Checks on a small tree that a bulk call passes over emptied and null handles, how a tree is
 * printed, and when destroyed children go.
 */
#include "engine/scene/scene_object_utils.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/support/test_scene.h"

namespace vorn {
namespace {

TEST(SceneObjectUtils, SkipsWhatIsGoneAndPrintsWhatIsLeft) {
  TestScene test;
  SceneObject& top = test.Make(R"(<object name='top' position='1 2.5 0'><object id='gone'/>
      <object id='kept' scale='2'><ClipPlayer enabled='false'/></object></object>)");
  const std::vector<Handle<SceneObject>> objects{top.FindChild("gone"), top.FindChild("kept"), {}};
  // Empties the first handle, so that the list holds a gone, a live and a null one.
  objects[0]->DestroyNow();
  SceneObjectUtils::SetAllActive(false, objects);
  std::ostringstream printed;
  SceneObjectUtils::PrintObjectTree(printed, top);
  EXPECT_EQ(printed.str(),
            "top p=(1, 2.5, 0)\n    kept DISABLED s=(2, 2, 2)\n      ClipPlayer disabled\n");

  SceneObjectUtils::DestroyChildren(&top, true);
  EXPECT_TRUE(top.Children().empty());
  // It has left the tree already but lives on until the next frame.
  EXPECT_TRUE(objects[1]);
  test.RunFrames();
  EXPECT_FALSE(objects[1]);
}

}  // namespace
}  // namespace vorn
