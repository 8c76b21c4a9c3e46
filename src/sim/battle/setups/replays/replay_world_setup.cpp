/*
 * Rebuilds the world of a finished battle from its stored result. The constructor completes the
 * result, seats both players from it, gives the defender a profile with the troop and core levels
 * passed in, and works out the zone, starting time and shuttle. AttachWorldComponents then feeds
 * the recorded squad and inputs to the world. Much of this points into the result or into objects
 * that the setup keeps, so the setup has to last as long as its world.
 */
#include "sim/battle/setups/replays/replay_world_setup.h"

#include <utility>

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/setups/replays/replay_input_provider.h"
#include "sim/battle/setups/replays/replay_world_session.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/world/factories/entity_factories.h"
#include "sim/world/tile_world.h"

namespace vorn {

ReplayWorldSetup::ReplayWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                                   model::BattleResultTO result, const model::TroopLevelsTO& troops,
                                   const model::PowerCoreLevelsTO& powerCores)
    : WorldSetup(host, std::move(ofLayout)), result_(std::move(result)) {
  // Replay() dereferences this without a check, so it has to be filled before anything below asks
  // for the replay.
  result_.replay.Ensure();
  // This comes before the seating, which looks up both faction configs by the ids that are filled
  // in here.
  AssumeUserFaction();
  SeatPlayers();
  // The setup takes ownership of the profile, and the defender's seat merely points to it.
  PlayerProfile& defender = Keep(std::make_unique<PlayerProfile>(host.Context()));
  defender.Troops().PopulateFromTroopsTO(troops);
  defender.PowerCores().PopulateFromPowerCoresTO(powerCores);
  players[DEFENDER_IDX].profile = &defender;

  battleZone = FindBattleZone(Data(), result_.battleZoneId, result_.type);
  // An unknown zone isn't fatal: the battle is replayed without one, and the warning is the only
  // trace.
  if (!battleZone && !result_.battleZoneId.empty()) {
    Logger::Warn("Battle zone set, but not found:", result_.battleZoneId, Name(result_.type));
  }
  raidable = result_.raidable;
  // MakeBattleResult stamps a result with the time at which the battle finished, so the start is
  // found by going back by its length: one that ended at 12:10 after 3 minutes began at 12:07.
  startingServerTimeStamp = DateTimeToUnixMs(GetTimestamp(result_) - GetTimeTaken(result_, false));
  shuttle = RecreateShuttleForReplay(Data(), Replay(), true);
  combiner = Data().GetCombinerLevelTemplateById(Replay().combinerUsed);
}

// Old results name no faction at all.
void ReplayWorldSetup::AssumeUserFaction() {
  const config::FactionConfig* faction = GetUserFaction(Host().Context());
  // As soon as one side has a faction the result is left alone. Where neither has, only the user's
  // own side is filled in, and the opponent's stays empty.
  if (!faction || !result_.attackerFaction.empty() || !result_.defenderFaction.empty()) return;
  if (result_.attackerClide == User()->clide) {
    result_.attackerFaction = faction->id;
  } else if (result_.defenderClide == User()->clide) {
    result_.defenderFaction = faction->id;
  }
}

void ReplayWorldSetup::SeatPlayers() {
  WorldPlayerInfo& defender = players[DEFENDER_IDX];
  defender.clide = result_.defenderClide;
  defender.name = result_.defenderName;
  defender.flag = result_.defenderFlag;
  defender.faction = Data().GetFactionConfigById(result_.defenderFaction);
  defender.perks = &KeepPerks(result_.defenderPerkIds);
  // A result without an alliance leaves the seat's pointer as it is, and the same goes for the
  // attacker below.
  if (result_.defenderAlliance) defender.alliance = &KeepAlliance(*result_.defenderAlliance);

  WorldPlayerInfo& attacker = players[ATTACKER_IDX];
  attacker.clide = result_.attackerClide;
  attacker.name = result_.attackerName;
  attacker.flag = result_.attackerFlag;
  attacker.faction = Data().GetFactionConfigById(result_.attackerFaction);
  attacker.perks = &KeepPerks(result_.attackerPerkIds);
  if (result_.attackerAlliance) attacker.alliance = &KeepAlliance(*result_.attackerAlliance);
}

