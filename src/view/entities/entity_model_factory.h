// The models and effects of the world that is shown, by asset. What a world will need is registered
// and pooled before it is seen; anything else is registered when it is asked for, and comes as a
// loose copy.
//
//   if (Model* puff = EntityModelFactory::Instance()->GetModelForAsset(asset, at, true)) ...
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "records/forward.h"
#include "view/entities/model_factory.h"

namespace vorn {

class PooledAssetFinder;
class TileEntity;
class TileWorld;

class EntityModelFactory : public Component {
 public:
  enum class Tag : uint8_t { kNone, kAttack, kDefender };  // for whose troops a model is there

  static EntityModelFactory& Create(TileWorld& world, SceneObject& parent);  // ends before `world`
  static EntityModelFactory* Instance();  // the youngest; null while no world is shown

  // ---- Handing out: active instances, to be given back by Model::Release ----
  Model* GetModelForEntity(const TileEntity& entity);  // null if its template names none
  // Null for no asset and when its pool has run dry; with `returnNullIfNotAvailable` also for one
  // that isn't registered.
  Model* GetModelForAsset(const config::MavelAsset* asset, std::optional<Vector3> position = {},
                          bool returnNullIfNotAvailable = false);

  // ---- Registering ahead. Each fills the pools over several frames, during which the factory
  // is not ready and refuses everything with an error ----
  RoutineHandle RegisterPreBattle();  // the effects of every battle, and the defender's
  RoutineHandle RegisterBattle();     // the attacker's troops, combiner, power cores and boosts
  RoutineHandle RegisterCanvas();     // the effects of strollers, charges and building work
  bool IsReady() const { return !registering_; }

  // ---- Registering one thing. What is registered already stays as it is ----
  void RegisterModelTemplate(const config::EntityTemplate& entity, int32_t poolSize,
                             const config::FactionConfig* faction, Tag tag = Tag::kNone);
  void RegisterModelTemplate(const config::MavelAsset* asset, int32_t poolSize,
                             PrepareInstance prepare = {});
  void RegisterTroop(const config::EntityTemplate& troop);  // the effects of one that is to come
  void RegisterEntityForCharges(const TileEntity& entity);
  bool IsRegistered(const config::MavelAsset& asset) const;

  // ---- Forgetting, which destroys the pools with all their instances ----
  // What is cached for the session are the troops of the user's faction.
  void ClearCached(bool keepCachedForSession);
  void ClearForTag(Tag tag);

 private:
  struct PoolEntry {
    const config::MavelAsset* asset;
    Handle<const SceneObject> modelTemplate;
    int32_t poolSize = 0;  // made ahead
    Tag tag = Tag::kNone;
    bool cacheForSession = false;
    Pool::EmptyPolicy emptyPoolPolicy = Pool::EmptyPolicy::kReturnNothing;
    PrepareInstance prepare;
  };
  struct Army {
    std::vector<const config::TroopTemplate*> troops;
    std::vector<const config::PowerCoreTemplate*> powerCores;
    const config::FactionConfig* spawns = nullptr;  // the faction of whom they call
  };

  bool AssertIsReady() const;
  PoolEntry* FindEntry(const config::MavelAsset* asset);
  const config::MavelAsset* ModelOf(const config::EntityTemplate& entity,
                                    const config::FactionConfig* faction) const;
  Model* GetModel(const PoolEntry* entry, std::optional<Vector3> position);
  void Clear(const std::function<bool(const PoolEntry&)>& matches);

  // What each kind of world needs; in entity_model_registration.cpp.
  FrameRoutine Registration(const char* name, void (EntityModelFactory::*registerAll)());
  void RegisterDefenderEntities();
  void RegisterAttackerEntities();
  void RegisterCanvasEntities();
  void RegisterTroops(const Army& army, const config::FactionConfig* faction, Tag tag);
  void RegisterSpawnsOfEntrance(const config::TroopTemplate& troop,
                                const config::FactionConfig* faction, Tag tag);
  void RegisterEffect(const config::MavelAsset* asset, const config::AssetPoolConfig* pool);
  void RegisterEffects(const config::FactionConfig* side,  // that has them
                       const std::function<void(PooledAssetFinder&)>& search);

  TileWorld* world_ = nullptr;
  ModelFactory* modelFactory_ = nullptr;  // on the same object
  std::vector<PoolEntry> entries_;        // in the order of registration
  bool registering_ = false;
};

}  // namespace vorn
