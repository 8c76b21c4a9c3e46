#include <gtest/gtest.h>

#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "screens/home/canvas_hud.h"
#include "screens/home/edit/building_picker.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/world/entity/entity_position.h"
#include "view/cameras/iso_camera.h"
#include "view/support/world_scene.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

// A new player's base. Its vault covers the tiles from (20, 15) to (22, 17).
class TouchedBase : public testing::Test {
 protected:
  static constexpr Vector2 kVault{21.5f, 16.5f}, kTower{27, 19}, kGrass{30, 14};

  TouchedBase() {
    scene.ShowHome();
    editor = FindWorldEditor(User());
    CanvasHud::Load()->SetVisible(true, /*animated=*/false);
    Camera().RemoveSpecialCamerasImmediately();
    scene.LookAt(Vector2{24, 18}, 50);
    scene.RunFrames(3);
  }

  static IsoCamera& Camera() { return *WorldScene::View().camera; }
  static Vector2 PixelOf(Vector2 ground) {
    const Vector3 point = TileViewUtils::WorldCamera()->WorldToScreen({ground.x, 0, ground.y});
    return {point.x, point.y};
  }

  // Finger 0 comes down there, slides by so many pixels, and stays for so long.
  void Hold(Vector2 ground, Vector2 slide, float seconds) {
    const Vector2 start = PixelOf(ground);
    input.Press(start, 0);
    scene.RunFrames(2);
    input.Move(start + slide, 0);
    scene.RunSeconds(seconds);
  }
  void Lift() {
    input.Release(input.PointerPosition(), 0);
    scene.RunFrames(2);
  }
  void Tap(Vector2 ground, Vector2 slide = {}) {
    Hold(ground, slide, 0.1f);
    Lift();
  }
  std::string Selected() const {
    std::string ids;
    for (const TileEntity* each : editor->Selection().Selections()) {
      ids += each->TemplateAsBuilding()->id + ' ';
    }
    return ids;
  }

  WorldScene scene;
  Input& input = Service<Input>();
  WorldEditor* editor = nullptr;
};

TEST_F(TouchedBase, APointMeansTheBuildingThatThePlayerSeesThere) {
  const auto picked = [this](Vector2 point, bool flex) {
    const TileEntity* found = GetBuildingAtTile(*editor, ToVector3(point), flex);
    return found ? found->Id() : 0;
  };
  constexpr int32_t kHangar = 2, kVaultId = 7, kBoulder = 18;
  EXPECT_EQ(picked(kVault, false), kVaultId);
  EXPECT_EQ(picked({19.5f, 18.5f}, false), 0);
  EXPECT_EQ(picked({19.5f, 18.5f}, true), kVaultId);  // on its roof
  EXPECT_EQ(picked({-500, 20}, true), 0);
  const int32_t wall = picked({18.5f, 30.5f}, false);  // the piece that joins two
  EXPECT_TRUE(wall == 13 || wall == 14) << wall;

  EXPECT_EQ(picked({8.5f, 8.5f}, false), kBoulder);
  User().Info().SetSwitch("cant-select-obstacles", true, /*sendToServer=*/false);
  EXPECT_EQ(picked({8.5f, 8.5f}, false), 0);

  EXPECT_EQ(picked({5, 21}, false), kHangar);
  editor->StartEditMode();
  EXPECT_EQ(picked({5, 21}, false), 0);

  editor->Selection().Select(WorldScene::FindEntity("vault"));
  editor->Mover().StartMoving({});
  editor->Mover().UpdateMoving({0, 5, 0});  // onto the castle
  editor->Mover().StopMoving();
  EXPECT_EQ(picked({22, 22}, false), kVaultId);
}

