#include "content/bundles/get_bundles_visitor.h"

#include "config/entities/assets.h"
#include "config/entities/factions.h"
#include "config/entities/query_env.h"
#include "config/entities/techniques.h"
#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "content/bundles/bundle_loader.h"
#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"

namespace vorn {

void GetBundlesVisitor::Add(std::string bundleName) {
  if (bundleName.empty() || Contains(assetBundleNames_, bundleName)) return;
  assetBundleNames_.push_back(std::move(bundleName));
}

void GetBundlesVisitor::AddBestMatchAssetBundleName(std::string_view assetId) {
  if (!assetId.empty()) Add(Service<BundleLoader>().GetBestMatchAssetBundleName(assetId));
}

void GetBundlesVisitor::Visit(const TileWorld& world) {
  const RequiredAssets required = world.Setup().GetRequiredAssets();
  VisitEach(required.combiners, required.troops, required.powerCores, required.triggers,
            required.troopLines);
  for (const TileEntity* entity : world.Entities().All()) {
    VisitEach(entity->TemplateAsTroop(), entity->TemplateAsBuilding());
    const auto* outpost = entity->FindComponent<TroopAssignableBuilding>();
    const config::TroopTemplate* assigned = outpost ? outpost->GetAssignedTroop() : nullptr;
    if (!assigned) continue;
    Logger::InfoCh(LogChannels::Asset, "GetBundlesVisitor", *entity, "assigned troop",
                   assigned->id);
    Visit(GetEquivalentTroopForFaction(env_.data, assigned, worldFaction_));
  }
}

void GetBundlesVisitor::Visit(const config::FactionConfig& faction) {
  if (context_ != Context::Preload) return;
  Visit(faction.preloadBundlesByCharacter());
  if (const auto* sounds = faction.sfxConfig()) Add(sounds->id + std::string(kBundleExtension));
}

void GetBundlesVisitor::Visit(const config::CharacterTemplate& character) {
  if (!IsFirstVisit(&character)) return;
  AddBestMatchAssetBundleName(GetPrefabId(character, Service<VornDevice>().isLowPerformance));
}

void GetBundlesVisitor::Visit(const config::MavelAsset& asset) {
  AddBestMatchAssetBundleName(asset.id);
}

// ---- Scripts ----

void GetBundlesVisitor::Visit(const config::CampaignNode& node) {
  VisitEach(node.endLoseDialog, node.endWinDialog, node.startDialog);
}

void GetBundlesVisitor::Visit(const config::WorldTrigger& trigger) {
  if (IsFirstVisit(&trigger)) Visit(trigger.actions);
}

void GetBundlesVisitor::Visit(const config::BaseAction& action) {
  if (!IsFirstVisit(&action)) return;
  if (const auto* dialogue = veskel::As<config::DialogueAction>(&action)) {
    Visit(dialogue->dialogueScript);
  } else if (const auto* story = veskel::As<config::TroopStoryAction>(&action)) {
    const auto& actionsFor = Service<BundleLoader>().ports.actionsForTroopStory;
    if (actionsFor && story->troopStory() && story->troopStory()->dialogueScript) {
      VisitParsed(actionsFor(*story));
    }
  } else if (const auto* prompt = veskel::As<config::PromptAction>(&action)) {
    VisitEach(prompt->prefab(), prompt->childPrefab(), prompt->attachments);
  } else if (const auto* deploy = veskel::As<config::WorldDeployTroopAction>(&action)) {
    const config::FactionConfig* faction =
        deploy->attacking && worldFaction_ ? worldFaction_->rivalFaction() : worldFaction_;
    Visit(TroopForFaction(env_.data, deploy->troop(), faction));
  } else if (const auto* wait = veskel::As<config::WorldWaitAction>(&action)) {
    Visit(wait->actions);
  }
}

void GetBundlesVisitor::Visit(const config::DialogScript& script) {
  const auto& parse = Service<BundleLoader>().ports.parseDialogue;
  if (parse && IsFirstVisit(&script)) VisitParsed(parse(script));
}

void GetBundlesVisitor::VisitParsed(std::vector<veskel::Box<config::BaseAction>> actions) {
  Visit(actions);
  parsed_.push_back(std::move(actions));
}

// ---- Entities ----

void GetBundlesVisitor::Visit(const config::BuildingTemplate& building) {
  if (!IsFirstVisit(&building)) return;
  VisitEach(GetPrefab(env_, &building, worldFaction_), building.combatAbilities());
  // At home the castle may be upgraded at any time.
  if (context_ == Context::Canvas && building.type == config::BuildingType::Castle) {
    Visit(GetNextLevel(env_.data, building));
  }
}

void GetBundlesVisitor::Visit(const config::TroopTemplate& troop) {
  if (IsFirstVisit(&troop)) VisitEach(troop.troopUpgradePath(), troop.abilityAfterEntrance());
}

void GetBundlesVisitor::Visit(const config::TroopUpgradePath& line) {
  if (!IsFirstVisit(&line)) return;
  if (insideTroopLine_ || !line.troopIdentity()) return VisitPartsOf(line);

  insideTroopLine_ = true;
  troopOverrideFaction_ = line.troopIdentity()->faction();
  std::set<const void*> outer = std::exchange(visited_, {});
  VisitPartsOf(line);
  visited_ = std::move(outer);
  troopOverrideFaction_ = nullptr;
  insideTroopLine_ = false;
}

void GetBundlesVisitor::VisitPartsOf(const config::TroopUpgradePath& line) {
  Visit(line.troopIdentity());
  if (const auto* combat = line.combatAbilities()) {
    VisitEach(combat->abilities(), combat->abilitiesOnDestroy());
  }
  Visit(line.abilitiesVsEnemyTroops());
  for (const config::TechniqueTemplate* technique : GetTechniques(&line)) Visit(technique);
}

void GetBundlesVisitor::Visit(const config::TroopIdentityTemplate& identity) {
  Add(GetAssetBundleName(identity));
}

void GetBundlesVisitor::Visit(const config::CombinerLevelTemplate& combiner) {
  Visit(combiner.combiner());
}

void GetBundlesVisitor::Visit(const config::CombinerIdentity& identity) {
  Add(GetBundleName(identity));
}

void GetBundlesVisitor::Visit(const config::PowerCoreTemplate& core) {
  if (!IsFirstVisit(&core)) return;
  VisitEach(core.LOD0TroopMaterial(), core.LOD1TroopMaterial(), core.attachments);
}

void GetBundlesVisitor::Visit(const config::AttachmentSocketTemplate& socket) {
  if (!socket.attachment()) return;
  for (const config::FactionPrefab& entry : socket.attachment()->factionPrefab) {
    Visit(entry.prefab());
  }
}

// ---- Combat ----

void GetBundlesVisitor::Visit(const config::EntityCombatAbilitiesTemplate& combat) {
  VisitEach(combat.abilities(), combat.abilitiesOnDestroy(),
            combat.abilitiesProjectileWithinProximity(), combat.passiveEffects());
}

void GetBundlesVisitor::Visit(const config::AbilityTemplate& ability) {
  if (ability.spawnTroops().empty() || !IsFirstVisit(&ability)) return;
  for (const config::TroopTemplate* troop : ability.spawnTroops()) {
    Visit(troopOverrideFaction_ ? TroopForFaction(env_.data, troop, troopOverrideFaction_) : troop);
  }
}

void GetBundlesVisitor::Visit(const config::TechniqueTemplate& technique) {
  if (!IsFirstVisit(&technique)) return;
  VisitEach(technique.abilityToCast(), technique.abilityToPreCast());
  for (const auto& level : technique.techniqueLevels) Visit(level.modifier);
}

void GetBundlesVisitor::Visit(const config::CastModifier& modifier) {
  VisitEach(modifier.overrideSpawnBuilding(), modifier.overrideSpawnTroops());
}

void GetBundlesVisitor::Visit(const config::EffectTemplate& effect) {
  if (!IsFirstVisit(&effect)) return;
  if (const auto& part = effect.abilityOnDestroyEffect) Visit(part->abilities());
  if (const auto& part = effect.abilityOnHealthEffect) {
    VisitEach(part->abilities(), part->abilityFromParent(), part->abilityToParent());
  }
  if (const auto& part = effect.absorbSpellCast) {
    VisitEach(part->absorbEffectPrefab(), part->newAbilities());
  }
  if (const auto& part = effect.bombRunnerEffect) Visit(part->activeEffects());
  if (const auto& part = effect.disruptEffect) Visit(part->abilitiesOnFinish());
  VisitEach(effect.dmgProductionModifier, effect.dmgReceivingModifier);
  if (const auto& part = effect.elementalEffect) {
    VisitEach(part->fullManaDeathAbility(), part->fullManaEffect(), part->normalManaDeathAbility());
  }
  if (const auto* group = effect.feedbackGroup()) Visit(group->feedbacks);
  Visit(effect.overlay());
  if (const auto& part = effect.sleepingGuardEffect) {
    VisitEach(part->awakingAbility(), part->sleepingAbility());
  }
  if (const auto& part = effect.tickingEffect) Visit(part->abilities());
  if (const auto& part = effect.timedAbilityEffect) Visit(part->fallbackAbility());
}

void GetBundlesVisitor::Visit(const config::DamageModifierEffect& modifier) {
  Visit(modifier.triggerAbilities());
}

void GetBundlesVisitor::Visit(const config::FeedbackItem& feedback) {
  Visit(feedback.vfx());
}

// ---- The usual questions ----

std::vector<std::string> GetBundlesToLoad(const TileWorld& world) {
  using enum GetBundlesVisitor::Context;
  const EntityOwner* defender = world.DefensiveOwner();
  GetBundlesVisitor visitor(world.Settings().env, defender ? defender->Faction() : nullptr,
                            world.Setup().IsPeaceful() ? Canvas : Battle);
  visitor.Visit(world);
  std::vector<std::string> names = visitor.GetAssetBundleNames();
  const BundleLoader& bundles = Service<BundleLoader>();
  std::erase_if(names, [&](const std::string& name) {  // not every troop has one of its own
    return !bundles.HaveBundleNamed(name);
  });
  return names;
}

void GetPreloadAssetBundleNames(const QueryEnv& env, const config::FactionConfig* faction,
                                std::vector<std::string>& names) {
  GetBundlesVisitor visitor(env, faction, GetBundlesVisitor::Context::Preload);
  visitor.Visit(faction);
  const std::vector<std::string>& found = visitor.GetAssetBundleNames();
  names.insert(names.end(), found.begin(), found.end());
}

}  // namespace vorn
