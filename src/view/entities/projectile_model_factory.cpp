/*
 * Finds the asset for a projectile and faction, and serves an instance from the pool of that pair,
 * which is made at first use. Get lends its `prepare` to the pool for the length of one call, so
 * new instances are equipped by it and reused ones skip it.
 */
#include "view/entities/projectile_model_factory.h"

#include "config/entities/assets.h"
#include "foundation/logging/logger.h"
#include "records/config/combat.h"
#include "sim/world/tile_world.h"
#include "view/entities/model_templates.h"
#include "view/entities/populate_view_components.h"

namespace vorn {

constexpr int32_t kProjectileModelError = 80;  // in the log

ProjectileModelFactory& ProjectileModelFactory::Create(const TileWorld& world,
                                                       SceneObject& parent) {
  auto& factory =
      SceneObject::Create("ProjectileModelFactory", &parent).Add<ProjectileModelFactory>();
  factory.world_ = &world;
  return factory;
}

Model* ProjectileModelFactory::Get(const config::ProjectileTemplate& projectile,
                                   const config::FactionConfig* faction,
                                   const PrepareInstance& prepare) {
  const config::MavelAsset* asset = GetPrefab(world_->Settings().env, &projectile, faction);
  if (!asset) {
    Logger::Error(kProjectileModelError, "Asset for", projectile.id, "was null");
    return nullptr;
  }
  // The lookup adds an empty handle for a new look. A handle whose pool has been destroyed is
  // empty too, and either way a pool is made.
  Handle<Pool>& pool = pools_[{&projectile, asset}];
  if (!pool) pool = &MakePool(projectile, *asset);

  // Holds a reference to the caller's `prepare`, hence the reset right after Get: it mustn't
  // outlive this call. `prepare` must not be empty, since it is called without a test.
  pool->constructor = [&prepare](PooledObject& instance) {
    instance.Object().Add<Model>();
    PrepareEffect(instance.Object());
    prepare(instance.Object());
  };
  const PooledObject* instance = pool->Get();
  pool->constructor = nullptr;
  if (!instance) Logger::WarnCh(LogChannels::Pooling, "No pooled asset for", projectile.id);
  return instance ? instance->Object().Get<Model>() : nullptr;
}

Pool& ProjectileModelFactory::MakePool(const config::ProjectileTemplate& projectile,
                                       const config::MavelAsset& asset) {
  Pool& pool = Pool::Create(&LoadEntityModel(asset, world_->Tunables()), &Object());
  pool.Object().name = projectile.id;
  pool.emptyPoolPolicy = Pool::EmptyPolicy::kGrow;
  return pool;
}

void ProjectileModelFactory::Clear() {
  for (const auto& [look, pool] : pools_) {
    // A pool may have gone before its entry did.
    if (pool) pool->Object().Destroy();
  }
  pools_.clear();
}

}  // namespace vorn