std::vector<config::Resource> ReplayWorldSetup::GetDefenceRewards() const {
  // No change gives an empty list rather than an entry of 0 honour.
  if (result_.defenderHonourChange == 0) return {};
  return {{config::ResourceType::Honour, result_.defenderHonourChange}};
}

EntityFactory& ReplayWorldSetup::MakeFactory(TileWorld& world) const {
  return world.New<BattleEntityFactory>();
}

WorldSession& ReplayWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<ReplayWorldSession>(*this);
}

void ReplayWorldSetup::AttachWorldComponents(TileWorld& world) {
  world.Add<WorldAttackerState>().PopulateFromSetupTo(Replay());
  world.Add<BattleDirector>();
  // The provider keeps pointers to these inputs, which live in the setup's own result, so that
  // result mustn't be replaced while the world runs.
  world.Add<ReplayInputProvider>(Replay().inputs);
  // A replay is recorded in its turn, since MakeBattleResult takes the inputs for a new result
  // from this component.
  world.Add<InputRecorder>();
}

std::vector<const config::TroopTemplate*> ReplayWorldSetup::GetOffensiveTroops() const {
  std::vector<const config::TroopTemplate*> troops;
  // There is one entry for each deployment, so a troop that landed twice is listed twice. Because
  // the list comes from the recorded inputs, it also covers troops that the user doesn't own.
  for (const std::string_view id : GetDeployedTroopIds(result_)) {
    troops.push_back(Data().GetTroopById(id));
  }
  return troops;
}

// GetBattleRules reads the contest node and the snapshot, so a result made from the replay has to
// carry both on to be given the same rules as its source.
void ReplayWorldSetup::IdentifyBattle(model::BattleResultTO& result) const {
  result.battleId = result_.battleId;
  result.contestNodeId = result_.contestNodeId;
  result.snapshotTimestamp = result_.snapshotTimestamp;
}

// An input must have both the type and the data to count. The pointer reaches into the stored
// result and is good for as long as the setup.
const model::PlayerInputCameraTO* ReplayWorldSetup::FindFirstCamera() const {
  const model::PlayerInputTO* first = Find(Replay().inputs, [](const auto& input) {
    return input.type == model::PlayerInputTO::Type::Camera && input.camera;
  });
  return first ? first->camera.get() : nullptr;
}

std::string ReplayWorldSetup::GetLoadingString() const {
  return isUserAttackedReplay
             ? Lang::Tran("loading-replay-defensive", "Replaying historical defense archive")
             : Lang::Tran("loading-replay-offensive", "Replaying historical archive");
}

const config::CampaignLevel* ReplayWorldSetup::GetLevel() const {
  // The level is looked up in the user's points events as they are now, not in the stored result.
  return GetRaidLevel(Data(), Host().Context().PointsEvents().FindRaidBase(raidBaseId));
}

void ReplayWorldSetup::CopyTo(ReplayWorldSetup& target) const {
  // The base class copies its own part first. The result isn't copied, since the target got one in
  // its constructor, and the flags that aren't named below keep the values they have in the
  // target.
  WorldSetup::CopyTo(target);
  target.isUserAttackedReplay = isUserAttackedReplay;
  target.raidBaseId = raidBaseId;
  target.justFought = justFought;
  target.cancelledReplayOverride = cancelledReplayOverride;
  target.endedReplayOverride = endedReplayOverride;
}

bool ReplayWorldSetup::IsAtHome() const {
  // The base on view is the defender's, so the user is at home only when he was the one attacked.
  return User() && User()->clide == result_.defenderClide;
}

}  // namespace vorn
