#include <gtest/gtest.h>

#include <algorithm>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "records/config/combat.h"
#include "screens/battle/hud/markers/deploy_radius_view.h"
#include "screens/battle/hud/techniques/technique_tap_controller.h"
#include "screens/battle/hud/techniques/troop_technique_button_controller.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "ui/dialogs/root_ui.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// The first troop of the squad is on the field, and its button is ready.
class TechniqueButtons : public testing::Test {
 protected:
  TechniqueButtons() {
    const auto troops = attacker.Shuttle()->Troops();
    aiming = Open<TechniqueTapController>("ui/battle/hud/techniques/aiming");
    auto* bar = Open<TroopTechniqueButtonController>("ui/battle/hud/techniques/bar");
    bar->Setup(troops);
    button = bar->DeployTechniqueButtons().front();
    waiting = bar->DeployTechniqueButtons().back();
    world.InputProvider()->AddTroopDeploy(-2, -2, *troops.front().troop, 1);
    scene.RunUntil([&] { return button->CanSelectTechnique(); });
    unit = button->TroopEntity();
  }

  template <class T>
  static T* Open(std::string_view name) {
    return RootUI::AddPrefab<T>(dynamic_cast<ObjectTemplate*>(ResourceLoader::LoadUnmanaged(name)));
  }

  WorldScene scene;
  TileWorld& world = scene.ShowAttack();
  WorldAttackerState& attacker = *world.AttackerState();
  TechniqueTapController* aiming = nullptr;
  DeployTechniqueButton *button = nullptr, *waiting = nullptr;
  TileEntity* unit = nullptr;
};

TEST_F(TechniqueButtons, AimingIsSlowUntilASecondClickOrTheTroopsFall) {
  waiting->SetSelection(true);
  EXPECT_FALSE(waiting->Selected());

  button->SetSelection(true);
  EXPECT_EQ(aiming->GetSelectedUnit(), unit);
  EXPECT_FLOAT_EQ(scene.View().GetTickRate(), 0.3f);
  button->SetSelection(true);
  EXPECT_EQ(aiming->GetSelectedUnit(), nullptr);
  EXPECT_FLOAT_EQ(scene.View().GetTickRate(), 1);

  button->SetSelection(true);
  bool told = false;
  const Subscription onEnd = button->techniquePressChanged.Subscribe([&] { told = true; });
  unit->Status().SetHealth(0);
  scene.RunUntil([&] { return told; }, 5);
  EXPECT_FALSE(button->Selected());
  EXPECT_FALSE(button->CanSelectTechnique());
  EXPECT_FLOAT_EQ(scene.View().GetTickRate(), 1);
}

// A battle that goes on after a restart begins with a new bar.
TEST_F(TechniqueButtons, ItsTroopsPictureStaysWhenItHasFallenAlsoInANewBar) {
  const config::TroopTemplate* troop = attacker.Shuttle()->Troops().front().troop;
  unit->Status().SetHealth(0);
  scene.RunUntil([&] { return !world.GetOffensiveUnitById(troop->id); }, 20);
  auto* bar = Open<TroopTechniqueButtonController>("ui/battle/hud/techniques/bar");
  bar->Setup(attacker.Shuttle()->Troops());
  scene.RunFrames(3);
  for (DeployTechniqueButton* each : {button, bar->DeployTechniqueButtons().front().Get()}) {
    const SceneObject* fallen = each->Object().FindChild("room/fallen");
    ASSERT_TRUE(fallen);
    EXPECT_TRUE(fallen->IsActiveInHierarchy());
  }
}

TEST_F(TechniqueButtons, ATroopThatMadeWayForTheCombinerKeepsItsButton) {
  const config::CombinerLevelTemplate* zenith =
      Data().GetCombinerLevelTemplateById("lum-zenith-2-1");
  world.Setup().combiner = zenith;
  world.InputProvider()->AddCombinerDeploy(-2, -2, *zenith);
  scene.RunUntil([&] { return attacker.ActiveCombinerTroop() && !button->CanSelectTechnique(); },
                 20);
  attacker.ActiveCombinerTroop()->Status().SetHealth(0);
  scene.RunUntil([&] { return button->CanSelectTechnique(); }, 20);
  EXPECT_FALSE(button->TroopEntity()->IsRemoved());
}

