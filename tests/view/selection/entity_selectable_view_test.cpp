/*
 * Checks what the player sees on a selected, dragged or newly bought building: rings, ranges, the
 * mark of the immovable, the puff and the tooltip. Tests drive the WorldEditor or the
 * EntitySelectable and let time run, then ask the view component or count active objects by name.
 * Those counts cover the whole world view and not one building.
 */
#include "view/selection/entity_selectable_view.h"

#include <gtest/gtest.h>

#include "sim/home/editor/world_editor.h"
#include "sim/world/buildings/entity_selectable.h"
#include "view/buildings/building_overlays.h"
#include "view/selection/range_radius_view.h"
#include "view/support/building_scene.h"
#include "view/texts/world_texts.h"

namespace vorn {
namespace {

class SelectionViews : public testing::Test {
 protected:
  static EntitySelectableView& ViewOf(const TileEntity& entity) {
    return *WorldScene::ViewOf<EntitySelectableView>(entity);
  }

  BuildingScene scene;
  // Showing the home happens in this initializer, so `scene` has to be declared before it.
  WorldEditor& editor = *scene.ShowHome().FindComponent<WorldEditor>();
};

TEST_F(SelectionViews, TheRingAndTheRangesLastAsLongAsTheSelection) {
  TileEntity& tower = scene.Build("bolt-tower-1");
  TileEntity& mortar = scene.Build("mortar-1", {34, 28});
  editor.Selection().Select(&tower);
  scene.RunSeconds(0.3f);
  // Caught in the middle of the bounce; once deselected the model rests at 0.9.
  EXPECT_GT(scene.ModelOf(tower).LocalScale().x, 1);
  EXPECT_FLOAT_EQ(ViewOf(tower).Ring()->LocalScale().x, 2.7f);
  EXPECT_EQ(scene.CountShown("maxRing"), 1);
  EXPECT_EQ(scene.CountShown("minRing"), 0);

  editor.Selection().Select(&mortar);
  scene.RunSeconds(1);
  EXPECT_FLOAT_EQ(scene.ModelOf(tower).LocalScale().x, 0.9f);
  EXPECT_EQ(ViewOf(tower).Ring(), nullptr);
  EXPECT_EQ(ViewOf(tower).Ranges(), nullptr);
  // Drawn about as far out as it shoots: 3 and 10 tiles from its outline.
  const SceneObject& ranges = ViewOf(mortar).Ranges()->Object();
  // Half the scale is the radius. Measured from the centre it is the range plus about 1.4 for the
  // building itself: 3 + 1.4 and 10 + 1.4.
  EXPECT_NEAR(ranges.FindChild("minRing")->Scale().x / 2, 4.4f, 0.4f);
  EXPECT_NEAR(ranges.FindChild("maxRing")->Scale().x / 2, 11.4f, 0.4f);

  editor.StartEditMode();
  editor.Selection().ClearSelection();
  editor.SetShowEditModeInfo(true);
  scene.RunSeconds(0.2f);
  // Nothing is selected now, so these ranges come from the edit mode info alone.
  EXPECT_NE(ViewOf(tower).Ranges(), nullptr);
}

TEST_F(SelectionViews, EditModeHasARingOfItsOwnForOneAndMarksWhatCannotMove) {
  std::string told;
  // The subscription must stay in scope, and `told` is declared first so that it outlives the
  // callback.
  const Subscription onOverlay = Service<BuildingOverlays>().immovable.Subscribe(
      [&](TileEntity&, bool shown) { told += shown ? "up " : "down "; });
  const auto select = [&](TileEntity* building) {
    editor.Selection().Select(building);
    scene.RunFrames(2);
  };
  select(scene.FindEntity("boulder"));
  EXPECT_EQ(scene.CountShown("normalMode"), 1);
  select(scene.FindEntity("vault"));
  editor.StartEditMode(scene.FindEntity("vault"));
  EXPECT_EQ(scene.CountShown("normalMode"), 0);
  EXPECT_EQ(scene.CountShown("editMode"), 1);
  // The ring of edit mode is for a single building, so a second one in the selection removes it.
  editor.Selection().AddSelection(scene.FindEntity("smelter"));
  scene.RunFrames(2);
  EXPECT_EQ(scene.CountShown("editMode"), 0);

  select(scene.FindEntity("hangar"));
  // Neither the boulder outside edit mode nor a movable building within it has raised the overlay.
  EXPECT_EQ(told, "");
  select(scene.FindEntity("boulder"));
  select(nullptr);
  EXPECT_EQ(told, "up down ");
}

TEST_F(SelectionViews, OnlyARealDragEndsInAPuff) {
  EntitySelectable& vault = *scene.FindEntity("vault")->Selectable();
  // A hold of 0.1 seconds counts as a tap and leaves no puff, one of 0.4 seconds leaves one.
  for (const auto& [seconds, puffs] : {std::pair{0.1f, 0}, {0.4f, 1}}) {
    vault.StartMoving();
    scene.RunSeconds(seconds);
    vault.FinishMoving();
    EXPECT_EQ(scene.CountShown("put_down"), puffs) << seconds;
  }
}

TEST_F(SelectionViews, APurchaseIsMarkedAndSaysForAWhileHowToMoveIt) {
  editor.StartPlacement(*Data().GetBuildingById("mortar-1"), {34, 34});
  scene.RunSeconds(1);
  const SceneObject& overlays = scene.View().OverlayUi();
  EXPECT_NE(overlays.GetInChildren<FloatingTooltipOverlay>(), nullptr);
  scene.RunSeconds(3);
  // After 4 seconds the hint is gone, while the mark of the purchase remains.
  EXPECT_EQ(overlays.GetInChildren<FloatingTooltipOverlay>(), nullptr);
  EXPECT_EQ(scene.CountShown("placement"), 1);
}

}  // namespace
}  // namespace vorn
