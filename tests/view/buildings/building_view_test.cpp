/*
 * Builds, damages, repairs and casts with buildings in a small scene, then looks at what their
 * views show. Effects and models are mostly found by name through CountShown, so the expected
 * numbers are counts of visible objects. The simulation drives the views: a test changes an entity
 * or raises one of its events, lets frames or seconds run where the view needs time, and then
 * reads the result. Several battle tests set debugPaused to keep the fight from interfering.
 */
#include <gtest/gtest.h>

#include "sim/battle/battle_director.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "view/buildings/building_overlays.h"
#include "view/buildings/building_view_component.h"
#include "view/effects/world_view_filter.h"
#include "view/support/building_scene.h"

namespace vorn {
namespace {

// Gives the object of the sub view that is active now. Ask again after a variant change, since the
// active sub view may be another one by then.
SceneObject& LookOf(const TileEntity& building) {
  return WorldScene::ViewOf<BuildingViewComponent>(building)->ActiveSubView()->Object();
}

// Deals the difference between present health and the wanted share of the maximum. With 1000 at
// most and 800 left, a ratio of 0.5 makes a hit of 300. The ratio must lie below the present one,
// or the damage would come out negative.
void HitDownTo(TileEntity& building, float healthRatio, float shake = 0) {
  const EntityStatus& status = building.Status();
  AttackData hit(nullptr, &building, status.Health() - healthRatio * status.MaxHealth(), "", shake);
  hit.ReceiveOnTarget();
}

TEST(BuildingWork, HasScaffoldingAndAnOverlayForAsLongAsItLasts) {
  BuildingScene scene;
  scene.ShowHome();
  std::string told;
  // The subscription has to stay in scope to the end, as the last "down" is told only when the
  // view is cleared.
  const Subscription onOverlay = Service<BuildingOverlays>().underConstruction.Subscribe(
      [&](TileEntity&, bool shown) { told += shown ? "up " : "down "; });

  TileEntity& tower = scene.Build("bolt-tower-1");
  EXPECT_EQ(scene.CountShown("lumarch_2"), 0);
  tower.Building()->StartUpgrade(Data().GetBuildingById("bolt-tower-2"));
  EXPECT_EQ(scene.CountShown("lumarch_2"), 1);
  EXPECT_EQ(scene.CountShown("work_started"), 1);
  tower.Building()->FinishWork();
  // The scaffolding may take a moment to go, so it isn't checked in the same instant as the end of
  // the work.
  scene.RunSeconds(0.2f);
  EXPECT_EQ(scene.CountShown("lumarch_2"), 0);
  EXPECT_EQ(scene.CountShown("work_finished"), 1);
  // Finishing puts another entity in the tower's place, so the new model is reached through
  // ReplacedBy() and not through tower.
  EXPECT_EQ(scene.ModelOf(*tower.Building()->ReplacedBy()).name, "bolt-tower-2");

  scene.FindEntity("boulder")->Building()->StartRemove();
  EXPECT_EQ(scene.CountShown("clearing"), 1);
  // The clearing is still under way here. Taking down the view must end its overlay as well, which
  // gives the second "down".
  WorldView::ClearCurrent();
  EXPECT_EQ(told, "up down up down ");
}

TEST(BuildingWork, TheUpgradeMarkFollowsWhatThePlayerCanAfford) {
  BuildingScene scene({.moreConfig = R"(mavelAssets { id: "arrow" path: "arrow" })",
                       .editConfig = [](config::GameConfig& config) {
                         config.battleConfig->buildingUpgradeOverlay_id = "arrow";
                         for (auto& building : config.buildings) {
                           // Without requirements, gold alone decides whether the mark appears.
                           building.requirement_id.clear();
                           // What it has cost doesn't matter any more.
                           if (building.id == "bolt-tower-1") {
                             building.costs = {{config::ResourceType::Alloy, 1'000'000}};
                           }
                         }
                       }});
  scene.Write("arrow.xml", "<object/>");
  scene.ShowHome();
  const TileEntity& tower = scene.Build("bolt-tower-1");
  const TileEntity& wall = scene.Build("wall-1");
  // The two amounts sit on either side of the limit: 1600 is just enough for the mark and 1599 is
  // one short. Going from more to less also proves that a mark which is already up is taken away.
  for (const auto& [gold, marked] : {std::pair{1600, 1}, {1599, 0}}) {
    User().resources.Set(config::ResourceType::Gold, gold);
    // Raised by hand because setting the resources directly is not relied on to announce itself.
    // The seconds after it give the mark time to follow.
    scene.session->Context().evaluated.Raise(nullptr);
    scene.RunSeconds(3);
    EXPECT_EQ(scene.CountShown("arrow", scene.ModelOf(tower)), marked) << gold;
    EXPECT_EQ(scene.CountShown("arrow", scene.ModelOf(wall)), 0) << "there are too many";
  }
}

TEST(BuildingDamage, SmokesAsItWeakensTremblesAndLeavesRubble) {
  BuildingScene scene;
  scene.ShowBattle("small");
  TileEntity& vault = scene.Build("vault-1");
  const struct {
    // Light smoke starts somewhere between 0.8 and 0.7 of full health. At 0.2 the heavy smoke
    // replaces it and is not added to it, hence 0 and 1. Health only falls from case to case, as
    // HitDownTo needs.
    float health;
    int32_t light, heavy;
  } cases[] = {{0.8f, 0, 0}, {0.7f, 1, 0}, {0.5f, 1, 0}, {0.2f, 0, 1}};
  const auto run = [&](float seconds) {
    scene.View().debugPaused = true;  // nothing else is to be hit
    Service<WorldViewFilter>().Reset();
    scene.RunSeconds(seconds);
  };
  for (const auto& expected : cases) {
    HitDownTo(vault, expected.health);
    run(2);
    EXPECT_EQ(scene.CountShown("smoke_light"), expected.light) << expected.health;
    EXPECT_EQ(scene.CountShown("smoke_heavy"), expected.heavy) << expected.health;
  }

  HitDownTo(vault, 0.1f, /*shake=*/1);
  run(0.1f);
  // A hit with shake tilts the model for a short while. Half a second later the rotation must be
  // exactly the identity again, so no remainder may build up over many hits.
  EXPECT_NE(scene.ModelOf(vault).LocalRotation(), Quaternion());
  run(0.5f);
  EXPECT_EQ(scene.ModelOf(vault).LocalRotation(), Quaternion());

  vault.Status().SetHealth(0);
  // The simulation has to run for the destroyed building to leave the world. The next run() halts
  // it again while the effects play out.
  scene.View().debugPaused = false;
  scene.RunSeconds(0.2f);
  run(2);
  EXPECT_EQ(scene.View().FindView(&vault), nullptr);
  EXPECT_EQ(scene.CountShown("smoke_heavy"), 0);
  EXPECT_EQ(scene.CountShown("rubble_3"), 1);

  // The same world is shown a second time. Its rubble must come back without another collapse, and
  // just once.
  scene.ShowWorld(scene.World());  // as when a battle goes on after a restart
  EXPECT_EQ(scene.CountShown("rubble_3"), 1);
}

TEST(BuildingDamage, ARepairIsToldOfOnceWithOrWithoutAnEffect) {
  BuildingScene scene;
  scene.ShowHome();
  for (const auto& [id, effects] : {std::pair{"vault-1", 1}, {"wall-1", 0}}) {
    int32_t told = 0;
    const Subscription onOverlay =
        Service<BuildingOverlays>().repairing.Subscribe([&](TileEntity&) { ++told; });
    // Puts the vault at {34, 34} and the wall at {34, 30}, so the second building doesn't land on
    // the first.
    TileEntity& building = scene.Build(id, {34, 30.0f + 4 * effects});
    // Health climbs in several steps, but they belong to one repair, so told must stop at 1. The
    // wall has no effect to show and still has to tell of it.
    for (const float health : {100.0f, 150.0f, 200.0f}) building.Status().SetHealth(health);
    EXPECT_EQ(told, 1) << id;
    EXPECT_EQ(scene.CountShown("repairing"), effects) << id;
    building.Status().SetHealth(building.Status().MaxHealth());
    scene.RunFrames(2);
    EXPECT_EQ(scene.CountShown("repairing"), 0) << id;
  }
}

TEST(BuildingVariants, TheChosenLookIsShownButNotBeforeABattleStarts) {
  BuildingScene scene;
  scene.ShowBattle("small");
  scene.View().debugPaused = true;
  TileEntity& lamp = scene.Build("chill-lamp-1");
  EXPECT_EQ(LookOf(lamp).name, "Cold");
  lamp.SetVariantName("Heat");
  EXPECT_EQ(LookOf(lamp).name, "Heat");
  // Both looks are counted together, so the old one must have been hidden when the new one came.
  EXPECT_EQ(scene.CountShown("Cold") + scene.CountShown("Heat"), 1);

  // A second passes before the battle starts and the head must still be tiny. That tells waiting
  // for the start from merely being slow to unfold.
  scene.RunSeconds(1);
  EXPECT_LT(LookOf(lamp).FindChild("turret/head")->LocalScale().x, 0.1f);
  scene.View().debugPaused = false;
  scene.RunUntil(
      [&] { return scene.World().BattleDirector()->Stage() == BattleDirectorStage::Started; });
  scene.RunSeconds(1);
  EXPECT_GE(LookOf(lamp).FindChild("turret/head")->LocalScale().x, 1);
}

TEST(DefenceViews, ATrapIsHiddenInBattleUntilItCasts) {
  BuildingScene scene;
  scene.ShowHome();
  // The same trap is in plain view at home, where no battle hides it.
  EXPECT_TRUE(LookOf(scene.Build("mine-1")).IsActive());

  scene.ShowBattle("small");
  TileEntity& mine = scene.Build("mine-1");
  EXPECT_FALSE(LookOf(mine).IsActive());
  CastData cast;
  // Raising the event stands in for a real cast, so no enemy has to walk onto the mine.
  mine.Abilities().onStartCast.Raise(*Data().GetAbilityById("mine-blast"), cast);
  EXPECT_TRUE(LookOf(mine).IsActive());
}

TEST(DefenceViews, ATurretFacesItsTargetAndRecoils) {
  BuildingScene scene;
  scene.ShowBattle("small");
  const TileEntity& mortar = *scene.FindEntity("mortar");
  const BuildingSubViewComponent& look = *LookOf(mortar).Get<BuildingSubViewComponent>();
  EXPECT_TRUE(look.IsPlayingAnimation("Idle"));

  scene.RunUntil([&] { return look.IsPlayingAnimation("Cast"); });
  scene.RunFrames(5);
  EXPECT_GT(look.Object().Get<ClipPlayer>()->Find("Cast")->time, 0.1);
  Vector3 way = mortar.TargetEntity()->ViewPosition() - mortar.ViewPosition();
  // Flattened so that only the heading counts. A target higher or lower than the turret would
  // otherwise add to the angle.
  way.y = 0;
  EXPECT_LT(Angle(look.TurretNode()->Forward(), way), 1);
  scene.RunUntil([&] { return look.IsPlayingAnimation("Attack"); }, 1);
}

TEST(DefenceViews, ADynamoGlowsOnceItIsCharged) {
  BuildingScene scene;
  scene.ShowHome();
  TileEntity& dynamo = scene.Build("dynamo-1");
  const SceneObject& spark = *LookOf(dynamo).FindChild("spark");
  EXPECT_EQ(spark.LocalScale().x, 1);
  // The spark starts at scale 1 without charges and must more than double within the second that
  // follows.
  dynamo.FindComponent<EntityBuildingCharges>()->SetCharges(1, scene.World().Now(), false, false);
  scene.RunSeconds(1);
  EXPECT_GT(spark.LocalScale().x, 2);
}

}  // namespace
}  // namespace vorn
