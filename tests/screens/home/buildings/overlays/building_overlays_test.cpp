#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/widgets/sprites/sprite.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "screens/home/buildings/overlays/connect_building_overlays.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"
#include "view/cameras/iso_camera.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using config::ResourceType;

class OverlaidBase : public WorldScene {
 public:
  explicit OverlaidBase(const SessionOptions& options = {}) : WorldScene(options) {
    ConnectBuildingOverlays(*session);
    ShowHome();
    View().camera->RemoveSpecialCamerasImmediately();
    LookAt();
    View().camera->SetCameraHeight(40);  // from farther off, overlays fade out
    RunFrames(3);
  }

  // How many objects of that name are seen among the overlays, once those have had their time.
  int Shown(std::string_view name, float afterSeconds = 0.3f) {
    RunSeconds(afterSeconds);
    return static_cast<int>(std::ranges::count(View().OverlayUi().GetAllInChildren<Widget>(), name,
                                               [](Widget* each) { return each->Object().name; }));
  }
};

constexpr float kRefreshSeconds = 5.1f;

TEST(BuildingOverlays, AProducerSaysWhetherThereIsRoomForItsYieldButNotDuringAnEdit) {
  OverlaidBase base;
  EXPECT_EQ(base.Shown("harvestBubble"), 2);
  User().resources.Set(ResourceType::Gold, User().resources.GetCap(ResourceType::Gold));
  EXPECT_EQ(base.Shown("harvestBubble", kRefreshSeconds), 1);
  EXPECT_EQ(base.Shown("displayFull"), 1);

  WorldEditor& editor = *FindWorldEditor(User());
  editor.StartEditMode();
  EXPECT_EQ(base.Shown("harvestBubble"), 0);
  editor.Inventory().MoveAllToInventory();
  base.RunFrames();
  editor.CancelEditMode();
  EXPECT_EQ(base.Shown("harvestBubble"), 1);
}

TEST(BuildingOverlays, ABubbleTakesTapsAndLeavesDragsToTheMap) {
  OverlaidBase base;
  ASSERT_EQ(base.Shown("harvestBubble"), 2);
  const auto wealth = [] {
    return User().resources.Get(ResourceType::Gold) + User().resources.Get(ResourceType::Alloy);
  };
  const int32_t before = wealth();
  const Vector2 pan = base.View().camera->GetCurrentPan();
  base.hand.Drag(base.Object("harvestBubble"), {100, 0});
  EXPECT_GT(Distance(base.View().camera->GetCurrentPan(), pan), 1);
  EXPECT_EQ(wealth(), before);

  base.hand.Tap(base.Object("harvestBubble"));
  EXPECT_GT(wealth(), before);
}

TEST(BuildingOverlays, AnUpgradeWaitsForItsTapWhileARemovalEndsByItself) {
  OverlaidBase base;
  TileEntity& tower = *base.FindEntity("bolt-tower");
  TileEntity& boulder = *base.FindEntity("boulder");
  tower.Building()->StartUpgrade(tower.Building()->FindNextLevel());
  boulder.Building()->StartRemove();
  EXPECT_EQ(base.Shown("timeLabel"), 2);
  EXPECT_EQ(base.Shown("finish"), 0);

  base.Pass(24h);
  EXPECT_EQ(base.Shown("finish"), 1);
  EXPECT_TRUE(boulder.IsRemoved());
  EXPECT_FALSE(tower.IsRemoved());
  tower.Building()->FinishWork();
  EXPECT_EQ(base.Shown("construction"), 0);
}

TEST(BuildingOverlays, ARepairBarTurnsFromLowToHighAndGoesAtFullHealth) {
  OverlaidBase base;
  base.View().debugPaused = true;  // or it would heal
  EntityStatus& status = base.FindEntity("vault")->Status();
  const auto barAt = [&](float share) -> Sprite& {
    status.SetHealth(status.MaxHealth() * share);
    base.RunFrames(2);
    return base.Get<Sprite>("barForeground");
  };
  const Color low = barAt(0.25f).GetColor();
  EXPECT_EQ(barAt(0.5f).GetColor(), low);
  EXPECT_NE(barAt(0.75f).GetColor(), low);
  EXPECT_NEAR(barAt(0.995f).FillAmount(), 0.995f, 0.001f);
  status.SetHealth(status.MaxHealth());
  EXPECT_EQ(base.Shown("repairing"), 0);
}

TEST(BuildingOverlays, AChargeGaugeRunsDownAndSelectsItsBuilding) {
  OverlaidBase base;
  TileEntity& dynamo = base.World().Factory().Add(*Data().GetBuildingById("dynamo-1"),
                                                  *base.World().DefensiveOwner(), 900, {32, 20, 0});
  dynamo.Building()->SetBuildingReadyForCompletion(*dynamo.TemplateAsBuilding());
  dynamo.Building()->FinishWork();
  EXPECT_EQ(base.Shown("chargeGauge"), 1);
  EXPECT_EQ(base.Shown("timeLeftLabel"), 0);
  const Color uncharged = base.Get<Sprite>("iconSprite").GetColor();

  dynamo.FindComponent<EntityBuildingCharges>()->SetCharges(1, base.World().Now(), false, false);
  base.Pass(18h);
  EXPECT_EQ(base.Shown("timeLeftLabel"), 1);
  EXPECT_NEAR(base.Get<Sprite>("fillSprite").FillAmount(), 0.25f, 0.01f);
  EXPECT_NE(base.Get<Sprite>("iconSprite").GetColor(), uncharged);

  base.Tap("chargeGauge");
  EXPECT_EQ(FindWorldEditor(User())->Selection().Only(), &dynamo);
}

TEST(BuildingOverlays, TheWorkshopOffersCountsDownAndFinishesAnUpgrade) {
  OverlaidBase base({.editConfig = [](config::GameConfig& game) {
    for (config::TroopTemplate& troop : game.troops) {
      if (troop.id == "lum-vanguard-2") troop.troopStage.Ensure().upgradeTimeSeconds = 90;
    }
    // No base begins with one.
    const auto start =
        std::ranges::find(game.campaignLevels, "start-0-a", &config::CampaignLevel::id);
    start->layout->entities.push_back({.type = config::LayoutEntityType::Building,
                                       .entityId = "workshop-1",
                                       .x = 10,
                                       .y = 26,
                                       .id = 900,
                                       .building = config::BuildingState()});
  }});
  EXPECT_EQ(base.TextOf("countdownLabel"), "Upgrade troops");
  EXPECT_EQ(base.Shown("clock"), 0);  // nothing runs yet

  PlayerTroops& troops = User().Troops();
  troops.AutoUnlockSlots();
  ASSERT_TRUE(troops.ApplyStartUpgradeTroopStage(0, *Data().GetTroopById("lum-vanguard-1"),
                                                 base.World().Now()));
  base.RunFrames(2);
  EXPECT_TRUE(base.TextOf("countdownLabel").starts_with("Upgrading: 1m"));
  EXPECT_EQ(base.Shown("clock"), 1);

  base.Pass(2min);
  ASSERT_EQ(base.Shown("finish"), 1);
  base.Tap("finish");
  EXPECT_EQ(base.Shown("finish"), 0);
  EXPECT_TRUE(troops.GetTroopLevelByTroopId("lum-vanguard-2"));
}

}  // namespace
}  // namespace vorn
