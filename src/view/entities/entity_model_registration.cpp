// What each kind of world registers with its EntityModelFactory before it is shown.

#include "config/entities/factions.h"
#include "config/entities/techniques.h"
#include "config/game_data.h"
#include "config/operations/asset_pool.h"
#include "content/device/vorn_device.h"
#include "content/pools/pooled_asset_finder.h"
#include "engine/scene/scene.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_boosts.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_entities.h"
#include "system/profiling/load_time_profiler.h"
#include "view/entities/entity_model_factory.h"
#include "view/entities/populate_view_components.h"

namespace vorn {
namespace {

// A null pool goes straight to GetPoolSize. The device's low performance flag is read on each
// call, so sizes follow the device on which the world is shown.
int32_t PoolSizeHere(const config::AssetPoolConfig* pool) {
  return GetPoolSize(pool, Service<VornDevice>().isLowPerformance);
}

// A null owner yields a null faction, which RegisterSpawnsOfEntrance takes as leave to register a
// spawn unchanged.
const config::FactionConfig* FactionOf(const EntityOwner* owner) {
  return owner ? owner->Faction() : nullptr;
}

void FindChargeEffects(PooledAssetFinder& finder, const TileEntity& entity) {
  if (const auto* charges = entity.FindComponent<EntityBuildingCharges>()) {
    finder.FindNestedCanvasPooledAssets(charges->GetAnyExistingCharges());
  }
}

// Collects what one entity may show while its base is attacked: its ability, template, passive
// effects and technique, then those of the outpost, charge and power core where it has them. Of
// the charges it takes the current one, whereas FindChargeEffects asks for GetAnyExistingCharges.
void FindDefenderEffects(PooledAssetFinder& finder, const TileEntity& entity) {
  finder.FindNestedPooledAssets(entity.Abilities().PrimaryAbility());
  finder.FindNestedEntityPooledAssets(&entity.Template());
  for (const auto* effect : entity.GetPassiveEffects()) finder.FindNestedPooledAssets(effect);
  finder.FindNestedPooledAssets(entity.Technique());
  if (const auto* outpost = entity.FindComponent<TroopAssignableBuilding>()) {
    finder.FindNestedPooledAssets(GetOutpostTechnique(outpost->GetAssignedTroop()));
  }
  if (const auto* charges = entity.FindComponent<EntityBuildingCharges>()) {
    finder.FindNestedCanvasPooledAssets(charges->GetCurrentCharge());
  }
  if (const EntityPowerCore* core = entity.PowerCore()) {
    finder.FindNestedCanvasPooledAssets(core->PowerCoreTemplate());
  }
}

}  // namespace

RoutineHandle EntityModelFactory::RegisterPreBattle() {
  return Start(Registration("RegisterPreBattle", &EntityModelFactory::RegisterDefenderEntities));
}

RoutineHandle EntityModelFactory::RegisterBattle() {
  return Start(Registration("RegisterBattle", &EntityModelFactory::RegisterAttackerEntities));
}

RoutineHandle EntityModelFactory::RegisterCanvas() {
  return Start(Registration("RegisterCanvas", &EntityModelFactory::RegisterCanvasEntities));
}

// Shared body of the three public registrations. The chosen member function fills entries_ in one
// go, then the pools are allocated one after another, each awaited before the next. A call made
// while another registration runs ends here without registering its world. The timing record lives
// in the coroutine and so spans the waits too, which is why name must outlive them; the callers
// pass literals.
FrameRoutine EntityModelFactory::Registration(const char* name,
                                              void (EntityModelFactory::*registerAll)()) {
  if (!AssertIsReady()) co_return;
  const LoadTimeRecord timing(name);
  // Set before the first entry is added and cleared after the last pool is done, so IsReady stays
  // false through all the frames between.
  registering_ = true;
  (this->*registerAll)();
  // By index: more may be registered meanwhile.
  for (size_t i = 0; world_->Tunables().Display_UsePooling && i < entries_.size(); ++i) {
    // Taken afresh in each pass, because entries_ may grow during the wait below and move its
    // elements. Don't use this reference after the co_await.
    const PoolEntry& entry = entries_[i];
    const SceneObject* original = entry.modelTemplate;
    // An entry with poolSize 0, such as buildingStarted of a canvas, stays registered but gets no
    // pool. One whose template is gone or already allocated is passed over as well, so a later
    // registration can walk the whole list again.
    if (entry.poolSize < 1 || !original || modelFactory_->IsModelAllocated(*original)) continue;
    const RoutineHandle allocation = modelFactory_->AllocateModels(
        *original, entry.poolSize, entry.emptyPoolPolicy, entry.prepare);
    co_await allocation;
  }
  registering_ = false;
}

// ---- Effects ----

void EntityModelFactory::RegisterEffect(const config::MavelAsset* asset,
                                        const config::AssetPoolConfig* pool) {
  RegisterModelTemplate(asset, PoolSizeHere(pool), PrepareEffect);
}

void EntityModelFactory::RegisterEffects(const config::FactionConfig* side,
                                         const std::function<void(PooledAssetFinder&)>& search) {
  // The search runs to its end before anything is registered, and is not kept. That is why callers
  // may hand in lambdas that capture their locals by reference.
  PooledAssetFinder finder(world_->Data(), Service<VornDevice>().isLowPerformance, side);
  search(finder);
  for (const auto& [asset, poolSize] : finder.Sizes()) {
    RegisterModelTemplate(asset, poolSize, PrepareEffect);
  }
}

void EntityModelFactory::RegisterTroop(const config::EntityTemplate& troop) {
  // The side is the defender's, whoever the troop belongs to. Only effects are registered here,
  // not the troop's own model.
  RegisterEffects(FactionOf(world_->DefensiveOwner()), [&](PooledAssetFinder& finder) {
    finder.FindNestedEntityPooledAssets(&troop);
  });
}

void EntityModelFactory::RegisterEntityForCharges(const TileEntity& entity) {
  RegisterEffects(entity.Owner().Faction(),
                  [&](PooledAssetFinder& finder) { FindChargeEffects(finder, entity); });
}

// ---- A battle ----

void EntityModelFactory::RegisterDefenderEntities() {
  // The two damage effects come before the wider searches below. What is registered already stays
  // as it is, so if a finder meets the same asset later, the size from Globals holds.
  const config::Globals& globals = world_->Data().Globals();
  RegisterEffect(globals.buildingDamage(), globals.buildingDamagePool());
  RegisterEffect(globals.troopDamage(), globals.troopDamagePool());

  // A campaign's guards are written down for one faction, and come as their rivals for the other.
  const config::FactionConfig* faction = FactionOf(world_->DefensiveOwner());
  // Army.spawns is the defender's faction too, so guards and the troops they call are looked up
  // for the same side.
  Army guards{.spawns = faction};
  for (const TileEntity* entity : world_->Entities().All()) {
    const config::BuildingTemplate* building = entity->TemplateAsBuilding();
    if (building && building->fxGroup()) {
      // Death effects differ by building but take their size from the pool of the general building
      // damage.
      RegisterEffect(building->fxGroup()->onDeath(), globals.buildingDamagePool());
    }
    const auto* outpost = entity->FindComponent<TroopAssignableBuilding>();
    if (outpost && outpost->GetAssignedTroop()) {
      guards.troops.push_back(
          TroopForFaction(world_->Data(), outpost->GetAssignedTroop(), faction));
      // Pushed together with the troop, though RegisterTroops walks the two lists separately and
      // needs no matching positions.
      guards.powerCores.push_back(outpost->GetAssignedTroopPowerCore());
    }
  }
  RegisterTroops(guards, faction, Tag::kDefender);
  // One finder serves all entities, so their needs are gathered together before any pool size is
  // read from it.
  RegisterEffects(faction, [&](PooledAssetFinder& finder) {
    for (const TileEntity* entity : world_->Entities().All()) FindDefenderEffects(finder, *entity);
  });
}

void EntityModelFactory::RegisterAttackerEntities() {
  // Must come first: entries left from an earlier attack would otherwise stay as they are, with
  // their old settings, when the same asset is registered again.
  ClearForTag(Tag::kAttack);
  const WorldSetup& setup = world_->Setup();
  const WorldAttackerState* attacker = world_->AttackerState();
  const TroopShuttle* shuttle = attacker ? attacker->Shuttle() : nullptr;

  Army army;
  if (shuttle) army = {shuttle->TroopTemplates(), shuttle->PowerCores(world_->Data())};
  // A replay takes its troops from the setup even if there is a shuttle. The shuttle's power
  // cores, if any, remain in the army.
  if (setup.IsReplay()) army.troops = setup.GetOffensiveTroops();
  // Must precede both the count below and RegisterTroops, which dereferences each troop. Of five
  // slots with one null, four troops remain and four entrance visualisers are pooled.
  std::erase(army.troops, nullptr);

  const config::UIConfig& ui = world_->Data().UIConfig();
  RegisterModelTemplate(ui.troopEntranceVisualiser(), static_cast<int32_t>(army.troops.size()));
  RegisterModelTemplate(ui.combinerEntranceVisualiser(), 1);

  const config::FactionConfig* faction = FactionOf(world_->OffensiveOwner());
  army.spawns = shuttle ? shuttle->FactionConfig() : nullptr;  // it may be of the other faction
  // Without a shuttle, or with one that names no faction, the troops call spawns of the attacker's
  // own faction.
  if (!army.spawns) army.spawns = faction;
  RegisterTroops(army, faction, Tag::kAttack);
  const config::CombinerLevelTemplate* combiner = attacker ? attacker->Combiner() : nullptr;
  if (combiner) RegisterModelTemplate(*combiner, 1, faction, Tag::kAttack);
  RegisterEffects(army.spawns, [&](PooledAssetFinder& finder) {
    finder.FindNestedEntityPooledAssets(combiner);
    // With no user there are no owned boosts to ask for, so that case takes the whole list, as a
    // replay does. The return leaves just this lambda; RegisterEffects then registers what was
    // found.
    if (setup.IsReplay() || !setup.User()) {
      // What was thrown then needn't be among what the watcher has now.
      for (const config::BattleBoost& boost : world_->Data().boosts) {
        finder.FindNestedPooledAssets(&boost);
      }
      return;
    }
    for (const OwnedBoost& boost : setup.User()->Boosts().GetOwnedBoosts()) {
      finder.FindNestedPooledAssets(boost.boost);
    }
  });
}

// Models are looked up for faction, but spawns and effects for army.spawns, which may differ for
// an attacker. Each troop asks for a pool of 1, and a repeated model keeps its first entry.
void EntityModelFactory::RegisterTroops(const Army& army, const config::FactionConfig* faction,
                                        Tag tag) {
  for (const config::TroopTemplate* troop : army.troops) {
    RegisterModelTemplate(*troop, 1, faction, tag);
    RegisterSpawnsOfEntrance(*troop, army.spawns, tag);
  }
  RegisterEffects(army.spawns, [&](PooledAssetFinder& finder) {
    for (const auto* core : army.powerCores) finder.FindNestedCanvasPooledAssets(core);
    for (const config::TroopTemplate* troop : army.troops) {
      finder.FindNestedEntityPooledAssets(troop);
      for (const auto* technique : GetTechniques(troop)) finder.FindNestedPooledAssets(technique);
    }
  });
}

// One of the other faction is spawned as its rival.
void EntityModelFactory::RegisterSpawnsOfEntrance(const config::TroopTemplate& troop,
                                                  const config::FactionConfig* faction, Tag tag) {
  if (!troop.abilityAfterEntrance()) return;
  // Goes one level deep: the spawns' own entrance abilities are not followed. Null spawns and
  // those without an upgrade path are skipped.
  for (const config::TroopTemplate* spawn : troop.abilityAfterEntrance()->spawnTroops()) {
    if (!spawn || !spawn->troopUpgradePath()) continue;
    const auto* spawned = faction ? TroopForFaction(world_->Data(), spawn, faction) : spawn;
    RegisterModelTemplate(*spawned, 1, faction, tag);
  }
}

// ---- A base at peace ----

void EntityModelFactory::RegisterCanvasEntities() {
  // Several buildings may be finished at once, and these come as loose copies.
  const config::Globals& globals = world_->Data().Globals();
  // Size 0 makes Registration skip the pool, yet the asset counts as registered.
  RegisterModelTemplate(globals.buildingStarted(), 0);
  RegisterModelTemplate(globals.buildingFinished(), 0);
  RegisterModelTemplate(world_->Data().WorldConfig().buildingStartRemovePrefab(), 0);

  RegisterEffects(FactionOf(world_->DefensiveOwner()), [&](PooledAssetFinder& finder) {
    // Looks through all entities with one finder. Charges come through FindChargeEffects, which
    // passes over an entity that has none.
    for (const TileEntity* entity : world_->Entities().All()) {
      finder.FindNestedCanvasPooledAssets(entity->TemplateAsTroop());
      FindChargeEffects(finder, *entity);
    }
  });
}

}  // namespace vorn
