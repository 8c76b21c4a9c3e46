/*
 * Collects a battle's inputs as pointers to the world's records and, on request, writes them out
 * as a replay or as a full battle result. InputsPreApply fills the list tick by tick, and the
 * replay overload of PopulateToTO copies it out together with the attacker's setup and the health
 * of the targetable buildings. The result overload calls that one first, then adds time, type,
 * players, loot and outcome. Its order matters, since later steps read fields that earlier ones
 * set.
 */
#include "sim/battle/inputs/input_recorder.h"

#include <string>

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/alliance/alliance.h"
#include "model/context/model_context.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_profile.h"
#include "model/profile/user_profile.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/resource_distribution.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using model::BattleResultTO;

// Adds in double, where the sum of two int32 values is exact, so the addition itself can't
// overflow before the result is turned back into an int.
void AddTo(int32_t& sum, int32_t amount) {
  sum = TruncateToInt(static_cast<double>(sum) + amount);
}

// What the player has; the result's fields stay as they are for what he lacks. His side is the one
// on which the world had him fight, since a recording knows no user to conclude it from.
void Describe(const EntityOwner& owner, std::string& faction,
              veskel::Box<model::AllianceTO>& alliance, std::vector<std::string>& perkIds) {
  const WorldPlayerInfo& player = owner.PlayerInfo();
  if (owner.Faction()) faction = owner.Faction()->id;
  if (player.alliance) alliance = player.alliance->PopulateToTO();
  if (!player.perks) return;
  for (std::string& id : player.perks->GetIds()) perkIds.push_back(std::move(id));
}

void PopulatePlayers(BattleResultTO& result, const TileWorld& world) {
  WorldSetup& setup = world.Setup();
  const WorldPlayerInfo& attacker = setup.players.at(WorldSetup::ATTACKER_IDX);
  WorldPlayerInfo& defender = setup.players.at(WorldSetup::DEFENDER_IDX);
  result.attackerName = attacker.name;
  result.attackerClide = attacker.clide;
  Describe(*world.OffensiveOwner(), result.attackerFaction, result.attackerAlliance,
           result.attackerPerkIds);
  Describe(*world.DefensiveOwner(), result.defenderFaction, result.defenderAlliance,
           result.defenderPerkIds);

  // `result.type` must be set by now. In a raid the defender's name is not taken from the setup;
  // the one in the result after IdentifyBattle is copied back to the setup instead.
  if (result.type != config::BattleType::BTAllianceRaid && !setup.IsRaid()) {
    result.defenderName = defender.name;
    result.defenderClide = defender.clide;
  }
  setup.IdentifyBattle(result);
  if (setup.IsRaid()) defender.name = result.defenderName;  // for the screens that follow
}

// Sums the stolen amounts by resource type, with storages and mines kept apart: two storages that
// lost 300 and 200 and a mine that lost 50 of the same type give one entry with 500 and 50.
// `result.raidable` must be filled first, with its `stolen` lists.
void PopulateRaided(BattleResultTO& result) {
  using BuildingType = model::RaidableBuildingTO::RaidableBuildingType;
  for (const model::RaidableBuildingTO& building : result.raidable->buildings) {
    for (const config::Resource& stolen : building.stolen) {
      auto& sums = result.raided.Ensure().resources;
      auto* sum = Find(sums, [&](const auto& each) { return each.type == stolen.type; });
      if (!sum) {
        sum = &sums.emplace_back();
        sum->type = stolen.type;
      }
      if (building.type == BuildingType::Storage) AddTo(sum->storageAmount, stolen.amount);
      if (building.type == BuildingType::Mine) AddTo(sum->mineAmount, stolen.amount);
    }
  }
}

// Writes the honour change of one side only: the defender's when the attack failed, the attacker's
// when it succeeded. The other field stays as it was.
void PopulateOutcome(BattleResultTO& result, const BattleDirector& director) {
  const WorldSetup& setup = director.World().Setup();
  result.destruction = GetDestructionForResult(director.World());
  result.attackerWon = director.attackerWon;
  if (!director.attackerWon) {
    result.defenderHonourChange = setup.rewards.losingResources.Get(config::ResourceType::Honour);
    return;
  }

  result.attackerHonourChange = setup.rewards.winningResources.Get(config::ResourceType::Honour);
  const PlayerProfile* defender = setup.Defender()->profile;
  if (defender && defender->IsSessionUser()) PopulateEventPoints(result, director.World());
}

}  // namespace

void InputRecorder::InputsPreApply(InputList inputs) {
  for (const model::PlayerInputTO* input : inputs) {
    inputs_.push_back(input);
    // The end itself is kept, but what follows it in the same batch is not. The return ends this
    // call only; a later batch would be recorded again.
    if (input->type == model::PlayerInputTO::Type::Ended) return;
  }
}

void InputRecorder::PopulateToTO(model::BattleReplayTO& replay) const {
  if (const WorldAttackerState* attacker = World().AttackerState()) {
    attacker->PopulateToSetupTo(replay);
  }
  replay.inputs.clear();
  // The records are copied at this moment, so a camera input holds what has been written into it
  // so far, and later changes no longer reach this replay.
  for (const model::PlayerInputTO* input : inputs_) replay.inputs.push_back(*input);

  replay.survivingBuildings.clear();
  World().Entities().ForEachTargetableBuilding([&](const EntityBuilding& building) {
    model::SurvivingBuildingTO& survivor = replay.survivingBuildings.emplace_back();
    survivor.buildingId = std::to_string(building.Entity().Id());
    survivor.healthPercentage = building.Status().HealthRatio();
    return true;
  });
}

void InputRecorder::PopulateToTO(BattleResultTO& result) const {
  WorldSetup& setup = World().Setup();
  result.replay = model::BattleReplayTO();
  PopulateToTO(*result.replay);
  // The result is stamped with the battle's start, not its end: with a server time of 12:03:00 and
  // 180 seconds taken, it is 12:00:00. GetTimeTaken is handed the result with its replay already
  // in place.
  const DateTime start = World().ServerTimeAtTick() - GetTimeTaken(result, false);
  result.timestamp = static_cast<uint64_t>(DateTimeToUnixMs(start));
  result.type = setup.GetBattleType();
  PopulatePlayers(result, World());
  result.raidable = CreateRaided(setup.raidable.get(), World());
  PopulateRaided(result);
  if (const BattleDirector* director = World().BattleDirector()) PopulateOutcome(result, *director);
  result.debugInfo = World().WorldSession().GetDebugLog();
}

// Without a user the balance before counts as 0, and without a director the change does. A balance
// of 1200 and a change of 30 give 1230 afterwards.
void PopulateEventPoints(BattleResultTO& result, const TileWorld& world) {
  const BattleDirector* director = world.BattleDirector();
  const UserProfile* user = world.Host().Context().user;
  result.beforeEventPointsBalance = user ? user->EventPoints().EventPoints() : 0;
  result.deltaEventPoints = director ? director->GetEventPointsOrPotentialEventPoints(true) : 0;
  result.afterEventPointsBalance = result.beforeEventPointsBalance;
  AddTo(result.afterEventPointsBalance, result.deltaEventPoints);
}

}  // namespace vorn
