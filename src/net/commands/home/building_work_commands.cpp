/*
 * Starts, finishes and skips the work on home buildings. A start applies its effect as the request
 * is built, and goes on to the finish at once if the work takes no time. Finishing and skipping
 * come in two steps: Settle runs with the request, then the CompleteWork routine loads the new
 * model, changes the building and shows the result. `workSettled` links the two: it keeps work
 * from being settled twice, and tells the routine that there is still something to complete.
 */
#include "net/commands/home/building_work_commands.h"

#include <chrono>

#include "config/entities/assets.h"
#include "config/entities/building_tags.h"
#include "model/context/analytics.h"
#include "model/progress/user_quests.h"
#include "net/online_state.h"
#include "sim/home/effects/home_effects.h"
#include "sim/home/effects/home_requests.h"
#include "sim/home/home_base.h"
#include "sim/host/battle_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {
namespace {

using config::BuildingTemplate;

constexpr float kCurtainBeforeDialog = 0.25f;  // [s]
// A castle of level 6 still sends "HeadquarterLevel6"; one of level 7 sends nothing.
constexpr int32_t kLastTrackedCastleLevel = 6;

std::string ItemGroup(const BuildingTemplate* target) {
  // Throughout this code a null target stands for the removal of an obstacle.
  return target ? "building" : "removeObstacle";
}

// The item is counted once, however many parts its price has.
void TrackWorkBought(ModelContext& context, const BuildingTemplate& job,
                     AnalyticsParameters parameters) {
  parameters["ig_item"] = job.id;
  parameters["ig_item_quantity"] = "1";
  // One event goes out for each part of the price. With two parts the quantities are "1" and "0",
  // which add up to one item; a job without costs sends no event.
  for (const config::Resource& cost : job.costs) {
    TrackSpend(context, "ig.buy", cost, parameters);
    parameters["ig_item_quantity"] = "0";
  }
}

void TrackCastleLevel(ModelContext& context, const BuildingTemplate* target) {
  if (target && target->type == config::BuildingType::Castle &&
      target->level <= kLastTrackedCastleLevel) {
    TrackFBEvent(context, "HeadquarterLevel" + std::to_string(target->level));
  }
}

AnalyticsParameters DescribeWork(const EntityBuilding& building) {
  return {{"ig_item", building.Template().id},
          {"ig_item_quantity", "1"},
          {"ig_item_group", ItemGroup(building.UpgradeTarget())}};
}

// Work that is settled but still waiting for its model counts as finished here, which keeps a
// second request from going out during the wait.
bool HasWorkOfUserToFinish(OnlineState& online, const EntityBuilding& building) {
  return StandsInHomeBase(online.User(), building.Entity()) && building.WorkInProgress() &&
         !building.workSettled;
}

enum class Ending { Due, Skipped };

// It goes by the id, since the base may be another after each wait.
FrameRoutine CompleteWork(OnlineState& online, int32_t id, Ending ending) {
  const TileEntity* entity = FindHomeBuilding(online.User(), id);
  const BuildingTemplate* target = entity->Building()->UpgradeTarget();
  const QueryEnv& env = entity->World().Settings().env;
  // The curtain lasts as long as this block, and so covers the loading. Without a model there is
  // no wait at all.
  if (const config::MavelAsset* model = GetPrefab(env, target, entity->Owner().Faction())) {
    const auto curtain = online.ports.showQuickLoadCurtain();
    co_await online.ports.loadAsset(*model);
  }

  // The wait may have replaced or removed the building, so the old pointer is dropped. If the work
  // is no longer settled there is nothing left to complete.
  entity = FindHomeBuilding(online.User(), id);
  if (!entity || !entity->Building()->workSettled) co_return;
  // Taken before FinishWork, because it reads the template and the upgrade target of the work in
  // progress.
  const AnalyticsParameters work = DescribeWork(*entity->Building());
  // The quests have to be told before the building changes, hence the place ahead of FinishWork.
  online.User().Quests().PreStateChange();
  entity->Building()->FinishWork();
  online.Host().Battle().InvalidateContext();
  online.Context().events.remindersChanged.Raise();
  // Skipped work was tracked when it was paid for, castle level included, so tracking it here
  // would count it twice.
  if (ending == Ending::Due) {
    TrackEvent(online.Context(), "ig.complete", work);
    TrackCastleLevel(online.Context(), target);
  }
  // A removed obstacle leaves nothing to show, and walls are finished without the dialog.
  if (!target || HasTag(target, BuildingTags::Wall)) co_return;

  {
    const auto curtain = online.ports.showQuickLoadCurtain();
    co_await Seconds(kCurtainBeforeDialog);
  }
  // Another wait has passed, so the building is looked up a third time and may be missing.
  if (const TileEntity* finished = FindHomeBuilding(online.User(), id)) {
    online.ports.showUpgradedBuilding(*finished->Building());
  }
}

void FinishIfDue(OnlineState& online, EntityBuilding& building) {
  if (building.CanFinishWork()) FinishBuildingWorkCommand::Enqueue(online, building);
}

}  // namespace

