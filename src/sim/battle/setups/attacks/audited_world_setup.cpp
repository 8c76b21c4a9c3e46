/*
 * Fills a battle from the record that the server sent and carries its identity through to the
 * result. TakeOpponent comes first: it sets the layout, both players, the troops and the battle's
 * id and progress. AttachWorldComponents and IdentifyBattle later rely on those fields.
 */
#include "sim/battle/setups/attacks/audited_world_setup.h"

#include "config/game_data.h"
#include "config/operations/flags.h"
#include "model/context/model_context.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "sim/battle/inputs/audit_input_recorder.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/host/world_presenter.h"
#include "sim/world/tile_world.h"

namespace vorn {

void AuditedWorldSetup::AttachWorldComponents(TileWorld& world) {
  Host().Battle().SetLastBattleId(battleId);
  BattleWorldSetup::AttachWorldComponents(world);
  // Whether progress exists tells the recorder if this battle continues an earlier one.
  world.Add<AuditInputRecorder>(battleId, static_cast<bool>(previousProgress));
  if (Host().Context().device.resolve(Data().Features().battleCameraTracking)) {
    Host().Presenter().AttachCameraTracker(world);
  }
}

model::BattleResultTO AuditedWorldSetup::PopulateToBattleResult(TileWorld& world) const {
  // The base makes the result; event points and power cores are then added to it.
  model::BattleResultTO result = BattleWorldSetup::PopulateToBattleResult(world);
  PopulateEventPoints(result, world);
  AddPowerCoresToBattleResult(result, *this);
  return result;
}

void AuditedWorldSetup::IdentifyBattle(model::BattleResultTO& result) const {
  result.battleId = battleId;
  result.snapshotTimestamp = villageSnapshotTimestamp;
}

PlayerProfile& AuditedWorldSetup::TakeOpponent(const commands::PlayerToAttackTO& battle) {
  const model::PlayerTO nobody;
  // Without a player in the record an empty one stands in: there is still a defender's profile,
  // and the layout stays as it was.
  const model::PlayerTO& opponent = battle.player ? *battle.player : nobody;
  if (opponent.villageLayout) layout = *opponent.villageLayout;

  // Handed to Keep because the players and the caller go on using the profile after this function
  // returns.
  PlayerProfile& defender = Keep(std::make_unique<PlayerProfile>(Host().Context()));
  defender.PopulateFromTO(opponent, true);
  // Asked after PopulateFromTO, so a flag that came with the record wins over a random one.
  if (!defender.Info().Flag()) {
    defender.Info().SetPersonalFlag(RandomPersonalFlag(Data(), defender.clide));
  }
  players[DEFENDER_IDX].SetProfile(defender);
  players[DEFENDER_IDX].perks = &KeepPerks(battle.defenderPerkIds);

  WorldPlayerInfo& attacker = players[ATTACKER_IDX];
  if (User()) attacker.SetProfile(*User());
  attacker.perks = &KeepPerks(battle.attackerPerkIds);
  // Reads the record itself, so it doesn't depend on the fields that are copied below.
  SetUpTroops(battle);

  playerToAttack = battle;
  battleId = battle.battleId;
  battleType = battle.battleType;
  villageSnapshotTimestamp = battle.villageSnapshotTimestamp;
  matchMakingPickStats = battle.pickStats;
  raidable = battle.raidable;
  previousProgress = battle.progress;
  // Appended, so triggers already in the setup stay, and come first.
  triggers.insert(triggers.end(), battle.triggers.begin(), battle.triggers.end());
  return defender;
}

}  // namespace vorn
