/*
 * Checks which asset bundles a record of the game data needs, by following the records it refers
 * to and comparing the names found, in order. The fixture adds records to a test client and sets a
 * manifest, then NeedsOf sends a visitor through one record for a Lumarch player, either for
 * Battle or for Canvas. The last test turns to the loader and checks which bundles it starts on in
 * the background. The loader is a shared service, so the fixture sets the manifest first and has
 * the bundle states built from it afterwards.
 */
#include "content/bundles/get_bundles_visitor.h"

#include <gtest/gtest.h>

#include "config/entities/query_env.h"
#include "content/bundles/bundle_loader.h"
#include "engine/scene/scene.h"
#include "net/support/test_client.h"
#include "records/config/bundles.h"

namespace vorn {
namespace {

using BundleNames = std::vector<std::string>;
using Need = GetBundlesVisitor::Context;

// These come on top of the client's own records, which supply ids used but not defined here, such
// as "lumarch" and "hatch-gnat". Two chains lead back to where they began: the effect "haze" names
// itself, and the ability "split" of "blob" spawns "blob-1" again. A visitor that followed such
// links without end would hang here.
constexpr char kMoreRecords[] = R"(
  mavelAssets { id: "low-hall" } mavelAssets { id: "high-hall" } mavelAssets { id: "face" }
  mavelAssets { id: "haze" }
  buildingUpgradePaths { id: "hall" }
  buildings {
    id: "hall-1" type: BuildingType_Castle buildingUpgradePath_id: "hall" base_entity { level: 1 }
    factionPrefab { faction_id: "lumarch" prefab_id: "low-hall" } combatAbilities_id: "hall"
  }
  buildings {
    id: "hall-2" type: BuildingType_Castle buildingUpgradePath_id: "hall" base_entity { level: 2 }
    factionPrefab { faction_id: "lumarch" prefab_id: "high-hall" }
  }
  entityCombatAbilitiesTemplates { id: "hall" passiveEffects_id: "haze" }
  effects { id: "haze" overlay_id: "haze" bombRunnerEffect { activeEffects_id: "haze" } }

  characterTemplates { id: "guide" portrait3DPrefab_id: "face" }
  characterTemplates { id: "built-in" portrait3DPrefab_id: "icon-lumarch" }
  factionSFXConfigs { id: "hum" }
  factionConfigs { id: "third" preloadBundlesByCharacter_id: ["built-in", "guide"] sfxConfig_id: "hum" }

  entityCombatAbilitiesTemplates { id: "hatcher" abilities_id: "hatch-gnat" }
  troopIdentities { id: "gold" faction_id: "lumarch" }
  troopUpgradePaths { id: "gold" troopIdentity_id: "gold" combatAbilities_id: "hatcher" }
  troopIdentities { id: "iron" faction_id: "vorthane" }
  troopUpgradePaths { id: "iron" troopIdentity_id: "iron" combatAbilities_id: "hatcher" }

  abilities { id: "split" spawnTroops_id: "blob-1" }
  troopIdentities { id: "blob" }
  troopUpgradePaths { id: "blob" troopIdentity_id: "blob" abilitiesVsEnemyTroops_id: "split" }
  troops { id: "blob-1" troopUpgradePath_id: "blob" }
)";

// A Lumarch player at home, with a manifest in which the asset X is in the bundle X.
class BundleNeedsTest : public testing::Test {
 protected:
  BundleNeedsTest() {
    assetbundlesconfig::AssetBundlesConfig manifest;
    for (const std::string id : {"low-hall", "high-hall", "face", "haze", "lum-castle",
                                 "building-vorthane-1", "building-lumarch-1", "building-lumarch-2",
                                 "building-lumarch-3", "building-lumarch-4", "war"}) {
      auto& bundle = manifest.bundles_Android.emplace_back();
      bundle.id = id + ".assetbundle";
      bundle.assetGUIDs = {id};
    }
    client.config.assetBundlesHandle.Set(manifest);
    client.config.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::StreamingAssetBundles,
                                                          true);
    loader.Connect(client.process);
    loader.SyncApplied();
    loader.InitializeBundleStates();
  }

  // Cuts each name at its first dot and joins the rest with spaces, so "face.assetbundle" and
  // "hum" give "face hum". Order and duplicates are kept, so the expectations check both. The
  // erase drops the leading space and does nothing to an empty text.
  static std::string Short(const BundleNames& names) {
    std::string text;
    for (const std::string& name : names) text += " " + name.substr(0, name.find('.'));
    return text.erase(0, 1);
  }
  template <class Record>
  std::string NeedsOf(const Record& record, Need need = Need::Battle) {
    // A new visitor for each call keeps names collected for one record out of the next result.
    GetBundlesVisitor visitor(env, data.GetFactionConfigById("lumarch"), need);
    visitor.Visit(record);
    return Short(visitor.GetAssetBundleNames());
  }

