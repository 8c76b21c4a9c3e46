// Where the player's army and factions meet the setup of a world.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class ModelContext;
class PlayerCombiners;
class PlayerSquads;
class TileWorld;
class TroopShuttle;
class WorldSetup;

// The setup gets the active one, or none. Later changes by the player don't reach it.
void PopulateToBattleSetup(PlayerSquads& squads, WorldSetup& setup);
void PopulateToBattleSetup(PlayerCombiners& combiners, WorldSetup& setup);

// ---- Factions; each may be null ----
const config::FactionConfig* GetFactionFromShuttle(const ModelContext& context,
                                                   const TroopShuttle& shuttle,
                                                   bool returnProfileFactionIfNull);
const config::FactionConfig* GetCombinerFaction(const config::CombinerLevelTemplate* combiner);

// In whose style the scenery is: as the level says, else as the setup does.
const config::FactionConfig* GetCanvasFaction(const WorldSetup& setup);
bool IsRaidCanvas(const WorldSetup& setup);

// A user who attacks with a squad of the other faction hears its voice.
void PlaySquadDependentSoundEvent(const TileWorld& battle, std::string event);
// What that voice says of a victory, a retreat or a defeat.
void PlayBattleResultSoundEvent(const TileWorld& battle);

}  // namespace vorn
