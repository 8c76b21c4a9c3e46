#include "content/pools/pooled_asset_finder.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "records/support/text_records.h"

namespace vorn {
namespace {

// The giant's technique spawns the giant, and the volley's child is the volley.
constexpr char kPooledConfig[] = R"(
  pools { id: "few" sizeHighLOD: 4 sizeLowLOD: 0 }
  pools { id: "many" sizeHighLOD: 10 sizeLowLOD: 5 }
  pools { id: "troop-death-removal" sizeHighLOD: 7 sizeLowLOD: 1 }
  mavelAssets { id: "flash" } mavelAssets { id: "hit" } mavelAssets { id: "burn" }
  mavelAssets { id: "dust" } mavelAssets { id: "sun" } mavelAssets { id: "moon" }

  abilities { id: "volley" castOverlay_id: "flash" castOverlayPool_id: "few"
              spawnProjectiles_id: "arrow" childAbilities_id: "volley" effects_id: "fire" }
  abilities { id: "blast" castOverlay_id: "flash" castOverlayPool_id: "many" }
  abilities { id: "summon" spawnCombiner_id: "day-1" }
  projectiles { id: "arrow" hitVfx_id: "hit" vfxPool_id: "few" }
  effects { id: "fire" overlay_id: "burn" overlayPool_id: "many"
            tickingEffect { abilities_id: ["blast", "unknown"] } }
  abilities { id: "lay-mine" effects_id: "armed" }
  effects { id: "armed" timedAbilityEffect { timings { abilities_id: "blast" } } }

  entityCombatAbilitiesTemplates { id: "bow" abilities_id: "volley" }
  troopUpgradePaths { id: "archers" deployVFX_id: "dust" combatAbilities_id: "bow" }
  troops { id: "archer" troopUpgradePath_id: "archers" }

  factionConfigs { id: "light" } factionConfigs { id: "dark" }
  troopViews { id: "day" deployVFX_id: "sun" } troopViews { id: "night" deployVFX_id: "moon" }
  techniques { id: "again" abilityToCast_id: "summon" }
  combinerIdentities { id: "day" faction_id: "light" rivalCombinerIdentity_id: "night"
                       view_id: "day" starLevels { stars: 1 techniques_id: "again" } }
  combinerIdentities { id: "night" faction_id: "dark" view_id: "night" }
  combinerLevelTemplates { id: "day-1" combiner_id: "day" stars: 1 }
  combinerLevelTemplates { id: "night-1" combiner_id: "night" stars: 1 }

  abilities { id: "call" spawnTroops_id: "moth-1" }
  troopIdentities { id: "moth" faction_id: "light" } troopIdentities { id: "gnat" faction_id: "dark" }
  troopUpgradePaths { id: "moths" troopIdentity_id: "moth" rivalUpgradePath_id: "gnats"
                      deployVFX_id: "sun" }
  troopUpgradePaths { id: "gnats" troopIdentity_id: "gnat" rivalUpgradePath_id: "moths"
                      deployVFX_id: "moon" }
  troops { id: "moth-1" base_entity { level: 1 } troopUpgradePath_id: "moths" }
  troops { id: "gnat-1" base_entity { level: 1 } troopUpgradePath_id: "gnats" })";

TEST(PooledAssetFinderTest, EachEffectWithinReachGetsTheLargestSizeAskedFor) {
  const GameData data(FromText<config::GameConfig>(kPooledConfig));
  using Search = std::function<void(PooledAssetFinder&)>;
  const config::TroopTemplate* archer = data.GetTroopById("archer");
  const Search battle = [&](auto& finder) { finder.FindNestedEntityPooledAssets(archer); };
  const Search home = [&](auto& finder) { finder.FindNestedCanvasPooledAssets(archer); };
  const auto ability = [&](const char* id) -> Search {
    return [&data, id](auto& finder) { finder.FindNestedPooledAssets(data.GetAbilityById(id)); };
  };
  const Search summon = ability("summon");
  const Search largestFirst = [&](auto& finder) {
    for (auto id : {"blast", "volley"}) finder.FindNestedPooledAssets(data.GetAbilityById(id));
  };
  const struct {
    std::string sizes;
    Search search;
    bool isLowPerformance = false;
    const char* side = "";
  } cases[] = {{"flash 10, hit 4, burn 10, dust 7, ", battle},
               {"burn 5, flash 5, dust 1, ", battle, true},
               {"flash 10, hit 4, burn 10, ", largestFirst},
               {"flash 10, ", ability("lay-mine")},
               {"dust 7, ", home},
               {"sun 7, ", summon},
               {"sun 7, ", summon, false, "light"},
               {"moon 7, ", summon, false, "dark"},
               {"sun 7, ", ability("call"), false, "light"},
               {"moon 7, ", ability("call"), false, "dark"}};
  for (const auto& [expected, search, isLowPerformance, side] : cases) {
    PooledAssetFinder finder(data, isLowPerformance, data.GetFactionConfigById(side));
    search(finder);
    std::string sizes;
    for (const auto& [asset, size] : finder.Sizes()) {
      sizes += asset->id + " " + std::to_string(size) + ", ";
    }
    EXPECT_EQ(sizes, expected);
  }
}

}  // namespace
}  // namespace vorn
