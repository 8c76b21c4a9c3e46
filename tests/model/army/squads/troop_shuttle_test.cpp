#include "model/army/squads/troop_shuttle.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/demo_army.h"
#include "records/record.h"

namespace vorn {
namespace {

using List = std::vector<std::string>;

const config::ShuttleTemplate* Shuttle(std::string_view id) {
  return DemoGame().GetShuttleTemplateById(id);
}

model::BattleTroopTO Record(std::string troopId, std::string shuttleId,
                            int32_t techniqueLevel = 1) {
  model::BattleTroopTO to;
  to.troopConfigId = std::move(troopId);
  to.shuttleId = std::move(shuttleId);
  to.techniqueLevel = techniqueLevel;
  return to;
}

TEST(TroopShuttle, KeepsTheOrderOfItsTroops) {
  TroopShuttle shuttle(Shuttle("shuttle-1"));
  for (const char* id : {"lum-vanguard-1", "lum-beacon-1", "lum-mender-1", "lum-courier-1"}) {
    shuttle.AddTroop(*Troop(id), nullptr);
  }
  EXPECT_TRUE(shuttle.IsFull());
  shuttle.AddTroop(*Troop("lum-beacon-1"), Record("lum-beacon-1", "shuttle-1", 3));  // replaces
  EXPECT_EQ(shuttle.GetTroopCount(), 4);
  EXPECT_EQ(shuttle.Find(Troop("lum-beacon-1"))->techniqueLevel, 3);

  // Who comes takes the place of who left last.
  shuttle.RemoveTroop(Troop("lum-vanguard-1"));
  shuttle.RemoveTroop(Troop("lum-mender-1"));
  shuttle.AddTroop(*Troop("lum-prism-1"), nullptr);
  shuttle.AddTroop(*Troop("lum-kestrel-1"), nullptr);
  shuttle.AddTroop(*Troop("lum-rampart-1"), nullptr);
  EXPECT_EQ(Ids(shuttle.TroopTemplates()), List({"lum-kestrel-1", "lum-beacon-1", "lum-prism-1",
                                                 "lum-courier-1", "lum-rampart-1"}));
  EXPECT_FALSE(shuttle.IsFull());
  EXPECT_EQ(shuttle.FactionConfig()->id, "lumarch");
}

TEST(TroopShuttle, TakesItsTroopsAsTheOwnerHasThem) {
  DemoArmy army;
  army.SetTroops({"lum-vanguard-2", "lum-beacon-0"});
  army.troops.ApplyUpgradeTechnique(army.Get("lum-vanguard"));
  model::PowerCoreLevelsTO cores;
  model::PowerCoreLevelTO& core = cores.levels.emplace_back();
  core.powerCoreId = "core";
  core.powerCoreTemplateId = "whetstone";
  core.powerCoreLevel = 2;
  core.assignedTroopUpgradePathId = "lum-vanguard";
  army.user.PowerCores().PopulateFromPowerCoresTO(cores);

  TroopShuttle shuttle(Shuttle("shuttle-1"));
  const std::vector<model::BattleTroopTO> stored = {Record("lum-vanguard-1", "shuttle-3"),
                                                    Record("lum-beacon-1", "shuttle-3"),  // locked
                                                    Record("no-troop", "shuttle-3")};
  shuttle.ReplaceTroops(DemoGame(), stored, army.user);
  ASSERT_EQ(shuttle.GetTroopCount(), 1);
  EXPECT_EQ(veskel::ToJson(shuttle.Troops()[0].to),
            R"({"troopConfigId":"lum-vanguard-2","shuttleId":"shuttle-1","techniqueLevel":2,)"
            R"("powerCoreTemplateId":"whetstone","powerCoreLevel":2})");
  EXPECT_EQ(shuttle.PowerCores(DemoGame()).size(), 1u);

  shuttle.ConsiderSwappingInUpgradedTroop(*Troop("lum-vanguard-3"), army.user);
  shuttle.ConsiderSwappingInUpgradedTroop(*Troop("lum-courier-3"), army.user);
  shuttle.UpdatedPowerCore("lum-vanguard", nullptr);
  EXPECT_EQ(Ids(shuttle.TroopTemplates()), List({"lum-vanguard-3"}));
  EXPECT_EQ(shuttle.Troops()[0].to.powerCoreTemplateId, "");

  shuttle.UpdateTemplate(*Shuttle("shuttle-2"));
  shuttle.UpdateTemplate(*Shuttle("shuttle-1"));  // too small
  EXPECT_EQ(shuttle.ShuttleTemplate()->id, "shuttle-2");
  EXPECT_EQ(shuttle.Troops()[0].to.shuttleId, "shuttle-2");
}

TEST(TroopShuttle, IsFilledByLevelsAndPrototypes) {
  config::ForcedTroopTemplate forced;
  forced.troop_id = "lum-prism-2";
  forced.techniqueLevel = 2;
  forced.powerCore_id = "whetstone";
  forced.powerCoreLevel = 3;
  veskel::Link(forced, DemoGame().Root());
  TroopShuttle shuttle(Shuttle("shuttle-1"));
  shuttle.AddTroop(*Troop("lum-beacon-1"), nullptr);
  shuttle.ForceTroops({&forced, 1});
  EXPECT_TRUE(shuttle.ForcedTroops());
  EXPECT_EQ(Ids(shuttle.TroopTemplates()), List({"lum-prism-2"}));
  EXPECT_EQ(shuttle.Troops()[0].to.powerCoreLevel, 3);

  shuttle.PopulateFromPrototypeConfig(*DemoGame().prototypeConfig.begin());
  EXPECT_FALSE(shuttle.ForcedTroops());
  EXPECT_EQ(shuttle.ShuttleTemplate()->id, "shuttle-2");
  EXPECT_EQ(shuttle.GetTroopCount(), 5);  // all, in any order
  EXPECT_EQ(shuttle.Find(Troop("vor-shade-1"))->techniqueLevel, 1);
}

TEST(TroopShuttle, IsRebuiltFromRecords) {
  CapturedLog log;
  const std::vector<model::BattleTroopTO> stored = {
      Record("lum-prism-1", "no-shuttle"), Record("no-troop", "shuttle-2"),
      Record("lum-vanguard-1", "shuttle-2", 2), Record("lum-beacon-1", "shuttle-1")};
  const auto own = RebuildFromBattleTroopTOs(DemoGame(), stored, nullptr);
  ASSERT_TRUE(own);
  EXPECT_EQ(own->ShuttleTemplate()->id, "shuttle-2");
  EXPECT_EQ(Ids(own->TroopTemplates()), List({"lum-vanguard-1"}));
  EXPECT_EQ(RebuildFromBattleTroopTOs(DemoGame(), stored, Shuttle("shuttle-1"))->GetTroopCount(),
            3);
  EXPECT_FALSE(RebuildFromBattleTroopTOs(DemoGame(), {}, Shuttle("shuttle-1")));
}

TEST(TroopShuttle, IsRecreatedForReplays) {
  model::BattleReplayTO replay;
  EXPECT_FALSE(RecreateShuttleForReplay(DemoGame(), replay, true));
  replay.troops = {Record("lum-vanguard-1", "shuttle-1"), Record("lum-beacon-1", "shuttle-2"),
                   Record("lum-mender-1", "no-shuttle")};
  replay.troops[1].powerCoreTemplateId = "whetstone";
  replay.troops[1].powerCoreLevel = 2;
  EXPECT_EQ(RecreateShuttleForReplay(DemoGame(), replay, true)->GetTroopCount(), 0);

  for (const int32_t techniqueLevel : {1, 3}) {  // the last deployment counts
    model::PlayerInputTO& input = replay.inputs.emplace_back();
    input.type = model::PlayerInputTO::Type::DeployTroop;
    input.deployTroop.Ensure().troopId = "lum-beacon-1";
    input.deployTroop->techniqueLevel = techniqueLevel;
  }
  const auto deployed = RecreateShuttleForReplay(DemoGame(), replay, true);
  ASSERT_EQ(deployed->GetTroopCount(), 1);
  EXPECT_EQ(veskel::ToJson(deployed->Troops()[0].to),
            R"({"troopConfigId":"lum-beacon-1","shuttleId":"shuttle-2","techniqueLevel":3,)"
            R"("powerCoreTemplateId":"whetstone","powerCoreLevel":2})");

  const auto all = RecreateShuttleForReplay(DemoGame(), replay, false);
  ASSERT_EQ(all->GetTroopCount(), 3);
  EXPECT_EQ(all->Troops()[0].to.shuttleId, "shuttle-2");
}

}  // namespace
}  // namespace vorn