TEST_F(TouchedBase, TapsSelectAndDeselectButDragsDont) {
  config::WorldEntityEvent isSelected;
  isSelected.type = config::EntityEventType::Selected;
  const veskel::Box<config::WorldEvent> events[] = {isSelected};
  int heard = 0;  // by scripts
  WorldScene::FindEntity("vault")->World().Triggers().AddTrigger([&](auto&) { ++heard; }, events);
  Tap(kVault);
  EXPECT_EQ(Selected(), "vault-1 ");
  Tap(kVault);
  EXPECT_EQ(Selected(), "");
  EXPECT_EQ(heard, 1);

  editor->StartEditMode();
  scene.RunSeconds(3);
  Tap(kVault);
  input.PressKey("Right Shift");
  Tap(kTower);
  EXPECT_EQ(Selected(), "vault-1 bolt-tower-1 ");
  Tap(kGrass, {25, 0});
  EXPECT_EQ(Selected(), "vault-1 bolt-tower-1 ");
  Tap(kGrass, {15, 0});
  EXPECT_EQ(Selected(), "");
}

TEST_F(TouchedBase, OnlyAStillHoldOfOneFingerOnWhatCanBeMovedBeginsAnEdit) {
  Hold(kVault, {25, 0}, 1);
  Lift();
  Hold({22, 22}, {}, 1);  // the castle
  Lift();
  editor->Selection().ClearSelection();
  Hold(kVault, {}, 0.2f);
  input.Press(PixelOf(kGrass), 1);
  scene.RunSeconds(1);
  input.Release(PixelOf(kGrass), 1);
  Lift();
  EXPECT_FALSE(editor->Mode().Active());

  scene.client.tunables.Camera_EditCamEnabled = true;
  Hold(kVault, {10, 0}, 2);
  EXPECT_TRUE(editor->Mode().Active());
  EXPECT_TRUE(editor->Mover().Moving());
  EXPECT_EQ(Selected(), "vault-1 ");
  EXPECT_EQ(WorldScene::FindEntity("vault")->Position().Tile(), (TilePosition{20, 15}))
      << "the camera has turned, not the finger moved";
}

TEST_F(TouchedBase, TheCameraHoldsStillWhileABuildingIsDragged) {
  editor->StartEditMode();
  scene.RunSeconds(3);
  Tap(kVault);
  const Vector2 pan = Camera().GetCurrentPan();
  Hold(kVault, PixelOf(kVault + Vector2{10, 0}) - PixelOf(kVault), 1);
  Lift();
  EXPECT_EQ(WorldScene::FindEntity("vault")->Position().Tile(), (TilePosition{30, 15}));
  EXPECT_LT(Distance(Camera().GetCurrentPan(), pan), 0.1f);

  Hold(kVault, {100, 0}, 1);
  EXPECT_GT(Distance(Camera().GetCurrentPan(), pan), 1);
}

TEST_F(TouchedBase, ADragToTheScreensEdgeMovesTheView) {
  editor->StartEditMode();
  Camera().RemoveSpecialCamerasImmediately();
  Tap(kVault);
  const Vector2 pan = Camera().GetCurrentPan();
  Hold(kVault, Vector2{5, 360} - PixelOf(kVault), 1);
  EXPECT_GT(Distance(Camera().GetCurrentPan(), pan), 3);
  Lift();
}

TEST_F(TouchedBase, APressWhoseEndWasHiddenDoesntSpoilTheNext) {
  Hold(kVault, {}, 0.2f);
  CanvasHud::Find()->Object().SetActive(false);
  Lift();
  CanvasHud::Find()->Object().SetActive(true);
  scene.RunFrames();
  Tap(kTower);
  EXPECT_EQ(Selected(), "bolt-tower-1 ");
}

TEST_F(TouchedBase, TheRectangleToolEndsWithTheEdit) {
  editor->StartEditMode();
  scene.RunSeconds(0.3f);
  scene.Tap("multiSelectButton");
  scene.RunFrames(2);
  ASSERT_TRUE(editor->MultiSelectMode());
  scene.hand.Key("Escape");
  scene.RunFrames(2);
  EXPECT_FALSE(editor->Mode().Active());
  EXPECT_FALSE(editor->MultiSelectMode());
}

}  // namespace
}  // namespace vorn