TileEntity& StartBuildingCommand::CreateAndEnqueue(OnlineState& online,
                                                   const BuildingTemplate& building,
                                                   TilePosition place) {
  // Set inside the builder and used right after Enqueue, so the builder must have run by the time
  // Enqueue returns.
  TileEntity* created = nullptr;
  online.Enqueue(ReqRepType::BuyBuilding, [&](VornServiceReq& req) {
    req.buyBuilding = HomeRequests::Buy(*FindHomeTileWorld(online.User()), building, place);
    created = &HomeEffects::Apply(online.User(), *req.buyBuilding);
    TrackWorkBought(
        online.Context(), building,
        {{"ig_item_group", "building"}, {"transaction_id", online.Context().transactionId}});
  });
  FinishIfDue(online, *created->Building());
  return *created;
}

void StartUpgradeBuildingCommand::CreateAndEnqueue(OnlineState& online, EntityBuilding& building,
                                                   const BuildingTemplate* target) {
  // A building outside the home base is passed over silently. An obstacle that can't be removed
  // and work already under way are logged.
  if (!StandsInHomeBase(online.User(), building.Entity())) return;
  if (!target && !building.IsRemovableObstacle()) {
    return Logger::Error(
        36, "Trying to remove building where it is not removable: " + building.Template().id);
  }
  if (building.WorkInProgress()) {
    return Logger::Warn("Building already work in progress:", building,
                        "Cancelling upgrade action.");
  }
  online.Enqueue(ReqRepType::UpgradeBuilding, [&](VornServiceReq& req) {
    req.upgradeBuilding = HomeRequests::Upgrade(building, target);
    HomeEffects::Apply(online.User(), *req.upgradeBuilding);
    // An upgrade is priced by its target. A removal has none, so the costs come from the
    // obstacle's own template.
    TrackWorkBought(online.Context(), target ? *target : building.Template(),
                    {{"ig_item_group", ItemGroup(target)}});
  });
  FinishIfDue(online, building);
}

bool FinishBuildingWorkCommand::Enqueue(OnlineState& online, EntityBuilding& building) {
  if (!HasWorkOfUserToFinish(online, building)) {
    // Only a building without work is worth a warning. One already settled, or not in the home
    // base, gives false without a word.
    if (!building.WorkInProgress()) {
      Logger::Warn("Building has no work in progress:", building, "Cancelling finish action.");
    }
    return false;
  }
  online.Enqueue(ReqRepType::FinishBuilding, [&](VornServiceReq& req) {
    req.finishBuilding = HomeRequests::Finish(building);
    HomeEffects::Settle(online.User(), *req.finishBuilding);
    // Started after Settle, since CompleteWork gives up on a building whose work isn't settled.
    online.routines.Start(CompleteWork(online, building.Entity().Id(), Ending::Due));
  });
  return true;
}

bool PayToSkipBuildingWorkCommand::Enqueue(OnlineState& online, EntityBuilding& building,
                                           const std::string& transactionId) {
  if (!HasWorkOfUserToFinish(online, building)) return false;
  online.Enqueue(ReqRepType::PayToSkipBuilding, [&](VornServiceReq& req) {
    req.payToSkipBuilding = HomeRequests::PayToSkip(building);
    const commands::ReqPayToSkipBuilding& skip = *req.payToSkipBuilding;
    HomeEffects::Settle(online.User(), skip);

    // Rounded to whole seconds for the analytics: 89.6 s left is reported as 90.
    const auto left = std::chrono::round<std::chrono::seconds>(TimeSpan(skip.timeRemaining));
    AnalyticsParameters parameters = DescribeWork(building);
    parameters["ig_progress"] = std::to_string(left.count());
    parameters["transaction_id"] = transactionId;
    TrackSpend(online.Context(), "ig.skip", *skip.spent, parameters);
    // Tracked here and not in CompleteWork, which leaves the castle level out when the ending is
    // Skipped.
    TrackCastleLevel(online.Context(), building.UpgradeTarget());
    online.routines.Start(CompleteWork(online, building.Entity().Id(), Ending::Skipped));
  });
  return true;
}

}  // namespace vorn
