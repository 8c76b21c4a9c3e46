/*
 * Holds what attacks have in common: the world's components, the attacker's troops and the rewards
 * of the zone. SetUpTroops chooses the shuttle and combiner from the record's initial setup, else
 * from its progress, else from the user. AttachWorldComponents later equips the world, and loads
 * the attacker's state from `previousProgress` if there is any.
 */
#include "sim/battle/setups/attacks/battle_world_setup.h"

#include <utility>

#include "config/game_data.h"
#include "model/alliance/alliance.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "records/net/battle_ops.h"
#include "records/record.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/inputs/mavel_input_provider.h"
#include "sim/battle/setups/attacks/attack_sessions.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/factories/entity_factories.h"
#include "sim/world/tile_world.h"

namespace vorn {

BattleWorldSetup::BattleWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                                   std::vector<WorldPlayerInfo> ofPlayers)
    : WorldSetup(host, std::move(ofLayout), std::move(ofPlayers)) {
  // The default for attacks; CreateRestoredWorld turns it off when there are inputs to replay.
  getTroopsFromUser = true;
  if (const UserProfile* user = User()) boostsAvailable = user->Boosts().GetOwnedBoosts();
}

// From what its result will say of it.
BattleRules BattleWorldSetup::GetRules() const {
  model::BattleResultTO battle;
  battle.type = GetBattleType();
  if (Attacker()->alliance) battle.attackerAlliance = Attacker()->alliance->PopulateToTO();
  // Virtual: an audited battle adds its id and snapshot time here, so those must be set before the
  // rules are asked for.
  IdentifyBattle(battle);
  return GetBattleRules(Data(), battle);
}

EntityFactory& BattleWorldSetup::MakeFactory(TileWorld& world) const {
  return world.New<BattleEntityFactory>();
}

WorldSession& BattleWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<BattleWorldSession>(*this);
}

void BattleWorldSetup::AttachWorldComponents(TileWorld& world) {
  auto& attacker = world.Add<WorldAttackerState>();
  // Earlier progress goes into the attacker's state before the director and the input components
  // are added.
  if (previousProgress) attacker.PopulateFromSetupTo(*previousProgress);
  world.Add<BattleDirector>();
  world.Add<InputRecorder>();
  world.Add<MavelInputProvider>();
}

void BattleWorldSetup::SetUpTroops(const commands::PlayerToAttackTO& battle) {
  // A shuttle or combiner that is already set is kept. The shuttle comes first, because
  // FindCombiner may compare factions with it.
  if (!shuttle) SetUpShuttle(battle);
  if (!combiner) combiner = FindCombiner(battle);
}

void BattleWorldSetup::SetUpShuttle(const commands::PlayerToAttackTO& battle) {
  const config::ShuttleTemplate* own = User() ? User()->Squads().ActiveShuttleTemplate() : nullptr;
  // The initial setup wins over the progress, since it describes the troops at the start. Only a
  // record with neither falls back to the user's current squads; without a user as well, the
  // shuttle stays empty.
  if (battle.initialBattleSetup) {
    shuttle = RebuildFromBattleTroopTOs(Data(), battle.initialBattleSetup->troops, own);
  } else if (battle.progress) {
    shuttle = RebuildFromBattleTroopTOs(Data(), battle.progress->troops, own);
  } else if (User()) {
    PopulateToBattleSetup(User()->Squads(), *this);
  }
}

const config::CombinerLevelTemplate* BattleWorldSetup::FindCombiner(
    const commands::PlayerToAttackTO& battle) const {
  // Once the record has an initial setup, its combiner id alone decides: the progress and the
  // user's active combiner are no longer looked at.
  if (const auto& initial = battle.initialBattleSetup) {
    return Data().GetCombinerLevelTemplateById(initial->selectedCombinerLevelTemplateId);
  }
  if (battle.progress) return Data().GetCombinerLevelTemplateById(battle.progress->combinerUsed);
  const auto* active = User() ? User()->Combiners().ActiveCombinerLevelTemplate() : nullptr;
  // The user's active combiner comes along only if its faction matches the shuttle's; otherwise
  // the battle has none.
  return GetCombinerFaction(active) == GetShuttleFaction() ? active : nullptr;
}

void BattleWorldSetup::SetPrototype(const config::PrototypeConfig& prototype) {
  Logger::InfoCh(LogChannels::Config, "Using prototype config:", veskel::ToJson(prototype));
  // A prototype without troops or without shuttles changes nothing.
  if (prototype.troops().empty() || prototype.shuttles().empty()) return;
  // The first shuttle of the prototype serves only when none is set; an existing one is kept and
  // filled from the prototype.
  if (!shuttle) shuttle.emplace(prototype.shuttles().front());
  shuttle->PopulateFromPrototypeConfig(prototype);
}

void BattleWorldSetup::PopulateRewardsForBattleZone() {
  if (!AttackingUser() || !battleZone) return;
  // Added to the rewards already there: two present and three from the zone make five. A second
  // call would add the zone's rewards again.
  rewards.winningRewards.insert(rewards.winningRewards.end(), battleZone->rewards.begin(),
                                battleZone->rewards.end());
}

UserProfile* BattleWorldSetup::AttackingUser() const {
  // Null if the attacker, its profile or that profile's user is missing;
  // PopulateRewardsForBattleZone then adds nothing.
  return Attacker() && Attacker()->profile ? Attacker()->profile->User() : nullptr;
}

}  // namespace vorn
