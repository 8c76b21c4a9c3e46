// Chests as a player sees them: their texts, pictures and promoted rewards depend on the faction.
// Screens that browse the other side's troops pass that side as `shownAs`; null is the user's own.
#pragma once

#include <string>
#include <vector>

#include "records/config/meta.h"

namespace vorn {

struct QueryEnv;

// ---- What the config says for one faction, the user's unless one is given; linked records ----

// Of the chest's own troops it promotes those of the user's side, whichever faction is given.
config::ChestFactionOverrides GetChestDetails(const QueryEnv& env,
                                              const config::ClientChestTemplate& chest,
                                              const config::FactionConfig* faction = nullptr);
config::ShopChestItemFactionOverrides GetChestDetails(
    const QueryEnv& env, const config::ShopChestItem& offer,
    const config::FactionConfig* faction = nullptr);

// ---- Texts ----

struct ChestTexts {
  std::string name;
  std::string description;
};
ChestTexts GetChestTexts(const QueryEnv& env, const config::ChestFactionOverrides& details);
// Those of its chest, under the offer's name. Both are empty when it has no chest.
ChestTexts GetChestTexts(const QueryEnv& env, const config::ShopChestItem& offer,
                         const config::FactionConfig* faction = nullptr);

// ---- Pictures; null for none ----

const config::MavelAsset* GetIcon(const QueryEnv& env, const config::ChestFactionOverrides& details,
                                  const config::FactionConfig* shownAs);
const config::ScalingSprite* GetUIImage(const QueryEnv& env,
                                        const config::ChestFactionOverrides& details,
                                        const config::FactionConfig* shownAs);
const config::ScalingSprite* GetUIImage(const QueryEnv& env,
                                        const config::ShopCategoryGroupFactionItem& shopGroup,
                                        const config::FactionConfig* shownAs);

// ---- What is in them ----

// That can hold the troop. May hold nulls, where the config names a chest that doesn't exist.
std::vector<const config::ClientChestTemplate*> GetSourceChests(
    const QueryEnv& env, const config::TroopUpgradePath& line,
    const config::FactionConfig* shownAs);

// That of the first promoted troop; null without one.
const config::FactionConfig* GetChestFaction(const config::ChestFactionOverrides& details);
// Likewise, or else that of the first troop that a promoted power core is made for.
const config::FactionConfig* GetChestFaction(const QueryEnv& env,
                                             const config::ClientChestTemplate& chest);

}  // namespace vorn
