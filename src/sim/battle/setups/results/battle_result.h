// The steps by which a finished world becomes the record that is saved, replayed and validated. Ask
// its setup for the whole: WorldSetup::PopulateToBattleResult.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

class TileWorld;
class WorldSetup;

// What the results of all kinds of battle have.
model::BattleResultTO MakeBattleResult(TileWorld& world);

// In percent, counted as the rules of that kind of battle say.
int32_t GetDestructionForResult(const TileWorld& world);

// In the order of the inputs, also of those that were refused.
std::vector<std::string_view> GetDeployedTroopIds(const model::BattleResultTO& result);

// Shares the battle's experience among the result's deployments and notes when each troop was used.
void AddXpAndReturnTimesToBattleResult(model::BattleResultTO& result, const TileWorld& world);
// Rounds down.
void MultiplyExperience(model::BattleResultTO& result, float multiplier);
// By the power core that the troop carries in the squad; 1 without such an effect.
float CalculatePowerCoreXpBoostMultiplier(const WorldSetup& setup,
                                          const config::TroopTemplate& troop);
bool BattleGaveXP(TileWorld& world);  // nobody asks for it yet: screens list who got some

// The user's cores on the troops that were deployed.
void AddPowerCoresToBattleResult(model::BattleResultTO& result, const WorldSetup& setup);

}  // namespace vorn
