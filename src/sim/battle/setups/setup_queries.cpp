/*
 * Copies the player's active shuttle and combiner level into a setup, and answers from a setup
 * which faction its army or scenery belongs to. The sound functions build on that: the result of
 * the battle picks an event, and the shuttle's faction is passed along with it.
 */
#include "sim/battle/setups/setup_queries.h"

#include "config/entities/factions.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/squads/player_squads.h"
#include "model/context/model_context.h"
#include "model/profile/faction_sounds.h"
#include "model/profile/player_faction.h"
#include "records/config/game.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"

namespace vorn {

void PopulateToBattleSetup(PlayerSquads& squads, WorldSetup& setup) {
  const TroopShuttle* active = squads.GetActiveShuttle();
  // The setup holds its own copy of the shuttle, and an earlier one is cleared when none is
  // active.
  setup.shuttle = active ? std::optional(*active) : std::nullopt;
}

void PopulateToBattleSetup(PlayerCombiners& combiners, WorldSetup& setup) {
  setup.combiner = combiners.ActiveCombinerLevelTemplate();
}

const config::FactionConfig* GetFactionFromShuttle(const ModelContext& context,
                                                   const TroopShuttle& shuttle,
                                                   bool returnProfileFactionIfNull) {
  const config::FactionConfig* faction = shuttle.FactionConfig();
  return !faction && returnProfileFactionIfNull ? GetUserFaction(context) : faction;
}

const config::FactionConfig* GetCombinerFaction(const config::CombinerLevelTemplate* combiner) {
  // Both the level and the combiner it refers to may be absent.
  return combiner && combiner->combiner() ? combiner->combiner()->faction() : nullptr;
}

const config::FactionConfig* GetCanvasFaction(const WorldSetup& setup) {
  const config::CampaignLevel* level = setup.GetLevel();
  return level && level->overrideCanvas() ? level->overrideCanvas() : setup.overrideCanvasFaction;
}

bool IsRaidCanvas(const WorldSetup& setup) {
  return IsRaidFaction(GetCanvasFaction(setup));
}

void PlaySquadDependentSoundEvent(const TileWorld& battle, std::string event) {
  // A defending user passes null, so the shuttle's faction plays no part.
  const config::FactionConfig* squad =
      battle.BattleDirector()->UserOnAttack() ? battle.Setup().GetShuttleFaction() : nullptr;
  // Picks the overload that takes a context, so this is no call to itself.
  PlaySquadDependentSoundEvent(battle.Host().Context(), squad, std::move(event));
}

void PlayBattleResultSoundEvent(const TileWorld& battle) {
  const BattleDirector& director = *battle.BattleDirector();
  const char* unwon = director.UserRetreated() ? "battle_retreat" : "battle_lost";
  // Victory is asked first, so a user who retreated from a battle that counts as won still hears
  // the victory event.
  PlaySquadDependentSoundEvent(battle, director.DidUserOrAllyWin() ? "battle_victory" : unwon);
}

}  // namespace vorn
