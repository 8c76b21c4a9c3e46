/*
 * Feeds a dialogue camera manager with six configured shots and asks for them by id or by tag. A
 * shot must suit the faction, graphics quality and canvas, and if none does, the world's camera
 * stays on. The calls depend on their order, since the shot shown last is not taken again.
 */
#include "view/cameras/dialogue_prompt_camera_manager.h"

#include <gtest/gtest.h>

#include "records/config/action.h"
#include "records/config/event.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

TEST(DialoguePromptCamera, CutsToAShotThatSuitsAndAlwaysGivesTheWorldsCameraBack) {
  WorldScene scene({.moreConfig = R"(
      dialogCameraConfig { id: "a" worldPositionX: 1 tags: "keep" requiredFactions_id: "lumarch" }
      dialogCameraConfig { id: "b" worldPositionX: 2 tags: ["keep", "gate"] requiredCanvasTypes: DialogCameraCanvasType_Canvas }
      dialogCameraConfig { id: "rival" worldPositionX: 9 tags: ["keep", "none"] requiredFactions_id: "vorthane" }
      dialogCameraConfig { id: "fine" worldPositionX: 9 tags: ["keep", "none"] requiredGraphicsQuality: 9 }
      dialogCameraConfig { id: "war" worldPositionX: 9 tags: ["keep", "none"] requiredCanvasTypes: DialogCameraCanvasType_Battle }
      dialogCameraConfig { id: "untagged" worldPositionX: 3 })"});
  scene.ShowHome();
  const Camera& worldCamera = *WorldScene::View().EngineCamera();
  auto& manager = SceneObject::Create("dialogue").Add<DialoguePromptCameraManager>();

  // The x of the shot that is shown then; 0 for the world's camera.
  const auto apply = [&](std::string_view id, std::string tag) {
    config::DialogCameraAction action;
    action.cameraToMatch_ = Data().GetDialogCameraConfigById(id);
    action.tagToMatch = std::move(tag);
    manager.ApplyCamera(action);
    // Exactly one of the two cameras may be on: with both the picture would be drawn twice, with
    // neither not at all.
    EXPECT_NE(worldCamera.IsEnabled(), manager.DialogCamera()->IsEnabled());
    return worldCamera.IsEnabled() ? 0 : manager.DialogCamera()->Object().Position().x;
  };
  EXPECT_EQ(apply("untagged", "gate"), 3);
  EXPECT_EQ(apply("untagged", "gate"), 0);  // never the same twice
  EXPECT_EQ(apply("", "gate"), 2);
  // Both "a" and "b" carry this tag, but "b" was shown just before, so "a" is left.
  EXPECT_EQ(apply("", "keep"), 1);
  EXPECT_EQ(apply("", "*"), 2);
  // Three shots have this tag and each fails one requirement: faction, graphics quality or canvas.
  EXPECT_EQ(apply("", "none"), 0);
  {
    const config::DialogTypeContext dialog;
    // Inside this context even "a" is refused. The same request succeeds once the scope has
    // closed.
    const ScopedContext inDialog(dialog);
    EXPECT_EQ(apply("a", ""), 0);
  }
  EXPECT_EQ(apply("a", ""), 1);
  // A shot is showing at this moment, so the manager must switch the world's camera on again as it
  // goes.
  manager.Object().DestroyNow();
  EXPECT_TRUE(worldCamera.IsEnabled());
}

}  // namespace
}  // namespace vorn
