// What techniques, battle boosts and power cores do, in the player's language: their descriptions
// with the figures of one level in place of [StatValue1], [StatValue2] and so on.
#pragma once

#include <string>
#include <string_view>

#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class ModelContext;

// ---- One figure ----
std::string TranValue(std::string_view number, config::StatUnit unit);  // "5 sec"
std::string TranValue(const config::StatValueTemplate& value);
// Without a unit. The smaller it is, the more decimals it has.
std::string GetStatDisplayValue(const config::StatValueTemplate& value);
std::string GetTechniqueStatDisplayValue(const config::StatValueTemplate& value,
                                         float damageMultiplier);

// ---- Descriptions; empty without the level ----
// As the troop deals it with its power core, in the words of its faction.
std::string TranslateDescription(const ModelContext& context,
                                 const config::TechniqueTemplate& technique,
                                 const config::TechniqueLevelTemplate* level,
                                 const config::TroopTemplate& troop);
// Without a faction in the player's own words.
std::string TranslateDescription(const config::TechniqueTemplate& technique,
                                 const config::TechniqueLevelTemplate* level,
                                 float damageMultiplier, std::string_view factionId = {});
std::string TranslateDescriptionForCombiner(const config::TechniqueTemplate& technique,
                                            const config::CombinerLevelTemplate* combiner);
std::string TranslateDescription(const config::PowerCoreTemplate* core,
                                 const config::PowerCoreLevel* level);
// Without a level only the figure is missing.
std::string TranslateDescription(const config::BattleBoost* boost,
                                 const config::BoostLevelTemplate* level);

}  // namespace vorn
