/*
 * Keeps the list of assets that have a pool, and hands out models for entities and effects.
 * Registering loads an asset's template and notes the pool size, tag and preparation. The two
 * getters refuse to work until the factory is ready, find the entry by asset id, and let the
 * ModelFactory on the same object supply the model. Clearing empties the pools and removes their
 * entries together, so a cleared asset can be registered again.
 */
#include "view/entities/entity_model_factory.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "config/entities/troops.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "records/config/view.h"
#include "records/record.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/tile_entity.h"
#include "view/entities/model_templates.h"
#include "view/entities/populate_view_components.h"

namespace vorn {
namespace {

// Each Create overwrites this handle, so Instance gives the factory made last, even while an older
// one still exists.
struct YoungestModelFactory {
  Handle<EntityModelFactory> factory;
};

}  // namespace

EntityModelFactory& EntityModelFactory::Create(TileWorld& world, SceneObject& parent) {
  SceneObject& object = SceneObject::Create("EntityModelFactory", &parent);
  auto& factory = object.Add<EntityModelFactory>();
  // Choosing an entity's asset and preparing its models read the world later on, so it has to
  // outlast their use.
  factory.world_ = &world;
  factory.modelFactory_ = &object.Add<ModelFactory>();
  Service<YoungestModelFactory>().factory = &factory;
  return factory;
}

EntityModelFactory* EntityModelFactory::Instance() {
  return Service<YoungestModelFactory>().factory;
}

// The getters return null after this error, so a call made too early yields no model instead of a
// half-registered one.
bool EntityModelFactory::AssertIsReady() const {
  if (IsReady()) return true;
  Logger::Error(kModelFactoryError,
                "EntityModelFactory cannot be used until it's ready. (i.e.: RegisterPreBattle and "
                "RegisterBattle must NOT be in progress)");
  return false;
}

// ---- Registering ----

// By id: the packaged config has records of its own.
EntityModelFactory::PoolEntry* EntityModelFactory::FindEntry(const config::MavelAsset* asset) {
  if (!asset) return nullptr;
  return Find(entries_, [&](const PoolEntry& entry) { return entry.asset->id == asset->id; });
}

bool EntityModelFactory::IsRegistered(const config::MavelAsset& asset) const {
  return Find(entries_, [&](const PoolEntry& entry) { return entry.asset->id == asset.id; });
}

const config::MavelAsset* EntityModelFactory::ModelOf(const config::EntityTemplate& entity,
                                                      const config::FactionConfig* faction) const {
  return GetPrefab(world_->Settings().env, &entity, faction);
}

void EntityModelFactory::RegisterModelTemplate(const config::EntityTemplate& entity,
                                               int32_t poolSize,
                                               const config::FactionConfig* faction, Tag tag) {
  const auto* troop = veskel::As<config::TroopTemplate>(&entity);
  // The asset depends on the faction and the world's environment, so one entity template can lead
  // to several entries, and two templates with the same asset share one.
  const config::MavelAsset* asset = ModelOf(entity, faction);
  if (!asset) {
    Logger::WarnCh(LogChannels::Asset, "No asset found for", troop ? troop->id : "BAD TEMPLATE",
                   faction ? faction->id : "(No specified faction)");
    return;
  }
  const QueryEnv& env = world_->Settings().env;
  // Marks troops of the user's own faction, if there is a profile, to be spared by
  // ClearCached(true).
  const bool cacheForSession = troop && env.hasProfile && env.userFaction == GetTroopFaction(troop);
  if (PoolEntry* entry = FindEntry(asset)) {
    // The flag can be gained but not lost. Size and tag stay those of the first call: after 3
    // models for one tag, a request for 8 under another still leaves 3 and the first tag.
    entry->cacheForSession |= cacheForSession;
    return;
  }
  entries_.push_back(
      {.asset = asset,
       .modelTemplate = &LoadEntityModel(*asset, world_->Tunables()),
       .poolSize = std::max(poolSize, 0),
       .tag = poolSize > 0 ? tag : Tag::kNone,
       .cacheForSession = cacheForSession,
       .emptyPoolPolicy = Pool::EmptyPolicy::kGrow,
       .prepare = [this](SceneObject& model) { PrepareEntityModel(model, *world_); }});
}

void EntityModelFactory::RegisterModelTemplate(const config::MavelAsset* asset, int32_t poolSize,
                                               PrepareInstance prepare) {
  // For effects the first registration counts entirely; a later size or `prepare` is dropped.
  if (!asset || IsRegistered(*asset)) return;
  entries_.push_back({.asset = asset,
                      .modelTemplate = &LoadEffectModel(*asset),
                      .poolSize = poolSize,
                      .prepare = std::move(prepare)});
}

// ---- Handing out ----

Model* EntityModelFactory::GetModelForEntity(const TileEntity& entity) {
  if (!AssertIsReady()) return nullptr;
  const config::FactionConfig* faction = entity.Owner().Faction();
  const config::MavelAsset* asset = ModelOf(entity.Template(), faction);
  // An entity that nobody registered gets a pool of one here. If it has no asset, registering logs
  // a warning and the second search finds nothing, so the result is null.
  if (!FindEntry(asset)) RegisterModelTemplate(entity.Template(), 1, faction);
  return GetModel(FindEntry(asset), entity.ViewPosition());
}

Model* EntityModelFactory::GetModelForAsset(const config::MavelAsset* asset,
                                            std::optional<Vector3> position,
                                            bool returnNullIfNotAvailable) {
  if (!AssertIsReady()) return nullptr;
  // Does nothing for a known asset. With returnNullIfNotAvailable, an unknown one stays
  // unregistered and GetModel turns the missing entry into null.
  if (!returnNullIfNotAvailable) RegisterModelTemplate(asset, 1);
  return GetModel(FindEntry(asset), position);
}

Model* EntityModelFactory::GetModel(const PoolEntry* entry, std::optional<Vector3> position) {
  // A template ends with its bundle.
  if (!entry || !entry->modelTemplate) return nullptr;
  return modelFactory_->GetModel(*entry->modelTemplate, position);
}

// ---- Forgetting ----

void EntityModelFactory::Clear(const std::function<bool(const PoolEntry&)>& matches) {
  std::erase_if(entries_, [&](const PoolEntry& entry) {
    if (!matches(entry)) return false;
    // Comes before the entry goes, since the entry holds the template by which the pool is found.
    // If the template has already ended, just the entry is removed.
    if (entry.modelTemplate) modelFactory_->Clear(*entry.modelTemplate);
    return true;
  });
}

void EntityModelFactory::ClearCached(bool keepCachedForSession) {
  // With `false` every entry goes; with `true` those marked for the session remain.
  Clear([&](const PoolEntry& entry) { return !(keepCachedForSession && entry.cacheForSession); });
}

void EntityModelFactory::ClearForTag(Tag tag) {
  Clear([&](const PoolEntry& entry) { return entry.tag == tag; });
}

}  // namespace vorn
