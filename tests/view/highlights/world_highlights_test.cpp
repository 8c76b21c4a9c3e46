/*
 * Checks how the player's eye is led to a building: which one a selector picks, what an arrow over
 * it does to the signs nearby and after an upgrade, and how the camera gets back afterwards. Each
 * test shows a home, acts through the static methods of WorldHighlights, and runs frames or
 * seconds before it looks, since arrows, signs and camera follow over time.
 */
#include "view/highlights/world_highlights.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget.h"
#include "records/config/action.h"
#include "records/config/entity.h"
#include "records/record.h"
#include "records/support/text_records.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "ui/highlights/action_highlight_overlay.h"
#include "view/anchors/world_tracking_ui.h"
#include "view/cameras/iso_camera.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// A quest leads to "a post of level 1" so that the player upgrades one, and to a mine for its gold.
TEST(WorldHighlights, LeadsToWhereThePlayerFindsWhatHeIsSentFor) {
  // The two posts differ in their second level only: "shut-2" hangs on the requirement "never" and
  // "open-2" on none. So of two posts at level 1 just the open one can be upgraded.
  WorldScene scene(SessionOptions{.moreConfig = R"(
      entityCommonTemplates { id: "post" tags: "post" }
      buildingUpgradePaths { id: "shut" entityCommon_id: "post" }
      buildingUpgradePaths { id: "open" entityCommon_id: "post" }
      buildings { id: "shut-1" buildingUpgradePath_id: "shut" width: 1 height: 1 base_entity { level: 1 } }
      buildings { id: "shut-2" buildingUpgradePath_id: "shut" width: 1 height: 1 requirement_id: "never"
                  base_entity { level: 2 } }
      buildings { id: "open-1" buildingUpgradePath_id: "open" width: 1 height: 1 base_entity { level: 1 } }
      buildings { id: "open-2" buildingUpgradePath_id: "open" width: 1 height: 1 base_entity { level: 2 } }
      entityCommonTemplates { id: "mine" tags: "mine" }
      buildingUpgradePaths { id: "mine" entityCommon_id: "mine" }
      buildings { id: "mine-1" buildingUpgradePath_id: "mine" width: 1 height: 1 productionResourcePerSec: 1
                  productionResourceCap: 1000 })"});
  scene.ShowHome();
  // The state comes from a layout entry whose building part is present but empty, so nothing has
  // to be built first. Buildings are 1x1 and stand in one row at y = 2, so each needs an x of its
  // own.
  const auto add = [&scene](const char* id, float x) {
    TileEntity& building = scene.AddEntity(Data().GetBuildingById(id), {x, 2});
    config::LayoutEntity built;
    built.building.Ensure();
    building.Building()->PopulateFromLayoutTO(built);
    return &building;
  };
  const auto found = [](const char* selector) {
    const auto wanted = FromText<config::BuildingSelector>(selector);
    return WorldHighlights::FindBuilding(&wanted);
  };
  const char* ofLevel1 = "tag: 'post' levelRange { min: 1 max: 1 }";

  const TileEntity* shut = add("shut-1", 2);
  EXPECT_EQ(found(ofLevel1), shut) << "better than none";
  // Added after the shut one, so that it can't be found merely for being the first.
  const TileEntity* open = add("open-1", 4);
  EXPECT_EQ(found(ofLevel1), open);
  EXPECT_EQ(found("tag: 'post'"), shut) << "where no level matters, the first";

  const auto addMine = [&](float x, std::chrono::minutes sinceHarvest) {
    TileEntity* mine = add("mine-1", x);
    // Moves the last harvest into the past instead of running the scene for minutes.
    mine->FindComponent<ResourceHarvestEntity>()->Harvest(scene.World().Now() - sinceHarvest, 0);
    return mine;
  };
  addMine(6, 0min);
  addMine(8, 2min);
  // At 1 per second the mines hold about 0, 120 and 540. All stay below the cap of 1000, where
  // they would be equally full. The fullest comes last, so taking the first match would fail.
  const TileEntity* fullest = addMine(10, 9min);
  EXPECT_EQ(found("tag: 'mine'"), fullest);
}

TEST(WorldHighlights, AnArrowPutsAsideTheSignsThatCoverItsBuilding) {
  WorldScene scene;
  scene.ShowHome();
  // Makes a sign that belongs to `building` but is drawn `away` from it. Either kind is reached as
  // a WorldTrackingUI.
  const auto addSign = [&scene](TileEntity& building, Vector3 away,
                                const std::string& kind = "WorldCanvasOverlayUI") {
    SceneObject& sign = scene.View().AddOverlayUiPrefab(
        scene.WriteTemplate("<widget width='90' height='40'><" + kind + "/></widget>"));
    auto* tracking = sign.Get<WorldTrackingUI>();
    tracking->worldOffset = away;
    tracking->Track(building);
    return &sign;
  };
  TileEntity& castle = *scene.FindEntity("castle");
  TileEntity& mine = *scene.FindEntity("gold-mine");
  scene.LookAt(ToVector2(castle.CenterPosition()), 25);
  scene.RunFrames();
  const SceneObject* own = addSign(castle, {});
  // Added to the mine's place this gives the castle's, so a sign with this offset belongs to the
  // mine and yet lies over the castle.
  const Vector3 overCastle = castle.ViewPosition() - mine.ViewPosition();
  const SceneObject* covering = addSign(mine, overCastle);
  const SceneObject* openedPanel = addSign(mine, overCastle, "WorldTrackingUI");
  const SceneObject* elsewhere = addSign(mine, {});

  // Only the canvas overlay of another building gives way. The castle's own sign stays, and so
  // does the panel in the same spot, which is a plain WorldTrackingUI, and the sign that hangs
  // over the mine itself.
  ActionHighlightOverlay* arrow = WorldHighlights::CreateForWorld(castle);
  scene.RunFrames(2);
  EXPECT_TRUE(own->IsActive() && elsewhere->IsActive() && openedPanel->IsActive());
  EXPECT_FALSE(covering->IsActive());
  arrow->Hide();
  scene.RunFrames(2);
  EXPECT_TRUE(covering->IsActive());
}

TEST(WorldHighlights, TheViewGoesBackFromABuildingThatAScriptHasShown) {
  WorldScene scene;
  WorldHighlights::Connect(Session::Instance());
  scene.ShowHome();
  const TileEntity &mine = *scene.FindEntity("gold-mine"), &castle = *scene.FindEntity("castle");
  IsoCamera& camera = *scene.View().camera;
  // The camera starts centred on the castle, and this is where it has to return to.
  const Vector2 before = ToVector2(castle.CenterPosition());
  camera.JumpTo(before, 40);
  const auto showMine = [&] {
    auto item = FromText<config::ActionItem>(
        "actions { [com.tavrin.vorn.config.highlightBuildingAction] { selector {"
        "  upgradePath_id: 'gold-mine' underConstruction: BooleanOrDontCare_DontCare"
        "  readyToFinish: BooleanOrDontCare_DontCare } } }");
    // The text holds ids only; linking resolves them against the loaded data, so it must come
    // before the actions run.
    veskel::Link(item, Data().Root());
    Session::Instance().Actions().Run(item.actions);
    scene.RunSeconds(3);
    EXPECT_LT(Distance(camera.GetCurrentPan(), ToVector2(mine.CenterPosition())), 1);
  };
  showMine();
  // By now the camera stands at the mine. If this second run stored the view anew, the way back
  // would end at the mine and not at `before`.
  showMine();  // the script is asked again
  // The view is kept under the building that was shown, so the call that matters here is the one
  // with the mine's id.
  WorldHighlights::PanBackFrom(castle.Id());
  WorldHighlights::PanBackFrom(mine.Id());
  scene.RunSeconds(3);
  EXPECT_LT(Distance(camera.GetCurrentPan(), before), 1);

  showMine();
  // Once the player has moved the camera himself, the stored view is dropped and there is nothing
  // left to take.
  camera.movedByPlayer.Raise();
  EXPECT_FALSE(WorldHighlights::TakeViewBefore(mine.Id()));

  showMine();
  WorldView::ClearCurrent();  // off to a battle, from which he comes back to the usual view
  EXPECT_FALSE(WorldHighlights::TakeViewBefore(mine.Id()));
}

TEST(WorldHighlights, AnArrowGoesOnToWhatItsBuildingBecomes) {
  WorldScene scene;
  scene.ShowHome();
  TileEntity* mine = scene.FindEntity("gold-mine");
  scene.LookAt(ToVector2(mine->CenterPosition()), 25);
  const ActionHighlightOverlay* arrow = WorldHighlights::CreateForWorld(*mine);
  // Asks for the building under the middle of the arrow's picture, as converted to screen
  // coordinates. The frames before that let the arrow catch up with its target.
  const auto findShown = [&] {
    scene.RunFrames(2);
    const Widget& picture = *arrow->Object().GetInChildren<Widget>();
    return WorldHighlights::FindShownBuildingAt(
        UiRoot::Of(picture.Object())->ToScreen(picture.LocalRect().Center(), picture.Object()));
  };
  ASSERT_EQ(findShown(), mine);
  // The upgrade puts another entity in the mine's place. The old one is still asked for its
  // successor, and the arrow must now point at that.
  mine->Building()->DebugUpgrade();
  EXPECT_EQ(findShown(), mine->Building()->ReplacedBy());
}

}  // namespace
}  // namespace vorn