TEST_F(TechniqueButtons, ItReachesAsFarAsItsRangeAndNeedsMana) {
  using enum TechniqueDeployabilityState;
  config::TechniqueTemplate atAPlace = *button->Technique();
  atAPlace.targetsLocation = true;
  const auto stateAt = [&](float distance) {
    return GetTechniqueDeployability(unit, atAPlace,
                                     unit->CenterPosition() + Vector3{distance, 0, 0});
  };
  EXPECT_EQ(stateAt(atAPlace.techniqueRange - 0.01f), CanDeploy);
  EXPECT_EQ(stateAt(atAPlace.techniqueRange + 0.01f), WeAreOutOfRange);
  unit->Status().AddUserAbilityBusyLocker(unit->Status());
  EXPECT_EQ(stateAt(1), WeAreBusy);
  attacker.SpendMana(attacker.Mana());
  EXPECT_EQ(stateAt(1), NotEnoughPoints);
}

TEST_F(TechniqueButtons, ItMarksOnlyThreatsInRange) {
  config::TechniqueTemplate technique = *button->Technique();
  TileEntity* castle = scene.FindEntity("castle");
  const float distance = Distance(castle->CenterPosition(), unit->CenterPosition());
  const auto marksCastle = [&](float range) {
    technique.techniqueRange = range;
    return std::ranges::count(GetValidTargetsForTroop(*unit, technique), castle) == 1;
  };
  EXPECT_FALSE(marksCastle(distance - 0.01f));
  EXPECT_TRUE(marksCastle(distance + 0.01f));
  castle->Status().threat = 0;
  EXPECT_FALSE(marksCastle(distance + 0.01f));
}

TEST_F(TechniqueButtons, ItTakesWhatItMarks) {
  config::TechniqueTemplate whisper = *Data().GetTechniqueById("borrowed-will");  // prefers towers
  whisper.id = button->Technique()->id;
  scene.AddEntity(Data().GetBuildingById("gold-mine-1"), {5, 12});  // nearer than any tower
  size_t marks = 0;
  for (float range = 2; range < 40; range += 2) {
    whisper.techniqueRange = range;
    for (const TileEntity* target : GetValidTargetsForTroop(*unit, whisper)) {
      ++marks;
      EXPECT_EQ(GetTechniqueDeployability(unit, whisper, target->CenterPosition()),
                TechniqueDeployabilityState::CanDeploy)
          << "at range " << range;
    }
  }
  EXPECT_GT(marks, 0u);
}

TEST_F(TechniqueButtons, AHealerTakesWhomItMarksThoughSomebodyOutOfReachIsWorseOff) {
  config::TechniqueTemplate chorus = *Data().GetTechniqueById("morning-chorus");
  chorus.id = button->Technique()->id;
  const auto friendAt = [&](size_t index, float distance, float health) {
    const config::TroopTemplate& troop = *attacker.Shuttle()->Troops()[index].troop;
    world.InputProvider()->AddTroopDeploy(-2, -2, troop, 1);
    scene.RunUntil([&] { return world.GetOffensiveUnitById(troop.id); });
    TileEntity* entity = world.GetOffensiveUnitById(troop.id);
    entity->Position().SetCenterPosition(unit->CenterPosition() + Vector3{distance, 0, 0});
    entity->Status().SetHealth(entity->Status().MaxHealth() * health);
    return entity;
  };
  const float range = chorus.techniqueRange;
  const TileEntity *within = friendAt(1, range - 3, 0.9f), *beyond = friendAt(2, range + 1, 0.1f);
  const auto stateAt = [&](const TileEntity* target) {
    return GetTechniqueDeployability(unit, chorus, target->CenterPosition());
  };
  EXPECT_EQ(stateAt(within), TechniqueDeployabilityState::CanDeploy);
  EXPECT_EQ(stateAt(beyond), TechniqueDeployabilityState::WeAreOutOfRange);
}

TEST(DeployTroopTargetView, LiesAroundItsPoint) {
  WorldScene scene;
  scene.ShowAttack();
  const DeployTroopTargetView* target = DeployTroopTargetView::Create(3, 7);
  ASSERT_NE(target, nullptr);
  EXPECT_TRUE(NearlyEqual(target->Object().Position(), {3, 0, 7}));
}

}  // namespace
}  // namespace vorn
