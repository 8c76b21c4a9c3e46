/*
 * Checks work on buildings: construction, upgrade and removal in a running world, and jobs that a
 * layout brings along. Time comes from the host's clock, so the tests jump ahead instead of
 * ticking through the work. The owner's caps and builders in use show whether a job has begun or
 * ended.
 */
#include "sim/world/buildings/entity_building.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "records/support/text_records.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using config::ResourceType;

// The shared path and the levels 1 and 2 make silo-2 the next level of silo-1.
constexpr std::string_view kSilos = R"(
    buildingUpgradePaths { id: "silo" }
    buildings { id: "silo-1" buildingUpgradePath_id: "silo" width: 2 height: 2 requiresBuilder: 1
                resourceStorageType: ResourceType_Gold resourceStorageAmount: 100 extraStoneCap: 2
                base_entity { level: 1 hp: 10 upgradeSecs: 10 } }
    buildings { id: "silo-2" buildingUpgradePath_id: "silo" width: 2 height: 2
                resourceStorageType: ResourceType_Gold resourceStorageAmount: 250
                base_entity { level: 2 hp: 20 upgradeSecs: 60 } })";

TEST(BuildingWork, ABuildingIsBuiltUpgradedAndRemovedByTheServersClock) {
  TestWorld field(kSilos);
  // Add, not AddBuilding, which would hand over a finished silo.
  TileEntity& site = field.Add(field.data->GetBuildingById("silo-1"), {10, 12}, Side::Defender);
  EntityBuilding& silo = *site.Building();
  EntityOwner& owner = site.Owner();
  // The owner may have a cap for stones already, so the silo's 2 are checked as a difference.
  const int32_t stones = owner.GetResourceCap(ResourceType::Stones);

  silo.StartBuilding();
  field.now += 9999ms;
  // One millisecond short of the 10 seconds, a press does nothing. At the full time it finishes
  // the work itself, without a tick.
  EXPECT_FALSE(silo.PressedOnCanvasView());
  EXPECT_TRUE(site.Status().Busy());
  EXPECT_EQ(owner.NumBuildersInUse(), 1);
  EXPECT_EQ(owner.GetResourceCap(ResourceType::Gold), 0);
  field.now += 1ms;
  EXPECT_TRUE(silo.PressedOnCanvasView());
  EXPECT_FALSE(site.Status().Busy());
  EXPECT_EQ(owner.NumBuildersInUse(), 0);
  EXPECT_EQ(owner.GetResourceCap(ResourceType::Gold), 100);
  EXPECT_EQ(owner.GetResourceCap(ResourceType::Stones), stones + 2);

  silo.StartUpgrade(silo.FindNextLevel());
  field.now += 1h;
  silo.TryAutoFinishWork();
  // An upgrade doesn't finish by itself, even an hour later; it waits for FinishWork. The removal
  // below does end through TryAutoFinishWork.
  ASSERT_TRUE(silo.WorkInProgress());
  silo.FinishWork();
  field.Tick();
  // The upgrade puts a new entity in the old one's place under the same id, so it has to be looked
  // up again. The cap becomes 250, not 100 + 250.
  TileEntity& larger = *field.World().Entities().GetEntityById(site.Uid());
  EXPECT_EQ(&larger, silo.ReplacedBy());
  EXPECT_EQ(larger.CenterPosition(), site.CenterPosition());
  EXPECT_EQ(larger.Building()->EffectiveLevel(), 2);
  EXPECT_EQ(owner.GetResourceCap(ResourceType::Gold), 250);

  larger.Building()->StartRemove();
  field.now += 60s;
  larger.Building()->TryAutoFinishWork();
  field.Tick();
  EXPECT_EQ(owner.GetResourceCap(ResourceType::Gold), 0);
}

// A job runs if it has a start time and a target that the rules allow. A target equal to the
// building itself, or none, isn't held to be an upgrade and runs even where upgrades are
// forbidden. An unknown target doesn't run, but is written back as it was read, while a forbidden
// upgrade and a target without a start are dropped.
TEST(BuildingWork, JobsInALayout) {
  const CapturedLog errors;
  const struct {
    std::string state;
    bool upgradesAllowed;
    bool runs;
    bool kept;
  } cases[] = {
      {R"(upgradeStartTime: 5 upgradeTargetId: "silo-2")", true, true, true},
      {R"(upgradeStartTime: 5 upgradeTargetId: "silo-2")", false, false, false},
      {R"(upgradeStartTime: 5 upgradeTargetId: "silo-1")", false, true, true},
      {"upgradeStartTime: 5", false, true, true},
      {R"(upgradeTargetId: "silo-2")", true, false, false},
      {R"(upgradeStartTime: 5 upgradeTargetId: "unknown")", true, false, true},
  };
  for (const auto& job : cases) {
    SCOPED_TRACE(job.state);
    TestWorld field(kSilos);
    // Has to come before AddBuilding, which builds the world.
    field.rules.canHaveUpgradingState = job.upgradesAllowed;
    TileEntity& silo = field.AddBuilding("silo-1", {10, 10});
    const auto read = FromText<config::LayoutEntity>("building {" + job.state + "}");
    silo.PopulateFromLayoutTO(read);
    config::LayoutEntity written;
    silo.PopulateToLayoutTO(written);
    // The start lies far in the past, yet a job that may run is still busy: loading alone doesn't
    // finish it.
    EXPECT_EQ(silo.Status().Busy(), job.runs);
    EXPECT_EQ(veskel::ToJson(*written.building),
              veskel::ToJson(job.kept ? *read.building : config::BuildingState()));
  }
}

}  // namespace
}  // namespace vorn