  TestClient client{{.moreConfig = kMoreRecords}};
  Scene scene{client.machine.clock, client.machine.routines};
  BundleLoader& loader = Service<BundleLoader>();
  const GameData& data = client.Data();
  const QueryEnv env{data};
};

TEST_F(BundleNeedsTest, AFactionNeedsItsSpeakersAndSoundsAtTheStartOnly) {
  // The name already in the list must stay, since the function appends. "built-in" adds nothing
  // because its prefab is in no bundle of the manifest, while "hum" appears without being in the
  // manifest.
  BundleNames names = {"earlier"};
  GetPreloadAssetBundleNames(env, data.GetFactionConfigById("third"), names);
  EXPECT_EQ(Short(names), "earlier face hum");
  EXPECT_EQ(NeedsOf(data.GetFactionConfigById("third"), Need::Canvas), "");
}

TEST_F(BundleNeedsTest, ACastleAtHomeNeedsItsHigherLevelsToo) {
  EXPECT_EQ(NeedsOf(data.GetBuildingById("hall-1"), Need::Battle), "low-hall haze");
  // The Canvas need also takes in "hall-2", the next level on the same upgrade path, and so its
  // prefab "high-hall".
  EXPECT_EQ(NeedsOf(data.GetBuildingById("hall-1"), Need::Canvas), "low-hall haze high-hall");
  EXPECT_EQ(Short(GetBundlesToLoad(client.Home())), "lum-castle");
}

TEST_F(BundleNeedsTest, WhatALineSpawnsIsOfItsOwnFaction) {
  // Both lines go through one visitor and share the abilities of "hatcher". These must be followed
  // again for the second faction: skipping them as already seen would lose "troop_vor-gnat".
  const std::vector lines = {data.GetTroopUpgradePathById("gold"),
                             data.GetTroopUpgradePathById("iron")};
  EXPECT_EQ(NeedsOf(lines), "troop_gold troop_lum-mote troop_iron troop_vor-gnat");
  EXPECT_EQ(NeedsOf(data.GetTroopById("blob-1")), "troop_blob");  // no faction, and spawns itself
}

TEST_F(BundleNeedsTest, AScriptNeedsItsTroopsForTheirSideAndItsSpeakers) {
  // Stands in for the dialogue parser: the script's text is taken as the prefab id of a single
  // prompt. The prompt is built by hand, so it is linked to the game data before the visitor gets
  // it.
  loader.ports.parseDialogue = [&](const config::DialogScript& script) {
    config::PromptAction prompt;
    prompt.prefab_id = script.dialogue;
    veskel::Link(prompt, data.Root());
    BundlePorts::Actions lines;
    lines.emplace_back(prompt);
    return lines;
  };
  config::WorldDeployTroopAction deploy;
  deploy.troop_id = "lum-mote-1";
  config::WorldWaitAction wait;
  wait.actions.emplace_back(deploy);
  // The wait already holds the deploy as a defender, so only the one added to the trigger below
  // attacks. For a Lumarch player the defending "lum-mote-1" stays a mote, while the attacking one
  // becomes the Vorthane gnat.
  deploy.attacking = true;
  config::WorldTrigger trigger;
  trigger.actions.emplace_back(deploy);
  trigger.actions.emplace_back(wait);
  for (const char* speaker : {"face", "haze"}) {
    config::DialogueAction talk;
    talk.dialogueScript.Ensure().dialogue = speaker;
    trigger.actions.emplace_back(talk);
  }
  veskel::Link(trigger, data.Root());
  EXPECT_EQ(NeedsOf(trigger), "troop_vor-gnat troop_lum-mote face haze");
}

TEST_F(BundleNeedsTest, TheBackgroundSetReachesTwoLevelsAboveTheCastle) {
  ASSERT_EQ(client.User().CastleLevel(), 1);
  loader.ports.profile = [&] { return &client.User(); };
  BundleNames started;
  // The event names the bundle being started. Stopping the loader at that moment ends this one
  // load, and the outer routine goes on to the next name, so the order is seen without any bundle
  // being downloaded.
  loader.ports.trackEvent = [&](const std::string&, const AnalyticsParameters& facts) {
    started.push_back(facts.at("prf_asset_type"));
    loader.StopLoaderRoutine();
  };
  RoutineOwner routines(client.machine.routines);
  const RoutineHandle all = routines.Start(loader.LoadAutoDownloadBundles());
  ASSERT_TRUE(client.RunUntil([&] { return !all.IsRunning(); }));
  // From castle level 1 the reach is 1 + 2 = 3, so "building-lumarch-4" is left out although the
  // manifest has it.
  EXPECT_EQ(Short(started),
            "war building-lumarch-1 building-vorthane-1 building-lumarch-2 building-lumarch-3");

  client.settings.backgroundPreloadBundles.Set(false);
  // With the setting off the routine must be over as soon as it is started, before any frame runs.
  EXPECT_FALSE(routines.Start(loader.LoadAutoDownloadBundles()).IsRunning());
}

}  // namespace
}  // namespace vorn
